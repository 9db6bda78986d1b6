#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Floats from its caster's gun after a target for "duration" ms. At each cue its spell acts where it is.
class ElectricBolt : public SpellObject {
 public:
    static ElectricBolt* create(int skeletonId, Node* layer, qd::GameSpell*);
    ElectricBolt(int skeletonId, Node* layer, qd::GameSpell*);

    void setGamePosition(const qd::GamePosition&) override;
    void fly();  // nothing without the caster's view
    void onAttack() override { cast.actAt(getGamePosition3D()); }

    qd::Id targetId = 0;

 private:
    void advance(float dt) override;

    Weak<Node> layer;
    float speed;
};
