#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Angles are degrees on the ground; the two points are on the screen.
struct AirBulletConfig {
    float initialSpeed = 1000;
    float acceleration = 2000;
    float turnRate = 300;
    float initialAngle = 0;
    Vec2 startPoint;
    Vec2 targetPoint;
};

// Starts off sideways, curves round to a point while it speeds up, and explodes there. One that misses flies out of
// sight.
class AirBullet : public SpellObject {
 public:
    static AirBullet* create(qd::GameAction*, qd::GameScene*, int skeletonId, const AirBulletConfig&, Node* layer);
    AirBullet(qd::GameAction*, int skeletonId, const AirBulletConfig&, Node* layer);

    void setAnimationInfo(const std::string& flight, const std::string& explosion);
    void setRadius(float);
    void setWarningNode(Node* node) { warningNode = takeAlong(node); }  // shown until the explosion
    void fly();
    void explosion();
    void onAttack() override;

 private:
    void advance(float dt) override;
    void onFinished(const std::string& animation, int) override;
    float angleToTarget() const;
    bool isLost() const;

    AirBulletConfig config;
    Weak<Node> layer;
    Weak<Node> warningNode;
    Weak<Streak> streaks[2];
    std::string flightAnimation;
    std::string explosionAnimation;
    float radius = 0;
    float speed;
    float heading;
    int turnDirection = 1;  // 0 once it points at the target
    bool flying = false;
};
