#include "rules/fighting/summoning.h"

#include <algorithm>

#include "Classes/Template/SpellTemplate.h"
#include "core/random.h"
#include "rules/fighting/combat.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

Point2D anywhereInSight(const GameScene& scene) {
    const auto [left, right] = visibleXOf(scene);
    return {float(frandom_between(left, right)), float(frandom_between(scene.getGroudDown(), scene.getGroudUp()))};
}

}  // namespace

Point2D referencePoint(const Point2D& point, int mode, const GeneralGameObject& owner) {
    const auto* monster = dynamic_cast<const GameMonster*>(&owner);
    const GameScene* scene = owner.getScene();
    if (mode == POINT_AS_IT_IS || !scene) return point;
    Point2D place = point;
    const auto moveFrom = [&place](const GamePosition& at) { place = {place.x + at.x, place.y + at.z}; };
    if (monster && mode == POINT_FROM_OWNER) moveFrom(owner.getGamePosition());
    if (monster && mode == POINT_FROM_TARGET) {
        const auto* target = monster->getCurrentTarget();
        if (!target)
            place = anywhereInSight(*scene);
        else if (!GameMonster::isGameMonster(target))
            moveFrom(target->getGamePosition());
    }
    place.y = std::max(scene->getGroudDown(), std::min(place.y, scene->getGroudUp()));
    return place;
}

std::vector<Point2D> drawPoints(unsigned posTmplId, size_t count) {
    const auto* list = getTemplate<PosTemplate>(posTmplId);
    return list ? GameSection::getPositionList(list->positionList, count) : std::vector<Point2D>{};
}

RandomRegionalAttackHelper::RandomRegionalAttackHelper(const GeneralGameObject& owner,
                                                       const RandomRegionalAttackTemplate& tmpl)
    : owner(owner), mode(tmpl.posReferenceType) {
    constexpr int atRandom = 0, inOrder = 1;
    if (tmpl.type == atRandom && GameMonster::isGameMonster(&owner)) points = drawPoints(tmpl.posTmplId, tmpl.amount);
    const auto* list = getTemplate<PosTemplate>(tmpl.posTmplId);
    if (tmpl.type == inOrder && list) points = list->positionList;
}

GamePosition RandomRegionalAttackHelper::getPos() {
    if (next >= points.size()) return {};
    const Point2D place = referencePoint(points[next++], mode, owner);
    return {place.x, 0, place.y};
}

}  // namespace qd
