// Shared small types of the battle. Game space: x along the ground, y height, z depth.
#pragma once

#include "base/math.h"
#include "core/event.h"     // Id
#include "core/geometry.h"  // GamePosition, Point2D

namespace qd {

// Two ends of a range, or a box on the ground (width, depth).
struct Range2D {
    float x = 0;
    float y = 0;
    bool operator==(const Range2D&) const = default;
};

using GameOrientation = int;  // 1 faces right, -1 left

enum InstanceState { INSTANCE_CREATED, INSTANCE_RUNNING, INSTANCE_WON, INSTANCE_LOST };

// What getInstanceLogicType() of a run says.
enum RunKind { RUN_DEFENCE, RUN_GUN, RUN_RACE, RUN_BONUS, RUN_GUIDE, RUN_ORDINARY, RUN_MATCH };

// What a spell, an effect or a fighter aims at, seen from the asker; values combine.
enum TargetMask { TARGET_ENEMY = 1, TARGET_ALLIED_MONSTER = 2, TARGET_SELF = 4, TARGET_ALLY = 8 };

}  // namespace qd
