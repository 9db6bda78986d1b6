/*
 * Samples and edits animations made of keyed tracks. turnAt is the base: at() uses it for whole
 * poses, cut for the turns at its new ends, and sway to bake a swing into denser keys. The edits
 * change a Move in place; those that shift time move keys, cues and moments together through
 * retime, while the length is left to the caller. Tracks must not be empty, and their keys must
 * ascend in time.
 */
#include "move.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// Picture and flipping can't be mixed, so they stay those of the earlier key until the next one is
// reached.
Turn between(const Turn& a, const Turn& b, double part) {
    const auto mix = [part](double from, double to) { return from + (to - from) * part; };
    return {mix(a.angle, b.angle),   mix(a.x, b.x),         mix(a.y, b.y), mix(a.scaleX, b.scaleX),
            mix(a.scaleY, b.scaleY), mix(a.alpha, b.alpha), a.picture,     a.flipped};
}

Turn swung(Turn turn, const Turn& swing, double phase) {
    // Rounded, as the sine of a whole turn isn't quite 0 in floating point; so a swing ends
    // exactly where it began.
    const double part = std::round(std::sin(phase * 2 * std::numbers::pi) * 1e6) / 1e6;
    turn.angle += swing.angle * part;
    turn.x += swing.x * part;
    turn.y += swing.y * part;
    turn.scaleX *= 1 + (swing.scaleX - 1) * part;
    turn.scaleY *= swing.scaleY == -1 ? std::cos(phase * 2 * std::numbers::pi) : 1 + (swing.scaleY - 1) * part;
    return turn;
}

void retime(Move& move, auto change) {
    for (auto& [part, track] : move.tracks) {
        for (Key& key : track) key.frame = change(key.frame);
    }
    for (Cue& cue : move.cues) cue.frame = change(cue.frame);
    for (double& moment : move.moments) moment = change(moment);
}

}  // namespace

Turn turnAt(const Track& track, double frame) {
    // Looks for the first key after the frame, so a key right on it counts as reached and the
    // division below can't meet two equal frames. Before the first key and after the last one the
    // turn is held.
    const auto next = std::ranges::find_if(track, [frame](const Key& key) { return key.frame > frame; });
    if (next == track.begin()) return next->turn;
    const Key& from = *(next - 1);
    if (next == track.end()) return from.turn;
    const double part = (frame - from.frame) / (next->frame - from.frame);
    return between(from.turn, next->turn, from.smooth ? (1 - std::cos(part * std::numbers::pi)) / 2 : part);
}

Pose Move::at(double frame) const {
    Pose pose;
    for (const auto& [part, track] : tracks) pose[part] = turnAt(track, frame);
    return pose;
}

void Move::cut(double from, double to) {
    for (auto& [part, track] : tracks) {
        Track kept{{from, turnAt(track, from), track.front().smooth}};
        for (const Key& key : track) {
            if (key.frame > from && key.frame < to) kept.push_back(key);
        }
        kept.push_back({to, turnAt(track, to)});
        track = std::move(kept);
    }
    // A cue on the seam belongs to what comes before it: cut 0..10 keeps one at 10, cut 10..20
    // drops it. One at 0 has nothing before it and stays.
    std::erase_if(cues, [&](const Cue& cue) { return cue.frame > to || (from > 0 && cue.frame <= from); });
    std::erase_if(moments, [&](double moment) { return moment <= from || moment >= to; });
    moments.insert(moments.begin(), from);
    moments.push_back(to);
    retime(*this, [from](double frame) { return frame - from; });
    length = to - from;
    loop = false;
}

void Move::stretch(double factor) {
    retime(*this, [factor](double frame) { return frame * factor; });
    length *= factor;
}

void Move::reverse() {
    retime(*this, [this](double frame) { return length - frame; });
    // The mirrored frames now descend, and turnAt needs them ascending.
    for (auto& [part, track] : tracks) std::ranges::reverse(track);
    std::ranges::reverse(cues);
    std::ranges::reverse(moments);
}

void Move::append(const Move& next, const Rig& rig) {
    static constexpr double blink = 0.01;  // no two keys share a frame
    Move later = next;
    for (const auto& [part, track] : next.tracks) tracks.try_emplace(part, Track{{0, rig.restOf(part)}});
    for (const auto& [part, track] : tracks) later.tracks.try_emplace(part, Track{{0, rig.restOf(part)}});
    // A key at 0 would fall on the last one of this move; it lands 0.01 later instead.
    retime(later, [this](double frame) { return length + std::max(frame, blink); });
    for (auto& [part, track] : tracks) {
        // Holds the last turn up to the end, or the part would start drifting into the next move
        // too early.
        if (track.back().frame < length) track.push_back({length, track.back().turn});
        track.insert(track.end(), later.tracks[part].begin(), later.tracks[part].end());
    }
    cues.insert(cues.end(), later.cues.begin(), later.cues.end());
    moments.insert(moments.end(), later.moments.begin(), later.moments.end());
    length += next.length;
    loop = false;
}

void Move::sway(const Sway& sway, double from, double to, const Rig& rig) {
    // The period gives way to a whole number of swings: 50 frames at 12 make 4 swings of 12.5,
    // each in 4 * 2 = 8 steps. A span shorter than half a period gets none.
    const double swings = std::round((to - from) / sway.period);
    if (swings < 1) return;
    const double period = (to - from) / swings;
    const int steps = int(swings) * 4 * int(std::ceil(period / 12));
    Track& track = tracks.try_emplace(sway.part, Track{{0, rig.restOf(sway.part)}}).first->second;

    std::map<double, bool> frames;  // and whether they stay smooth
    // Inside the span the samples follow the curve themselves; easing between them would make the
    // part stall at each one.
    for (const Key& key : track) frames[key.frame] = key.smooth && (key.frame < from || key.frame >= to);
    for (int step = 0; step <= steps; ++step) {
        const double frame = from + (to - from) * step / steps;
        const auto near = frames.lower_bound(frame - 0.05);
        if (near == frames.end() || near->first > frame + 0.05) frames[frame] = false;
    }
    Track swaying;
    for (const auto& [frame, smooth] : frames) {
        // Clamped, so that keys outside the span get phase 0 or a whole number, where the swing
        // adds nothing.
        const double phase = (std::clamp(frame, from, to) - from) / period;
        swaying.push_back({frame, swung(turnAt(track, frame), sway.swing, phase), smooth});
    }
    track = std::move(swaying);
}
