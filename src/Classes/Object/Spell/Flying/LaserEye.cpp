/*
 * Sweeps a picture sideways until its target is within reach. init() reads speed and range from
 * the spell, fly() sets the direction and the starting place, and advance() moves the picture and
 * tests for the target each frame. While there is no active target it stands still until its time
 * is up.
 */
#include "Classes/Object/Spell/Flying/LaserEye.h"

// The spell has to be in cast before init(), which reads its numbers from there.
LaserEye::LaserEye(Node* layer, qd::GameSpell* spell) : layer(layer) { cast = spell; }

bool LaserEye::init() {
    setPicture("spine/jiguang.png");
    speed = cast.number("speed");
    attackRange = cast.number("attackRange");
    return true;
}

void LaserEye::setGamePosition(const qd::GamePosition& place) {
    setGamePosition3D(place);
    setPosition(ConvertFromGameSpaceToWorldSpace(place));
    // A larger z lies farther back, so it gets a lower order and is drawn behind.
    setLocalZOrder(static_cast<int>(-place.z));
}

void LaserEye::fly() {
    const AnimationObject* owner = cast.casterView();
    if (getParent() || !owner || !layer) return;
    if (owner->getOrientation() == -1) speed = -speed;
    const auto noted = [this](const char* name) { return cast.getSpell()->getVariable(name).getFloatValue(); };
    setScale(2);
    setGamePosition({noted("x"), noted("y"), noted("z")});
    layer->addChild(this);
    endAfter(cast.number("duration") / 1000);
    scheduleUpdate();
}

void LaserEye::advance(float dt) {
    if (shadow) shadow->setX(getX());
    qd::GeneralGameObject* target = activeFighter(targetId);
    if (!target) return;
    setGamePosition(movedBy(getGamePosition3D(), {dt * speed, 0}));
    const Rect area = rectAround(getGamePosition3D(), getContentSize().width, 2 * attackRange);
    if (!area.contains(groundOf(target->getGamePosition()))) return;
    cast.actOn(target);
    destroy();
}
