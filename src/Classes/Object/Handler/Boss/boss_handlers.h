// The families of the bosses' moves. A boss may use those of the creatures too.
#pragma once

#include "Classes/Object/Enemy/EnemyBoss.h"
#include "Classes/Object/Handler/Enemy/EnemyCaster.h"
#include "Classes/Object/Handler/shared_moves.h"

using BossTable = HandlerTable<EnemyBoss>;

void registerBossLeaps(BossTable&);
void registerBossBlows(BossTable&);
void registerBossThrows(BossTable&);
void registerBossElements(BossTable&);
void registerBossBlades(BossTable&);
void registerBossLightning(BossTable&);
void registerBossFrogMoves(BossTable&);
void registerBossShadows(BossTable&);
void registerBossShowpieces(BossTable&);

// Ends a loop that lasts for as long as what the move has launched.
inline const auto waitForSkill = loopWhile(&Enemy::isSkillLooping);
