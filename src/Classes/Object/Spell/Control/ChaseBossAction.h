#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// The pursuer of a lost chase: it lands, pulls the hero in and throws it away. Then it stands, and tells the instance
// "chaseHandleFinish".
class ChaseBossAction : public SpellObject {
 public:
    static ChaseBossAction* create(int skeletonId) { return make<ChaseBossAction>(skeletonId); }
    explicit ChaseBossAction(int skeletonId);

    void run() { play("chaseAttack"); }
    void pullTarget();
    void throwTarget();
    void standAndReport();

    qd::Id targetId = 0;

 private:
    float landingX(const qd::GeneralGameObject& target) const;
};
