#include "Classes/Object/View/BaseGameObject.h"

#include <algorithm>
#include <cmath>

#include "Classes/Utils/UITools.h"

void BaseGameObject::setGamePosition3D(const qd::GamePosition& position) {
    gamePosition3D = position;
    floatHeight = position.y;
}

Vec2 BaseGameObject::getGameBoxPosition() const {
    const bool isTurned = getOrientation() != getOriginalOrientation();
    return gameBoxPosition + Vec2(isTurned ? gameBoxSize.width : 0, 0);
}

qd::GamePosition BaseGameObject::getGameBoxWorldPosition() {
    const Vec2 corner = getGameBoxPosition();
    return {corner.x, corner.y, floatHeight};
}

qd::GamePosition BaseGameObject::boxWorldPositionOn(const Node& node) const {
    const Vec2 corner = node.toWorldFromAnchor(getGameBoxPosition());
    return {corner.x, corner.y, floatHeight};
}

qd::GamePosition BaseGameObject::getGameBoxGamePosition() {
    return ConvertPositionToGameSpace(getGameBoxWorldPosition());
}

qd::GamePosition BaseGameObject::getPreviousGameBoxGamePosition() const {
    return ConvertPositionToGameSpace(previousGameBoxPosition);
}

Rect BaseGameObject::getGameCollisionRect(bool swept) {
    const qd::GamePosition now = getGameBoxGamePosition();
    const qd::GamePosition before = swept ? getPreviousGameBoxGamePosition() : now;
    return {std::min(before.x, now.x), std::min(before.y, now.y), gameBoxSize.width + std::abs(now.x - before.x),
            gameBoxSize.height + std::abs(now.y - before.y)};
}

Rect BaseGameObject::getCollisionRect() {
    const qd::GamePosition corner = getGameBoxWorldPosition();
    return {corner.x, corner.y, gameBoxSize.width, gameBoxSize.height};
}

bool BaseGameObject::intersectsObject(BaseGameObject* other) {
    if (!other || !getCollisionState() || !other->getCollisionState()) return false;
    const float apart = std::abs(getGameBoxGamePosition().z - other->getGameBoxGamePosition().z);
    if (apart > (gameBoxSize.depth + other->gameBoxSize.depth) / 2) return false;
    return getGameCollisionRect(true).intersects(other->getGameCollisionRect(false));
}

bool BaseGameObject::checkDistance(const BaseGameObject* other, float distance) const {
    const qd::GamePosition here = getGamePosition3D();
    const qd::GamePosition there = other->getGamePosition3D();
    return Vec2(here.x - there.x, here.z - there.z).length() <= distance;
}
