#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Breaks out of the ground once and throws up all enemies in a rectangle round it. Its creator starts its animation.
class GroundTuberThorn : public OneShotObject {
 public:
    static GroundTuberThorn* create(int skeletonId, qd::GameSpell*);
    using OneShotObject::OneShotObject;

    void setDamageSize(float width, float depth);
    void onAttack() override;

 private:
    Size damageSize;
};
