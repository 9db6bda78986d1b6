#include <algorithm>

#include "engine/widgets/layout.h"

namespace engine {
namespace {

constexpr float framesPerSecond = 60;

float valueAt(const LayoutTrack& track, float frame) {
    const auto next =
        std::find_if(track.keys.begin(), track.keys.end(), [&](const auto& key) { return key.first > frame; });
    if (next == track.keys.begin()) return next->second;
    const auto before = next - 1;
    if (next == track.keys.end() || track.property == "show") return before->second;
    const float share = (frame - before->first) / (static_cast<float>(next->first) - before->first);
    return before->second + (next->second - before->second) * share;
}

void apply(Node& node, Str property, float value) {
    if (property == "x")
        node.setX(value);
    else if (property == "y")
        node.setY(value);
    else if (property == "scaleX")
        node.setScaleX(value);
    else if (property == "scaleY")
        node.setScaleY(value);
    else if (property == "rot")
        node.setRotation(value);
    else if (property == "alpha")
        node.setOpacity(static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f)));
    else if (property == "show")
        node.setVisible(value != 0);
}

struct TimelineAction : IntervalAction {
    std::vector<LayoutTrack> tracks;
    std::vector<Weak<Node>> nodes;  // one for each track

    explicit TimelineAction(const std::vector<LayoutTrack>& from) : tracks(from) {
        int last = 0;
        for (const LayoutTrack& track : tracks) last = std::max(last, track.keys.back().first);
        initWithDuration(last / framesPerSecond);
    }

    void startWithTarget(Node* root) override {
        IntervalAction::startWithTarget(root);
        nodes.clear();
        for (const LayoutTrack& track : tracks)
            nodes.emplace_back(track.path.empty() ? root : root->getChild(track.path));
    }

    void update(float t) override {
        const float frame = t * getDuration() * framesPerSecond;
        for (size_t i = 0; i < tracks.size(); ++i) {
            if (nodes[i]) apply(*nodes[i].get(), tracks[i].property, valueAt(tracks[i], frame));
        }
    }

    IntervalAction* clone() const override { return make<TimelineAction>(tracks); }
};

}  // namespace

Action layoutTimeline(const LayoutFile& file) {
    if (file.tracks.empty()) return {};
    return make<TimelineAction>(file.tracks);
}

}  // namespace engine
