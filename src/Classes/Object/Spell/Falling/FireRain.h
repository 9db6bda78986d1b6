#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// One drop of a rain of fire: falls at a slant onto a point and explodes there.
class FireRain : public SpellObject {
 public:
    static FireRain* create(int skeletonId, qd::GameAction* step) { return make<FireRain>(skeletonId, step); }
    using SpellObject::SpellObject;

    void setFlyAnimation(const std::string& name) { flyAnimation = name; }
    void setExplodeAnimation(const std::string& name) { explodeAnimation = name; }
    void setRadius(float);
    void setWarningNode(Node* node) { takeAlong(node); }
    void setPositionInfo(const qd::GamePosition& landing, float height, float angle, float speed);
    void run();
    void onAttack() override { cast.strike(cast.enemiesAround(groundUnder(landingPoint), radius)); }

 private:
    void onFinished(const std::string& animation, int) override;

    Vec2 landingPoint;
    float duration = 0;
    float radius = 0;
    std::string flyAnimation;
    std::string explodeAnimation;
    bool landed = false;
};
