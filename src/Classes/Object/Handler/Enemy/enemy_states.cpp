// What every enemy does between its moves: standing, walking, plain blows, coming, fleeing and dying.
#include "Classes/Object/Handler/Enemy/EnemyCaster.h"
#include "Classes/Object/Handler/register_handlers.h"

namespace {

auto playWhenDone(const char* group) {
    return [group](Enemy& enemy, int reason) {
        if (reason == GROUP_DONE) enemy.playAnimation(group);
    };
}

auto loopInState(qd::MonsterState state) {
    return [state](Enemy& enemy) { return enemy.getEnemyState() == state ? ANIMATION_AGAIN : ANIMATION_NEXT; };
}

void keepStanding(Enemy& enemy, int reason) {
    const qd::GameMonster* monster = enemy.getGameMonster();
    if (reason == GROUP_DONE && monster && !monster->isControlled()) enemy.standAnimation();
}

void keepWalking(Enemy& enemy, int reason) {
    if (reason == GROUP_DONE) enemy.walkAnimation();
}

void recoverFromWound(Enemy& enemy, int reason) {
    if (reason != GROUP_DONE) return;
    switch (enemy.getEnemyState()) {
        case qd::MONSTERSTATE_DEATH:
        case qd::MONSTERSTATE_EXTERNALCONTROL:
            return;
        case qd::MONSTERSTATE_STAND:
            return enemy.standAnimation();
        case qd::MONSTERSTATE_FOLLOW:
            return enemy.walkAnimation();
        case qd::MONSTERSTATE_STUN:
            return enemy.stunAnimation();
        default:
            return enemy.stand();
    }
}

void reportEntrance(Enemy& enemy, int reason) { enemy.specialEnterCompeteCallBack(reason); }

void slipAway(Enemy& enemy, int reason) {
    if (reason != GROUP_DONE) return;
    enemy.setVisible(false);
    enemy.runAction(call([&enemy] { enemy.destroy(); }));
}

void changeCollision(Enemy& enemy, const SkeletonEvent& cue) {
    if (cue.i == 0) enemy.takeOff();
    if (cue.i == 1) enemy.setCollisionState(true);
}

void hurtWhomItTouches(Enemy& enemy) {
    const Ref<qd::GameSpell> spell = enemy.getNextSpell();
    const Ref<qd::GameMonster> monster = enemy.getGameMonster();
    if (!spell || !monster || !monster->getScene()) return;
    for (const auto& other : monster->getScene()->getBattleObjectListWithType(monster, qd::TARGET_ENEMY))
        if (other->isActive() && other->intersectsObject(monster)) spell->actOn(other);
}

}  // namespace

void registerEnemyStates(HandlerTable<Enemy>& enemy) {
    enemy.group("EnemyAnimationGroup_stand", keepStanding);
    enemy.group("EnemyAnimationGroup_standWound", recoverFromWound);
    enemy.group("EnemyAnimationGroup_standWounded", playWhenDone("standWounded"));
    enemy.group("EnemyAnimationGroup_walk", keepWalking);
    enemy.group("EnemyAnimationGroup_walkJump", playWhenDone("walkJump"));
    enemy.group("EnemyAnimationGroup_run", playWhenDone("run"));
    enemy.group("EnemyAnimationGroup_stun", standWhenDone<Enemy>);
    enemy.group("EnemyAnimationGroup_getup", standWhenDone<Enemy>);
    enemy.animation("EnemyAnimation_stun", loopInState(qd::MONSTERSTATE_STUN));
    enemy.event("EnemyAnimationEvent_onChangeCollisionState", changeCollision);

    enemy.group("EnemyAnimationGroup_attack", standWhenDone<Enemy>);
    enemy.group("EnemyAnimationGroup_skill", standWhenDone<Enemy>);
    enemy.group("EnemyAnimationGroup_bite", standWhenDone<Enemy>);
    enemy.event("EnemyAnimationEvent_onAttack", &Enemy::commitAttack);
    enemy.event("EnemyAnimationEvent_onBiteAttack", &Enemy::commitBiteAttack);

    enemy.group("EnemyAnimationGroup_flung", standWhenDone<Enemy>);
    enemy.group("EnemyAnimationGroup_flungMiss", standWhenDone<Enemy>);
    enemy.animation("EnemyAnimation_run", loopInState(qd::MONSTERSTATE_FOLLOW_LOCK_SPELL));
    enemy.animation("EnemyAnimation_creep", loopInState(qd::MONSTERSTATE_FOLLOW_LOCK_SPELL));

    enemy.group("EnemyAnimationGroup_onBarrageWalkGroup", doNothing);
    enemy.animation("EnemyAnimation_onBarrageWalk", playAgain);
    enemy.event("EnemyAnimationEvent_onBarrageAttackEvent", hurtWhomItTouches);

    enemy.group("EnemyAnimationGroup_creepEnter", reportEntrance);
    enemy.group("EnemyAnimationGroup_appear", reportEntrance);
    enemy.group("EnemyAnimationGroup_specialEnter", reportEntrance);

    enemy.group("EnemyAnimationGroup_runAway", playWhenDone("fleeLoop"));
    enemy.group("EnemyAnimationGroup_fleeLoop", playWhenDone("fleeLoop"));
    enemy.group("EnemyAnimationGroup_fleeEnd", slipAway);

    enemy.group("EnemyAnimationGroup_death", &Enemy::removeShadow);
    enemy.group("EnemyAnimationGroup_deathFly", &Enemy::removeShadow);
    enemy.group("EnemyAnimationGroup_deathFly1", &Enemy::removeShadow);
    enemy.group("EnemyAnimationGroup_deathExplosion", [](Enemy& dying) { dying.die(0); });
}

void registerEnemyHandlers() {
    HandlerTable<Enemy> enemy;
    registerEnemyStates(enemy);
    registerEnemyCharges(enemy);
    registerEnemyThrows(enemy);
    registerEnemyAreas(enemy);
}
