#pragma once

#include "Classes/Object/Spell/Control/ObjectControlManager.h"

// "count" straight dashes at the hero, of "time" seconds each. The caster keeps casting until the last is over.
class ClawDartManager : public ObjectControlManager {
 public:
    static ClawDartManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<ClawDartManager>(spell);
    }
    explicit ClawDartManager(qd::GameSpell*);

 protected:
    void initData(qd::GeneralGameObject& caster) override { updateDestinationPos(caster); }
    void drive(qd::GeneralGameObject& caster, float dt) override;
    void updateDestinationPos(qd::GeneralGameObject& caster);
    virtual const qd::GeneralGameObject* chooseTarget(const qd::GeneralGameObject& caster) const;
    // Whether the step would leave the ground or the window.
    virtual bool isToDestination(const qd::GeneralGameObject& caster, const qd::GamePosition& next) const;

 private:
    int dashesLeft;
    float dashTimer = 0;
    Vec2 direction;
};

// A partner's dashes go at the first enemy, and keep its whole box in sight.
class PartnerClawDartManager : public ClawDartManager {
 public:
    static PartnerClawDartManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<PartnerClawDartManager>(spell);
    }
    using ClawDartManager::ClawDartManager;

 private:
    const qd::GeneralGameObject* chooseTarget(const qd::GeneralGameObject& caster) const override;
    bool isToDestination(const qd::GeneralGameObject& caster, const qd::GamePosition& next) const override;
};

// Every "changePosTime" seconds the dashing stops for a flash, in which the caster jumps to a place near the hero.
class ViolinSoloManager : public ClawDartManager {
 public:
    static ViolinSoloManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<ViolinSoloManager>(spell);
    }
    using ClawDartManager::ClawDartManager;

 private:
    void drive(qd::GeneralGameObject& caster, float dt) override;
    void flash(const qd::GeneralGameObject& caster);
    void jumpNearHero(qd::GeneralGameObject& caster);

    float changeTimer = 0;
    bool changing = false;
};
