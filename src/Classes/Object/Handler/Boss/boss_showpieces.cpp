// Changes of form, and the moves that take the whole stage.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Spell/Control/AllCityHotDance.h"
#include "Classes/Object/Spell/Control/CherryStormManager.h"
#include "core/random.h"
#include "world/events.h"
#include "world/instance/scene_messages.h"
#include "world/monster/GameBoss.h"

namespace {

// --- Changes of form ---

void showNewForm(EnemyBoss& boss, int reason) {
    if (reason == GROUP_DONE) boss.wearAura(EnemyBoss::formAura, "animation");
    standWhenDone(boss, reason);
}

int chargeNewForm(EnemyBoss& boss) {
    const auto caster = Caster::of(boss, boss.getCurrentSpell());
    if (!caster) return ANIMATION_NEXT;
    if (const auto aura = caster->findWhole("effectId")) boss.wearAura(*aura, "stand", -1);
    caster->castBuff("effectInfoTmpId_1", caster->self);
    caster->castBuff("effectInfoTmpId_2", caster->self);
    return ANIMATION_NEXT;
}

void takeFormBuff(const Caster& caster) {
    if (const auto* buff = caster.castBuff("effectInfoTmpId", caster.self)) caster.remember("effectId", buff->getId());
}

void dropFormerBuff(const EnemyCaster& caster) {
    if (const auto former = Caster::of(caster.view, caster.enemy.findSpell(caster.whole("spellTmpId"))))
        former->endEffect("effectId");
}

void endChangeOfForm(Enemy& boss, int reason) {
    if (reason != GROUP_DONE) {
        qd::DebugLog("changeForm is interrupted");
        return boss.setCollisionState(true);
    }
    if (boss.isActive()) boss.getGameMonster()->setControlled(false, 0);
    boss.stand();
}

void enterNamedPhase(Enemy& view, int reason, qd::GameSpell* spell) {
    auto* boss = dynamic_cast<qd::GameBoss*>(view.getGameMonster());
    if (reason != GROUP_DONE || !boss) return;
    boss->setCollisionState(true);
    boss->setNextSpell(nullptr);
    boss->setPhaseIndex(Cast(spell).whole("phaseIndex") - 1);
    boss->clearSpellSequence();
    boss->buildSpellSequence();
    boss->onSwitchSpell();
    view.stand();
}

// --- Into another monster ---

void showMorph(const Caster& caster) {
    playOnce(&caster.logic, 106022, "stand", ConvertFromGameSpaceToWorldSpace(caster.position()),
             int(-caster.position().z));
}

void endMorph(Enemy& boss, int reason) {
    if (reason != GROUP_DONE) return;
    boss.setVisible(false);
    boss.setDeathType(-1);
    boss.die(0);
}

void setOnStage(Enemy& boss, bool isThere) {
    boss.isSkillLooping = !isThere;
    boss.setCollisionState(isThere);
    boss.setVisible(isThere);
}

void startMorphCutScene(const EnemyCaster& caster) {
    if (caster.view.isSkillLooping) return;
    const auto* script = qd::getTemplate<qd::CutSceneTemplate>(caster.whole("cutSceneId"));
    qd::CutSceneMsg message;
    if (!script || !qd::createCutSceneMsg(*script, message)) return caster.complain("there is no such cut scene");
    setOnStage(caster.enemy, false);
    caster.monster.watchTarget(&caster.scene, qd::ev::onStopCutSceneOver,
                               [boss = Weak<Enemy>(&caster.enemy), monster = &caster.monster, scene = &caster.scene] {
                                   if (boss) setOnStage(*boss, true);
                                   monster->unwatchTarget(scene, qd::ev::onStopCutSceneOver);
                               });
    qd::emit(caster.scene, qd::ev::StartCutScene, message);
}

// --- The whole stage ---

void startDance(const Caster& caster) {
    caster.view.isSkillLooping = true;
    caster.view.setCollisionState(true);
    runManager<AllCityHotDance>(caster);
}

void endDance(Enemy& boss, int reason, qd::GameSpell* spell) {
    const auto caster = Caster::of(boss, spell);
    if (caster && reason == GROUP_DONE) caster->castEffect("stunEffectId", caster->self);
    boss.setCollisionState(true);
}

void raiseCherryStorm(const Caster& caster) {
    const int scatter = int(std::abs(caster.number("stormRange")) / 2);
    qd::GamePosition eye = caster.middleOfScreen();
    eye.x += qd::random_between(-scatter, scatter);
    auto* storm = CherryStormManager::create(&caster.spell, &caster.view);
    storm->setGamePosition(eye);
    caster.logic.addChild(storm);
    storm->run();
}

// The weather stays until it changes again, and so does what it has brought.
void changeWeather(const Caster& caster) {
    Node& sky = *caster.land.frontLayer();
    if (Node* former = sky.getChildByName("snowAni")) former->removeFromParent();
    const Size window = caster.field.sceneNode()->getContentSize();
    addLoopingPiece(caster, &sky, caster.whole("snowResId"), caster.text("aniName"),
                    sky.toLocal({window.width / 2, window.height / 2}))
        ->setName("snowAni");
    for (const auto& enemy : caster.enemies()) {
        cancelEffect(enemy->getVariable("weatherEffectId").getLongValue());
        enemy->setVariable("weatherEffectId", caster.putBuff(caster.whole("effectInfoId"), *enemy));
    }
}

}  // namespace

void registerBossShowpieces(BossTable& boss) {
    boss.group("EnemyAnimationGroup_DakelvaraBossChangeForm", showNewForm);
    boss.animation("EnemyAnimationEvent_lightningBossChangeForm", chargeNewForm);

    boss.animation("EnemyAnimation_guardBossChangeForm", withSpell(takeFormBuff));
    boss.animation("EnemyAnimation_guardBossChangeForm1", withSpell(dropFormerBuff));
    boss.group("EnemyAnimationGroup_changeForm", endChangeOfForm);

    boss.animation("EnemyAnimation_changeFire1", goOn);
    boss.group("EnemyAnimationGroup_coldTransform", enterNamedPhase);

    boss.animation("EnemyAnimation_transform", goOn);
    boss.event("EnemyAnimationEvent_onMorphDeath", withSpell(showMorph));
    boss.group("EnemyAnimationGroup_morph", endMorph);

    boss.start("EnemyAnimationStart_onStartMorph", withSpell(startMorphCutScene));
    boss.animation("EnemyAnimationEvent_onBeforeMorph", waitForSkill);
    boss.group("EnemyAnimationGroup_onMorphAndChangeScene", standWhenDone<Enemy>);

    boss.animation("EnemyAnimation_onDanceStart", withSpell(startDance));
    boss.animation("EnemyAnimation_onDanceLoop", waitForSkill);
    boss.animation("EnemyAnimation_onDanceEnd", goOn);
    boss.group("EnemyAnimationGroup_onAllCityHotDanceGroup", endDance);

    boss.animation("EnemyAnimation_cherryStormStart", withSpell(raiseCherryStorm));
    boss.start("EnemyAnimationStart_longNight",
               withSpell(raiseCherryStorm));  // it comes, even if its caster is stunned
    boss.event("EnemyAnimationEvent_onChangeWeather", withSpell(changeWeather));
    boss.event("EnemyAnimationEvent_onCharm", withSpell(actWithoutTarget));
}
