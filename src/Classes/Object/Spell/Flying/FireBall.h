#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Rolls along the ground from one point to another, and burns all enemies near it at each interval.
class FireBall : public SpellObject {
 public:
    static FireBall* create(int skeletonId, const std::string& animation, qd::GameSpell*);
    using SpellObject::SpellObject;

    void setPositionInfo(const qd::GamePosition& start, const qd::GamePosition& end);
    void setAttackInfo(float radius, float interval);
    void setSpeed(float value) { speed = value; }
    void run();

 private:
    void advance(float dt) override;

    float attackRadius = 300;
    float attackInterval = 0.1f;
    float sinceAttack = 0;
    float speed = 0;
    Vec2 endPoint;
};

// Sends three fireballs across a rectangle of the ground, one through each third of its depth, in an order drawn by
// lot. With a warning, the ground ahead of a ball is marked for a second before it comes there.
class ThreeFireball : public SpellNode {
 public:
    static ThreeFireball* create(int skeletonId, const std::string& animation, qd::GameSpell*, Node* layer);
    using SpellNode::SpellNode;

    void setRectAndOrientation(const Rect& ground, qd::GameOrientation);
    void setFireBallResource(int skeletonId, const std::string& animation);
    void setFireBallInfo(float attackRadius, float attackInterval, float speed);
    void setInterval(float seconds) { interval = seconds; }
    void setWarning(int id, const std::string& name) { warning = {id, name}; }
    void run();
    int getRandomIndex();  // a lane that is still free, from 1

 private:
    void warnAlong(float depth, float begin, float notice);
    void launch(float depth);

    Weak<Node> layer;
    std::vector<int> lanes{1, 2, 3};
    Rect ground;
    qd::GameOrientation orientation = -1;
    int skeletonId = 0;
    std::string animation;
    float attackRadius = 300;
    float attackInterval = 0.1f;
    float speed = 0;
    float interval = 0;
    std::pair<int, std::string> warning;  // its skeleton, or 0, and animation
};
