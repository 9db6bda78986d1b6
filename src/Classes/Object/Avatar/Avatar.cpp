// The hero's place, states and wounds.
#include "Classes/Object/Avatar/Avatar.h"

#include "Classes/Object/Shot/combat_text.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "core/GameObjectManager.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/monster/BeTree.h"

namespace {

constexpr int supplyGlow = 106011;
constexpr float slowWalkBelow = 0.5f;  // of its speed, under a heavy gun
constexpr float deathAlertBelow = 0.2f;

void giveControl(bool on) {
    if (BattleField::running) BattleField::running->hands().enableControl(on);
}

}  // namespace

Avatar* Avatar::create(qd::Id id, int skeletonId, const std::string& animationFile) {
    const auto fighter = qd::findObject<qd::GameAvatar>(id);
    SkeletonData* data = SkeletonResourceManager::getInstance()->getSkeletonResource(skeletonId);
    if (!fighter || !data) return nullptr;
    auto* avatar = make<Avatar>(*fighter, data);
    avatar->initAnimationHandlers();
    avatar->initGameObject(animationFile);
    return avatar;
}

Avatar::Avatar(qd::GameAvatar& fighter, SkeletonData* data)
    : AnimationObject(data), gameAvatar(&fighter), feedback(*this, fighter.getId()) {
    subscribeEvents();
}

Avatar::~Avatar() { unsubscribeEvents(); }

void Avatar::initGameObject(const std::string& animationFile) {
    static AnimationGroups avatarAnimationGroups;
    loadAnimationGroups(animationFile, avatarAnimationGroups);
    setAnimationCollection(avatarAnimationGroups);
    installHandlerTemplates(gameAvatar->getId(), gameAvatar->getTmplId());
    setGameBoxPosition(Vec2(gameAvatar->getBoxPosition()));
    setGameBoxSize(CollisionBoxSize::of(gameAvatar->getBoxSize()));
    setBlockSize(CollisionBoxSize::of(gameAvatar->getBlockSize()));
    createExtraAnimationState();
    createSpecialAnimationState();
    refreshWeapons();
    setOrientation(getOrientation());
    muzzle.initFireWords();
    feedback.initEffectNode();
    playAnimation("emNormal");
    switchGun();
}

// --- Events ---

void Avatar::subscribeEvents() {
    const qd::Id id = gameAvatar->getId();
    listen(eventListeners, qd::ev::AvatarEnterState, [this](qd::GameAvatar& fighter) {
        if (&fighter == gameAvatar) onEnterState();
    });
    listen(eventListeners, qd::ev::AvatarExitState, [this](qd::GameAvatar& fighter) {
        if (&fighter == gameAvatar) onExitState();
    });
    listen(eventListeners, qd::ev::AvatarHpChanged, [this, id](qd::HpChanged& change) {
        if (change.gId == id) onHpChanged(change);
    });
    listen(eventListeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        if (feedback.isTargetOf(attack)) onAttackDamageCommited(attack);
    });
    listen(eventListeners, qd::ev::UpdateGeneralGameObjectPosition, [this, id](qd::IdPosition& at) {
        if (at.id == id) feedback.place({at.x, at.y, at.z});
    });
    listen(eventListeners, qd::ev::UpdateOrientation, [this, id](qd::IdInt& turn) {
        if (turn.id == id) setOrientation(turn.value);
    });
    feedback.subscribe(eventListeners);
    subscribeWeaponEvents();
    subscribeFlights();
    subscribeAutoFight();
}

