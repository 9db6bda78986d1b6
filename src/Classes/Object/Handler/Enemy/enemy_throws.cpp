// What creatures throw and shoot.
#include "Classes/Object/Handler/Enemy/EnemyCaster.h"
#include "Classes/Object/Handler/shared_moves.h"
#include "Classes/Object/Shot/Bomb.h"
#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Object/Spell/Flying/ElectricBolt.h"
#include "Classes/Object/Spell/Flying/LaserEye.h"
#include "Classes/Utils/UITools.h"
#include "core/random.h"
#include "rules/fighting/bombs.h"

namespace {

// --- Bombs ---

constexpr unsigned bombSpell = 2907;  // whose range is the blast
constexpr int bombSkeleton = 9011;

qd::GamePosition scatteredRound(const qd::GamePosition& centre, float width, float depth) {
    return {centre.x + float(qd::frandom() - 0.5) * width, centre.y, centre.z + float(qd::frandom() - 0.5) * depth};
}

// `makeBomb` gets the bomb's number and its flight.
void lob(const EnemyCaster& caster, qd::GameSpell& spell, const qd::GamePosition& landing, float seconds,
         auto makeBomb) {
    const qd::GamePosition start = caster.launch("attachHead");
    const qd::GamePosition velocity{(landing.x - start.x) / seconds,
                                    ParabolicAction::_g * seconds / 2 - start.y / seconds,
                                    (landing.z - start.z) / seconds};
    const int number = caster.field.views().nextBulletId();
    Bomb* bomb = makeBomb(number, ParabolicAction::create(velocity, start, true));
    qd::noteBomb(spell, number, landing);
    bomb->setGamePosition(start);
    bomb->setLocalZOrder(caster.view.getLocalZOrder() - 1);
    bomb->setOrientation(caster.facing());
    bomb->fly();
    caster.markBurst(landing, bomb->blastRadius(), seconds);
}

void lobBomb(const EnemyCaster& caster, const qd::GamePosition& landing, float seconds) {
    qd::GameSpell* blast = caster.enemy.findSpell(bombSpell);
    if (!blast) return;
    lob(caster, *blast, landing, seconds, [&](int number, Action flight) {
        return SpellBomb::create(number, bombSkeleton, flight, &caster.logic, blast);
    });
}

void throwBomb(const EnemyCaster& caster) {
    if (const auto* target = caster.target()) lobBomb(caster, target->getGamePosition(), 1);
}

void scatterBombs(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.target();
    for (int i = 0; target && i < 8; ++i) {
        const float seconds = qd::frandom_between(0.5, 1);
        lobBomb(caster, scatteredRound(target->getGamePosition(), 1000, 500), seconds);
    }
}

void throwScallions(const EnemyCaster& caster) {
    caster.remember("scoff", false);
    const qd::GeneralGameObject* target = caster.target();
    if (!target) return;
    const qd::GamePosition aim = target->getGamePosition();
    const float spread = caster.number("bombRange");
    caster.enemy.face(aim.x);
    for (int i = 0; i < caster.count("amount"); ++i) {
        const float seconds = qd::frandom_between(0.5, 1);
        lob(caster, caster.spell, i == 0 ? aim : scatteredRound(aim, spread, spread), seconds,
            [&](int number, Action flight) {
                const auto step = qd::newStep(caster.spell);
                step->setVariable("bombAttackRadius", caster.number("bombAttackRadius"));
                auto* bomb = ScallionBomb::create(number, caster.whole("resourceId"), flight, &caster.logic, step);
                bomb->flyAnimation = caster.text("standAnimation");
                bomb->explosionAnimation = caster.text("explosionAnimation");
                return bomb;
            });
    }
}

void endScoff(Enemy& enemy, int reason, qd::GameSpell* spell) {
    if (reason != GROUP_DONE) return;
    if (auto* followUp = spell ? enemy.findSpell(qd::whole(*spell, "resetSpellTmplId")) : nullptr)
        followUp->resetCoolDownTime();
    enemy.stand();
}

// --- Shots ---

void throwDart(const Caster& caster) { caster.throwObject("attachGunpoint"); }

void sendElectricBolt(const Caster& caster) {
    constexpr int boltSkeleton = 106012;
    const qd::GeneralGameObject* target = caster.defaultTarget();
    auto* bolt = target ? ElectricBolt::create(boltSkeleton, &caster.logic, &caster.spell) : nullptr;
    if (!bolt) return;
    bolt->targetId = target->getId();
    bolt->fly();
}

void shootLaserEye(const EnemyCaster& caster) {
    constexpr Caster::PlaceNames from{"x", "y", "z"};
    constexpr float heights[] = {0, 20, -20};
    static size_t shots = 0;  // of all enemies
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    qd::GamePosition eye = caster.launch("attachGunpoint");
    eye.y += heights[shots++ % std::size(heights)];
    caster.rememberPlace(from, eye);
    if (auto* laser = LaserEye::create(&caster.logic, &caster.spell)) {
        laser->targetId = target->getId();
        laser->fly();
        laser->setShadow(caster.castShadow(caster.logic, laser->getPosition() - Vec2(0, eye.y)));
    }
    caster.forgetPlace(from);
}

void fireBeam(const Caster& caster) {
    const qd::GamePosition muzzle = caster.view.getBoneGamePosition("cannonPt1");
    caster.remember("x1", muzzle.x);
    caster.remember("x2", caster.view.getBoneGamePosition("cannonPt2").x);
    caster.remember("z", muzzle.z);
    caster.spell.actOn(&caster.self);
    caster.forget({"x1", "x2", "z"});
}

void throwChain(const Caster& caster) {
    const qd::Fighters ahead = caster.enemiesInReach();
    if (!ahead.empty() && caster.spell.canCastTo(ahead.front()))
        caster.spell.actOn(ahead.front(), qd::briefStep(caster.spell));
}

}  // namespace

void registerEnemyThrows(HandlerTable<Enemy>& enemy) {
    enemy.event("EnemyAnimationEvent_onThrowBomb", withSpell(throwBomb));
    enemy.event("EnemyAnimationEvent_onRandomlyThrowBombs", withSpell(scatterBombs));
    enemy.event("EnemyAnimationEvent_onThrowTwoScallion", withSpell(throwScallions));
    enemy.group("EnemyAnimationGroup_attackScoff", endScoff);

    enemy.event("EnemyAnimationEvent_onDart", withSpell(throwDart));
    enemy.group("EnemyAnimationGroup_dart", standWhenDone<Enemy>);
    enemy.event("EnemyAnimationEvent_onBarrage", withSpell(throwFan));
    enemy.event("EnemyAnimationEvent_onTentacleAttackEvent", withSpell(throwFan));
    enemy.group("EnemyAnimationGroup_barrage", standWhenDone<Enemy>);

    enemy.event("EnemyAnimationEvent_onElectricBoltAttack", withSpell(sendElectricBolt));
    enemy.event("EnemyAnimationEvent_onLaserEyeAttack", withSpell(shootLaserEye));
    enemy.event("EnemyAnimationEvent_onBeamAttack", withSpell(fireBeam));
    enemy.event("EnemyAnimationEvent_onSteelChainAttack", withSpell(throwChain));
    enemy.start("EnemyAnimationStart_threeFireBall", withSpell(sendThreeFireballs));
}
