#include "Classes/Object/Shot/TraceObject.h"

#include <cmath>

TraceObjectConfig TraceObjectConfig::star(Vec2 startPoint, const std::string& streakTexture) {
    TraceObjectConfig config;
    config.turnSide = RandomInt(0, 1) ? 1 : -1;
    config.heading = config.turnSide == 1 ? RandomFloat(0, 80) : RandomFloat(100, 180);
    config.turnRate = RandomFloat(10, 20);
    config.startPoint = startPoint;
    config.streakTexture = streakTexture;
    return config;
}

TraceObject* TraceObject::create(qd::GeneralGameObject* target, qd::GameScene*, int skeletonId,
                                 const TraceObjectConfig& config, Node* layer) {
    auto* trace = make<TraceObject>(skeletonId, config, layer);
    trace->setTarget(target);
    return trace;
}

TraceObject* TraceObject::create(Node* target, qd::GameScene*, int skeletonId, const TraceObjectConfig& config,
                                 Node* layer) {
    auto* trace = make<TraceObject>(skeletonId, config, layer);
    trace->setTarget(target);
    return trace;
}

TraceObject::TraceObject(int skeletonId, const TraceObjectConfig& config, Node* layer)
    : SpellObject(skeletonId), config(config), layer(layer), speed(config.initialSpeed), heading(config.heading) {
    setGamePosition(groundUnder(config.startPoint));
    streak = addStreak(layer, config.streakFade, config.streakMinSegment, config.streakStroke, config.streakTexture, 1);
}

void TraceObject::fly() {
    if (getParent()) return;
    addTo(layer);
    previousGameBoxPosition = getGameBoxWorldPosition();
    start(animationName, true);
}

std::optional<Vec2> TraceObject::targetPoint() const {
    if (targetNode) return getParent()->toLocal(targetNode->toWorld({}));
    if (const auto fighter = qd::findObject<qd::GeneralGameObject>(targetId)) return pointOn(*fighter, 0.5f);
    return {};
}

void TraceObject::advance(float dt) {
    constexpr float longestFlight = 5;  // a target that runs may be missed for ever
    const std::optional<Vec2> target = targetPoint();
    if (!target || age > longestFlight) return destroy();
    previousGameBoxPosition = getGameBoxWorldPosition();
    const float radians = qd::degreesToRadians(heading);
    const Vec2 step = Vec2(std::cos(radians), std::sin(radians) * 0.8f) * (dt * speed);
    const Vec2 before = *target - getPosition();
    const Vec2 beyond = step - before;
    const bool hasCrossed = before.x * beyond.x > 0 && before.y * beyond.y > 0;
    const bool isThere = std::abs(beyond.x) < 10 && std::abs(beyond.y) < 10;
    if (homing && (hasCrossed || isThere)) return destroy();

    setGamePosition(groundUnder(getPosition() + step));
    if (streak) {
        streak->setPosition(getPosition());
        streak->setLocalZOrder(getLocalZOrder() - 1);
    }
    pointAlong(heading);
    accelerate(dt);
    steer(beyond, config.turnRate * dt);
}

void TraceObject::accelerate(float dt) {
    const float cruise = 0.7f * config.initialSpeed;
    if (age * 1000 <= config.phase1EndMs) {
        config.acceleration += config.phase1Jerk * dt;
        config.turnRate += config.phase1TurnAcceleration * dt;
        speed += config.acceleration * dt;
    } else if (age * 1000 <= config.phase2EndMs) {
        config.turnRate += config.turnAcceleration * dt;
    } else if (homing = true; speed > cruise) {
        speed = cruise;
    } else {
        config.acceleration = config.phase3Acceleration;
        speed += config.acceleration * dt;
        config.turnRate += config.turnAcceleration * dt * 1.6f;
    }
}

void TraceObject::steer(Vec2 fromTarget, float turnStep) {
    const float away = qd::radiansToDegrees(std::atan2(fromTarget.y, fromTarget.x));
    const bool turnsLeft = config.turnSide != -1;
    const float aim = turnsLeft ? away + 180 : away - 180;
    float left = turnsLeft ? aim - heading : heading - aim;
    if (away < 0 && (turnsLeft || heading < 0)) left += 360;
    if (homing && left < turnStep) headingLocked = true;
    heading = headingLocked ? aim : heading + turnStep * config.turnSide;
}
