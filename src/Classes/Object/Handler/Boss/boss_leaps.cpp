// A boss jumps out of the picture and comes down on its target, unless a lamp post is planted there in time.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Template/EffectTemplate.h"
#include "hud/Field/AlertNode.h"
#include "rules/effects/effect_rules.h"
#include "world/events.h"

namespace {

constexpr unsigned landingSpell = 9906;  // whose range is the impact
constexpr int ringTag = 9100;
constexpr int inTheAirTag = 9102;  // of the action that times the flight
constexpr Caster::PlaceNames landingPlace{"x", "y", "z"};

// --- The marker: one a boss ---

int alertTagOf(const Enemy& boss) { return int(uint32_t(boss.getMonsterId()) + 10000); }

AlertNode* alertOf(const Enemy& boss) {
    return boss.getParent() ? dynamic_cast<AlertNode*>(boss.getParent()->getChildByTag(alertTagOf(boss))) : nullptr;
}

void countJump(EnemyBoss& boss) {
    ++boss.jumpCount;
    if (!alertOf(boss) && boss.getParent())
        boss.getParent()->addChild(AlertNode::create(boss.getMonsterId()), -9100, alertTagOf(boss));
}

void showAlert(const EnemyCaster& caster, int ringSkeleton, const qd::GamePosition& place) {
    AlertNode* alert = alertOf(caster.enemy);
    if (!alert) return;
    alert->setPosition(ConvertFromGameSpaceToWorldSpace(place));
    if (alert->getChildByTag(ringTag)) return;
    SpellObject* ring = addLoopingPiece(caster, alert, ringSkeleton, "effectLoop");
    ring->setTag(ringTag);
    if (const qd::GameSpell* landing = caster.enemy.findSpell(landingSpell)) ring->setReach(landing->getCastRangeX());
}

void endJumps(EnemyBoss& boss) {
    if (AlertNode* alert = alertOf(boss)) alert->removeFromParent();
    boss.jumpCount = 0;
}

int comeDown(Enemy& boss) {
    boss.setVisible(true);
    if (!std::exchange(boss.isLamppostRequested, false)) return ANIMATION_NEXT;
    boss.setCollisionState(true);
    boss.playAnimation("jumpOnLamppost");
    return ANIMATION_STOP;
}

qd::GameSpell* impactOf(const Enemy& boss) { return boss.isLamppostRequested ? nullptr : boss.findSpell(landingSpell); }

// --- One high jump ---

void takeOffHigh(EnemyBoss& boss) {
    const auto caster = Caster::of(boss, boss.getCurrentSpell());
    if (!caster) return;
    boss.takeOff();
    boss.isJumping = caster->defaultTarget();
    if (boss.isJumping) countJump(boss);
}

void hoverOverTarget(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    const qd::GamePosition below{target->getGamePosition().x, 0, target->getGamePosition().z};
    caster.enemy.moveTo(below);
    showAlert(caster, 110004, below);
    Avatar* hero = caster.field.views().avatarView();
    const bool offersLamp =
        hero && caster.field.views().getAnimationObjectById(target->getId()) == hero && hero->hasLamppost();
    if (AlertNode* alert = alertOf(caster.enemy); alert && offersLamp) alert->showLampButton();
}

void leaveThePicture(const EnemyCaster& caster) {
    if (!caster.defaultTarget()) return;
    Enemy& boss = caster.enemy;
    boss.setVisible(false);
    boss.runAction(sequence(delay(2), call([&boss] { withSpell(hoverOverTarget)(boss); }), delay(2),
                            call([&boss] { boss.isJumping = false; })))
        ->setTag(inTheAirTag);
}

void leaveTheSky(const EnemyCaster& caster) {
    if (!caster.defaultTarget()) return;
    caster.enemy.setVisible(false);
    caster.enemy.isJumping = false;
}

int waitInTheSky(const EnemyCaster& caster) {
    if (!caster.enemy.isJumping) return comeDown(caster.enemy);
    caster.monster.reCalDefaultTarget();
    if (!caster.defaultTarget()) return ANIMATION_AGAIN;
    leaveTheSky(caster);
    return ANIMATION_NEXT;
}

void landOnTarget(const EnemyCaster& caster) {
    qd::GameSpell* impact = impactOf(caster.enemy);
    qd::GeneralGameObject* target = caster.defaultTarget();
    if (impact && target && qd::groundDistance(target->getGamePosition(), caster.position()) < impact->getCastRangeX())
        impact->actOn(target);
}

void endHighJump(EnemyBoss& boss, int reason) {
    endJumps(boss);
    boss.stopActionByTag(inTheAirTag);
    if (reason != GROUP_DONE) return;
    boss.setCollisionState(true);
    boss.stand();
}

// --- Several low ones ---

void takeOffLow(EnemyBoss& boss) {
    const auto caster = EnemyCaster::of(boss, boss.getCurrentSpell());
    if (!caster) return;
    boss.takeOff();
    const qd::GeneralGameObject* target = caster->defaultTarget();
    const qd::GamePosition goal = target ? target->getGamePosition() : caster->position();
    caster->rememberPlace(landingPlace, goal);
    if (!target) return;
    countJump(boss);
    showAlert(*caster, 9001, {goal.x, 0, goal.z});
}

void hideInJump(const Caster& caster) { caster.view.setVisible(false); }

int dropOnMark(const EnemyCaster& caster) {
    const qd::GamePosition mark = caster.recallPlace(landingPlace);
    if (!caster.recall("x").isNull()) caster.enemy.setGamePosition({mark.x, 0, mark.z});
    return comeDown(caster.enemy);
}

void landAmongThem(const EnemyCaster& caster) {
    if (qd::GameSpell* impact = impactOf(caster.enemy))
        Cast(impact).actOn(caster.enemiesAround(impact->getCastRangeX()));
}

void endLowJumps(EnemyBoss& boss, int reason, qd::GameSpell* spell) {
    const auto caster = Caster::of(boss, spell);
    endJumps(boss);
    if (caster) caster->forgetPlace(landingPlace);
    if (reason != GROUP_DONE) return;
    boss.stand();
    boss.setCollisionState(true);
    if (caster) caster->castEffect("stunEffectId", caster->self);
}

// --- Caught on the lamp ---

// Who hangs there can be hurt, whatever has protected him.
void openShell(qd::GameMonster& boss) {
    for (const auto& effect : boss.getGameEffectList())
        if (effect->getTemplate()->logicType == "DamageImmuneEffectLogic") qd::end(*effect);
}

// Nothing shakes it off before its time: who is held can be neither stunned nor pulled.
int hangOnLamppost(Enemy& boss) {
    qd::GameMonster* monster = boss.getGameMonster();
    if (!monster) return ANIMATION_NEXT;
    openShell(*monster);
    forceMove(*monster, "StopMoveControlLogic", {}, monster->getId());
    boss.isOnLamppost = true;
    boss.runAction(sequence(delay(5), call([&boss] { boss.isOnLamppost = false; })));
    emit(*monster, qd::ev::CaughtOnLamppost, *monster);
    return ANIMATION_NEXT;
}

void dropOffLamppost(Enemy& boss) {
    if (qd::GameMonster* monster = boss.getGameMonster()) letGo(*monster, monster->getId());
}

}  // namespace

