#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Speeds are units of the layer a second, angles degrees counter-clockwise from its x axis.
struct TraceObjectConfig {
    float initialSpeed = 2200;
    float heading = 0;
    float acceleration = 0;
    float turnRate = 0;
    float spareSpeed = 30000;
    int spareValue = 0;
    int turnSide = 1;  // 1: the heading grows
    Vec2 startPoint;
    std::string streakTexture;  // empty: no trail
    float streakFade = 0.7f;
    float streakMinSegment = 7;
    float streakStroke = 14;
    int phase1EndMs = 200;  // it bursts out and brakes,
    int phase2EndMs = 230;  // swings round, and then homes in
    int phase1Jerk = -50000;
    int phase3Acceleration = 7500;
    int phase1TurnAcceleration = 0;
    int turnAcceleration = 9000;

    // Upwards, to a side drawn by lot.
    static TraceObjectConfig star(Vec2 startPoint, const std::string& streakTexture);
};

// A star that swings out, homes in on a fighter or a node, and is gone when it gets there. It is only to be seen.
class TraceObject : public SpellObject {
 public:
    static TraceObject* create(qd::GeneralGameObject* target, qd::GameScene*, int skeletonId, const TraceObjectConfig&,
                               Node* layer);
    static TraceObject* create(Node* target, qd::GameScene*, int skeletonId, const TraceObjectConfig&, Node* layer);
    TraceObject(int skeletonId, const TraceObjectConfig&, Node* layer);

    void setTarget(qd::GeneralGameObject* fighter) { targetId = fighter ? fighter->getId() : 0; }
    void setTarget(Node* node) { targetNode = node; }
    void setAnimationInfo(const std::string& name) { animationName = name; }
    void fly();

 private:
    void advance(float dt) override;
    std::optional<Vec2> targetPoint() const;
    void accelerate(float dt);
    void steer(Vec2 fromTarget, float turnStep);

    TraceObjectConfig config;
    Weak<Node> layer;
    Weak<Streak> streak;
    qd::Id targetId = 0;
    Weak<Node> targetNode;
    std::string animationName;
    float speed;
    float heading;  // never wrapped
    bool homing = false;
    bool headingLocked = false;
};
