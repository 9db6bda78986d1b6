// Which weapon the hero holds, how a held button becomes shots, and what it throws.
#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Shot/Bomb.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Object/Shot/Cache.h"
#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Object/Spell/Dummy.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "hud/Field/TemporaryWeaponTimerUI.h"
#include "world/GameWorld.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/events.h"

namespace {

constexpr int autoShootTag = 999;
constexpr int grenadeSkeleton = 3007;
constexpr int decoySkeleton = 1001;
constexpr int64_t decoyCooldown = 15000;  // ms

void emptyShotPools() {
    cacheBullet.clean();
    cacheBulletShell.clean();
}

}  // namespace

void Avatar::subscribeWeaponEvents() {
    listen(eventListeners, qd::ev::onStartFire, [this] {
        gameAvatar->startFire();
        initWeaponAutoShoot();
    });
    listen(eventListeners, qd::ev::onCancelFire, [this] {
        cancelWeaponAutoShoot();
        gameAvatar->stopFire();
    });
    listen(eventListeners, qd::ev::EngineRefreshWeapons, [this](qd::GameAvatar& fighter) {
        if (&fighter == gameAvatar) refreshWeapons();
    });
    listen(eventListeners, qd::ev::EngineWeaponChanged, [this](qd::GameWeapon& weapon) { onWeaponChanged(weapon); });
    const auto showEffort = [this](qd::Ev<qd::WeaponStep> event, const char* face) {
        listen(eventListeners, event, [this, face](qd::WeaponStep& step) {
            if (step.phase != qd::STEP_BEFORE) return;
            setFireAnimation(true);
            playAnimation(face);
        });
    };
    showEffort(qd::ev::EngineStartFire, "emAnger");
    showEffort(qd::ev::EngineStartAim, "emAim");
    listen(eventListeners, qd::ev::EngineStopFire, [this](qd::WeaponStep& step) {
        if (step.phase == qd::STEP_BEFORE && isActive()) playAnimation("emNormal");
    });
    listen(eventListeners, qd::ev::weaponReloadStart, [this] { runAction(call([this] { showReloadBar(true); })); });
    listen(eventListeners, qd::ev::weaponReloadEnd, [this] { runAction(call([this] { showReloadBar(false); })); });
    listen(eventListeners, ev::showConversation, [this] {
        isInConversation = true;
        dropTrigger();
        gameAvatar->cancelWeaponReload();
    });
    listen(eventListeners, ev::hideConversation, [this] {
        isInConversation = false;
        gameAvatar->initWeaponReload();
    });
    listen(eventListeners, ev::BattleFieldControlable, [this](bool& controlable) {
        if (!controlable) dropTrigger();
    });
}

// --- The weapons it carries ---

Ref<Weapon> Avatar::createWeapon(qd::GameWeapon& weapon) {
    switch (weapon.getTemplate()->weaponType) {
        case qd::WEAPON_MINI_SMG:
        case 7:  // no family has this number
            return nullptr;
        case qd::WEAPON_SNIPER_RIFLE:
            return Ref<Weapon>::adopt(new SectionGun(*this, weapon));
        case qd::WEAPON_MACHINE_GUN:
            return Ref<Weapon>::adopt(new MachineGun(*this, weapon));
        case qd::WEAPON_BOW:
            return Ref<Weapon>::adopt(new Arrow(*this, weapon));
        default:
            return Ref<Weapon>::adopt(new Weapon(*this, weapon));
    }
}

void Avatar::refreshWeapons() {
    for (const auto& weapon : std::exchange(weapons, {})) weapon->unsubscribeEvents();
    auto carried = gameAvatar->getGameWeaponList();
    qd::GameWeapon* general = gameAvatar->getGeneralWeapon();
    if (carried.size() > 2 && general && general->isTemporary()) carried = {general, gameAvatar->getPrivateWeapon()};
    std::vector<qd::GameWeapon*> shown;
    for (const auto& weapon : carried) {
        const Ref<Weapon> view = weapon ? createWeapon(*weapon) : nullptr;
        if (!view) continue;
        weapons.push_back(view);
        shown.push_back(weapon);
    }
    emit(*gameAvatar, qd::ev::UseSpecifyWeapon, shown);
}

Weapon* Avatar::getCurrentWeapon() const {
    if (tempWeapon) return tempWeapon;
    return currentWeaponIndex >= 0 && currentWeaponIndex < std::ssize(weapons) ? weapons[currentWeaponIndex] : nullptr;
}

