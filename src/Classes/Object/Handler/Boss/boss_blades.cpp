// The broadsword, the spinning blade, the dashes and the guard.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Spell/Control/ClawDartManager.h"
#include "Classes/Object/Spell/Control/HugeBladeCyclotronManager.h"
#include "Classes/Object/View/FighterFeedback.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/MonsterTemplate.h"
#include "world/events.h"

namespace {

// --- The broadsword: up with the first stroke, down with the second ---

void lift(const Caster& caster) {
    const qd::GamePosition tip = caster.launch("areaSkillPt");
    const qd::GamePosition& left = tip.x > caster.position().x ? caster.position() : tip;
    const float depth = caster.number("attackLength");
    qd::AnyArray lifted;
    for (const auto& enemy :
         caster.enemiesIn({left.x, left.z - depth / 2, std::abs(tip.x - caster.position().x), depth})) {
        caster.actOn(enemy.get());
        const Action up = backOut(moveBy(1, {0, caster.number("attackHeight")}));
        up->setTag(FighterFeedback::liftTag);
        raise(ev::toSkyEvent, {enemy->getId(), up});
        lifted.pushBack(enemy->getId());
    }
    caster.remember("attackTargetList", lifted);
    caster.view.isSkillLooping = lifted.size() > 0;
}

void dropLifted(const Caster& caster) {
    for (const qd::Id id : qd::idsOf(caster.recall("attackTargetList")))
        raise(ev::toGroundEvent, {id, -caster.number("attackHeight")});
    caster.forget({"attackTargetList"});
    caster.view.isSkillLooping = false;
}

void slamLifted(const Caster& caster) {
    Listeners whileItStrikes;
    listen(whileItStrikes, qd::ev::AttackBegin, [&](qd::BattleAttack& attack) {
        if (attack.getOwner() == &caster.self) attack.setEffectRatio(caster.number("spellEffectRatio2"));
    });
    for (const qd::Id id : qd::idsOf(caster.recall("attackTargetList")))
        if (auto* lifted = activeFighter(id)) caster.actOn(lifted);
    dropLifted(caster);
}

void swingBroadsword(const Caster& caster, const SkeletonEvent& cue) {
    if (cue.i == 1) lift(caster);
    if (cue.i == 2) slamLifted(caster);
}

int goOnIfLifted(Enemy& boss) {
    if (boss.isSkillLooping) return ANIMATION_NEXT;
    boss.stand();
    return ANIMATION_STOP;
}

// --- The spinning blade ---

constexpr int spinTag = 9103;  // of the action that times it

void stopSpinning(Enemy& boss) {
    boss.stopActionByTag(spinTag);
    boss.isSkillLooping = false;
    if (boss.getShadow() && boss.getGameMonster())
        boss.getShadow()->setScale(boss.getGameMonster()->getTemplate()->shadowScale);
}

void startSpinning(const EnemyCaster& caster) {
    Enemy& boss = caster.enemy;
    runManager<HugeBladeCyclotronManager>(caster);
    boss.isSkillLooping = true;
    if (boss.getShadow()) boss.getShadow()->setScale(3);
    boss.runAction(sequence(delay(caster.seconds("time")), call([&boss] { stopSpinning(boss); })))->setTag(spinTag);
}

void endSpin(const EnemyCaster& caster) {
    stopSpinning(caster.enemy);
    caster.stopControlManagers();
}

void endDashes(const Caster& caster) { caster.stopControlManagers(); }

}  // namespace

void registerBossBlades(BossTable& boss) {
    boss.event("EnemyAnimationEvent_onBroadswordUpDownEvent", withSpell(swingBroadsword));
    boss.animation("EnemyAnimation_onAttackUp", goOnIfLifted);
    boss.animation("EnemyAnimation_onAttackDown", goOn);
    boss.group("EnemyAnimationGroup_onBroadswordUpDown", tidyAndStand(dropLifted));

    boss.animation("EnemyAnimation_onCyclotronStart", withSpell(startSpinning));
    boss.animation("EnemyAnimation_onCyclotronLoop", waitForSkill);
    boss.animation("EnemyAnimation_onCyclotronEnd", goOn);
    boss.group("EnemyAnimationGroup_onHugeBladeCyclotron", tidyAndStand(endSpin));

    boss.animation("EnemyAnimationEvent_skill2Start", withSpell(startSpinning));
    boss.animation("EnemyAnimationEvent_skill2Loop", waitForSkill);
    boss.animation("EnemyAnimationEvent_skill2End", goOn);
    boss.group("EnemyAnimationGroup_storm", tidyAndStand(endSpin));

    boss.animation("EnemyAnimation_clawStart", withSpell(runManager<ClawDartManager>));
    boss.animation("EnemyAnimation_soloStart", withSpell(runManager<ViolinSoloManager>));
    boss.animation("EnemyAnimation_clawLoop", waitForSkill);
    boss.group("EnemyAnimationGroup_clawDart", tidyAndStand(endDashes));

    boss.animation("EnemyAnimation_defenseStart", withSpell(startGuardCountdown));
    boss.start("EnemyAnimationStart_defenseLoop", withSpell(raiseGuard));
    boss.animation("EnemyAnimation_defenseLoop", withSpell(holdGuard));
    boss.event("EnemyAnimationEvent_onDefenseAttack", withSpell(strikeAround));
    boss.group("EnemyAnimationGroup_defense", tidyAndStand(dropGuard));
}