// Thrown into the air and back. One that dies on the way comes down, and stays down.
void Avatar::subscribeFlights() {
    const qd::Id id = gameAvatar->getId();
    listen(eventListeners, ev::floatSky, [this, id](qd::Id& whom) {
        if (whom != id || !isActive() || !gameAvatar->getCurrentWeapon()) return;
        beLifted(gameAvatar->getCurrentWeapon()->getAnimationName(qd::WEAPON_WOUND),
                 sequence(backOut(moveBy(0.2f, {0, 100})), feedback.comeDown(0.2f), call([this] {
                              if (isActive()) {
                                  clearExtraTracks();
                                  playAnimation("emNormal");
                                  stand();
                              }
                              giveControl(true);
                          })));
    });
    listen(eventListeners, ev::toSkyEvent, [this, id](ToSky& lift) {
        if (lift.id == id) beLifted("floating", lift.action);
    });
    listen(eventListeners, ev::toGroundEvent, [this, id](ToGround& drop) {
        if (drop.id != id) return;
        if (isActive()) playWholeBody("fall");
        runAction(sequence(feedback.comeDown(0.4f), call([this] {
                               if (isActive()) playWholeBody("getup");
                               giveControl(true);
                           })));
    });
    listen(eventListeners, ev::getupEvent, [this, id](qd::Id& whom) {
        if (whom != id || !isActive()) return;
        stand();
        setWeaponState(qd::WEAPON_STAND);
    });
    listen(eventListeners, ev::standEvent, [this, id](qd::Id& whom) {
        if (whom == id && isActive()) stand();
    });
    const auto show = [this](qd::Ev<qd::GeneralGameObject> event, const char* group) {
        listen(eventListeners, event, [this, group](qd::GeneralGameObject& fighter) {
            if (&fighter == gameAvatar && isActive()) playWholeBody(group);
        });
    };
    show(qd::ev::PlayShootFlyAnimation, "shootFly");
    show(qd::ev::PlayFloatingAnimation, "floating");
    show(qd::ev::PlayFallAnimation, "fall");
    listen(eventListeners, qd::ev::PlayWoundAnimation, [this](qd::GeneralGameObject& fighter) {
        if (&fighter == gameAvatar && isActive()) playWeaponAction(qd::WEAPON_WOUND);
    });
}

// What its trees ask for while it fights by itself.
void Avatar::subscribeAutoFight() {
    const auto on = [this](qd::Ev<qd::bt::BeTreeAction> event, Fn<> show) {
        listen(eventListeners, event, [this, show](qd::bt::BeTreeAction& node) {
            if (node.getOwner() == gameAvatar) show();
        });
    };
    on(qd::ev::StunAnimation, [this] { showState(qd::AVATARSTATE_STUN); });
    on(qd::ev::WalkAnimation, [this] { showState(walkState()); });
    on(qd::ev::StandAnimation, [this] {
        if (!skillMoveLock) showState(qd::AVATARSTATE_STAND);
    });
    on(qd::ev::DeadAnimation, [this] { playDeath(); });
}

void Avatar::unsubscribeEvents() {
    if (std::exchange(hasLeft, true)) return;
    stopAllActions();
    eventListeners.clear();
    for (const auto& weapon : weapons) weapon->unsubscribeEvents();
    if (tempWeapon) tempWeapon->unsubscribeEvents();
    tempWeaponOver();
    cancelWeaponAutoShoot();
    gameAvatar->unwatchTarget(gameAvatar, qd::ev::violentBomb);
}

// --- Place ---

void Avatar::setOrientation(qd::GameOrientation) {
    faceAsOriented();
    const float mirror = getScaleX() < 0 ? -1 : 1;  // what hangs over its head is never mirrored
    if (reloadBar) reloadBar->setScaleX(mirror);
    if (tempWeaponTimerUI) tempWeaponTimerUI->setScaleX(mirror * 1.5f);
}

void Avatar::setGamePosition3D(const qd::GamePosition& place) {
    gameAvatar->setGamePosition(place);
    gameAvatar->emitUpdateAvatarPosition();
    setFloatHeight(place.y);
}

void Avatar::setGamePosition(const qd::GamePosition& place) {
    previousGameBoxPosition = getGameBoxWorldPosition();
    setGamePosition3D(place);
}

Vec2 Avatar::getPositionDelta() const {
    if (gameAvatar->paused) return {};
    const qd::GamePosition now = getGamePosition3D();
    const qd::GamePosition before = getPreGamePosition();
    return ConvertFromGameSpaceToWorldSpace(Vec2(now.x - before.x, now.z - before.z));
}

Rect Avatar::getTurnableRange() const {
    const Size window = Director::get().getVisibleSize();
    return {getX() - window.width / 3, getY() - window.height / 6, window.width * 2 / 3, window.height / 3};
}

void Avatar::setMoveSpeed(float speed) {
    qd::setAttributePart(gameAvatar->get("speed"), qd::AttributePart::Base, speed);
}