Weapon* Avatar::getWeaponAtIndex(int index) const {
    if (index >= 0 && index < std::ssize(weapons)) return weapons[index];
    checkFailed(__FILE__, __func__, __LINE__, "index inside the weapon list");
    return nullptr;
}

void Avatar::switchGun() { selectWeapon(weapons.empty() ? -1 : (currentWeaponIndex + 1) % std::ssize(weapons)); }

void Avatar::switchWeapon(Weapon* weapon) {
    const auto found = std::ranges::find(weapons, weapon, &Ref<Weapon>::get);
    selectWeapon(found == weapons.end() ? -1 : static_cast<int>(found - weapons.begin()));
}

void Avatar::selectWeapon(int index) {
    emptyShotPools();
    if (tempWeapon) return tempWeaponOver();
    if (index < 0) return;
    interruptCurrentAnimationGroup();  // its end is the old weapon's business
    currentWeaponIndex = index;
    gameAvatar->setCurrentWeapon(weapons[index]->getGameWeapon(), true, true);
}

void Avatar::onWeaponChanged(qd::GameWeapon& weapon) {
    const auto* lent = dynamic_cast<qd::GameTemporaryWeapon*>(&weapon);
    if (lent && tempWeapon) {
        raise(ev::WeaponChanged, *tempWeapon);
        if (lent->getDuration() > 0) tempWeaponEndTime = qd::GetBattleTime() + lent->getDuration();
        updateTempWeaponTime();
    } else if (const auto view = std::ranges::find(weapons, &weapon, &Weapon::getGameWeapon); view != weapons.end()) {
        raise(ev::WeaponChanged, **view);
    }
    cancelWeaponAutoShoot();
    if (weapon.isRunning()) gameAvatar->startFire();
}

// --- The weapon's animations ---

void Avatar::setWeaponState(qd::WeaponState state) {
    if (Weapon* weapon = getCurrentWeapon()) weapon->setState(state);
}

void Avatar::playWeaponAction(qd::WeaponState action) {
    if (const Weapon* weapon = getCurrentWeapon()) playWeaponAction(weapon->getGameWeapon()->getAnimationName(action));
}

// The dead don't raise their guns.
void Avatar::playWeaponAction(const std::string& group, float speed) {
    if (getAvatarState() != qd::AVATARSTATE_DEATH) playAnimation(group, speed);
}

void Avatar::playPreparing(const std::string& group) {
    const bool canBeShown = getAnimationGroup(group) && getAvatarState() != qd::AVATARSTATE_DEATH;
    playWeaponAction(group);
    gameAvatar->preparingWeapon = canBeShown;
    if (!canBeShown) runAction(call([this] { afterPrepare(); }));
}

// --- What is drawn in its hand ---

void Avatar::resetPreviousWeapon() {
    const Weapon* weapon = getCurrentWeapon();
    if (!weapon) return;
    removeKlSkin(shownWeaponSkin);
    shownWeaponSkin = weapon->getGameWeapon()->getSkinId();
    addKlSkin(shownWeaponSkin);
}

void Avatar::afterPrepare() {
    gameAvatar->preparingWeapon = false;
    resetPreviousWeapon();
    raise(ev::WeaponPrepareEnd);
}

void Avatar::showPrivateWeapon() {
    const qd::GameWeapon* own = gameAvatar->getPrivateWeapon();
    if (!own || own == gameAvatar->getCurrentWeapon()) return;
    removeKlSkin(shownWeaponSkin);
    addKlSkin(own->getSkinId());
}

void Avatar::showCurrentWeapon() {
    const qd::GameWeapon* own = gameAvatar->getPrivateWeapon();
    if (!own || own == gameAvatar->getCurrentWeapon()) return;
    removeKlSkin(own->getSkinId());
    addKlSkin(shownWeaponSkin);
}

void Avatar::setPrivateWeapon() {
    refillPrivateAfterTemp = tempWeapon;
    qd::GameWeapon* own = gameAvatar->getPrivateWeapon();
    if (own && !tempWeapon) own->setBulletCount(own->getAmmunitionCap());
}

// --- Firing ---

bool Avatar::isShootable() const { return !playingSpell && gameAvatar->canBeUseActiveSkill() && !isInConversation; }

bool Avatar::isFireHeld() {
    BattleField* field = BattleField::running;
    return field && (field->hands().isFireKeyHeld() || (field->getUILayer() && field->getUILayer()->isFireSelected()));
}

