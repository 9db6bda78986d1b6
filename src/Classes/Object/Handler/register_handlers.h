// The lists of handlers, one for each kind of view.
#pragma once

void registerEffectObjectHandlers();
void registerSpellObjectHandlers();
void registerEnemyHandlers();
void registerBossHandlers();
