#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A cloud that drifts after the hero, taking aim anew now and then. At its touch the hero is slowed and poisoned, and
// it is spent.
class AcidFog : public SpellObject {
 public:
    // On the field at once. Null outside a battle, and when the spell names no skeleton for it.
    static AcidFog* create(qd::GameAction*, const qd::GamePosition&);
    AcidFog(int skeletonId, qd::GameAction*);

    void setGamePosition(const qd::GamePosition&) override;
    void fly();

 private:
    void advance(float dt) override;
    void poison(qd::GeneralGameObject& hero);

    qd::Id avatarId;
    float lifetime;
    float retargetInterval;
    float speed;
    float touchRange;
    float sinceRetarget = 0;
    Vec2 direction;  // none until its first aim
};
