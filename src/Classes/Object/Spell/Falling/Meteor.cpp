#include "Classes/Object/Spell/Falling/Meteor.h"

void Meteor::initData(qd::GameSpell* spell) {
    const Cast source(spell);
    height = source.number("height");
    speed = source.number("speed");
    radius = source.number("radius");
    flyAnimation = source.text("flyAnimation");
    explosionAnimation = source.text("explosionAnimation");
    setReach(radius);
}

void Meteor::setDestination(const qd::GamePosition& place) {
    destination = place;
    setGamePosition({place.x, place.y + height, place.z});
}

void Meteor::run() {
    setRotation(-90);
    start(flyAnimation, true);
}

void Meteor::advance(float dt) {
    if (landed) return;
    const float y = getGamePosition3D().y - dt * speed;
    landed = y <= destination.y || speed <= 0;
    setGamePosition({destination.x, landed ? destination.y : y, destination.z});
    if (!landed) return;
    setRotation(0);
    startOrEnd(explosionAnimation);
}

void Meteor::onAttack() {
    const auto knockBack = [cast = cast, x = destination.x](qd::BattleAttack& done) {
        qd::GeneralGameObject& target = *done.getTarget();
        if (done.isDodge() || !target.canBeExternalControl()) return;
        forceMove(target, "RetreatControlLogic",
                  {{"orient", target.getGamePosition().x > x ? 1 : -1},
                   {"retreatTime", cast.param("retreatTime")},
                   {"retreatSpeed", cast.param("retreatSpeed")}});
    };
    cast.strike(cast.enemiesAround(destination, radius),
                [&](qd::BattleAttack& attack) { attack.registerCompleteHandler(knockBack); });
}

void Meteor::onFinished(const std::string&, int) {
    if (landed) destroy();
}
