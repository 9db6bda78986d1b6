#include "Classes/Object/Spell/Flying/AirBolt.h"

#include <algorithm>

AirBolt* AirBolt::create(int skeletonId, qd::GameSpell* spell, Node* parent) {
    return make<AirBolt>(skeletonId, spell, parent);
}

AirBolt::AirBolt(int skeletonId, qd::GameSpell* spell, Node* parent)
    : OneShotObject(skeletonId, spell), tail(takeAlong(SpellObject::create(skeletonId, spell))) {
    tail->onEvent = nullptr;  // the head sounds for both
    addTo(parent);
    if (parent) parent->addChild(tail);
}

void AirBolt::initWithInfo(qd::GameOrientation facing, float head, const std::string& headAnimation, float tailWidth,
                           const std::string& tailAnimation, Size strip) {
    headWidth = head;
    range = strip;
    tail->setScaleX(ratio(range.width - std::abs(getScaleX()) * headWidth, tailWidth));
    tail->setOrientation(facing);
    setOrientation(facing);
    placeTail();
    tail->start(tailAnimation);
    startOrEnd(headAnimation);
}

void AirBolt::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    placeTail();
}

void AirBolt::placeTail() {
    tail->setPosition(getX() - getScaleX() * headWidth, getY());
    tail->setLocalZOrder(getLocalZOrder() - 1);
}

void AirBolt::setTimeScale(float scale) { timeScale = tail->timeScale = scale > 0 ? scale : 1; }

// From the caster's feet on: nobody is safe between them and the muzzle.
void AirBolt::onAttack() {
    qd::GamePosition from = getGamePosition3D();
    const qd::GeneralGameObject* caster = cast.caster();
    const float muzzle = caster ? std::max(0.f, getOrientation() * (from.x - caster->getGamePosition().x)) : 0;
    from.x -= getOrientation() * muzzle;
    cast.actOn(cast.enemiesIn(rectAhead(from, getOrientation(), muzzle + range.width, range.height)));
}