// A held trigger fires as soon as she can, whatever came between. Single shots have a pace of their own.
void Avatar::followTrigger() {
    if (!isFireHeld() || fireAnimationOn) return;
    const bool isHeldUp = !isVisible() || !isShootable() || gameAvatar->paused || gameAvatar->preparingWeapon ||
                          gameAvatar->getWeaponReloadState() == qd::RELOAD_EMPTY;
    if (isHeldUp) return cancelWeaponAutoShoot();
    const qd::GameWeapon* gun = gameAvatar->getCurrentWeapon();
    const AnimationGroupState& arms = *getAnimationGroupState(mainTrack);
    const bool isWounded = gun && arms.isRunning() && arms.name == gun->getAnimationName(qd::WEAPON_WOUND);
    if (!isWounded && !getActionByTag(autoShootTag)) BattleField::running->hands().fireOn();
}

void Avatar::stopFire() {
    if (Weapon* weapon = getCurrentWeapon()) weapon->stopFire();
}

void Avatar::dropTrigger() {
    tempWeaponOver();
    cancelWeaponAutoShoot();
}

void Avatar::volley(qd::GameWeapon& weapon, bool begin) {
    Weapon* view = getCurrentWeapon();
    if (begin && view && view->getGameWeapon() == &weapon) view->showFireWords();
    if (!begin && BattleField::running) BattleField::running->landscape().sceneHeartbeatOnce();
}

void Avatar::cancelWeaponAutoShoot() {
    autoShootWeaponIndex = -1;
    gameAvatar->holdAutoShoot = false;
    stopActionByTag(autoShootTag);
}

void Avatar::initWeaponAutoShoot() {
    cancelWeaponAutoShoot();
    const Weapon* weapon = getCurrentWeapon();
    if (currentWeaponIndex < 0 || !weapon || weapon->getFireMode() != qd::SHOOT_TYPE_SINGLE) return;
    autoShootWeaponIndex = currentWeaponIndex;
    const float seconds = static_cast<float>(std::max(1, weapon->getGameWeapon()->getTemplate()->autoShootTime)) / 1000;
    runAction(repeatForever(sequence(delay(seconds), call([this] { autoShoot(); }))))->setTag(autoShootTag);
}

// A shot that falls due during the last one's animation waits for its end.
void Avatar::autoShoot() {
    if (gameAvatar->holdAutoShoot || !isActive()) return stopActionByTag(autoShootTag);
    if (autoShootWeaponIndex != currentWeaponIndex) return;
    gameAvatar->holdAutoShoot = fireAnimationOn;
    if (!fireAnimationOn && isShootable()) gameAvatar->startFire();
}

void Avatar::setFireAnimation(bool on) {
    fireAnimationOn = on;
    checkTurnable();
    if (on || !std::exchange(gameAvatar->holdAutoShoot, false)) return;
    if (autoShootWeaponIndex == currentWeaponIndex) return initWeaponAutoShoot();
    autoShootWeaponIndex = -1;
}

void Avatar::setBackShoot(bool on) {
    backShoot = on;
    checkTurnable();
}

void Avatar::setFastFire(bool on) {
    fastFire = on;
    checkTurnable();
}

void Avatar::checkTurnable() {
    if (!BattleField::running) return;
    const qd::GameWeapon* weapon = gameAvatar->getCurrentWeapon();
    const bool isFinishingShot = fireAnimationOn && !(weapon && weapon->isRunning());
    gameAvatar->setTurnable(!isFinishingShot && !isFireHeld() && !backShoot && !fastFire);
}

// --- Over its head ---

SkeletonNode* Avatar::getReloadBar() {
    if (reloadBar) return reloadBar;
    reloadBar = createSkeleton(qd::ServerConfigTemplate::getInstance()->weaponReloadResId);
    if (!reloadBar) return nullptr;
    reloadBar->setPosition(getBoneNodePosition("attachHead"));
    addChild(reloadBar);
    setOrientation(getOrientation());
    return reloadBar;
}

// It fills once in the time that the reload takes.
void Avatar::showReloadBar(bool shown) {
    SkeletonNode* bar = shown ? getReloadBar() : reloadBar.get();
    if (!bar) return;
    bar->setVisible(shown);
    if (!shown) return bar->pause();
    bar->resume();
    TrackEntry* filling = bar->setAnimation(0, qd::ServerConfigTemplate::getInstance()->weaponReloadResAction, true);
    const qd::GameWeapon* weapon = gameAvatar->getCurrentWeapon();
    if (filling && weapon && weapon->getReloadTime() > 0)
        filling->timeScale = filling->endTime * 1000 / static_cast<float>(weapon->getReloadTime());
}

