#include "engine/skeletons/skeleton_timelines.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

// The last frame that has begun, or null before the first.
template <class T>
const Frame<T>* frameAt(const Frames<T>& frames, float time) {
    const auto next = std::ranges::upper_bound(frames, time, {}, &Frame<T>::time);
    return next == frames.begin() ? nullptr : &*std::prev(next);
}

// How far it is from a frame to the next one, along the curve.
template <class T>
float progress(const Frames<T>& frames, const Frame<T>& frame, float time) {
    const Frame<T>* next = &frame + 1;
    if (next == frames.data() + frames.size() || !(next->time > frame.time)) return 0;
    return frame.curve.ease((time - frame.time) / (next->time - frame.time));
}

float between(float a, float b, float part) { return a + (b - a) * part; }

Vec2 between(Vec2 a, Vec2 b, float part) { return a + (b - a) * part; }

Color4f between(const Color4f& a, const Color4f& b, float part) {
    return {between(a.r, b.r, part), between(a.g, b.g, part), between(a.b, b.b, part), between(a.a, b.a, part)};
}

// The value on the way from a frame to the next; only valid when there is a frame.
template <class T>
T valueAt(const Frames<T>& frames, const Frame<T>& frame, float time) {
    const float part = progress(frames, frame, time);
    return part == 0 ? frame.value : between(frame.value, (&frame + 1)->value, part);
}

}  // namespace

float Curve::ease(float part) const {
    if (kind == linear) return part;
    if (kind == stepped) return 0;
    const auto cubic = [](float a, float b, float t) {
        const float rest = 1 - t;
        return 3 * rest * rest * t * a + 3 * rest * t * t * b + t * t * t;
    };
    float from = 0;
    float to = 1;
    float t = part;
    for (int step = 0; step < 20; ++step) {
        const float miss = cubic(x1, x2, t) - part;
        if (std::abs(miss) < 1e-5f) break;
        (miss > 0 ? to : from) = t;
        const float rest = 1 - t;
        const float slope = 3 * rest * rest * x1 + 6 * rest * t * (x2 - x1) + 3 * t * t * (1 - x2);
        const float closer = t - miss / slope;
        t = closer > from && closer < to ? closer : (from + to) / 2;
    }
    return cubic(y1, y2, t);
}

void Animation::apply(Skeleton& skeleton, float last, float time, bool loop, Fired* fired, float alpha) const {
    if (loop && duration > 0) {
        time = std::fmod(time, duration);
        if (last > 0) last = std::fmod(last, duration);
    }
    for (const auto& timeline : timelines) timeline->apply(skeleton, last, time, fired, alpha);
}

void RotateTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float alpha) const {
    const Frame<float>* frame = frameAt(frames, time);
    if (!frame) return;
    float angle = frame->value;
    if (const float part = progress(frames, *frame, time); part != 0) angle += wrap((frame + 1)->value - angle) * part;
    Bone& target = skeleton.bones[bone];
    angle += target.data->rotation;
    target.rotation = alpha == 1 ? angle : target.rotation + wrap(angle - target.rotation) * alpha;
}

void TranslateTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float alpha) const {
    const Frame<Vec2>* frame = frameAt(frames, time);
    if (!frame) return;
    const Vec2 value = valueAt(frames, *frame, time);
    Bone& target = skeleton.bones[bone];
    target.x = between(target.x, target.data->x + value.x, alpha);
    target.y = between(target.y, target.data->y + value.y, alpha);
}

void ScaleTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float alpha) const {
    const Frame<Vec2>* frame = frameAt(frames, time);
    if (!frame) return;
    const Vec2 value = valueAt(frames, *frame, time);
    Bone& target = skeleton.bones[bone];
    target.scaleX = between(target.scaleX, target.data->scaleX * value.x, alpha);
    target.scaleY = between(target.scaleY, target.data->scaleY * value.y, alpha);
}

void FlipTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float) const {
    const Frame<bool>* frame = frameAt(frames, time);
    if (!frame) return;
    Bone& target = skeleton.bones[bone];
    (vertical ? target.flipY : target.flipX) = frame->value;
}

void ColorTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float alpha) const {
    const Frame<Color4f>* frame = frameAt(frames, time);
    if (!frame) return;
    Color4f& color = skeleton.slots[slot].color;
    color = between(color, valueAt(frames, *frame, time), alpha);
}

void AttachmentTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float) const {
    const auto* frame = frameAt(frames, time);
    if (!frame) return;
    Slot& target = skeleton.slots[slot];
    if (frame->value) {
        skeleton.setAttachment(target, *frame->value);
    } else {
        skeleton.show(target, nullptr);
    }
}

void IkTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float alpha) const {
    const Frame<Value>* frame = frameAt(frames, time);
    if (!frame) return;
    IkPose& pose = skeleton.iks[ik];
    float mix = frame->value.mix;
    if (const float part = progress(frames, *frame, time); part != 0) mix = between(mix, (frame + 1)->value.mix, part);
    pose.mix = between(pose.mix, mix, alpha);
    pose.bend = frame->value.bend;
}

void DeformTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float alpha) const {
    Slot& target = skeleton.slots[slot];
    const Frame<Value>* frame = frameAt(frames, time);
    if (!frame || target.attachment != attachment) return;
    const bool isMesh = attachment->kind == Attachment::mesh;
    const size_t size = isMesh ? attachment->vertices.size() : attachment->weights.size() / 3 * 2;
    const auto start = [&](size_t i) { return isMesh ? attachment->vertices[i] : 0; };
    if (target.deform.size() != size) {
        target.deform.resize(size);
        for (size_t i = 0; i < size; ++i) target.deform[i] = start(i);
    }
    const float part = progress(frames, *frame, time);
    const Value& from = frame->value;
    const Value& to = part == 0 ? from : (frame + 1)->value;
    for (size_t i = 0; i < size; ++i) {
        const float move = between(from.at(i), to.at(i), part);
        target.deform[i] = between(target.deform[i], start(i) + move, alpha);
    }
}

void DrawOrderTimeline::apply(Skeleton& skeleton, float, float time, Fired*, float) const {
    const auto* frame = frameAt(frames, time);
    if (!frame) return;
    std::vector<Slot*>& order = skeleton.drawOrder;
    std::ranges::fill(order, nullptr);
    for (const Move& move : frame->value) order[move.place] = &skeleton.slots[move.slot];
    auto moved = frame->value.begin();
    size_t place = 0;
    for (Slot& slot : skeleton.slots) {
        if (moved != frame->value.end() && &skeleton.slots[moved->slot] == &slot) {
            ++moved;
            continue;
        }
        while (order[place]) ++place;
        order[place] = &slot;
    }
}

void EventTimeline::apply(Skeleton&, float last, float time, Fired* fired, float) const {
    if (!fired) return;
    const auto add = [&](float after, float upTo) {
        for (const auto& frame : frames) {
            if (frame.time > after && frame.time <= upTo) fired->push_back(frame.value);
        }
    };
    if (last > time) {  // a new round has begun
        add(last, std::numeric_limits<float>::infinity());
        last = -1;
    }
    add(last, time);
}

}  // namespace engine
