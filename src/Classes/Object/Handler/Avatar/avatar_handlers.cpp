// The hero's basic moves: standing, firing, aiming, reloading, changing weapons, falling and winning.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Handler/HandlerTable.h"
#include "Classes/Object/Handler/register_handlers.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/InstanceTemplate.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"

namespace {

constexpr int SHOOT_TYPE_REPEAT = 2;  // fires for as long as the button is held

qd::GameWeapon* gunOf(Avatar& avatar) {
    return avatar.getCurrentWeapon() ? avatar.getCurrentWeapon()->getGameWeapon() : nullptr;
}

// --- The ends of groups ---

void endStand(Avatar& avatar, int reason) {
    if (reason != GROUP_DONE || !gunOf(avatar)) return;
    if (gunOf(avatar)->isRunning() && avatar.isShootable()) avatar.getGameAvatar()->startFire();
    if (!avatar.getAnimationGroupState(Avatar::mainTrack)->isRunning()) avatar.playWeaponAction(qd::WEAPON_STAND);
}

void endPrepare(Avatar& avatar, int reason) {
    avatar.afterPrepare();
    endStand(avatar, reason);
}

void endWound(Avatar& avatar, int reason) {
    if (reason == GROUP_DONE) avatar.setWeaponState(qd::WEAPON_STAND);
}

// However a shot has ended, the gun is free for the next.
void afterShooting(Avatar& avatar, int reason) {
    qd::GameWeapon* gun = gunOf(avatar);
    if (gun && reason == GROUP_DONE) gun->setState(qd::WEAPON_STAND);
    avatar.getGameAvatar()->initWeaponReload();
    avatar.checkTempWeaponCap();
}

void endAttack(Avatar& avatar, int reason) {
    avatar.setFireAnimation(false);
    if (reason == GROUP_DONE) avatar.setCancelShooting(true);
    qd::GameWeapon* gun = avatar.getGameAvatar()->getCurrentWeapon();
    if (gun && reason == GROUP_INTERRUPTED) gun->setRunning(false);
    afterShooting(avatar, reason);
}

// From here on she goes again where she is led.
void endBackStep(Avatar& avatar) {
    avatar.unlockSkillMove();
    avatar.setVelocity({});
    if (BattleField::running) BattleField::running->hands().steer();
}

void endSpecialAttack(Avatar& avatar, int reason) {
    reason == GROUP_INTERRUPTED ? endBackStep(avatar) : avatar.unlockSkillMove();
    endAttack(avatar, reason);
}

void endAimArrow(Avatar& avatar, int reason) {
    qd::GameWeapon* gun = gunOf(avatar);
    if (gun) gun->afterAim();
    const bool isLettingFly = reason == GROUP_INTERRUPTED && gun && gun->getState() == qd::WEAPON_ATTACK;
    if (isLettingFly) return;  // the attack's own end sees to the rest
    avatar.setFireAnimation(false);
    afterShooting(avatar, reason);
    if (reason == GROUP_DONE) avatar.playAnimation("emNormal");
}

void endAim(Avatar& avatar, int reason) {
    avatar.setFireAnimation(false);
    if (qd::GameWeapon* gun = gunOf(avatar)) gun->afterAim();
    afterShooting(avatar, reason);
    if (reason == GROUP_DONE) avatar.playAnimation("emNormal");
}

void endReload(Avatar& avatar, int reason) {
    qd::GameAvatar& fighter = *avatar.getGameAvatar();
    const qd::GameWeapon* gun = gunOf(avatar);
    if (!gun) return;
    if (reason == GROUP_DONE) {
        avatar.setWeaponState(qd::WEAPON_STAND);
    } else if (!fighter.canBeUseActiveSkill() || avatar.isPlayingSpell() || avatar.isFireAnimationOn()) {
        fighter.cancelWeaponReload();
    } else if (gun->getState() != qd::WEAPON_RELOAD) {
        fighter.initWeaponReload();
    }
}

void endThrowGrenade(Avatar& avatar, int reason) {
    avatar.unlockSkillMove();
    avatar.afterPlaySpell();
    avatar.endCast();
    if (reason == GROUP_DONE) avatar.setWeaponState(qd::WEAPON_STAND);
}

void endGetup(Avatar& avatar, int reason) {
    emit(*avatar.getGameAvatar(), ev::onWeaponClickEnableEvent, true);
    if (avatar.getAvatarState() == qd::AVATARSTATE_PROTECTED) avatar.stand();  // on automatic no step would tell
    if (reason != GROUP_DONE) return;
    avatar.setWeaponState(qd::WEAPON_STAND);
    avatar.playAnimation("emNormal");
}

void endVictory(Avatar& avatar) {
    if (BattleField::running) BattleField::running->ending().showWin();
    avatar.stand();
}

// The tutorial's hero gets up again.
void endDeath(Avatar& avatar) {
    const qd::GameInstance* instance = BattleField::running ? BattleField::running->getGameInstance() : nullptr;
    if (!instance) return;
    if (instance->getInstanceLogicType() != qd::RUN_GUIDE) emit(*avatar.getGameAvatar(), qd::ev::AvatarDieOverEvent);
    Scheduler::get().setTimeScale(1);
}

// --- The ends of animations ---

int lowerGun(Avatar& avatar) {
    avatar.setWeaponState(qd::WEAPON_STAND);
    return ANIMATION_STOP;
}

int afterWindUp(Avatar& avatar) {
    if (avatar.isCancelShooting() || !avatar.getCurrentWeapon()) return lowerGun(avatar);
    avatar.setArmsSpeed(avatar.getCurrentWeapon()->getShootingSpeed());
    return ANIMATION_NEXT;
}

int fireWhileHeld(Avatar& avatar) { return avatar.isCancelShooting() ? lowerGun(avatar) : ANIMATION_AGAIN; }
int aimWhileHeld(Avatar& avatar) { return avatar.isCancelShooting() ? ANIMATION_NEXT : ANIMATION_AGAIN; }

int afterShot(Avatar& avatar) {
    const qd::GameWeapon* gun = gunOf(avatar);
    if (gun && gun->isRunning()) return ANIMATION_AGAIN;
    if (gun && gun->getShootMode() == SHOOT_TYPE_REPEAT) return aimWhileHeld(avatar);
    avatar.setCancelShooting(true);
    return ANIMATION_NEXT;
}

int putAway(Avatar& avatar) {
    if (const qd::GameWeapon* gun = gunOf(avatar)) avatar.removeKlSkin(gun->getSkinId());
    return ANIMATION_NEXT;
}

// --- Cues ---

void fireGun(Avatar& avatar) {
    if (Weapon* weapon = avatar.getCurrentWeapon()) weapon->onFire();
}

void countArrows(Avatar& avatar, const SkeletonEvent& cue) {
    if (cue.i >= 1 && gunOf(avatar)) gunOf(avatar)->setFireBulletCount(cue.i);
}

void ejectShell(Avatar& avatar) {
    if (Weapon* weapon = avatar.getCurrentWeapon()) weapon->onEjectShell();
}

void startBackStep(Avatar& avatar, const SkeletonEvent& cue) {
    avatar.lockSkillMove();
    const float speed = cue.f > 0.01f ? cue.f : 1;
    avatar.setVelocity({static_cast<float>(-avatar.getOrientation()) * speed, avatar.getVelocity().y});
    avatar.setBackShoot(true);
}

}  // namespace

