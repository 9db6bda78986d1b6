// What a boss throws, shoots or brings down from above.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Shot/SpellThrowObject.h"
#include "Classes/Object/Spell/Falling/Stone.h"
#include "Classes/Object/Spell/Flying/CyclotronScallion.h"
#include "rules/fighting/monster_life.h"
#include "world/combat/GameSpellThrowObject.h"

namespace {

// --- Stones ---

void turnToTarget(const EnemyCaster& caster) {
    if (const auto* target = caster.defaultTarget()) caster.enemy.face(target->getGamePosition().x);
}

void throwBigStone(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    const qd::GamePosition place = target->getGamePosition();
    const float radius = caster.findReal("attackRadius").value_or(caster.spell.getCastRangeX());
    SpellObject* warning = caster.markLanding(110004, place, 0.8f, radius);
    warning->setTag(int(caster.spell.getId() + Stone::warningTagOffset));
    warning->endAfter(3);  // should no stone come to take it away
    caster.series(
        1, [](int) { return 1.f; },
        [place, radius](const Caster& caster, int) {
            auto* stone = Stone::create(109001, &caster.logic, &caster.spell);
            stone->setGamePosition(place);
            stone->fly();
            stone->setScale(1.4f);
            stone->setReach(radius);
        });
}

void allowNextRoar(const Caster& caster) { caster.remember("roarRandomStoneed", true); }

// --- What comes back ---

// To the target if that is within the range, else as far as the range goes.
Vec2 wayOfScallion(const EnemyCaster& caster, const qd::GeneralGameObject* target, float height) {
    const float range = std::abs(caster.number("throwRange"));
    if (!target) return {caster.facing() * range, 0};
    const qd::GamePosition aim{target->getGamePosition().x, height, target->getGamePosition().z};
    const Vec2 way = ConvertFromGameSpaceToWorldSpace(aim) - caster.view.getBonePosition("attachGunpoint");
    caster.monster.setOrientation(way.x >= 0 ? 1 : -1);
    return std::abs(way.x) > range ? Vec2(caster.facing() * range, 0) : way;
}

void throwScallion(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.param("hasTarget").getBoolValue() ? caster.defaultTarget() : nullptr;
    const qd::GamePosition start = caster.launch("attachGunpoint");
    const Vec2 way = wayOfScallion(caster, target, start.y);
    const float seconds = std::min(2 * std::abs(caster.number("throwRange")) / caster.positive("initSpeed"), 5.f);
    const Action caught = call([boss = Weak<Enemy>(&caster.enemy)] {
        if (boss) boss->isScallionFlying = false;
    });
    const Action flight =
        sequence(backOut(moveBy(seconds, way)), backIn(moveBy(seconds, way * -1)), caught, delay(0.2f));
    auto* scallion = CyclotronScallion::create(caster.whole("resourceId"), flight, &caster.logic, &caster.spell);
    scallion->animation = caster.text("standAnimation");
    scallion->targetId = target ? target->getId() : 0;
    scallion->setGamePosition(start);
    scallion->setShadow(caster.castShadow(caster.logic, scallion->getPosition() - Vec2(0, start.y)));
    scallion->fly();
    caster.enemy.isScallionFlying = !scallion->isOver();
}

// --- Knives ---

// Three ahead and three behind, each from a bone of its own.
void throwKnifeWave(const Caster& caster) {
    const float side = caster.number("knifeAngle") * caster.facing();
    const float angles[] = {side, 0, -side, 180 + side, 180, 180 - side};
    for (int i = 0; i < 6; ++i) {
        const std::string number = std::to_string(i + 1);
        const std::string bone =
            (caster.view.hasBone("areaSkillPt" + number) ? "areaSkillPt" : "attachGunpoint") + number;
        SpellThrowObject* knife = caster.throwObject(caster.view.hasBone(bone) ? bone : "attachFront", angles[i], true);
        if (!knife) return;
        knife->setOrientation(i < 3 ? caster.facing() : -caster.facing());
    }
}

// --- Air ---

void leaveAirBomb(const EnemyCaster& caster) {
    caster.summon("monsterTmpId", caster.text("emergeMode"), caster.launch("attachGunpoint"));
}

void endAirBomb(Enemy& boss, int reason, qd::GameSpell* spell) {
    if (!spell || !qd::followLink(*spell, reason == GROUP_DONE)) standWhenDone(boss, reason);
}

// Its own rule puts it somewhere in sight.
void releaseTornado(const Caster& caster) {
    if (const auto tornado = caster.newThrowObject()) caster.release(*tornado);
}

void endTornado(const Caster& caster) { caster.view.setCollisionState(true); }

}  // namespace

void registerBossThrows(BossTable& boss) {
    boss.animation("EnemyAnimation_throwBigStone", withSpell(turnToTarget));
    boss.event("EnemyAnimationEvent_onThrowBigStone", withSpell(throwBigStone));
    boss.group("EnemyAnimationGroup_throwBigStone", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_onRoarRandomStone", doNothing);
    boss.group("EnemyAnimationGroup_roarRandomStone", tidyAndStand(allowNextRoar));

    boss.event("EnemyAnimationEvent_onThrowStart", withSpell(throwScallion));
    boss.animation("EnemyAnimation_attackStart1", goOn);
    boss.animation("EnemyAnimation_attackLoop1", loopWhile(&Enemy::isScallionFlying));
    boss.animation("EnemyAnimation_attackEnd1", goOn);
    boss.group("EnemyAnimationGroup_throwScallionAttack", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_onKnifeAttack", withSpell(throwKnife));
    boss.group("EnemyAnimationGroup_airKnife", standWhenDone<Enemy>);
    boss.event("EnemyAnimationEvent_onKnifeWave", withSpell(throwKnifeWave));
    boss.group("EnemyAnimationGroup_knifeWave", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_airBladeAirBoltLine", withSpell(showAimingLine));
    boss.event("EnemyAnimationEvent_onAirBladeAirBoltAttack", withSpell(shootAirBolt));
    boss.event("EnemyAnimationEvent_onAirBladeAirRain", withSpell(callAirRain));
    boss.event("EnemyAnimationEvent_onAirBladeSpawnAirBomb", withSpell(leaveAirBomb));
    boss.group("EnemyAnimationGroup_airBladeAirBomb", endAirBomb);

    boss.event("EnemyAnimationEvent_tornado", withSpell(releaseTornado));
    boss.group("EnemyAnimationGroup_tornado", tidyAndStand(endTornado));
}