// --- State ---

void Avatar::stand() {
    setVelocity({});
    gameAvatar->stand();
}

void Avatar::stopIn(qd::AvatarState state) {
    setVelocity({});
    setAvatarState(state);
}

qd::AvatarState Avatar::walkState() const {
    const Weapon* weapon = getCurrentWeapon();
    return weapon && weapon->getSpeedRatio() < slowWalkBelow ? qd::AVATARSTATE_SLOW_WALK : qd::AVATARSTATE_WALK;
}

void Avatar::pauseAll() {
    cancelWeaponAutoShoot();
    pause();
}

void Avatar::onEnterState() {
    const qd::AvatarState state = getAvatarState();
    if (state == qd::AVATARSTATE_DEATH || state == qd::AVATARSTATE_EXTERNAL_CONTROL) dropTrigger();
    showState(state);
    if (std::exchange(armsAreLimp, false) && gameAvatar->canBeUseActiveSkill()) recoverArms();
}

void Avatar::onExitState() {
    const qd::AvatarState state = getAvatarState();
    if (state == qd::AVATARSTATE_STUN) removeStunEffect();
    // A lifted hero counts as standing from its next step on, long before it is dropped and gets up.
    const bool isAloft = getAnimationGroupState(mainTrack)->name == "floating";
    armsAreLimp = state == qd::AVATARSTATE_STUN || state == qd::AVATARSTATE_EXTERNAL_CONTROL ||
                  (state == qd::AVATARSTATE_PROTECTED && !isAloft);
}

// Whatever held it has let go: unless it has something to finish, it takes up its weapon again.
void Avatar::recoverArms() {
    const AnimationGroupState& arms = *getAnimationGroupState(mainTrack);
    const bool isHeld =
        arms.name == "stun" || arms.name == "shootFly" || arms.name == "floating" || arms.name == "fall";
    if (isHeld || !arms.isRunning()) setWeaponState(qd::WEAPON_STAND);
}

void Avatar::showState(qd::AvatarState state) {
    switch (state) {
        case qd::AVATARSTATE_DEATH:
            return playDeath();
        case qd::AVATARSTATE_STUN:
            playLegs("down_stand", "emStun");
            playAnimation("stun");
            return addStunEffect();
        case qd::AVATARSTATE_STAND:
            return playLegs("down_stand", "emNormal");
        case qd::AVATARSTATE_SLOW_WALK:
            return playLegs("down_walk", "emRun");
        case qd::AVATARSTATE_BACK_WALK:
            return playLegs("down_walkBackwards", "emRun");
        case qd::AVATARSTATE_WALK:
            return playLegs("down_run", "emRun");
        case qd::AVATARSTATE_RUN:
            playAnimation("accelerate");
            return;
        default:
            return;
    }
}

// The trees ask again only when they want other legs than the noted ones.
void Avatar::playLegs(const char* legs, const char* face) {
    if (skillMoveLock && getAvatarState() != qd::AVATARSTATE_STUN) return;
    playAnimation(legs);
    playAnimation(face);
    if (gameAvatar->blackBoard) gameAvatar->blackBoard->setData("downAnimation", legs);
}

void Avatar::playWholeBody(const std::string& group) {
    playAnimation(group);  // first: the end of what it interrupts may start the legs
    clearExtraTracks();
}

void Avatar::playDeath() {
    if (getAnimationGroupState(mainTrack)->name == "death") return;
    playWholeBody("death");
    playAnimation("emDeath");
    raise(ev::AvatarDie);
}

void Avatar::beLifted(const std::string& group, Action flight) {
    giveControl(false);
    hitToAir();
    playAnimation("emShock");
    playWholeBody(group);
    runAction(flight);
}

// --- Animations and spells ---

// Legs and face change all the time; the pace of the arms is not theirs to set.
bool Avatar::play(const std::string& name, float speed, qd::GameSpell* spell) {
    const AnimationGroup* group = getAnimationGroup(name);
    if (group && group->tag == mainTrack) {
        interruptCurrentAnimationGroup();  // its end may begin a change of weapon, which must hear of its own end too
        setArmsSpeed(speed);
    }
    return AnimationObject::play(name, 1, spell);
}

