// Effects that play once. Their creator places them, starts an animation and adds them to a layer.
#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// At each cue "onAttack" its spell hits every enemy within the radius.
class SimpleAnimationObject : public OneShotObject {
 public:
    static SimpleAnimationObject* create(int skeletonId, qd::GameSpell*);
    using OneShotObject::OneShotObject;

    void setRadius(float);
    void onAttack() override;

    // --- Kept for other callers ---
    // Only the end of this animation removes it; at first that of any does.
    void setRemoveAfterThisAnimation(const std::string& name) { removeAfterAnimation = name; }

 protected:
    void onFinished(const std::string& animation, int) override;
    qd::Fighters enemiesInReach() const { return cast.enemiesAround(getGamePosition3D(), radius); }

 private:
    std::string removeAfterAnimation;
    float radius = 150;
};

// The same with one step of a spell, whose variable "effectRatio" sets how hard it hits.
class ActionAnimationObject : public SimpleAnimationObject {
 public:
    static ActionAnimationObject* create(int skeletonId, qd::GameAction*);
    using SimpleAnimationObject::SimpleAnimationObject;
    void onAttack() override;
};

// Only to be seen.
class BlewAnimationObject : public OneShotObject {
 public:
    static BlewAnimationObject* create(int skeletonId, qd::GameSpell* spell = nullptr) {
        return make<BlewAnimationObject>(skeletonId, spell);
    }
    using OneShotObject::OneShotObject;
};
