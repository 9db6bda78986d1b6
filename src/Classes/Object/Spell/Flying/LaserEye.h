#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A streak of light that starts at its spell's "x", "y" and "z" and sweeps the way its caster faces, until it meets
// its target or has flown for "duration" ms.
class LaserEye : public Fleeting<ControlSprite>, public BaseGameObject {
 public:
    static LaserEye* create(Node* layer, qd::GameSpell* spell) { return make<LaserEye>(layer, spell); }
    LaserEye(Node* layer, qd::GameSpell*);
    bool init() override;

    void setGamePosition(const qd::GamePosition&);
    void setShadow(Node* node) { shadow = takeAlong(node); }  // it stands in a layer already
    void fly();                                               // nothing without the caster's view

    qd::Id targetId = 0;

 private:
    void advance(float dt) override;

    Weak<Node> layer;
    Weak<Node> shadow;
    float speed = 0;
    float attackRange = 0;
};
