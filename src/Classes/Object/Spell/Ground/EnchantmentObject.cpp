/*
 * Acts on enemies that cross the edge of a circle. run() reads the size, adds the ring and notes
 * who is already inside, so that those are not hit at the start. Each frame calcEnemy() then
 * compares the active enemies with that set. setGamePosition() has to come before run(), since
 * distances are measured from its position.
 */
#include "Classes/Object/Spell/Ground/EnchantmentObject.h"

void EnchantmentObject::setGamePosition(const qd::GamePosition& place) {
    position = place;
    setPosition(ConvertFromGameSpaceToWorldSpace(place));
}

void EnchantmentObject::run() {
    endAfter(cast.seconds("time"));
    range = cast.number("range");
    SpellObject* ring = addLoopingPiece(cast, this, cast.whole("resId"), cast.text("aniName"));
    ring->setScale(ratio(cast.number("resWidth"), range) * 0.5f);
    ring->setReach(range);
    initEnemy();
    scheduleUpdate();
}

bool EnchantmentObject::isInside(const qd::GeneralGameObject& fighter) const {
    return qd::groundDistance(fighter.getGamePosition(), position) < range;
}

void EnchantmentObject::initEnemy() {
    for (const auto& enemy : cast.enemies())
        if (enemy->isActive() && isInside(*enemy)) inside.insert(enemy->getId());
}

void EnchantmentObject::calcEnemy() {
    for (const auto& enemy : cast.enemies()) {
        if (!enemy->isActive() || isInside(*enemy) == inside.contains(enemy->getId())) continue;
        // erase() returns 0 for an id that was not in the set, so this line removes one who leaves
        // and adds one who enters.
        if (!inside.erase(enemy->getId())) inside.insert(enemy->getId());
        if (const int effectId = cast.findWhole("effectId").value_or(0)) {
            cast.putEffect(effectId, *enemy);
        } else {
            cast.putBuff(cast.findWhole("effectInfoId").value_or(0), *enemy);
        }
        cast.strike({enemy});
    }
}