bool Avatar::playSpell(qd::GameSpell* spell, float speed) {
    if (!spell) return false;
    interruptCurrentAnimationGroup();  // its end must not undo what this spell begins
    gameAvatar->setCurGameSpell(spell);
    beforePlaySpell();
    const bool isKnown = getAnimationGroup(spell->getTemplate()->castAnimation);
    const bool isPlaying = AnimationObject::playSpell(spell, speed);
    if (!isKnown) {
        runAction(call([this] {
            afterPlaySpell();
            setWeaponState(qd::WEAPON_STAND);
            endCast();
        }));
    }
    return isPlaying;
}

void Avatar::beforePlaySpell() {
    playingSpell = true;
    gameAvatar->cancelWeaponReload();
    setVelocity({});
    showPrivateWeapon();
}

void Avatar::afterPlaySpell() {
    showCurrentWeapon();
    playingSpell = false;
    gameAvatar->initWeaponReload();
    if (BattleField::running) setVelocity(BattleField::running->hands().getVelocity());
}

void Avatar::endCast() {
    gameAvatar->setIsPlayingSpell(false);
    if (qd::GameSpell* spell = getCurrentSpell()) raise(ev::CanCastAntherSpell, *spell);
}

void Avatar::lockSkillMove() {
    skillMoveLock = true;
    clearExtraTracks();
}

void Avatar::unlockSkillMove() {
    setBackShoot(false);
    if (!std::exchange(skillMoveLock, false)) return;
    const qd::AvatarState state = getAvatarState();
    if (state >= qd::AVATARSTATE_STAND && state <= qd::AVATARSTATE_WALK) showState(state);
}

// --- Wounds, health and supplies ---

void Avatar::onHpChanged(const qd::HpChanged& change) {
    if (gameAvatar->getHpPercent() < deathAlertBelow) raise(ev::onDeathAlert);
    feedback.hpChanged(change);
}

void Avatar::onAttackDamageCommited(qd::BattleAttack& attack) {
    feedback.damageNumber(attack, CombatTextConfig::damage, CombatTextConfig::beenCritical);
    const bool flashes = feedback.flashRed(sequence(delay(0.3f), call([this] { playFaceOfState(); })));
    if (flashes && !skillMoveLock && isActive()) playAnimation("emWound");
    if (attack.isBreakTarget() && gameAvatar->canBeUseActiveSkill()) {
        stopFire();
        setWeaponState(qd::WEAPON_WOUND);
    }
    feedback.thrownObjectHit(attack, feedback.hitPoint(attack));
    feedback.hitEffect(attack);
}

void Avatar::playFaceOfState() {
    const qd::AvatarState state = getAvatarState();
    if (state == qd::AVATARSTATE_DEATH) playAnimation("emDeath");
    if (state == qd::AVATARSTATE_STUN) playAnimation("emStun");
    if (state == qd::AVATARSTATE_STAND) playAnimation("emNormal");
    if (state >= qd::AVATARSTATE_SLOW_WALK && state <= qd::AVATARSTATE_WALK && !skillMoveLock) playAnimation("emRun");
}

void Avatar::relive() {
    gameAvatar->resetHp(true);
    setAvatarState(qd::AVATARSTATE_STAND);
    setWeaponState(qd::WEAPON_RELOAD);
    setWeaponState(qd::WEAPON_STAND);
    playAnimation("emHappy");
    for (const auto& weapon : weapons) weapon->setBulletCount(weapon->getGameWeapon()->getAmmunitionCap());
}

void Avatar::recoverBullet(int count) {
    if (count <= 0 || weapons.empty()) return;
    const int share = count / static_cast<int>(weapons.size());
    for (const auto& weapon : weapons) weapon->setBulletCount(weapon->getBulletCount() + share);
    addAniEffect(supplyGlow, "effectLoop");
}

void Avatar::pickLamppost() {
    if (++lamppostCount > 0) raise(ev::showUseLampButton);
}

bool Avatar::useLamppost() {
    if (lamppostCount < 1) return false;
    if (--lamppostCount == 0) raise(ev::hideUseLampButton);
    return true;
}

void Avatar::clearTmpSpine() {
    for (const auto& child : std::exchange(tmpSpines, {})) removeChild(child);
}
