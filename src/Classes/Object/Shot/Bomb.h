#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Flies along the action that its thrower gives it and explodes where it lands. A plain one hurts nobody.
class Bomb : public SpellObject {
 public:
    static Bomb* create(int bombId, int skeletonId, Action flight, Node* layer);
    Bomb(int bombId, int skeletonId, Action flight, Node* layer, Cast = {});

    void fly();  // without a flight it explodes where it is
    void explosion();
    void onAttack() override;           // the spell acts where the thrower has noted this bomb (rules/fighting/bombs.h)
    virtual float blastRadius() const;  // as the spell's rule has it

    std::string flyAnimation = "stand";
    std::string explosionAnimation = "explosion";

 protected:
    virtual void land() { explosion(); }
    void onFinished(const std::string& animation, int) override;

 private:
    int bombId;
    Action flight;
    Weak<Node> layer;
    bool thrown = false;
};

class SpellBomb : public Bomb {
 public:
    static SpellBomb* create(int bombId, int skeletonId, Action flight, Node* layer, qd::GameSpell*);
    using Bomb::Bomb;
};

// May lie for "explosionDelay" seconds first, while its effect "controlEffectId" draws the enemies in.
class MagneticBomb : public Bomb {
 public:
    static MagneticBomb* create(int bombId, int skeletonId, Action flight, Node* layer, qd::GameAction*);
    using Bomb::Bomb;
    float blastRadius() const override { return cast.number("outterRange"); }

 private:
    void land() override;
};

// May leave an acid fog behind.
class ScallionBomb : public Bomb {
 public:
    static ScallionBomb* create(int bombId, int skeletonId, Action flight, Node* layer, qd::GameAction*);
    using Bomb::Bomb;

 private:
    void onFinished(const std::string& animation, int loopCount) override;
};

// Lies where it is put; its blast lifts the monsters that survive it. Its creator starts its animation.
class FloatAttackBomb : public OneShotObject {
 public:
    static FloatAttackBomb* create(int skeletonId, qd::GameAction*);
    using OneShotObject::OneShotObject;

    void setRadius(float);
    void onAttack() override;

 private:
    float radius = 0;
};

namespace qd {

class FloatActionAttack : public ActionAttack {
 public:
    using ActionAttack::ActionAttack;
    void damageTarget() override;
};

}  // namespace qd
