// The lists of handlers, one for each kind of view.
#pragma once

void registerAvatarHandlers();
void registerAvatarSkills();
void registerPartnerHandlers();
void registerEffectObjectHandlers();
void registerSpellObjectHandlers();
void registerEnemyHandlers();
void registerBossHandlers();
