#include "Classes/Object/Handler/Enemy/EnemyCaster.h"

#include <cmath>

#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"

namespace {

constexpr int warning = 110004;  // its disc fills in a second

}  // namespace

std::optional<EnemyCaster> EnemyCaster::of(Enemy& view, qd::GameSpell* spell) {
    const auto caster = Caster::of(view, spell);
    qd::GameMonster* monster = view.getGameMonster();
    if (!caster || !monster) return {};
    return EnemyCaster{*caster, view, *monster};
}

SpellObject* EnemyCaster::markLanding(int skeletonId, const qd::GamePosition& place, float scale, float radius) const {
    constexpr int belowAllFighters = -9100;
    SpellObject* mark =
        show(logic, skeletonId, "effectLoop", ConvertFromGameSpaceToWorldSpace(place), belowAllFighters);
    mark->setScale(scale);
    mark->setReach(radius);
    return mark;
}

void EnemyCaster::markBurst(const qd::GamePosition& place, float radius, float seconds) const {
    markLanding(warning, place, 1, radius)->fillFor(seconds);
}

void EnemyCaster::markStretch(float fromX, float toX, float z, float depth, float seconds) const {
    SpellObject* mark = markLanding(warning, {(fromX + toX) / 2, 0, z}, 1, 0);
    mark->setReach({0, 0, std::abs(toX - fromX), depth});
    mark->fillFor(seconds);
}

void EnemyCaster::markLane(float fromX, float toX, float halfDepth, float seconds) const {
    markStretch(fromX, toX, position().z, 2 * halfDepth, seconds);
}

void EnemyCaster::markBand(float fromX, float toX, float seconds) const {
    markStretch(fromX, toX, middleDepth(), scene.getGroudUp() - scene.getGroudDown(), seconds);
}

qd::GameMonster* EnemyCaster::summon(const char* key, const std::string& emergeMode, const qd::GamePosition& at) const {
    qd::MonsterSequence row;
    row.monsterTmplId = whole(key);
    row.emergeMode = emergeMode;
    return qd::findObject<qd::GameMonster>(spawnBeside(monster.getId(), row, groundOf(at)));
}

Sprite* EnemyCaster::castShadow(Node& parent, Vec2 at) const {
    Sprite* shadow = SpriteFactory::getInstance()->createSprite("shadow.png");
    shadow->setPosition(at);
    parent.addChild(shadow, -1);
    return shadow;
}
