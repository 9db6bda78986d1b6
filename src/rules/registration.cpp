#include "rules/registration.h"

namespace qd {

void registerAllRules() {
    static const bool once = [] {
        registerInstanceLogics();
        registerConditionLogics();
        registerSceneLogics();
        registerSectionEventLogics();
        registerTriggerEventLogics();
        registerMonsterLogics();
        registerPartnerLogics();
        registerBulletLogics();
        registerBulletMakeLogics();
        registerAttributeEffects();
        registerPeriodicEffects();
        registerStrikeSpells();
        registerForcedMoves();
        registerThrownMoves();
        registerFeatureRules();
        registerItemLogics();
        return true;
    }();
    (void)once;
}

}  // namespace qd
