#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A boss's dance: behind a shield it can't be hurt, grows ever stronger, and hits every enemy with each beat. The dance
// ends, and the boss is stunned, when its four dancers are dead.
class AllCityHotDance : public SpellNode {
 public:
    static AllCityHotDance* create(qd::GameSpell* spell, AnimationObject* /*boss*/) {
        return make<AllCityHotDance>(spell);
    }
    explicit AllCityHotDance(qd::GameSpell*);

    void run();

 private:
    void callDancers(const qd::GeneralGameObject& boss);
    void raiseShield(qd::GeneralGameObject& boss);
    void markReach(const qd::GeneralGameObject& boss);
    void sendWave(const qd::GamePosition&, bool hits);
    void advance(float dt) override;
    void tidy() override;

    const qd::Id bossId;
    Weak<SpellObject> shield;
    Weak<SpellObject> reach;
    std::vector<qd::Id> dancers;
    std::vector<qd::Id> bossEffects;
    float sinceBeat = 0;  // ms
};