void registerAvatarHandlers() {
    HandlerTable<Avatar> avatar;
    avatar.group("AvatarAnimationGroup_stand", endStand);
    avatar.group("AvatarAnimationGroup_wound", endWound);
    avatar.group("AvatarAnimationGroup_attack", endAttack);
    avatar.group("AvatarAnimationGroup_attackSpecial", endSpecialAttack);
    avatar.group("AvatarAnimationGroup_aim", endAim);
    avatar.group("AvatarAnimationGroup_aimArrow", endAimArrow);
    avatar.group("AvatarAnimationGroup_reload", endReload);
    avatar.group("AvatarAnimationGroup_prepare", endPrepare);
    avatar.group("AvatarAnimationGroup_death", endDeath);
    avatar.group("AvatarAnimationGroup_stun", doNothing);
    avatar.group("AvatarAnimationGroup_victory", endVictory);
    avatar.group("AvatarAnimationGroup_throwGrenade", endThrowGrenade);
    avatar.group("AvatarAnimationGroup_getup", endGetup);
    avatar.group("AvatarAnimationGroup_accelerate", &Avatar::accelerate);
    avatar.animation("AvatarAnimation_attackStart", afterWindUp);
    avatar.animation("AvatarAnimation_attackWeapon", afterShot);
    avatar.animation("AvatarAnimation_attackLoop", fireWhileHeld);
    avatar.animation("AvatarAnimation_closeWeapon", putAway);
    avatar.animation("AvatarAnimation_aimStart", afterWindUp);
    avatar.animation("AvatarAnimation_aimLoop", goOn);
    avatar.animation("AvatarAnimation_aimLoop1", aimWhileHeld);
    avatar.start("AvatarAnimation_prepareWeapon", &Avatar::resetPreviousWeapon);
    avatar.event("AvatarAnimationEvent_onFire", fireGun);
    avatar.event("AvatarAnimationEvent_onFireLoop", countArrows);
    avatar.event("AvatarAnimationEvent_onEjectShell", ejectShell);
    avatar.event("AvatarAnimationEvent_onThrow", &Avatar::throwOneBomb);
    avatar.event("AvatarAnimationEvent_onBackStart", startBackStep);
    avatar.event("AvatarAnimationEvent_onBackEnd", endBackStep);
}

