#pragma once

#include "Classes/Object/Spell/Control/ObjectControlManager.h"

// The monster runs at its target and blows up within "distanceRadius" of it. Its view is hidden then, and also when the
// target is lost.
class BlewManager : public ObjectControlManager {
 public:
    static BlewManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) { return make<BlewManager>(spell); }
    using ObjectControlManager::ObjectControlManager;

 private:
    void drive(qd::GeneralGameObject& caster, float dt) override;
    void explode(const qd::GamePosition&);
    void vanish();
    void tidy() override;
};
