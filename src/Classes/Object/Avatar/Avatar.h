#pragma once

#include "Classes/Object/Avatar/Weapon.h"
#include "Classes/Object/View/AnimationObject.h"
#include "Classes/Object/View/FighterFeedback.h"
#include "Classes/Object/View/MuzzleEffects.h"
#include "world/avatar/GameAvatar.h"

class Bomb;
class TemporaryWeaponTimerUI;
namespace qd {
class GameTemporaryWeapon;
}

// The hero on the screen. The simulation decides where it is, what it holds and what hits it; the view shows that on
// three layers at once: arms and weapon on the main track, the legs on the extra one, the face on the special one.
// Shots and skills happen at the cues of its animations (Handler/Avatar).
class Avatar : public AnimationObject {
 public:
    // Null without the game avatar or the skeleton.
    static Avatar* create(qd::Id, int skeletonId, const std::string& animationFile);
    Avatar(qd::GameAvatar&, SkeletonData*);
    ~Avatar() override;
    void initGameObject(const std::string& animationFile);
    void initAnimationHandlers() override;
    void subscribeEvents();
    void unsubscribeEvents();  // its weapons' too: the battle is left

    qd::GameAvatar* getGameAvatar() const { return gameAvatar; }

    // --- Place ---
    qd::GameOrientation getOriginalOrientation() const override { return gameAvatar->getOriginalOrientation(); }
    void setOriginalOrientation(qd::GameOrientation facing) override { gameAvatar->setOriginalOrientation(facing); }
    qd::GameOrientation getOrientation() const override { return gameAvatar->getOrientation(); }
    void setOrientation(qd::GameOrientation) override;  // shows the game avatar's facing, whatever is asked
    qd::GamePosition getGamePosition3D() const override { return gameAvatar->getGamePosition(); }
    void setGamePosition3D(const qd::GamePosition&) override;
    void setGamePosition(const qd::GamePosition&);
    qd::GamePosition getGameBoxWorldPosition() override { return boxWorldPositionOn(*this); }
    qd::GamePosition getPreGamePosition() const { return gameAvatar->getPreviousGamePosition(); }
    void setShadow(Node* shadow) { feedback.setShadow(shadow); }
    Node* getShadow() const { return feedback.getShadow(); }

    // --- Moving ---
    void setTargetPosition(const qd::Point2D& point) { gameAvatar->setTargetPosition(point); }
    qd::Point2D getTargetPosition() const { return gameAvatar->getTargetPosition(); }
    void clearTargetPosition() { gameAvatar->clearTargetPosition(); }
    void setVelocity(Vec2 velocity) { gameAvatar->setVelocity({velocity.x, velocity.y}); }
    Vec2 getVelocity() const { return Vec2(gameAvatar->getVelocity()); }
    float getSpeed() const { return gameAvatar->getSpeed(); }
    float getSpeedRatio() const { return speedRatio; }
    void setSpeedRatio(float ratio) { speedRatio = ratio; }
    bool isMoveable() const { return !playingSpell || fastFire; }

    // --- State ---
    bool isActive() const { return gameAvatar->isActive(); }
    qd::AvatarState getAvatarState() const { return gameAvatar->getAvatarState(); }
    void setAvatarState(qd::AvatarState state) { gameAvatar->setAvatarState(state); }
    void stand();
    void stun() { stopIn(qd::AVATARSTATE_STUN); }
    void hitToAir() { stopIn(qd::AVATARSTATE_PROTECTED); }
    void accelerate() { setAvatarState(qd::AVATARSTATE_RUN); }
    void walk() { setAvatarState(walkState()); }
    void pauseAll();
    void resumeAll() { resume(); }

    // --- Animations and spells ---
    bool playAnimation(const std::string& group, float speed = 1) { return play(group, speed); }
    bool play(const std::string& group, float speed = 1, qd::GameSpell* = nullptr) override;
    bool playSpell(qd::GameSpell*, float speed = 1) override;
    void setArmsSpeed(float speed) { getState()->timeScale = speed; }
    void playWeaponAction(qd::WeaponState);  // shows it; the weapon's state stays
    void playWeaponAction(const std::string& group, float speed = 1);
    void playPreparing(const std::string& group);  // it can't fire until that is over
    void beforePlaySpell();
    void afterPlaySpell();
    void endCast();  // the next skill may be cast
    bool isPlayingSpell() const { return playingSpell; }
    qd::GameSpell* getCurrentSpell() const { return gameAvatar->getCurGameSpell(); }
    void lockSkillMove();    // legs and face leave the figure to the skill
    void unlockSkillMove();  // they follow its state again

    // --- Health and supplies ---
    void relive();
    void heal(float amount) { feedback.heal(amount); }
    bool hasLamppost() const { return lamppostCount > 0; }
    bool useLamppost();  // false without one

