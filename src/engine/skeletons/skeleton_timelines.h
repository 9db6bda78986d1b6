#pragma once

#include <cmath>

#include "engine/skeletons/skeleton.h"

namespace engine {

// An angle as -180 … 180. By remainder, for a loop hangs on infinity.
inline float wrap(float angle) { return std::abs(angle) <= 180 ? angle : std::remainder(angle, 360.f); }

// The way from one key frame to the next.
struct Curve {
    enum Kind : uint8_t { linear, stepped, bezier };

    Kind kind = linear;
    float x1 = 0;
    float y1 = 0;
    float x2 = 1;
    float y2 = 1;

    float ease(float part) const;
};

template <class T>
struct Frame {
    float time = 0;
    T value = {};
    Curve curve;
};

template <class T>
using Frames = std::vector<Frame<T>>;

struct RotateTimeline : Timeline {
    int bone = 0;
    Frames<float> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct TranslateTimeline : Timeline {
    int bone = 0;
    Frames<Vec2> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct ScaleTimeline : Timeline {
    int bone = 0;
    Frames<Vec2> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct FlipTimeline : Timeline {
    int bone = 0;
    bool vertical = false;
    Frames<bool> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct ColorTimeline : Timeline {
    int slot = 0;
    Frames<Color4f> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct AttachmentTimeline : Timeline {
    int slot = 0;
    Frames<std::optional<std::string>> frames;  // none: nothing is shown
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct IkTimeline : Timeline {
    struct Value {
        float mix = 1;
        int bend = 1;
    };
    int ik = 0;
    Frames<Value> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

// Moves the vertices of a mesh while its slot shows it. A frame holds the run of coordinates that move.
struct DeformTimeline : Timeline {
    struct Value {
        size_t start = 0;
        std::vector<float> moves;
        float at(size_t i) const { return i < start || i - start >= moves.size() ? 0 : moves[i - start]; }
    };
    int slot = 0;
    const Attachment* attachment = nullptr;
    Frames<Value> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct DrawOrderTimeline : Timeline {
    struct Move {
        int slot = 0;
        int place = 0;
    };
    Frames<std::vector<Move>> frames;  // by slot; the free places take the other slots in order
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

struct EventTimeline : Timeline {
    Frames<SkeletonEvent> frames;
    void apply(Skeleton&, float last, float time, Fired*, float alpha) const override;
};

}  // namespace engine
