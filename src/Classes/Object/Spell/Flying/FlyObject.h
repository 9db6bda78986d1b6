#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Flies straight over the ground until it meets an enemy, leaves the ground or has flown for "duration" ms.
class FlyObject : public SpellObject {
 public:
    static FlyObject* create(int skeletonId, Node* layer, qd::GameSpell*);
    FlyObject(int skeletonId, Node* layer, qd::GameSpell*);

    void setGamePosition(const qd::GamePosition&) override;
    void run();

    Vec2 direction;  // on the ground, of length 1

 private:
    void advance(float dt) override;

    Weak<Node> layer;
    float speed;
    float attackRange;
};
