#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Spins out and back along the action that its thrower gives it, and every "damageInterval" ms hurts what is under it:
// its target, or without one every enemy.
class CyclotronScallion : public SpellObject {
 public:
    static CyclotronScallion* create(int skeletonId, Action flight, Node* layer, qd::GameSpell*);
    CyclotronScallion(int skeletonId, Action flight, Node* layer, qd::GameSpell*);

    void setGamePosition(const qd::GamePosition&) override;
    void setShadow(Node* node) { shadow = takeAlong(node); }  // it stands in a layer already
    void fly();                                               // nothing without the caster's view

    std::string animation = "stand";
    qd::Id targetId = 0;

 private:
    void advance(float dt) override;

    Action flight;
    Weak<Node> layer;
    float sinceStrike = 0;  // ms
};
