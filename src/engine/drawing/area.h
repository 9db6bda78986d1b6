#pragma once

#include <vector>

#include "base/math.h"

namespace engine {
using namespace base;

// A part of the plane, as convex outlines that don't overlap. They run clockwise, with y up.
struct Area {
    using Outline = std::vector<Vec2>;
    std::vector<Outline> parts;

    void add(const Outline&);
    void remove(const Outline&);
    bool contains(Vec2) const;
    Area within(const Area&) const;

    // What lies within both.
    static Outline common(Outline, const Outline&);
    static Area everywhere();
};

}  // namespace engine
