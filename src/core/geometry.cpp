/*
 * Small helpers for angles, distances and overlaps on a plane. The versions for game positions
 * drop the height and pass the ground point to the versions for Point2D, so both follow the same
 * rules.
 */
#include "core/geometry.h"

#include <algorithm>

namespace qd {
namespace {

Point2D ground(const GamePosition& position) { return {position.x, position.z}; }

}  // namespace

float degreesToRadians(float degrees) { return degrees * 0.017453292f; }
float radiansToDegrees(float radians) { return radians * 57.29578f; }

// Undoes the shortening of the depth: a y of 34.2 on the screen is about 100 on the ground.
Point2D ConvertFromWorldSpaceToGameSpace(const Point2D& point) { return {point.x, point.y / groundFactor}; }

bool isOneDimensionSegmentOverlap(float a1, float a2, float b1, float b2, float* from, float* to) {
    const float start = std::max(std::min(a1, a2), std::min(b1, b2));
    const float end = std::min(std::max(a1, a2), std::max(b1, b2));
    // Stretches that only touch do overlap: 0 to 5 and 9 to 5 share 5 to 5. Without an overlap,
    // from and to keep their old values.
    if (start > end) return false;
    if (from) *from = start;
    if (to) *to = end;
    return true;
}

bool checkPoint(const Point2D& point, const Point2D& other, float distance) {
    const float dx = point.x - other.x;
    const float dy = point.y - other.y;
    // Comparing squares saves the root. A point exactly at the distance is not near, so a distance
    // of 0 matches nothing.
    return dx * dx + dy * dy < distance * distance;
}

bool checkPoint(const Point2D& point, const std::vector<Point2D>& others, float distance) {
    return std::ranges::any_of(others, [&](const Point2D& other) { return checkPoint(point, other, distance); });
}

bool checkPoint(const GamePosition& position, const GamePosition& other, float distance) {
    return checkPoint(ground(position), ground(other), distance);
}

bool checkPoint(const GamePosition& position, const std::vector<GamePosition>& others, float distance) {
    return std::ranges::any_of(others,
                               [&](const GamePosition& other) { return checkPoint(position, other, distance); });
}

bool checkPointInFourSides(const Point2D& a, const Point2D& b, const Point2D& point, float width) {
    // Two equal ends have no direction, so the band becomes a circle with the width as its
    // diameter.
    if (a == b) return checkPoint(a, point, width * 0.5f);
    const float half = width * 0.5f;
    if (a.x == b.x) return std::min(a.y, b.y) - half < point.y && point.y < std::max(a.y, b.y) + half;

    // Ordered by x, so that the range test below holds whichever end came first.
    const auto& [left, right] = a.x < b.x ? std::pair(a, b) : std::pair(b, a);
    const float slope = (right.y - left.y) / (right.x - left.x);
    const float rise = slope * (point.x - left.x);
    // From (0, 0) to (10, 10) with width 4, the rise at x = 5 is 5, so y may be 3 to 7, edges
    // included.
    return left.x <= point.x && point.x <= right.x &&  //
           left.y - half + rise <= point.y && point.y <= left.y + half + rise;
}

bool checkPointInFourSides(const GamePosition& a, const GamePosition& b, const GamePosition& position, float width) {
    return checkPointInFourSides(ground(a), ground(b), ground(position), width);
}

}  // namespace qd
