#include "Classes/Object/Handler/register_handlers.h"

#include "Classes/Object/Handler/AnimationLogicManager.h"

void registerAnimationHandlers() {
    registerEffectObjectHandlers();
    registerSpellObjectHandlers();
    registerEnemyHandlers();
    registerBossHandlers();
}
