/*
 * Carries the base behaviour of a fighter: letting go of its effects and spells, deciding whether
 * a new effect may join the old ones, and the geometry behind hits. Effects and spells sit in the
 * inherited containers and are also known to the object manager, so ending one has to reach both.
 * An incoming effect passes through handleEffectSuperposition, which picks a rival, and then
 * handlePower, which weighs the two. Collisions depend on setGamePosition keeping the former
 * position, because a moving object is tested over its whole last step.
 */
#include "world/fighter/GeneralGameObject.h"

#include <cmath>

#include "Classes/Template/EffectTemplate.h"
#include "world/GameWorld.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"

namespace qd {

namespace {

// An id may have gone to another object since a new account was made.
void unregister(GameObject& object) {
    auto* live = GameObjectManager::getInstance();
    if (live->getGameObject(object.getId()).get() == &object) live->removeGameObject(object.getId());
}

// Holds a Ref of its own, so the effect survives cancel even if its container drops it there;
// unregister still needs the object.
void endEffect(Ref<GameEffect> effect) {
    effect->cancel();
    unregister(*effect);
}

void letGo(GameObject& owned) {
    // Detached first, so that no rule is asked while it cleans up.
    owned.unwatchAll();
    owned.onClean();
    unregister(owned);
}

}  // namespace

GeneralGameObject::GeneralGameObject(Id id) : GameObject(id) {}

// Virtual dispatch no longer reaches a subclass here, so the base version is named outright. After
// an earlier onClean the lists are empty and nothing is left to let go.
GeneralGameObject::~GeneralGameObject() { GeneralGameObject::onClean(); }

void GeneralGameObject::onClean() {
    for (const auto& effect : getGameEffectList()) letGo(*effect);
    clearGameEffects();
    for (const auto& spell : getGameSpellList()) letGo(*spell);
    clearGameSpells();
}

void GeneralGameObject::pause() {
    paused = true;
    forEachGameSpell([](GameSpell* spell) { spell->pause(); });
}

void GeneralGameObject::resume() {
    paused = false;
    forEachGameSpell([](GameSpell* spell) { spell->resume(); });
}

void GeneralGameObject::unloadEffects() {
    for (const auto& effect : getGameEffectList()) {
        if (removeGameEffect(effect->getId())) effect->clear();  // unless an earlier one took it along
        unregister(*effect);
    }
}

void GeneralGameObject::clearNonStaticGameEffects() {
    for (const auto& effect : getGameEffectList())
        if (effect->getEffectType() != STATIC_EFFECT) endEffect(effect);
}

void GeneralGameObject::clearGameEffectByType(int type) {
    for (const auto& effect : getGameEffectList())
        if (effect->getEffectType() == type) endEffect(effect);
}

// Gives a verdict and deals with the old effect, but doesn't add the incoming one; that is left to
// the caller. Static effects neither compete nor get replaced.
Superposition GeneralGameObject::handleEffectSuperposition(GameEffect* incoming) {
    if (incoming->getEffectType() == STATIC_EFFECT) return EFFECT_ADDED;
    const int group = incoming->getTemplate()->groupId;
    const auto rivals = getGameEffectList([&](GameEffect* effect) {
        if (effect->getEffectType() == STATIC_EFFECT || effect->getTemplate()->groupId != group) return false;
        // Group 0 means no group: there only the same template competes, so templates 7 and 8 lie
        // side by side. In group 3 they would be rivals.
        return group != 0 || effect->getTmplId() == incoming->getTmplId();
    });
    return rivals.empty() ? EFFECT_ADDED : handlePower(rivals.front(), incoming);
}

Superposition GeneralGameObject::handlePower(GameEffect* existing, GameEffect* incoming) {
    const float had = existing->calPower();
    const float comes = incoming->calPower();
    // The stronger stays. With powers 10 and 8 the newcomer is refused, with 8 and 10 it replaces,
    // and with 10 and 10 it stacks if both share a template, else replaces.
    if (had > comes) return EFFECT_REFUSED;
    if (had < comes || existing->getTmplId() != incoming->getTmplId()) {
        endEffect(existing);
        return EFFECT_REPLACES;
    }
    existing->setStackNum(existing->getStackNum() + 1);
    existing->onReset();
    return EFFECT_STACKED;
}

float GeneralGameObject::healthUnder(float max, float formerMax, float hp) {
    // Health moves by as much as the maximum: 50 of 100 becomes 70 of 120. If 30 of 100 meets a
    // new maximum of 60, the sum is -10 and the floor makes it 1.
    const float change = max - formerMax;
    const float left = std::abs(change) > trifle ? hp + change : hp;
    return std::min(std::max(left, std::min(hp, 1.f)), max);
}

bool GeneralGameObject::isCanAttacked() const {
    return isActive() && collisionState && !getFlag("invincible") && !getFlag("assistable");
}

bool GeneralGameObject::checkTargetType(const GeneralGameObject* other, int mask) const {
    // The kind is read from the id, and the check for that kind decides. In this class those
    // checks all answer false, so a subclass must override the ones it wants.
    switch (extractType(other->getId())) {
        case ObjectKind::Avatar:
            return checkGameAvatar(other, mask);
        case ObjectKind::Monster:
            return checkGameMonster(other, mask);
        case ObjectKind::Partner:
            return checkGamePartner(other, mask);
        case ObjectKind::Bullet:
            return checkGameBullet(other, mask);
    }
    return false;
}

void GeneralGameObject::setGamePosition(const GamePosition& position) {
    // A locked object keeps its previous position too, so its swept box doesn't change either.
    if (positionLocked) return;
    previousGamePosition = gamePosition;
    gamePosition = position;
}

void GeneralGameObject::announcePosition() {
    emit(*this, ev::UpdateGeneralGameObjectPosition, {getId(), gamePosition.x, gamePosition.y, gamePosition.z});
}

void GeneralGameObject::setOrientation(GameOrientation facing) {
    orientation = facing;
    emit(*this, ev::UpdateOrientation, {getId(), facing});
}

GamePosition GeneralGameObject::getBoxGamePosition() const {
    // The offset is flat: its y counts along z, and the height stays that of the feet.
    return {gamePosition.x + boxPosition.x, gamePosition.y, gamePosition.z + boxPosition.y};
}

GamePosition GeneralGameObject::getPreviousBoxGamePosition() const {
    return {previousGamePosition.x + boxPosition.x, previousGamePosition.y, previousGamePosition.z + boxPosition.y};
}

// Standing, the box is above the feet; swept, it is centred on the way.
base::Rect GeneralGameObject::getGameCollisionRect(bool swept) const {
    const GamePosition now = getBoxGamePosition();
    if (!swept) return {now.x - boxSize.x / 2, now.y, boxSize.x, boxSize.y};
    const GamePosition before = getPreviousBoxGamePosition();
    // Spans both ends of the step. A box 2 wide going from x 0 to x 3 starts at -1 and is 5 wide.
    return {std::min(now.x, before.x) - boxSize.x / 2, std::min(now.y, before.y) - boxSize.y / 2,
            boxSize.x + std::abs(now.x - before.x), boxSize.y + std::abs(now.y - before.y)};
}

bool GeneralGameObject::intersectsObject(const GeneralGameObject* other) const {
    if (!collisionState || !other->collisionState) return false;
    const float z = gamePosition.z + boxPosition.y;
    const float otherZ = other->gamePosition.z + other->boxPosition.y;
    // The rectangles know only x and y, so depth is tested apart, and from the current positions
    // alone. Depths of 2 and 4 allow a gap of up to 3.
    if (std::abs(z - otherZ) > (boxSize.z + other->boxSize.z) / 2) return false;
    // Only this object is swept, so it matters which of the two is asked.
    return getGameCollisionRect(true).intersects(other->getGameCollisionRect(false));
}

float GeneralGameObject::getDistanceSquare(const GeneralGameObject* other) const {
    // Height is left out: distance is measured on the ground.
    const float dx = gamePosition.x - other->gamePosition.x;
    const float dz = gamePosition.z - other->gamePosition.z;
    return dx * dx + dz * dz;
}

bool GeneralGameObject::checkDistance(const GeneralGameObject* other, float distance) const {
    return getDistanceSquare(other) <= distance * distance;
}

void GeneralGameObject::setControlled(bool on, Id controller) {
    controlled = on;
    controllerId = controller;
}

}  // namespace qd
