#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Falls straight down, explodes, and knocks back whom it hits.
class Meteor : public SpellObject {
 public:
    static Meteor* create(int skeletonId, qd::GameAction* step) { return make<Meteor>(skeletonId, step); }
    using SpellObject::SpellObject;

    void initData(qd::GameSpell*);
    void setWarningNode(Node* node) { takeAlong(node); }
    void setDestination(const qd::GamePosition&);  // after initData
    void run();
    void onAttack() override;

 private:
    void advance(float dt) override;
    void onFinished(const std::string&, int) override;

    float height = 0;
    float speed = 0;
    float radius = 0;
    std::string flyAnimation;
    std::string explosionAnimation;
    qd::GamePosition destination;
    bool landed = false;
};
