#include "Classes/Object/Spell/Ground/StealthSting.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/MonsterTemplate.h"
#include "core/random.h"
#include "world/monster/GameMonster.h"

namespace {

// The first for which a coin falls, else the last. Scenery is only taken as the last.
const qd::GeneralGameObject& chooseStung(const qd::Fighters& enemies) {
    for (const auto& enemy : enemies) {
        const auto* monster = dynamic_cast<qd::GameMonster*>(enemy.get());
        if (!(monster && monster->getTemplate()->race == qd::RACE_SCENERY) && qd::random_between(0, 1)) return *enemy;
    }
    return *enemies.back();
}

}  // namespace

StealthSting* StealthSting::create(qd::GameAction* step, int skeletonId, const std::string& thornStartGroup,
                                   const std::string& thornAttackGroup, const std::string& deathGroup) {
    auto* sting = make<StealthSting>(step, skeletonId);
    if (thornStartGroup != "thornStart" || thornAttackGroup != "thornAttack" || deathGroup != "death")
        sting->cast.complain("a sting's groups are \"thornStart\", \"thornAttack\" and \"death\"");
    return sting;
}

StealthSting::StealthSting(qd::GameAction* step, int skeletonId) : SpellObject(skeletonId, step) {
    for (const std::string group : {"thornStart", "thornAttack", "death"}) {
        addAnimationGroup(group, {mainTrack, {group}});
        installGroupHandler(group, "StealthStingAnimationGroup_" + group);
    }
}

void StealthSting::init(float growing, int radius, int effectTmplId, float ratio, int distance) {
    thornStartSeconds = static_cast<int>(std::clamp(growing, 0.f, 60.f));
    attackRadius = radius;
    effectTemplateId = effectTmplId;
    effectRatio = ratio;
    placementRadius = distance;
    setReach(radius);
}

bool StealthSting::beforePlay() {
    thornStartEnd = age + thornStartSeconds;
    if (!cast.caster()) return true;
    const qd::Fighters enemies = cast.enemies();
    if (enemies.empty()) return false;
    const qd::GamePosition beside = chooseStung(enemies).getGamePosition();
    const float radians = qd::degreesToRadians(qd::random_between(0, 360));
    setGamePosition(movedBy(beside, Vec2(std::sin(radians), std::cos(radians)) * placementRadius));
    for (const auto& enemy : cast.enemiesAround(getGamePosition3D(), attackRadius))
        cast.putEffect(effectTemplateId, *enemy, {{"ratio", double(effectRatio)}});
    return true;
}

void StealthSting::attack() {
    const qd::Fighters hit = cast.enemiesAround(groundUnder(getPosition()), attackRadius);
    cast.strike(hit);
    controlledTargets.clear();
    for (const auto& enemy : hit) controlledTargets.push_back(enemy->getId());
    control();
}

void StealthSting::control() {
    for (const qd::Id id : controlledTargets)
        if (qd::GeneralGameObject* target = activeFighter(id))
            forceMove(*target, "UpDownControlLogic", {{"upSpeed", 400.0}, {"upTime", 0.25}, {"downSpeed", 600.0}},
                      cast.getStep()->getId());
}

void StealthSting::canclecontrol() {
    for (const qd::Id id : std::exchange(controlledTargets, {}))
        if (qd::GeneralGameObject* target = activeFighter(id)) letGo(*target, cast.getStep()->getId());
}

void StealthSting::tidy() {
    canclecontrol();
    if (castFlag && cast.caster()) cast.caster()->setVariable("isCast", false);
}
