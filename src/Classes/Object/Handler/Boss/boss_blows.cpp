// What a boss does to those who stand near it: blows, beams, combos, the whirlwind and the frenzy.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Spell/SimpleAnimationObject.h"

namespace {

void strikeHeavily(const Caster& caster) { caster.actOn(caster.enemiesInReach()); }

void strikeWithPalm(const Caster& caster) {
    auto* palm = SimpleAnimationObject::create(caster.whole("resourceId"), &caster.spell);
    palm->setOriginalOrientation(1);
    palm->setOrientation(caster.facing());
    palm->setGamePosition(caster.launch("attachGunpoint"));
    palm->start(caster.text("animation"));
    caster.logic.addChild(palm);
    strikeHeavily(caster);
}

void markBeam(const EnemyCaster& caster) {
    caster.markLane(caster.view.getBoneGamePosition("laserbeamPt1").x,
                    caster.view.getBoneGamePosition("laserbeamPt2").x, caster.spell.getCastRangeY(),
                    caster.seconds("warningTime"));
}

void sweepBeam(const Caster& caster) {
    const float lens = caster.view.getBoneGamePosition("laserbeamPt1").x;
    const float end = caster.view.getBoneGamePosition("laserbeamPt2").x;
    caster.actOn(
        caster.enemiesAhead({lens, 0, caster.position().z}, std::abs(end - lens), caster.spell.getCastRangeY()));
}

void strikeAndStun(const Caster& caster) {
    if (!caster.target() || !caster.spell.canCastTo(caster.target())) return;
    caster.actOn(caster.target());
    for (const auto& enemy : caster.enemiesAhead(caster.position(), caster.number("rangeX"), caster.number("rangeZ")))
        caster.castEffect("stunEffectId", *enemy);
}

void strikeAndBurn(const EnemyCaster& caster) {
    if (!caster.target()) return;
    caster.castBuff("fireEffectInfoTmpId", *caster.target());
    caster.enemy.commitAttack();
}

void sting(const Caster& caster) {
    const qd::GamePosition tip = caster.launch("attachGunpoint");
    for (const auto& enemy : caster.enemiesAhead(tip, caster.number("rectXLen"), caster.number("rectZLen") / 2)) {
        caster.actOn(enemy.get());
        caster.putEffect(caster.whole("speedDownEffectTmplId"), *enemy, {{"ratio", caster.param("speedDownRatio")}});
    }
}

// A share of what each has left, whatever its armour.
void strikeInRage(const Caster& caster) {
    flashScreen(caster);
    for (const auto& enemy : caster.enemies()) {
        caster.castBuff("effectInfoTmplId", *enemy);
        qd::post(new qd::NoCalBattleAttack(&caster.self, enemy,
                                           enemy->getHp() * std::max(0.f, caster.number("damageRatio"))));
    }
}

// --- The combo ---

void batter(const EnemyCaster& caster) { caster.target() ? caster.actOn(caster.target()) : caster.enemy.stand(); }

void endBatter(Enemy& boss, int reason, qd::GameSpell* spell) {
    if (reason != GROUP_DONE) return;
    const auto caster = Caster::of(boss, spell);
    if (!caster || !endCombo(*caster)) return boss.stand();
    qd::GameSpell* followUp = boss.findSpell(caster->whole("nextSepll"));
    boss.setCurrentSpell(followUp);
    followUp && caster->target() ? void(followUp->castTo(caster->target())) : boss.stand();
}

// --- Spinning ---

void whirl(const EnemyCaster& caster) {
    constexpr unsigned whirlwindSpell = 9905;
    if (caster.enemy.findSpell(whirlwindSpell)) caster.actOn(caster.defaultTarget());
}

void endWhirl(const Caster& caster) { caster.endEffect("whirlwindEffectId"); }

void startBossFrenzy(const Caster& caster) {
    caster.warnOnGround("frenzyWarning");
    startFrenzy(caster);
}

void endBossFrenzy(const Caster& caster) {
    caster.stopGroundWarning();
    endFrenzy(caster);
}

}  // namespace

void registerBossBlows(BossTable& boss) {
    boss.group("EnemyAnimationGroup_skillEnd", standWhenDone<Enemy>);
    boss.event("EnemyAnimationEvent_onHeaveyAttack", withSpell(strikeHeavily));
    boss.event("EnemyAnimationEvent_onAirPalmAttack", withSpell(strikeWithPalm));
    boss.start("EnemyAnimationStart_laserBeam", withSpell(markBeam));
    boss.event("EnemyAnimationEvent_onLaserBeamAttack", withSpell(sweepBeam));
    boss.event("EnemyAnimationEvent_onLightAttackEvent", withSpell(strikeAndBurn));
    boss.event("EnemyAnimationEvent_onAttackAngryAttack", withSpell(strikeInRage));
    boss.event("EnemyAnimationEvent_onShredThePreyAttack", &Enemy::commitAttack);

    boss.event("PartnerAnimationEvent_onBossAttack4", withSpell(strikeAndStun));
    boss.group("EnemyAnimationGroup_attack4", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_onStingerAttackEvent", withSpell(sting));
    boss.group("EnemyAnimationGroup_onStingerAttackGroup", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_onBatter", withSpell(batter));
    boss.animation("EnemyAnimationEvent_attack1", withSpell(countStep));
    boss.animation("EnemyAnimationEvent_attack2", withSpell(countStep));
    boss.group("EnemyAnimationGroup_batter", endBatter);
    boss.group("EnemyAnimationGroup_attack3", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_onWhirlwindAttack", withSpell(whirl));
    boss.group("EnemyAnimationEvent_whirlwindAttack", tidyAndStand(endWhirl));

    boss.animation("EnemyAnimation_frenzyStart", withSpell(startBossFrenzy));
    boss.animation("EnemyAnimation_frenzyLoop", withSpell(loopForDuration));
    boss.group("EnemyAnimationGroup_frenzy", tidyAndStand(endBossFrenzy));
}
