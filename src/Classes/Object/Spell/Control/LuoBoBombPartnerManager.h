#pragma once

#include "Classes/Object/Spell/Control/ObjectControlManager.h"

// Plants a monster of the partner's own camp that taunts the enemies round it. After "duration" seconds it bursts, and
// the spell acts round the place where the partner stood.
class LuoBoBombPartnerManager : public PartnerControlManager {
 public:
    static LuoBoBombPartnerManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<LuoBoBombPartnerManager>(spell);
    }
    using PartnerControlManager::PartnerControlManager;

 private:
    void initData(qd::GeneralGameObject& caster) override;
    void advance(float) override;  // also without the partner
    void tidy() override;

    qd::GamePosition centre;
    qd::Id bombMonster = 0;
};
