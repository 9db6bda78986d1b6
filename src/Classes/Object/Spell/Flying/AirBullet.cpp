#include "Classes/Object/Spell/Flying/AirBullet.h"

#include <cmath>

AirBullet* AirBullet::create(qd::GameAction* step, qd::GameScene*, int skeletonId, const AirBulletConfig& config,
                             Node* layer) {
    return make<AirBullet>(step, skeletonId, config, layer);
}

AirBullet::AirBullet(qd::GameAction* step, int skeletonId, const AirBulletConfig& config, Node* layer)
    : SpellObject(skeletonId, step),
      config(config),
      layer(layer),
      speed(config.initialSpeed),
      heading(config.initialAngle) {
    setGamePosition(groundUnder(config.startPoint));
    streaks[0] = addStreak(layer, 0.1f, -3, 35, "bullet/bulletEffect2.png", 1);
    streaks[1] = addStreak(layer, 0.2f, -1, 15, "bullet/bullet_streak2.png", 2);
}

void AirBullet::setAnimationInfo(const std::string& flight, const std::string& explosion) {
    flightAnimation = flight;
    explosionAnimation = explosion;
}

void AirBullet::setRadius(float value) {
    radius = value;
    setReach(value);
}

float AirBullet::angleToTarget() const {
    const Vec2 way = groundOf(groundUnder(config.targetPoint - getPosition()));
    return qd::radiansToDegrees(std::atan2(way.y, way.x));
}

void AirBullet::fly() {
    if (getParent()) return;
    flying = true;
    addTo(layer);
    start(flightAnimation, true);
    turnDirection = heading < angleToTarget() ? 1 : -1;
}

bool AirBullet::isLost() const {
    constexpr float longestFlight = 10;
    BattleField* field = BattleField::running;
    if (!field || age > longestFlight) return true;
    const float left = field->landscape().getSceneLeftX();
    const float right = field->landscape().getSceneRightX();
    const float width = right - left;
    return getX() < left - width || getX() > right + width || std::abs(getY()) > width;
}

void AirBullet::advance(float dt) {
    if (!flying) return;
    const float radians = qd::degreesToRadians(heading);
    const Vec2 next = getPosition() + Vec2(std::cos(radians), std::sin(radians) * groundFactor) * (dt * speed);
    const Vec2 before = getPosition() - config.targetPoint;
    const Vec2 beyond = next - config.targetPoint;
    if (before.x * beyond.x < 0 && before.y * beyond.y < 0) {
        setGamePosition(groundUnder(config.targetPoint));
        return explosion();
    }
    setGamePosition(groundUnder(next));
    if (isLost()) return destroy();
    for (Streak* streak : streaks)
        if (streak) streak->setPosition(next);
    setOrientation(std::cos(radians) > 0 ? 1 : -1);
    pointAlong(heading);
    speed += dt * config.acceleration;
    if (!turnDirection) return;
    heading += dt * config.turnRate * turnDirection;
    if ((heading - angleToTarget()) * turnDirection < 0) return;
    heading = angleToTarget();
    turnDirection = 0;
}

void AirBullet::explosion() {
    flying = false;
    setRotation(0);
    if (warningNode) warningNode->removeFromParent();
    startOrEnd(explosionAnimation);
}

void AirBullet::onAttack() { cast.actOn(cast.enemiesAround(groundUnder(config.targetPoint), radius)); }

void AirBullet::onFinished(const std::string& animation, int) {
    if (!flying && animation == explosionAnimation) destroy();
}
