/*
 * Sends a burst from fighter to fighter. calcTarget() picks the next one and starts the move,
 * advance() carries the object there, and explosion() plays the burst. commitAttack() deals the
 * damage, and nextAni() counts the hop and then picks again or ends the object.
 */
#include "Classes/Object/Spell/Flying/IceBlastObject.h"

#include <algorithm>

#include "world/monster/GameMonster.h"

IceBlastObject::IceBlastObject(qd::GameAction* step) : SpellObject(Cast(step).whole("resId"), step) {
    setAnimationCollection(
        {{"move", {mainTrack, {cast.text("moveAni")}}}, {"explosion", {mainTrack, {cast.text("explosionAni")}}}});
    installGroupHandler("move", "IceBlastObjectAnimationGroup_move");
    installGroupHandler("explosion", "IceBlastObjectAnimationGroup_explosion");
    installEventHandler("onAttack", "IceBlastObjectAnimationEvent_onAttack");
}

void IceBlastObject::run() {
    if (!cast.caster()) return destroy();
    setGamePosition(cast.caster()->getGamePosition());
    calcTarget();
}

void IceBlastObject::calcTarget() {
    const qd::GeneralGameObject* last = activeFighter(targetId);
    const qd::GameMonster* mightiest = nullptr;
    for (const auto& enemy :
         cast.enemiesAround(last ? last->getGamePosition() : getGamePosition3D(), cast.number("range"))) {
        const auto* monster = dynamic_cast<qd::GameMonster*>(enemy.get());
        // Skipping the last target keeps it from being hit twice in a row; it can be chosen again
        // after a hop elsewhere.
        if (!monster || !monster->isActive() || monster->getId() == targetId) continue;
        if (!mightiest || monster->getMonsterType() > mightiest->getMonsterType()) mightiest = monster;
    }
    // The caster serves as a stopover: commitAttack() spares it, but the hop counts, and with
    // targetId changed the last monster can be chosen again.
    const qd::GeneralGameObject* next = mightiest ? mightiest : activeFighter(cast.casterId());
    if (!next) return destroy();
    targetId = next->getId();
    // The point is noted once, so a monster that walks off is not followed, though commitAttack()
    // still finds it by its id.
    targetPoint = next->getGamePosition();
    setOrientation(targetPoint.x > getX() ? 1 : -1);
    moving = true;
    play("move");
}

void IceBlastObject::advance(float dt) {
    constexpr float nearEnough = 100;
    if (!moving) return;
    const qd::GamePosition place = getGamePosition3D();
    const float way = qd::groundDistance(place, targetPoint);
    const float speed = cast.number("speed");
    // Without a positive speed it covers the whole way in one frame instead of never arriving.
    const float step = speed > 0 ? std::min(way, speed * dt) : way;
    setGamePosition(movedBy(place, directionTo(place, targetPoint, getOrientation()) * step));
    if (way - step < nearEnough) explosion();
}

void IceBlastObject::explosion() {
    moving = false;
    setReach(100);
    play("explosion");
}

void IceBlastObject::commitAttack() {
    qd::GeneralGameObject* target = activeFighter(targetId);
    if (!target || targetId == cast.casterId()) return;
    cast.strike({target}, [this](qd::BattleAttack& attack) {
        // With addRatio 0.2 the factor is 1 on the first hop, then 1.2 and 1.4.
        attack.setEffectRatio(attack.getEffectRatio() * (1 + hops * cast.number("addRatio")));
    });
}

void IceBlastObject::nextAni() { ++hops < cast.count("count") ? calcTarget() : destroy(); }
