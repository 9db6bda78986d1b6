/*
 * Lets a toad chase one enemy and burst, and gives a poison circle its hits. start() draws a
 * target, advance() moves towards it, and explosion() puts a separate PoisionToadExplode in the
 * fighters' layer, because the toad itself is destroyed at once. initWithInfo() and
 * setExplodeInfo() have to come before start().
 */
#include "Classes/Object/Spell/Flying/PoisonToad.h"

#include "core/random.h"

void PoisonToad::initWithInfo(const std::string& animation, float seconds, float hopSpeed) {
    toadAnimation = animation;
    lifeTime = seconds;
    speed = hopSpeed;
}

void PoisonToad::setExplodeInfo(int id, const std::string& group, float radius) {
    explodeSkeletonId = id;
    explodeAnimation = group;
    explodeRadius = radius;
}

void PoisonToad::start() {
    searchTarget();
    // The class name is needed because start() here hides the inherited one.
    SpellObject::start(hasAnimation(toadAnimation) ? toadAnimation : "jump", true);
}

void PoisonToad::searchTarget() {
    const qd::Fighters enemies = cast.enemies();
    // An id of 0 means that no enemy was there, and makes advance() draw again on the next frame.
    targetId = enemies.empty() ? 0 : enemies[qd::random_between(0, static_cast<int>(enemies.size()) - 1)]->getId();
}

void PoisonToad::advance(float dt) {
    if (age > lifeTime) return explosion();
    if (!targetId) searchTarget();
    const qd::GeneralGameObject* target = activeFighter(targetId);
    if (!target) return;
    const qd::GamePosition place{getGamePosition3D().x, 0, getGamePosition3D().z};
    const Vec2 way = groundOf(target->getGamePosition()) - groundOf(place);
    const bool arrives = dt * speed >= way.length();
    if (way.x != 0) setOrientation(way.x > 0 ? 1 : -1);
    // A step of 10 on a way of (30, 40), which is 50 long, moves it by (6, 8). A way of length 0
    // counts as arrived, so it is not divided by.
    setGamePosition(movedBy(place, arrives ? way : way * ratio(dt * speed, way.length())));
    if (arrives) explosion();
}

void PoisonToad::explosion() {
    if (Node* layer = fighterLayer()) {
        PoisionToadExplode* burst = PoisionToadExplode::create(cast.getStep(), explodeSkeletonId);
        burst->setExplodeInfo(explodeAnimation, explodeRadius);
        burst->setGamePosition(getGamePosition3D());
        layer->addChild(burst);
        burst->explosion();
    }
    destroy();
}

PoisionToadExplode* PoisionToadExplode::create(qd::GameAction* step, int skeletonId) {
    return make<PoisionToadExplode>(step, skeletonId);
}

PoisionToadExplode::PoisionToadExplode(qd::GameAction* step, int skeletonId) : SpellObject(skeletonId, step) {
    addAnimationGroup("explosion", {mainTrack, {"explosion"}});
    installGroupHandler("explosion", "PoisionToadExplode_explosion");
    installEventHandler("onAttack", "PoisionToadExplodeEvent_onExplosion");
}

void PoisionToadExplode::setExplodeInfo(const std::string& name, float value) {
    group = name;
    radius = value;
    setReach(value);
}

void PoisionToadExplode::explosion() {
    // A group that does not play would bring neither a cue nor an end, so the object goes at once.
    if (!play(group)) destroy();
}

void PoisonCircle::initWithInfo(float radius, int infoId) {
    setRadius(radius);
    effectInfoId = infoId;
}

void PoisonCircle::onAttack() {
    cast.strike(enemiesInReach(), [this](qd::BattleAttack& attack) {
        // The buff waits until the attack is complete. The handler holds copies of cast and the id
        // rather than this, so it does not depend on the circle still being there.
        attack.registerCompleteHandler(
            [cast = cast, id = effectInfoId](qd::BattleAttack& done) { cast.putBuff(id, *done.getTarget()); });
    });
}
