#pragma once

#include "Classes/Object/Spell/Control/ObjectControlManager.h"

// The caster spins from one side of the window to the other and back, each time to another depth.
class HugeBladeCyclotronManager : public ObjectControlManager {
 public:
    static HugeBladeCyclotronManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<HugeBladeCyclotronManager>(spell);
    }
    using ObjectControlManager::ObjectControlManager;

 private:
    void initData(qd::GeneralGameObject& caster) override { updateDestinationPos(caster); }
    void drive(qd::GeneralGameObject& caster, float dt) override;
    void updateDestinationPos(qd::GeneralGameObject& caster);

    Vec2 direction;
    float destinationX = 0;
};

// The same until it is stopped.
class HugeBladeCyclotronPartnerManager : public HugeBladeCyclotronManager {
 public:
    static HugeBladeCyclotronPartnerManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<HugeBladeCyclotronPartnerManager>(spell);
    }
    explicit HugeBladeCyclotronPartnerManager(qd::GameSpell* spell) : HugeBladeCyclotronManager(spell) {
        lifetime.reset();
    }
};
