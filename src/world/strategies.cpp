#include "world/strategies.h"

#include "world/GameInstance.h"
#include "world/GeneralGameObject.h"
#include "world/events.h"

namespace qd {

void InstanceLogic::onWinHandle(GameInstance* instance) const { emit(*instance, ev::onWinHandleEvent, *instance); }

void InstanceLogic::onFailHandle(GameInstance* instance) const { emit(*instance, ev::onFailHandleEvent, *instance); }

bool SpellLogic::canCastTo(const GeneralGameObject* target, const GameSpell*) const {
    return target && target->isActive();
}

bool EffectLogic::canCastTo(const GeneralGameObject* host, const GameEffect*) const { return host && host->isActive(); }

}  // namespace qd
