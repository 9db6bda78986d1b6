// Fire, ice and earth.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Spell/Falling/IceCage.h"
#include "Classes/Object/Spell/Ground/GroundTuberThorn.h"
#include "Classes/Object/Spell/Ground/LiWa.h"
#include "rules/spells/spell_rules.h"

namespace {

// --- The rain of fire: an effect drops it for as long as the animation lasts ---

void startFireRain(const Caster& caster) {
    caster.remember("duration", double(caster.seconds("duration")));
    const auto rain =
        qd::effectOf(caster.spell, "effectTmplId",
                     {"randomRegionTmpId", "resourceId", "warningResourceId", "warningAnimation", "flyAnimation",
                      "explodeAnimation", "height", "angle", "speed", "radius", "warningRadius"});
    if (putOn(caster.self, rain, {{"spellId", caster.spell.getId()}})) caster.remember("effectId", rain->getId());
}

void countRainDown(const Caster& caster) { caster.countDown(); }
void endFireRain(const Caster& caster) { caster.endEffect("effectId"); }

int keepRaining(const Caster& caster) {
    if (caster.countDown() > 0) return ANIMATION_AGAIN;
    endFireRain(caster);
    return ANIMATION_NEXT;
}

// --- Ice ---

void raiseIceCage(const EnemyCaster& caster) {
    caster.view.isSkillLooping = true;  // first: a cage without a prisoner ends at once
    auto* cage = IceCage::create(&caster.spell, caster.monster.currentTargetId, &caster.view);
    caster.logic.addChild(cage);
    cage->run();
}

void endIceCage(Enemy& boss, int reason) {
    if (boss.getEnemyState() != qd::MONSTERSTATE_DEATH) boss.isSkillLooping = false;
    standWhenDone(boss, reason);
}

int waitForCramponWave(const Caster& caster) {
    const bool isOver = caster.recall("finish").getBoolValue() || !qd::named<qd::GameEffect>(caster.spell, "effectId");
    return isOver ? ANIMATION_NEXT : ANIMATION_AGAIN;
}

void endCramponWave(const Caster& caster) {
    caster.endEffect("effectId");
    caster.forget({"finish"});
}

// --- Earth ---

void raiseEarthSpikes(const Caster& caster) {
    const qd::GamePosition from = caster.position();
    const int facing = caster.facing();
    caster.series(caster.count("count"), caster.seconds("interval"), [from, facing](const Caster& caster, int i) {
        auto* spike = GroundTuberThorn::create(caster.whole("resourceId"), &caster.spell);
        spike->setDamageSize(caster.number("rangeX"), caster.number("rangeY"));
        spike->setGamePosition({from.x + facing * (i * caster.number("rangeX") + caster.number("offset")), 0, from.z});
        spike->start(caster.text("animation"));
        caster.logic.addChild(spike);
    });
}

void startSlams(const Caster& caster) {
    caster.remember("count", caster.count("count"));
    caster.remember("orignalRatio", double(caster.view.getState()->timeScale));
    caster.warnOnGround();
}

void paceSlams(const Caster& caster) {
    caster.view.getState()->timeScale = std::max(0.1f, caster.positive("loopRatio"));
}

int countSlams(const Caster& caster) {
    if (const int left = caster.recall("count").getIntValue(); left > 0) {
        caster.remember("count", left - 1);
        return ANIMATION_AGAIN;
    }
    const qd::AnyValue& pace = caster.recall("orignalRatio");
    caster.view.getState()->timeScale = pace.isNull() ? 1 : pace.getFloatValue();
    caster.stopGroundWarning();
    return ANIMATION_NEXT;
}

void slam(const Caster& caster) { tossUp(caster, caster.enemiesAround(caster.number("radius"))); }

void endSlams(const Caster& caster) {
    caster.view.getState()->timeScale = std::max(0.1f, caster.findReal("orignalRatio").value_or(1));
    caster.stopGroundWarning();
}

}  // namespace

void registerBossElements(BossTable& boss) {
    boss.start("EnemyAnimationStart_fireRainStart", withSpell(startFireRain));
    boss.animation("EnemyAnimation_fireRainStart", withSpell(countRainDown));
    boss.animation("EnemyAnimation_fireRainLoop", withSpell(keepRaining));
    boss.group("EnemyAnimationGroup_fireRain", tidyAndStand(endFireRain));

    boss.event("EnemyAnimationEvent_coldConeAttackEvent", withSpell(throwColdCones));

    boss.animation("EnemyAnimationEvent_iceCageStart", withSpell(raiseIceCage));
    boss.animation("EnemyAnimationEvent_iceCageLoop", waitForSkill);
    boss.group("EnemyAnimationGroup_iceCageAttack", endIceCage);

    boss.animation("EnemyAnimation_waitFlash", withSpell(waitForCramponWave));
    boss.group("EnemyAnimationGroup_cramponWave", tidyAndStand(endCramponWave));

    boss.event("EnemyAnimationEvent_onEarthSpike", withSpell(raiseEarthSpikes));

    boss.start("EnemyAnimationStart_earthAttackStart", withSpell(startSlams));
    boss.start("EnemyAnimationStart_earthAttackLoop", withSpell(paceSlams));
    boss.animation("EnemyAnimation_earthAttackLoop", withSpell(countSlams));
    boss.event("EnemyAnimationEvent_onEarthAttack", withSpell(slam));
    boss.group("EnemyAnimationGroup_earthAttack", tidyAndStand(endSlams));
}
