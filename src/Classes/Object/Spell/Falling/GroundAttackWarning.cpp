#include "Classes/Object/Spell/Falling/GroundAttackWarning.h"

#include "Classes/Scene/Battle/battle_events.h"

GroundAttackWarning::GroundAttackWarning(int skeletonId) : SpellObject(skeletonId) {
    listen(listeners, ev::groundAttackWarningStop, [this](qd::Id& id) {
        if (id == ownerId) destroy();
    });
}

void GroundAttackWarning::advance(float) {
    const qd::GeneralGameObject* owner = activeFighter(ownerId);
    owner ? setGamePosition(owner->getGamePosition()) : destroy();
}
