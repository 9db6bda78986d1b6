#include "rules/registration.h"

namespace qd {

void registerAllRules() {
    static const bool once = [] {
        registerInstanceLogics();
        registerBattleEntranceLogics();
        registerActivityEntrances();
        registerRaidEntrance();
        registerSurvivalEntrance();
        registerSpecialModes();
        registerGunModes();
        registerRacingMode();
        registerTryOuts();
        registerConditionLogics();
        registerStarEvaluations();
        registerSceneLogics();
        registerSectionEventLogics();
        registerTriggerEventLogics();
        registerMonsterLogics();
        registerPartnerLogics();
        registerBulletLogics();
        registerBulletMakeLogics();
        registerAttributeEffects();
        registerPeriodicEffects();
        registerStateEffects();
        registerShieldEffects();
        registerMoveEffects();
        registerReactionEffects();
        registerHealingEffects();
        registerAuraEffects();
        registerSummonEffects();
        registerBossEffects();
        registerStrikeSpells();
        registerAreaSpells();
        registerEffectSpells();
        registerSummonSpells();
        registerVanishingSpells();
        registerForcedMoves();
        registerThrownMoves();
        registerFeatureRules();
        registerItemLogics();
        return true;
    }();
    (void)once;
}

}  // namespace qd
