/*
 * Flies an object in a fixed direction and lets it act on one enemy at most. run() adds it to its
 * layer and starts the timer and the animation; advance() then moves it each frame. The direction
 * has to be set from outside, and its length scales the speed.
 */
#include "Classes/Object/Spell/Flying/FlyObject.h"

#include "world/instance/GameScene.h"

FlyObject* FlyObject::create(int skeletonId, Node* layer, qd::GameSpell* spell) {
    return make<FlyObject>(skeletonId, layer, spell);
}

FlyObject::FlyObject(int skeletonId, Node* layer, qd::GameSpell* spell)
    : SpellObject(skeletonId, spell),
      layer(layer),
      speed(cast.number("moveSpeed")),
      attackRange(cast.number("attackRange")) {}

void FlyObject::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    scaleForDepth();
}

void FlyObject::run() {
    if (getParent()) return;
    addTo(layer);
    addShadow(fighterLayer());
    endAfter(cast.number("duration") / 1000);
    startOrEnd(cast.text("objAniName"));
}

void FlyObject::advance(float dt) {
    const qd::GameScene* scene = sceneOnField();
    if (!scene) return destroy();
    const qd::GamePosition place = movedBy(getGamePosition3D(), direction * (dt * speed));
    setGamePosition(place);
    if (place.z > scene->getGroudUp() || place.z < scene->getGroudDown()) return destroy();
    // attackRange counts to each side, so 50 gives a square of 100 by 100. Leaving the ground is
    // tested first, so nothing is hit beyond its edge.
    const qd::Fighters met = cast.enemiesIn(rectAround(place, 2 * attackRange, 2 * attackRange));
    if (met.empty()) return;
    cast.actOn(met.front().get());
    destroy();
}
