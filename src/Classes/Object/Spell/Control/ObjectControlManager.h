#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Drives a move that lasts, frame by frame, for a monster or a partner. A handler creates it, adds it to the fighters'
// layer and runs it. It ends by itself, with its caster, or when "ObjectControlManagerStop" names the caster.
class ObjectControlManager : public SpellNode {
 public:
    explicit ObjectControlManager(qd::GameSpell*);

    virtual void run();

 protected:
    virtual void initData(qd::GeneralGameObject& caster) {}
    virtual void drive(qd::GeneralGameObject& caster, float dt) {}
    void advance(float dt) override;
    void tidy() override;

    void setKeepCasting(bool on);  // taken back at its end
    // Every "damageInterval" seconds the spell acts on the enemies within "attackWidth" by "attackLength".
    void attackTarget(const qd::GamePosition& around, float dt);

    const qd::Id casterId;
    std::optional<float> lifetime;  // "time", if that is a real number

 private:
    float damageTimer = 0;
    bool keepsCasting = false;
};

// A partner's manager has no lifetime.
class PartnerControlManager : public ObjectControlManager {
 public:
    explicit PartnerControlManager(qd::GameSpell* spell) : ObjectControlManager(spell) { lifetime.reset(); }
};
