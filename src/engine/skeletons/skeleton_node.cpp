#include <algorithm>

#include "base/log.h"
#include "engine/skeletons/skeleton.h"

namespace engine {

namespace {

const SkeletonDef& definitionOf(const SkeletonData* data) {
    static const SkeletonDef nothing;
    return data && data->def ? *data->def : nothing;
}

TrackEntry* setOn(AnimationState* state, const char* which, int track, Str name, bool loop) {
    if (state) return state->setAnimation(track, name, loop);
    log("No %s animation state to play %s on", which, name.c_str());
    return nullptr;
}

}  // namespace

SkeletonNode::SkeletonNode(SkeletonData* data)
    : data(data), skeleton(definitionOf(data)), callbacks(*this), state(definitionOf(data), &callbacks) {
    if (data) data->retain();
    scheduleUpdate();
}

SkeletonNode::~SkeletonNode() {
    if (data) data->releaseSelf();
}

SkeletonNode* SkeletonNode::createWithData(SkeletonData* data) { return data ? make<SkeletonNode>(data) : nullptr; }

SkeletonNode* SkeletonNode::createWithFiles(Str file, Str atlas, int fileType, float scale) {
    return make<SkeletonNode>(SkeletonData::create(file.c_str(), atlas.c_str(), scale, 0, nullptr, fileType));
}

SkeletonNode* SkeletonNode::createWithBinaryFile(Str file, Str atlas, float scale) {
    return createWithFiles(file, atlas, 1, scale);
}

// --- More animation states ---

void SkeletonNode::createExtraAnimationState() {
    if (!extra) extra = std::make_unique<AnimationState>(*skeleton.def);
}

void SkeletonNode::destroyExtraAnimationState() { extra.reset(); }

TrackEntry* SkeletonNode::setExtraAnimation(int track, Str name, bool loop) {
    return setOn(extra.get(), "extra", track, name, loop);
}

void SkeletonNode::clearExtraTracks() {
    if (extra) extra->clearTracks();
}

void SkeletonNode::clearExtraTrack(int track) {
    if (extra) extra->clearTrack(track);
}

void SkeletonNode::createSpecialAnimationState() {
    if (!special) special = std::make_unique<AnimationState>(*skeleton.def);
}

void SkeletonNode::destroySpecialAnimationState() { special.reset(); }

TrackEntry* SkeletonNode::setSpecialAnimation(int track, Str name, bool loop) {
    return setOn(special.get(), "special", track, name, loop);
}

void SkeletonNode::clearSpecialTracks() {
    if (special) special->clearTracks();
}

void SkeletonNode::clearSpecialTrack(int track) {
    if (special) special->clearTrack(track);
}

// --- Time ---

void SkeletonNode::update(float dt) {
    const Ref<Node> kept = this;  // a callback may let go of it
    const bool before = std::exchange(callbacks.needsStage, isOnStage());
    if (step(dt * timeScale)) skeleton.updateWorldTransform();
    callbacks.needsStage = before;
}

// False when a callback took the node off the stage.
bool SkeletonNode::step(float dt) {
    skeleton.time += dt;
    state.advance(dt);
    if (extra) extra->advance(dt);
    if (special) special->advance(dt);
    state.apply(skeleton);
    if (!callbacks.goesOn()) return false;
    if (extra) extra->apply(skeleton);
    if (special) special->apply(skeleton);
    return true;
}

// A callback may be replaced while it runs, so each call runs on a copy.

void SkeletonNode::Callbacks::trackStarted(int track) {
    if (const auto call = node.onStart) call(track);
}

void SkeletonNode::Callbacks::trackEnded(int track) {
    if (const auto call = node.onEnd) call(track);
}

void SkeletonNode::Callbacks::trackCompleted(int track, int loopCount) {
    if (const auto call = node.onComplete) call(track, loopCount);
}

void SkeletonNode::Callbacks::trackFired(int track, const SkeletonEvent& event) {
    if (const auto call = node.onEvent) call(track, event);
}

bool SkeletonNode::Callbacks::goesOn() const { return !needsStage || node.isOnStage(); }

// --- Drawing ---

Rect SkeletonNode::getSkeletonBox() const {
    Vec2 low;
    Vec2 high;
    bool isEmpty = true;
    std::vector<float> points;
    for (const Slot& slot : skeleton.slots) {
        if (!slot.attachment || slot.attachment->kind == Attachment::box) continue;
        skeleton.worldVertices(*slot.attachment, slot, points);
        for (size_t i = 0; i + 1 < points.size(); i += 2) {
            const Vec2 at(points[i], points[i + 1]);
            low = isEmpty ? at : Vec2(std::min(low.x, at.x), std::min(low.y, at.y));
            high = isEmpty ? at : Vec2(std::max(high.x, at.x), std::max(high.y, at.y));
            isEmpty = false;
        }
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void SkeletonNode::draw(Batch& target) {
    // What is shown before its first step would flash up with all its parts.
    if (const TrackEntry* first = skeleton.time == 0 ? state.getCurrent(0) : nullptr) {
        first->animation->apply(skeleton, 0, 0, false, nullptr);
        skeleton.updateWorldTransform();
    }
    batch = &target;
    for (Slot* slot : skeleton.drawOrder) {
        if (!slot->attachment || (drawSlot && drawSlot(*slot))) continue;
        if (slot->attachment->kind != Attachment::box) drawAttachment(target, *slot);
    }
    batch = nullptr;
}

void SkeletonNode::drawAttachment(Batch& target, const Slot& slot) {
    static constexpr uint16_t quad[] = {0, 1, 2, 0, 2, 3};
    const Attachment& attachment = *slot.attachment;
    const Color3 own = getColor();
    const auto product = [&](float Color4f::* part, uint8_t node) {
        return skeleton.color.*part * slot.color.*part * attachment.color.*part * static_cast<float>(node);
    };
    const float alpha = product(&Color4f::a, getShownColor().a);
    const float dim = premultiplied ? alpha / 255 : 1;
    const auto byte = [](float value) { return static_cast<uint8_t>(value > 0 ? std::min(value, 255.f) + 0.5f : 0); };
    const Color4 color(byte(product(&Color4f::r, own.r) * dim), byte(product(&Color4f::g, own.g) * dim),
                       byte(product(&Color4f::b, own.b) * dim), byte(alpha));

    skeleton.worldVertices(attachment, slot, corners);
    vertices.clear();
    const Transform& world = getWorldTransform();
    for (size_t i = 0; i + 1 < corners.size(); i += 2) {
        const Vec2 at = world.apply({corners[i], corners[i + 1]});
        vertices.push_back({at, {attachment.uv[i], attachment.uv[i + 1]}, color});
    }
    const bool isRegion = attachment.kind == Attachment::region;
    target.add(attachment.picture.texture, vertices, isRegion ? std::span<const uint16_t>(quad) : attachment.triangles,
               slot.data->additive ? Blend::additive : blend, getProgram());
}

}  // namespace engine
