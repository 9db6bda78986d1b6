// The ways in which an enemy leaves the field.
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Utils/UITools.h"
#include "rules/fighting/monster_life.h"

namespace {

enum DeathType { kicked = 1, burnt, iced, flashed, corroded, runOver };

const char* deathOf(int type) {
    constexpr const char* names[] = {"deathBurn", "deathIce", "deathFlash", "deathCorrosion"};
    return type >= burnt && type <= corroded ? names[type - burnt] : "deathFly";
}

Vec2 groundUnder(const qd::GamePosition& at) {
    return ConvertFromGameSpaceToWorldSpace(qd::GamePosition{at.x, 0, at.z});
}

}  // namespace

void Enemy::setDeathType(int type) {
    if (auto* monster = getGameMonster()) monster->setDeathType(type);
}

void Enemy::die(int deathType) {
    if (auto* monster = getGameMonster()) qd::killMonster(*monster, deathType);
}

void Enemy::dieInMove() {
    keepsAnimation = true;
    setDeathType(0);
    die(0);
}

void Enemy::fadeAway() {
    frozen = true;
    runAction(sequence(delay(1), fadeOut(1), call([this] { destroy(); })));
}

void Enemy::onDeath() {
    if (deathAction) return;
    const qd::GameMonster& monster = *getGameMonster();
    if (Node* aura = getChildByTag(auraTag)) aura->removeFromParent();
    if (tookOff || getEnemyType() == qd::MONSTER_BOSS) {  // poison also reaches one that is away
        setVisible(true);
        scheduleUpdate();
    }
    deathAction = runAction(frozen ? delay(2) : sequence(delay(2), fadeOut(0.2f)));
    if (!keepsAnimation && !frozen) playDeath(monster.getDeathType());
    constexpr float fallingSpeed = 600;
    if (const auto& at = monster.getGamePosition(); at.y > 0)
        runAction(engine::moveTo(at.y / fallingSpeed, groundUnder(at)));
    hideMonsterHP();
    qd::TraceLog("EnemyDie: %s, tmplId=%ld", idText.c_str(), long(monster.getTmplId()));
    raise(ev::EnemyDie, *this);
}

void Enemy::playDeath(int type) {
    constexpr int explosion = 106009;
    constexpr int remains = 109009;
    if (type < 0) return;  // its spell shows it
    if (type == 0) return normalDeath("deathFly");
    if (getEnemyType() == qd::MONSTER_ELITE || getEnemyType() == qd::MONSTER_BOSS) {
        normalDeath(deathName());
        return leaveBehind(explosion, "explosion", getBonePosition("attachFront"), 2);
    }
    if (type == kicked) return kickFlyDeath();
    if (type == runOver) return normalDeath("deathFly1");
    normalDeath(deathOf(type));
    leaveBehind(remains, deathOf(type), groundUnder(getGamePosition3D()), 1);
}

void Enemy::normalDeath(const std::string& name) {
    if (!playIfKnown(name)) playAnimation("death");
}

void Enemy::kickFlyDeath() {
    const float distance = -getOrientation() * 400;
    qd::GamePosition landing = getGamePosition3D();
    landing.x += distance;
    normalDeath("deathFly");
    kickFlyGroundY = getY();
    runAction(sequence(jumpBy(0.8f, {distance, 0}, 0, 1), call([this, landing] {
                           kickFlyGroundY.reset();
                           setGamePosition(landing);
                       })));
}

void Enemy::leaveBehind(int skeletonId, const std::string& animation, Vec2 at, float seconds) {
    if (Node* effect = playOnce(getParent(), skeletonId, animation, at, getLocalZOrder()))
        effect->runAction(sequence(delay(seconds), removeSelf()));
}

void Enemy::destroy() {
    const Ref<Node> kept = this;
    if (auto* monster = getGameMonster()) monster->setMonsterState(qd::MONSTERSTATE_NONE);
    unscheduleUpdate();
    listeners.clear();
    hideMonsterHP();
    if (BattleField::running) BattleField::running->views().removeEnemy(monsterId);
    removeFromParent();
}
