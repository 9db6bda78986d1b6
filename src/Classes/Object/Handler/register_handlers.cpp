#include "Classes/Object/Handler/register_handlers.h"

#include "Classes/Object/Handler/AnimationLogicManager.h"

void registerAnimationHandlers() {
    registerAvatarHandlers();
    registerAvatarSkills();
    registerPartnerHandlers();
    registerEffectObjectHandlers();
    registerSpellObjectHandlers();
    registerEnemyHandlers();
    registerBossHandlers();
}
