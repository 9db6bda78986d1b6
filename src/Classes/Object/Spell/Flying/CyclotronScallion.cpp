/*
 * Carries a spell's damage along a flight action supplied from outside. fly() adds the object to
 * its layer, loops the animation and runs the action, and the object destroys itself when that
 * action ends. Meanwhile advance() keeps the shadow underneath and strikes at intervals.
 */
#include "Classes/Object/Spell/Flying/CyclotronScallion.h"

CyclotronScallion* CyclotronScallion::create(int skeletonId, Action flight, Node* layer, qd::GameSpell* spell) {
    return make<CyclotronScallion>(skeletonId, flight, layer, spell);
}

CyclotronScallion::CyclotronScallion(int skeletonId, Action flight, Node* layer, qd::GameSpell* spell)
    : SpellObject(skeletonId, spell), flight(flight), layer(layer) {}

void CyclotronScallion::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    scaleForDepth();
}

void CyclotronScallion::fly() {
    if (getParent() || !cast.casterView()) return;
    addTo(layer);
    start(animation, true);
    runAction(sequence(flight, call([this] { destroy(); })));
}

void CyclotronScallion::advance(float dt) {
    const Vec2 below = getPosition() - Vec2(0, getFloatHeight());
    if (shadow) shadow->setPosition(below);
    sinceStrike += dt * 1000;
    if (sinceStrike <= cast.number("damageInterval")) return;
    // What a frame overshoots is dropped: with an interval of 100 ms and frames of 16 ms it
    // strikes every 112 ms.
    sinceStrike = 0;
    const Rect area = rectAround(groundUnder(below), cast.number("damageWidth"), cast.number("damageLength"));
    if (!targetId) return cast.actOn(cast.enemiesIn(area));
    qd::GeneralGameObject* target = activeFighter(targetId);
    if (target && area.contains(groundOf(target->getGamePosition()))) cast.actOn(target);
}