TemporaryWeaponTimerUI* Avatar::getTempWeaponTimeUI() {
    if (!tempWeaponTimerUI) {
        tempWeaponTimerUI = TemporaryWeaponTimerUI::createWithLayout();
        if (!tempWeaponTimerUI) return nullptr;
        tempWeaponTimerUI->setPosition(getBoneNodePosition("attachHead"));
        tempWeaponTimerUI->setScaleY(1.5f);
        addChild(tempWeaponTimerUI);
        setOrientation(getOrientation());
    }
    return static_cast<TemporaryWeaponTimerUI*>(tempWeaponTimerUI.get());
}

// --- Temporary weapons ---

void Avatar::useTempWeapon(qd::GameTemporaryWeapon& weapon) {
    interruptCurrentAnimationGroup();
    tempWeaponOver();
    tempWeapon = createWeapon(weapon);
    if (tempWeapon) gameAvatar->setCurrentWeapon(&weapon, true, true);
}

void Avatar::updateTempWeaponTime() {
    if (!tempWeapon || tempWeaponEndTime <= 0) return;
    int64_t left = std::max<int64_t>(0, tempWeaponEndTime - qd::GetBattleTime());
    if (TemporaryWeaponTimerUI* timer = getTempWeaponTimeUI()) {
        timer->setTime(left);
        timer->setVisible(true);
    }
    if (left == 0) return tempWeaponOver();
    raise(ev::UpdateTempWeaponTime, left);
}

void Avatar::checkTempWeaponCap() {
    const auto* lent = tempWeapon ? dynamic_cast<qd::GameTemporaryWeapon*>(tempWeapon->getGameWeapon()) : nullptr;
    if (lent && lent->getDuration() == -1 && lent->getBulletCount() < lent->getTemplate()->bulletNeed) tempWeaponOver();
}

void Avatar::tempWeaponOver() {
    tempWeaponEndTime = 0;
    if (tempWeaponTimerUI) tempWeaponTimerUI->setVisible(false);
    const auto* lent = tempWeapon ? dynamic_cast<qd::GameTemporaryWeapon*>(tempWeapon->getGameWeapon()) : nullptr;
    if (!lent) return;
    const Ref<Weapon> ended = std::exchange(tempWeapon, nullptr);
    if (!hasLeft) {
        ended->retain();  // the call may come from one of its own listeners
        ended->autorelease();
    }
    gameAvatar->setCurrentWeapon(lent->getSourceWeapon(), !hasLeft, !hasLeft);
    ended->unsubscribeEvents();
    qd::GameObjectManager::getInstance()->removeGameObject(lent->getId());
    raise(ev::TempWeaponOver);
    if (refillPrivateAfterTemp) setPrivateWeapon();
}

// --- Grenade and decoy ---

void Avatar::throwOneBomb() {
    BattleField* field = BattleField::running;
    if (bombCount < 1 || !field) return;
    const qd::GamePosition start = getBoneLaunchPosition("attachGrenadeOut");
    auto* flight = ParabolicAction::create(1000, {static_cast<float>(getOrientation()), 1.5f, 0}, start, true);
    if (Bomb* bomb =
            Bomb::create(field->views().nextBulletId(), grenadeSkeleton, flight, field->landscape().logicLayer()))
        letFly(*bomb, start);
    raise(ev::onUpdateBombCount, --bombCount);
}

void Avatar::letFly(Bomb& bomb, const qd::GamePosition& start) {
    bomb.setGamePosition(start);
    bomb.setGameBoxPosition({});
    bomb.setAnchorPoint({0, 0.5f});
    bomb.setLocalZOrder(getLocalZOrder() - 1);
    bomb.setOrientation(getOrientation());
    bomb.fly();
}

int64_t Avatar::getSpellCD() const {
    return lastCastTime ? std::max<int64_t>(0, decoyCooldown - (qd::GetBattleTime() - *lastCastTime)) : 0;
}

void Avatar::castSpell() {
    BattleField* field = BattleField::running;
    if (getSpellCD() > 0 || !field) return;
    if (Dummy* last = field->views().getDummy()) last->dispear();
    Dummy* decoy = Dummy::create(5, decoySkeleton, field->landscape().logicLayer());
    field->views().setDummy(decoy);
    if (!decoy) return;
    qd::GamePosition place = getGamePosition3D();
    place.x += static_cast<float>(getOrientation()) * 1000;
    decoy->setGamePosition(place);
    decoy->setGameBoxPosition({});
    decoy->setOrientation(getOrientation());
    decoy->stand();
    lastCastTime = qd::GetBattleTime();
}
