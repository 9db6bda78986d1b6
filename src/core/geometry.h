#pragma once
#include <vector>

namespace qd {

// A point of a plane: a screen, a map, or the ground seen from above.
struct Point2D {
    float x = 0;
    float y = 0;

    bool operator==(const Point2D&) const = default;
};

// A place in game space: x along the ground, y the height above it, z the depth.
struct GamePosition {
    float x = 0;
    float y = 0;
    float z = 0;

    bool operator==(const GamePosition&) const = default;
};

float degreesToRadians(float degrees);
float radiansToDegrees(float radians);

// Depth is drawn shortened, height is not: the ground is seen from 20 degrees above.
inline constexpr float groundFactor = 0.34202012f;

// A screen point as a point of the ground.
Point2D ConvertFromWorldSpaceToGameSpace(const Point2D& point);

// Whether two stretches of one line share a point, ends in either order; from and to get the shared part.
bool isOneDimensionSegmentOverlap(float a1, float a2, float b1, float b2, float* from = nullptr, float* to = nullptr);

// Whether two points are nearer than the distance; for a list, whether any of its points is.
// Places in game space are compared on the ground.
bool checkPoint(const Point2D& point, const Point2D& other, float distance);
bool checkPoint(const Point2D& point, const std::vector<Point2D>& others, float distance);
bool checkPoint(const GamePosition& position, const GamePosition& other, float distance);
bool checkPoint(const GamePosition& position, const std::vector<GamePosition>& others, float distance);

// Whether a point lies in the band around the line from a to b, the width measured along y (z on the ground).
bool checkPointInFourSides(const Point2D& a, const Point2D& b, const Point2D& point, float width);
bool checkPointInFourSides(const GamePosition& a, const GamePosition& b, const GamePosition& position, float width);

}  // namespace qd
