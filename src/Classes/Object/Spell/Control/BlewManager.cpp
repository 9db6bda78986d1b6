#include "Classes/Object/Spell/Control/BlewManager.h"

#include <algorithm>

#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Spell/SimpleAnimationObject.h"
#include "world/monster/GameMonster.h"

void BlewManager::drive(qd::GeneralGameObject& caster, float dt) {
    const qd::GeneralGameObject* target = caster.getCurrentTarget();
    if (!target || !target->isActive()) return vanish();
    const qd::GamePosition here = caster.getGamePosition();
    const qd::GamePosition there = target->getGamePosition();
    caster.setOrientation(there.x > here.x ? 1 : -1);
    const float distance = qd::groundDistance(here, there);
    const float speed = cast.number("speed");
    const qd::GamePosition next = movedBy(here, directionTo(here, there, 1) * std::clamp(speed * dt, 0.f, distance));
    placeFighter(casterId, next);
    if (distance < std::max(cast.number("distanceRadius"), 1.f) || speed <= 0) explode(next);
}

void BlewManager::explode(const qd::GamePosition& place) {
    const float radius = cast.number("damageRadius");
    BlewAnimationObject* blast = BlewAnimationObject::create(cast.whole("blewAnimationID"), cast.getSpell());
    blast->setGamePosition(place);
    blast->setReach(radius);
    groundLayer()->addChild(blast, static_cast<int>(place.z));
    blast->startOrEnd(cast.text("animation"));
    vanish();
    cast.strike(cast.enemiesAround(place, radius),
                [](qd::BattleAttack& attack) { attack.setDamagePropertyType(qd::ATTACK_EXPLOSION); });
}

void BlewManager::vanish() {
    if (AnimationObject* view = viewOfFighter(casterId)) view->setVisible(false);
    destroy();
}

void BlewManager::tidy() {
    if (auto* view = dynamic_cast<Enemy*>(viewOfFighter(casterId))) view->isControlledMove = false;
}
