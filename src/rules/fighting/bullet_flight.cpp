// How bullets fly and what they hit.
#include <cmath>
#include <vector>

#include "Classes/Template/WeaponTemplate.h"
#include "rules/registration.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/BattleActionManager.h"
#include "world/combat/GameBullet.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

namespace {

struct Step {
    float x, z;
    bool isTiny() const { return std::abs(x) <= 0.0001f && std::abs(z) <= 0.0001f; }
};

Step stepOf(const GameBullet& bullet, uint64_t ms) {
    const Point2D& velocity = bullet.getVelocity();
    return {velocity.x * ms / 1000 * bullet.getOrientation(), velocity.y * ms / 1000};
}

GamePosition after(const GameBullet& bullet, const Step& step) {
    const GamePosition& at = bullet.getGamePosition();
    return {at.x + step.x, at.y, at.z + step.z};
}

void move(GameBullet& bullet, const GamePosition& to, const Step& step) {
    bullet.setGamePosition(to);
    emit(bullet, ev::BulletPosChanged, {bullet.getId(), to, step.x, step.z});
}

bool penetrates(const GameBullet& bullet) { return bullet.getShootSection() && bullet.getShootSection()->penetrate; }

void hit(GameBullet& bullet, GeneralGameObject& target) {
    const auto& weapon = *bullet.getWeapon()->getTemplate();
    auto* attack = new BulletAttack(&bullet, &target);
    attack->setHitEffect(weapon.hitResId, weapon.hitAction);
    attack->setPlayEffect(true);
    attack->setEffectRatio(1);
    BattleActionManager::getInstance()->addAction(attack);
}

std::vector<Ref<GeneralGameObject>> touched(const GameBullet& bullet) {
    return bullet.getScene()->getBattleObjectList([&bullet](const GeneralGameObject* target) {
        return bullet.intersectsObject(target) && target->isActive() && target->isCanAttacked() &&
               target->checkTargetType(&bullet, TARGET_ENEMY);
    });
}

void hitAll(GameBullet& bullet) {
    for (const auto& target : touched(bullet)) {
        if (bullet.isNoAttack(target->getId())) continue;
        bullet.attacked(target->getId());
        hit(bullet, *target);
    }
}

// The first one it meets; none when it flies on.
Ref<GeneralGameObject> hitFront(GameBullet& bullet) {
    Ref<GeneralGameObject> front;
    const int facing = bullet.getOrientation();
    for (const auto& target : touched(bullet))
        if (!front || target->getGamePosition().x * facing < front->getGamePosition().x * facing) front = target;
    if (front) hit(bullet, *front);
    return front;
}

void showEnd(GameBullet& bullet, Id target, const GamePosition& at) {
    emit(bullet, ev::BulletOverEffect, {bullet.getId(), target, at.x, at.y, at.z});
}

struct UniformSpeedBulletLogic : BulletLogic {
    void update(GameBullet* bullet, uint64_t ms) const override {
        const Step step = stepOf(*bullet, ms);
        if (step.isTiny()) return;
        const GamePosition next = after(*bullet, step), start = bullet->getOriginalGamePosition();
        if (std::abs(next.x - start.x) > std::abs(bullet->rangeX) ||
            std::abs(next.z - start.z) > std::abs(bullet->rangeY))
            return bullet->destroy();
        move(*bullet, next, step);
        if (!bullet->active) return;
        if (penetrates(*bullet))
            hitAll(*bullet);
        else if (hitFront(*bullet))
            bullet->destroy();
    }
};

struct AccelerateBulletLogic : BulletLogic {
    void update(GameBullet* bullet, uint64_t ms) const override {
        if (fly(*bullet, ms)) accelerate(*bullet, ms);
    }

 private:
    // False when the flight is over.
    static bool fly(GameBullet& bullet, uint64_t ms) {
        const Step step = stepOf(bullet, ms);
        if (step.isTiny()) return true;
        const GamePosition next = after(bullet, step);
        if (std::abs(next.x - bullet.getOriginalGamePosition().x) > std::abs(bullet.rangeX)) {
            if (penetrates(bullet)) showEnd(bullet, 0, next);
            bullet.destroy();
            return false;
        }
        move(bullet, next, step);
        if (!bullet.active) return false;
        if (penetrates(bullet)) {
            hitAll(bullet);
        } else if (const auto target = hitFront(bullet)) {
            showEnd(bullet, target->getId(), target->getGamePosition());
            bullet.destroy();
            return false;
        }
        return true;
    }

    static void accelerate(GameBullet& bullet, uint64_t ms) {
        const float gain = bullet.getWeapon()->getTemplate()->accelerate * ms / 1000;
        const float angle = degreesToRadians(bullet.angle);
        const Point2D& velocity = bullet.getVelocity();
        bullet.setVelocity({velocity.x + gain * std::cos(angle), velocity.y + gain * std::sin(angle)});
    }
};

}  // namespace

void registerBulletLogics() {
    auto& flights = Strategies<BulletLogic>::getInstance();
    flights.add<UniformSpeedBulletLogic>("UniformSpeedBulletLogic");
    flights.add<AccelerateBulletLogic>("AccelerateBulletLogic");
}

}  // namespace qd