    // --- Effects ---
    void addAniEffect(int skeletonId, const std::string& animation) { feedback.addAniEffect(skeletonId, animation); }
    void clearAniEffects() { feedback.clearAniEffects(); }
    void resetFireWords() { muzzle.initFireWords(); }  // after the logic layer was built anew
    void showBulletEffect(const qd::SpellThrowObjectTemplate& thrown) { muzzle.showBulletEffect(thrown); }

    // --- Weapons (avatar_weapons.cpp) ---
    void refreshWeapons();
    Weapon* getCurrentWeapon() const;  // null without any
    void setWeaponState(qd::WeaponState);
    void switchGun();            // to the next; a temporary weapon only ends
    void resetPreviousWeapon();  // draws the current one in the hand
    void afterPrepare();
    void showPrivateWeapon();
    void showCurrentWeapon();
    void setPrivateWeapon();  // fills its magazine
    void useTempWeapon(qd::GameTemporaryWeapon&);
    void updateTempWeaponTime();  // each frame
    void checkTempWeaponCap();
    void tempWeaponOver();

    // --- Firing ---
    bool isShootable() const;
    void stopFire();
    void volley(qd::GameWeapon&, bool begin);  // before and after the bullets of a shot
    void setCancelShooting(bool on) { gameAvatar->setCancelShooting(on); }
    bool isCancelShooting() const { return gameAvatar->isCancelShooting(); }
    void setFireAnimation(bool on);
    bool isFireAnimationOn() const { return fireAnimationOn; }
    void setBackShoot(bool on);
    void setFastFire(bool on);
    void checkTurnable();      // it keeps its facing while it fires
    static bool isFireHeld();  // the button or the key
    void followTrigger();      // each frame
    void initWeaponAutoShoot();
    void cancelWeaponAutoShoot();

    // --- Grenade and decoy ---
    void throwOneBomb();
    void letFly(Bomb&, const qd::GamePosition& start);
    void castSpell();            // the decoy: for a button that the HUD doesn't have
    int64_t getSpellCD() const;  // until the next one, in milliseconds

    // --- The combo: a run of hits raises its damage (avatar_combo.cpp) ---
    void addCombo();
    void clearCombo();
    float getDamageRatio() const;

    MuzzleEffects muzzle{*this};

    // --- Kept for other callers ---
    Vec2 getPositionDelta() const;  // of its last step, on the screen
    Rect getTurnableRange() const;
    float getMoveSpeed() const { return gameAvatar->getNumber("speed"); }
    void setMoveSpeed(float);
    void changeHp(float delta) { gameAvatar->setHp(gameAvatar->getHp() + delta, true); }
    void recoverBullet(int count);  // shared out among its weapons
    void pickLamppost();
    void addTmpSpine(SkeletonNode* child) { tmpSpines.push_back(child); }
    void clearTmpSpine();
    Weapon* getWeaponAtIndex(int) const;
    void switchWeapon(Weapon*);
    bool isInCombo() const { return comboPoints > 0; }

 private:
    void stopIn(qd::AvatarState);
    void onEnterState();
    void onExitState();
    void recoverArms();
    qd::AvatarState walkState() const;
    void showState(qd::AvatarState);
    void playLegs(const char* legs, const char* face);
    void playFaceOfState();
    void playDeath();
    void onHpChanged(const qd::HpChanged&);
    void onAttackDamageCommited(qd::BattleAttack&);
    void subscribeFlights();
    void subscribeAutoFight();
    void beLifted(const std::string& group, Action flight);
    void playWholeBody(const std::string& group);

    void subscribeWeaponEvents();
    Ref<Weapon> createWeapon(qd::GameWeapon&);
    void selectWeapon(int index);
    void onWeaponChanged(qd::GameWeapon&);
    void dropTrigger();
    void autoShoot();
    SkeletonNode* getReloadBar();
    void showReloadBar(bool shown);
    TemporaryWeaponTimerUI* getTempWeaponTimeUI();

    void startReduceCombo();
    void reduceCombo();
    void onUpdateCombo();

    const qd::Ref<qd::GameAvatar> gameAvatar;
    FighterFeedback feedback;
    Listeners eventListeners;
    std::vector<Ref<SkeletonNode>> tmpSpines;
    float speedRatio = 1;
    int lamppostCount = 5;
    bool playingSpell = false;
    bool skillMoveLock = false;
    bool armsAreLimp = false;  // in the state that it is just leaving
    bool isInConversation = false;
    bool hasLeft = false;

    std::vector<Ref<Weapon>> weapons;
    int currentWeaponIndex = -1;
    std::string shownWeaponSkin;
    Ref<Weapon> tempWeapon;
    int64_t tempWeaponEndTime = 0;  // 0: no limit
    bool refillPrivateAfterTemp = false;
    Weak<SkeletonNode> reloadBar;
    Weak<Node> tempWeaponTimerUI;

    bool fireAnimationOn = false;
    bool backShoot = false;
    bool fastFire = false;
    int autoShootWeaponIndex = -1;
    int bombCount = 10;
    std::optional<int64_t> lastCastTime;  // of the decoy

    int comboPoints = 0;
    int comboLevel = 0;
};
