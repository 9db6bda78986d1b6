/*
 * Strikes the enemies in a rectangle round the object one by one, and emits a floatSky event for
 * each after its hit. setDamageSize() has to come before the attack cue.
 */
#include "Classes/Object/Spell/Ground/GroundTuberThorn.h"

#include "Classes/Scene/Battle/battle_events.h"

GroundTuberThorn* GroundTuberThorn::create(int skeletonId, qd::GameSpell* spell) {
    return make<GroundTuberThorn>(skeletonId, spell);
}

void GroundTuberThorn::setDamageSize(float width, float depth) {
    damageSize = {width, depth};
    setReach({0, 0, width, depth});
}

void GroundTuberThorn::onAttack() {
    for (const auto& enemy : cast.enemiesIn(rectAround(getGamePosition3D(), damageSize.width, damageSize.height))) {
        cast.strike({enemy});
        emit(*enemy, ev::floatSky, enemy->getId());
    }
}