// What every hero does; the moves of its spells come from the table of handlers.
void Avatar::initAnimationHandlers() {
    const std::string families[] = {"MG", "AR", "Shotgun", "Pistol", "RPG", "Arrow", "Sniper"};
    for (const std::string& family : families) {
        installGroupHandler("stand" + family, "AvatarAnimationGroup_stand");
        installGroupHandler("wound" + family, "AvatarAnimationGroup_wound");
        installGroupHandler("reload" + family, "AvatarAnimationGroup_reload");
        installAnimationHandler("close" + family, "AvatarAnimation_closeWeapon");
        if (family != "Arrow") installStartHandler("prepare" + family, "AvatarAnimation_prepareWeapon");
        installGroupHandler("prepare" + family, "AvatarAnimationGroup_prepare");
        for (const std::string& last : families)
            installGroupHandler("prepare" + family + "From" + last, "AvatarAnimationGroup_prepare");
    }
    for (const char* group : {"attackMG", "attackShotgun", "attackAR", "attackPistol1", "attackPistol2", "attackRPG",
                              "attackArrow", "attackSniper"})
        installGroupHandler(group, "AvatarAnimationGroup_attack");
    for (const char* group : {"attackSpecialPistol", "attackSpecialRPG"})
        installGroupHandler(group, "AvatarAnimationGroup_attackSpecial");
    installGroupHandler("aimArrow", "AvatarAnimationGroup_aimArrow");
    installGroupHandler("aimSniper", "AvatarAnimationGroup_aim");
    for (const std::string group : {"death", "victory", "accelerate", "stun", "throwGrenade", "getup"})
        installGroupHandler(group, "AvatarAnimationGroup_" + group);

    installAnimationHandler("attackMGStart", "AvatarAnimation_attackStart");
    installAnimationHandler("attackMGLoop", "AvatarAnimation_attackLoop");
    installAnimationHandler("attackShotgun", "AvatarAnimation_attackWeapon");
    installAnimationHandler("attackAR", "AvatarAnimation_attackWeapon");
    installAnimationHandler("attackStart", "AvatarAnimation_aimStart");
    installAnimationHandler("attackLoop", "AvatarAnimation_aimLoop");
    installAnimationHandler("attackLoop1", "AvatarAnimation_aimLoop1");
    installAnimationHandler("attackaimStart", "AvatarAnimation_aimStart");
    installAnimationHandler("attackaimLoop", "AvatarAnimation_aimLoop1");

    for (const std::string cue :
         {"onFire", "onFireLoop", "onEjectShell", "onThrow", "onBackStart", "onBackEnd", "onKing"})
        installEventHandler(cue, "AvatarAnimationEvent_" + cue);
}
