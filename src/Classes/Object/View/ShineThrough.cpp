#include "Classes/Object/View/ShineThrough.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/BattleField.h"

ShineThrough::ShineThrough(AnimationObject& figure) : figure(&figure) { scheduleUpdate(); }

bool ShineThrough::isCovered() const {
    constexpr float reach = 450;  // of the largest
    constexpr float ownHalf = 70, leastDeep = 170;
    const qd::GamePosition own = figure->getGamePosition3D();
    const auto covers = [&](const BaseGameObject* other) {
        if (!other) return false;
        const qd::GamePosition at = other->getGamePosition3D();
        const CollisionBoxSize size = other->getGameBoxSize();
        return at.z < own.z && own.z - at.z < std::max(leastDeep, size.height) &&
               std::abs(at.x - own.x) < ownHalf + size.width / 2;
    };
    BattleField& field = *BattleField::running;
    return std::ranges::any_of(field.views().getEnemiesAroundAvatar(figure, reach), covers) ||
           covers(field.views().getActivePartner(0)) || covers(field.views().getActivePartner(1));
}

void ShineThrough::update(float seconds) {
    constexpr float most = 0.7f, perSecond = 3;
    const bool isNeeded = figure && BattleField::running && isCovered();
    strength = std::clamp(strength + (isNeeded ? perSecond : -perSecond) * seconds, 0.f, most);
}

void ShineThrough::draw(Batch& batch) {
    if (!figure || !figure->isShown() || strength <= 0) return;
    float& alpha = figure->getSkeleton().color.a;
    const float before = std::exchange(alpha, alpha * strength);
    figure->draw(batch);
    alpha = before;
}
