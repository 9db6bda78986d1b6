// Where summoned monsters and falling stones come down.
#pragma once

#include <vector>

#include "world/fighter/GeneralGameObject.h"

namespace qd {

enum ReferenceMode { POINT_AS_IT_IS = 0, POINT_FROM_TARGET = 1, POINT_FROM_OWNER = 2 };

// A point of the data, on the ground; without its target any point the player sees.
Point2D referencePoint(const Point2D& point, int mode, const GeneralGameObject& owner);

// So many of a named list of places, without repeats, or all.
std::vector<Point2D> drawPoints(unsigned posTmplId, size_t count);

// One after the other, the places of a regional attack; (0, 0) when there are no more.
class RandomRegionalAttackHelper {
 public:
    RandomRegionalAttackHelper(const GeneralGameObject& owner, const struct RandomRegionalAttackTemplate& tmpl);
    GamePosition getPos();

 private:
    const GeneralGameObject& owner;
    const int mode;
    std::vector<Point2D> points;
    size_t next = 0;
};

}  // namespace qd