void registerBossLeaps(BossTable& boss) {
    boss.event("EnemyAnimationEvent_onJumpStart", takeOffHigh);
    boss.animation("EnemyAnimation_jumpStart", withSpell(leaveThePicture));
    boss.animation("EnemyAnimation_jumpLoop", withSpell(waitInTheSky));
    boss.animation("EnemyAnimation_jumpEnd2", withSpell(leaveTheSky));
    boss.event("EnemyAnimationEvent_onJumpAttack", withSpell(landOnTarget));
    boss.group("EnemyAnimationGroup_jump", endHighJump);

    boss.event("EnemyAnimationEvent_onMultiJumpStart", takeOffLow);
    boss.animation("EnemyAnimation_multiJumpStart", withSpell(hideInJump));
    boss.animation("EnemyAnimation_multiJumpLoop", withSpell(dropOnMark));
    boss.animation("EnemyAnimation_multiJumpEnd2", goOn);
    boss.event("EnemyAnimationEvent_onMultiJumpAttack", withSpell(landAmongThem));
    boss.group("EnemyAnimationGroup_multiJump", endLowJumps);

    boss.animation("EnemyAnimation_jumpOnLamppostStart", hangOnLamppost);
    boss.animation("EnemyAnimation_jumpOnLamppostLoop", loopWhile(&Enemy::isOnLamppost));
    boss.group("EnemyAnimationGroup_jumpOnLamppost", dropOffLamppost);
}
