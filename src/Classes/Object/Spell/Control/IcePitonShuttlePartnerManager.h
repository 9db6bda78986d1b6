#pragma once

#include <unordered_map>

#include "Classes/Object/Spell/Control/ObjectControlManager.h"

// The partner slides ahead as far as an edge. Whom it passes over is hit and slowed.
class IcePitonShuttlePartnerManager : public PartnerControlManager {
 public:
    static IcePitonShuttlePartnerManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<IcePitonShuttlePartnerManager>(spell);
    }
    using PartnerControlManager::PartnerControlManager;

    void setEdgeX(float x) { edgeX = x; }  // before run()
    // One that stays under it is hit once: it must have been outside for "attackInterval" seconds.
    bool canAttack(qd::Id, float time);

 private:
    void initData(qd::GeneralGameObject& caster) override;
    void drive(qd::GeneralGameObject& caster, float dt) override;

    qd::GameOrientation orientation = -1;
    float edgeX = 0;
    std::unordered_map<qd::Id, float> lastHit;
};
