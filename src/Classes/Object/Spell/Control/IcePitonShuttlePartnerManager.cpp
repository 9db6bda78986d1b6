#include "Classes/Object/Spell/Control/IcePitonShuttlePartnerManager.h"

#include <algorithm>

void IcePitonShuttlePartnerManager::initData(qd::GeneralGameObject& caster) {
    orientation = caster.getOrientation();
    edgeX -= orientation * cast.number("width") / 2;
}

bool IcePitonShuttlePartnerManager::canAttack(qd::Id id, float time) {
    const auto [entry, isNew] = lastHit.try_emplace(id, time);
    return isNew || time - std::exchange(entry->second, time) >= cast.number("attackInterval");
}

void IcePitonShuttlePartnerManager::drive(qd::GeneralGameObject& caster, float dt) {
    qd::GamePosition place = movedBy(caster.getGamePosition(), {orientation * cast.number("speed") * dt, 0});
    place.x = orientation == -1 ? std::max(place.x, edgeX) : std::min(place.x, edgeX);
    placeFighter(casterId, place);
    const auto slow = [cast = cast](qd::BattleAttack& done) {
        if (!done.isDodge())
            cast.putEffect(cast.whole("speedEffectId"), *done.getTarget(), {{"ratio", cast.param("ratio")}});
    };
    for (const auto& enemy : cast.enemiesIn(rectAround(place, cast.number("width"), cast.number("height"))))
        if (canAttack(enemy->getId(), age))
            cast.strike({enemy}, [&](qd::BattleAttack& attack) { attack.registerCompleteHandler(slow); });
}
