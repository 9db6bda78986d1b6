/*
 * Chases a target over the ground until its time runs out. fly() places the object at its caster's
 * bone and starts the timer and the animation; each frame advance() moves it one step, or leaves
 * it where it is while there is no active target.
 */
#include "Classes/Object/Spell/Flying/ElectricBolt.h"

ElectricBolt* ElectricBolt::create(int skeletonId, Node* layer, qd::GameSpell* spell) {
    return make<ElectricBolt>(skeletonId, layer, spell);
}

ElectricBolt::ElectricBolt(int skeletonId, Node* layer, qd::GameSpell* spell)
    : SpellObject(skeletonId, spell), layer(layer), speed(cast.number("speed")) {}

void ElectricBolt::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    scaleForDepth();
}

void ElectricBolt::fly() {
    AnimationObject* owner = cast.casterView();
    if (getParent() || !owner) return;
    setGamePosition(owner->getBoneLaunchPosition("attachGunpoint"));
    setReach(cast.param("attackRadius").getFloatValue());
    addTo(layer);
    addShadow(layer);
    endAfter(cast.number("duration") / 1000);
    startOrEnd("effect", true);
}

void ElectricBolt::advance(float dt) {
    const qd::GeneralGameObject* target = activeFighter(targetId);
    if (!target) return;
    const qd::GamePosition place = getGamePosition3D();
    // The step is capped at the distance left, so it cannot overshoot: 0.02 s at speed 600 gives
    // 12, but only 5 when the target is 5 away.
    const float step = std::min(dt * speed, qd::groundDistance(place, target->getGamePosition()));
    setGamePosition(movedBy(place, directionTo(place, target->getGamePosition(), getOrientation()) * step));
}
