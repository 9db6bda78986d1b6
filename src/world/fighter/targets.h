// What fighters ask about a target: is it still there, is it within reach, does it suit a mask.
#pragma once

#include <cmath>

#include "world/GameWorld.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

// Null for 0 and for one that is gone.
inline GeneralGameObject* findFighter(Id id) { return GameWorld::getInstance()->getGeneralGameObject(id); }

// In front of the fighter, or exactly where it stands.
inline bool isInFrontOf(const GeneralGameObject& fighter, const GamePosition& place, const Range2D& reach,
                        float nearest = 0) {
    const GamePosition& from = fighter.getGamePosition();
    if (place.x == from.x && place.z == from.z) return true;
    const float ahead = (place.x - from.x) * (fighter.getOrientation() == -1 ? -1 : 1);
    return ahead >= nearest && ahead <= reach.x && std::abs(place.z - from.z) <= reach.y;
}

inline bool suitsMask(const GeneralGameObject& asker, const GeneralGameObject& other, int mask) {
    return mask & (asker.checkTargetCamp(&other) ? TARGET_ALLY : TARGET_ENEMY);
}

// The same for two of one kind, which may be the same fighter.
inline bool suitsMaskOfOwnKind(const GeneralGameObject& asker, const GeneralGameObject& other, int mask) {
    if (!asker.checkTargetCamp(&other)) return mask & TARGET_ENEMY;
    return mask & (asker.getId() == other.getId() ? TARGET_SELF : TARGET_ALLIED_MONSTER | TARGET_ALLY);
}

}  // namespace qd
