#include "engine/drawing/area.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

using Outline = Area::Outline;

// Positive to the right of a line.
float depthOf(Vec2 at, Vec2 from, Vec2 to) {
    return (to.y - from.y) * (at.x - from.x) - (to.x - from.x) * (at.y - from.y);
}

// What lies to the right of a line. Cuts are always measured from the corner that stays, so that an upright rectangle
// stays exactly one.
Outline rightOf(Outline outline, Vec2 from, Vec2 to) {
    if (std::ranges::all_of(outline, [&](Vec2 corner) { return depthOf(corner, from, to) >= 0; })) return outline;
    Outline rest;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 here = outline[i];
        const Vec2 next = outline[(i + 1) % outline.size()];
        const float depth = depthOf(here, from, to);
        const float nextDepth = depthOf(next, from, to);
        if (depth >= 0) rest.push_back(here);
        if (depth > 0 && nextDepth < 0) rest.push_back(here + (next - here) * (depth / (depth - nextDepth)));
        if (depth < 0 && nextDepth > 0) rest.push_back(next + (here - next) * (nextDepth / (nextDepth - depth)));
    }
    if (rest.size() < 3) rest.clear();
    return rest;
}

}  // namespace

Area::Outline Area::common(Outline one, const Outline& other) {
    if (one.size() < other.size()) return common(other, one);  // few cuts through many corners
    for (size_t i = 0; i < other.size() && !one.empty(); ++i)
        one = rightOf(std::move(one), other[i], other[(i + 1) % other.size()]);
    return one;
}

void Area::add(const Outline& outline) {
    Area fresh{{outline}};
    for (const Outline& part : parts) fresh.remove(part);
    std::ranges::move(fresh.parts, std::back_inserter(parts));
}

void Area::remove(const Outline& hole) {
    for (Outline& part : std::exchange(parts, {})) {
        for (size_t i = 0; i < hole.size() && !part.empty(); ++i) {
            const Vec2 from = hole[i];
            const Vec2 to = hole[(i + 1) % hole.size()];
            if (Outline beyond = rightOf(part, to, from); !beyond.empty()) parts.push_back(std::move(beyond));
            part = rightOf(std::move(part), from, to);
        }
    }
}

bool Area::contains(Vec2 point) const {
    return std::ranges::any_of(parts, [&](const Outline& part) {
        bool inside = true;
        for (size_t i = 0; i < part.size(); ++i)
            inside = inside && depthOf(point, part[i], part[(i + 1) % part.size()]) >= 0;
        return inside;
    });
}

Area Area::within(const Area& other) const {
    Area both;
    for (const Outline& part : parts) {
        for (const Outline& limit : other.parts) {
            if (Outline piece = common(part, limit); !piece.empty()) both.parts.push_back(std::move(piece));
        }
    }
    return both;
}

Area Area::everywhere() {
    constexpr float far = 1e5f;
    return {{{{-far, -far}, {-far, far}, {far, far}, {far, -far}}}};
}

}  // namespace engine
