// One function for each family of rules, and one for all. Call it before the first stage.
#pragma once

namespace qd {

void registerInstanceLogics();
void registerBattleEntranceLogics();
void registerActivityEntrances();
void registerRaidEntrance();
void registerSurvivalEntrance();
void registerSpecialModes();
void registerGunModes();
void registerRacingMode();
void registerTryOuts();
void registerConditionLogics();
void registerStarEvaluations();
void registerSceneLogics();
void registerSectionEventLogics();
void registerTriggerEventLogics();

void registerMonsterLogics();
void registerPartnerLogics();
void registerBulletLogics();
void registerBulletMakeLogics();

void registerAttributeEffects();
void registerPeriodicEffects();
void registerStateEffects();
void registerShieldEffects();
void registerMoveEffects();
void registerReactionEffects();
void registerHealingEffects();
void registerAuraEffects();
void registerSummonEffects();
void registerBossEffects();
void registerStrikeSpells();
void registerAreaSpells();
void registerEffectSpells();
void registerSummonSpells();
void registerVanishingSpells();
void registerForcedMoves();
void registerThrownMoves();
void registerFeatureRules();
void registerItemLogics();

void registerAllRules();

}  // namespace qd
