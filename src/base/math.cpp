/*
 * Holds the longer calculations of the geometry types.
 */
#include "base/math.h"

#include <cmath>

namespace base {

float Vec2::length() const { return std::hypot(x, y); }

bool Rect::contains(Vec2 point) const {
    return point.x >= x && point.x <= x + width && point.y >= y && point.y <= y + height;
}

bool Rect::intersects(const Rect& other) const {
    // Rectangles that only touch do intersect.
    return x <= other.x + other.width && other.x <= x + width && y <= other.y + other.height && other.y <= y + height;
}

Transform Transform::inverse() const {
    const float determinant = a * d - b * c;
    if (determinant == 0) return {};
    const float k = 1 / determinant;
    // The offset is turned back too: scale 2 with x = 6 has determinant 4 and gives scale 0.5 with
    // x = -3.
    return {d * k, -b * k, -c * k, a * k, (c * y - d * x) * k, (b * x - a * y) * k};
}

}  // namespace base
