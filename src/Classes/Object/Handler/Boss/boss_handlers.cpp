#include "Classes/Object/Handler/Boss/boss_handlers.h"

#include "Classes/Object/Handler/register_handlers.h"

void registerBossHandlers() {
    BossTable boss;
    registerBossLeaps(boss);
    registerBossBlows(boss);
    registerBossThrows(boss);
    registerBossElements(boss);
    registerBossBlades(boss);
    registerBossLightning(boss);
    registerBossFrogMoves(boss);
    registerBossShadows(boss);
    registerBossShowpieces(boss);
}
