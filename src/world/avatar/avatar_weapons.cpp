// The avatar and the gun in its hand: firing, reloading, changing.

#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "core/GameMessage.h"
#include "core/clock.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"

namespace qd {

namespace {

// The attribute that adds bullets to guns of a type; null for a type without one.
NumericAttrValue* capacityBonus(const AvatarData& data, int weaponType) {
    switch (weaponType) {
        case WEAPON_PISTOL:
            return data.pistolAmmunitionCapAdd;
        case WEAPON_MINI_SMG:
            return data.miniSmgAmmunitionCapAdd;
        case WEAPON_SHOTGUN:
            return data.shotGunAmmunitionCapAdd;
        case WEAPON_ASSAULT_RIFLE:
            return data.assaultAmmunitionCapAdd;
        case WEAPON_SNIPER_RIFLE:
            return data.sniperAmmunitionCapAdd;
        case WEAPON_TWO_GUNS:
            return data.twoGunsAmmunitionCapAdd;
        case WEAPON_MACHINE_GUN:
            return data.machineGunAmmunitionCapAdd;
        case WEAPON_ROCKET_LAUNCHER:
            return data.rocketAmmunitionCapAdd;
        case WEAPON_BOW:
            return data.arrowAmmunitionCapAdd;
    }
    return nullptr;
}

}  // namespace

void GameAvatar::startFire() {
    if (!currentWeapon) return TraceLog("avatar has no weapon, can't fire");
    if (currentWeapon->getShootMode() == SHOOT_TYPE_AIM) {
        _startAim();
    } else {
        realStartFire(true);
    }
}

void GameAvatar::realStartFire(bool checkBusy) {
    if (!currentWeapon) return TraceLog("avatar has no weapon, can't fire");
    if (!canBeUseActiveSkill()) return TraceLog("startFire, can't canBeUseActiveSkill: %d", state);
    if (preparingWeapon) return TraceLog("avatar preparing, can't fire");
    if (checkBusy && currentWeapon->isBusy()) return TraceLog("firing or aiming, can't fire more");
    if (reloadState == RELOAD_EMPTY) return TraceLog("too few bullet, can't fire");
    cancelWeaponReload();
    emit(*this, ev::EngineStartFire, {currentWeapon, STEP_BEFORE, 0});
    currentWeapon->setHolder(this);
    currentWeapon->startFire();
    emit(*this, ev::EngineStartFire, {currentWeapon, STEP_AFTER, 0});
}

void GameAvatar::_startAim() {
    if (!canBeUseActiveSkill() || preparingWeapon || currentWeapon->isBusy() || reloadState == RELOAD_EMPTY) return;
    cancelWeaponReload();
    emit(*this, ev::EngineStartAim, {currentWeapon, STEP_BEFORE, 0});
    currentWeapon->setHolder(this);
    currentWeapon->startAim();
    emit(*this, ev::EngineStartAim, {currentWeapon, STEP_AFTER, 0});
}

void GameAvatar::stopFire() {
    if (!currentWeapon) return TraceLog("avatar has no weapon, can't stop fire");
    if (currentWeapon->getShootMode() == SHOOT_TYPE_AIM) {
        _stopAim();
    } else {
        _stopFire();
    }
}

// A wound or a skill may have taken the aim already.
void GameAvatar::_stopAim() {
    if (currentWeapon->getState() == WEAPON_AIM && currentWeapon->isRunning()) currentWeapon->stopAim();
}

void GameAvatar::_stopFire() {
    emit(*this, ev::EngineStopFire, {currentWeapon, STEP_BEFORE, 0});
    currentWeapon->stopFire();
    emit(*this, ev::EngineStopFire, {currentWeapon, STEP_AFTER, 0});
}

bool GameAvatar::isCancelShooting() const { return cancelShooting && !(currentWeapon && currentWeapon->autoShoot); }

Range2D GameAvatar::getCastRange() const { return currentWeapon ? currentWeapon->getAttackRange() : Range2D{}; }

// Reloading. An empty gun reloads at once, a partly empty one when it has rested for a while.

void GameAvatar::queueReloadStart(int64_t delayMs) {
    reloadStartMessageId =
        GameWorld::getInstance()->enqueueMessage(MessageWeaponReloadStart::create(getId(), getId()), delayMs);
}

void GameAvatar::queueReloadEnd(int64_t delayMs) {
    reloadEndMessageId =
        GameWorld::getInstance()->enqueueMessage(MessageWeaponReloadEnd::create(getId(), getId()), delayMs);
}

void GameAvatar::initWeaponReload() {
    cancelWeaponReload();
    if (!canBeUseActiveSkill() || !currentWeapon || currentWeapon->isTemporaryWeapon()) return;
    const int bullets = currentWeapon->getBulletCount();
    if (bullets >= currentWeapon->getAmmunitionCap()) return;
    reloadTime = currentWeapon->getReloadTime();
    if (bullets < currentWeapon->getTemplate()->bulletNeed) {
        reloadState = RELOAD_EMPTY;
        reloadTime > 0 ? queueReloadStart(0) : queueReloadEnd(0);
    } else {
        reloadState = RELOAD_TOPPING_UP;
        queueReloadStart(ServerConfigTemplate::getInstance()->WeaponReloadDelay);
    }
}

void GameAvatar::cancelWeaponReload() {
    auto* world = GameWorld::getInstance();
    if (reloadStartMessageId) world->cancelMessage(std::exchange(reloadStartMessageId, 0));
    reloadStartTime = 0;
    reloadState = RELOAD_NONE;
    if (!reloadEndMessageId) return;
    world->cancelMessage(std::exchange(reloadEndMessageId, 0));
    emit(*this, ev::weaponReloadEnd);
}

int GameAvatar::handle_weaponReloadStart(GameMessage*) {
    if (!isActive()) return 0;
    reloadStartMessageId = 0;
    if (!currentWeapon) return 0;
    currentWeapon->setState(WEAPON_RELOAD);
    reloadTime = currentWeapon->getReloadTime();
    if (reloadTime > 0) {
        reloadStartTime = GetBattleTime();
        emit(*this, ev::weaponReloadStart);
    }
    queueReloadEnd(reloadTime);
    return 0;
}

int GameAvatar::handle_weaponReloadEnd(GameMessage*) {
    if (!isActive()) return 0;
    reloadEndMessageId = 0;
    if (currentWeapon) {
        currentWeapon->setBulletCount(currentWeapon->getAmmunitionCap());
        emit(*this, ev::weaponReloadEnd);
        reloadStartTime = 0;
    }
    reloadState = RELOAD_NONE;
    return 0;
}

void GameAvatar::updateWeaponReload() {
    if (!isActive() || reloadState == RELOAD_NONE || !reloadStartTime) return;
    const auto passed = static_cast<float>(GetBattleTime() - static_cast<int64_t>(reloadStartTime));
    emit(*this, ev::weaponReloading, reloadTime > 0 ? passed * 100 / reloadTime : 100.f);
}

int GameAvatar::getAmmunitionCap(int capacity, int weaponType) const {
    auto* bonus = capacityBonus(*data, weaponType);
    if (!bonus) return capacity;
    return static_cast<int16_t>(capacity * (1 + data->ammunitionCapAddPercent->value()) + bonus->value());
}

void GameAvatar::recoverBullectCount(float ratio) {
    forEachGameWeapon([ratio](GameWeapon* weapon) {
        const int capacity = weapon->getAmmunitionCap();
        weapon->setBulletCount(weapon->getBulletCount() + static_cast<uint16_t>(capacity * ratio));
    });
}

// Changing weapons.

void GameAvatar::setCurrentWeapon(GameWeapon* weapon, bool animate, bool reload) {
    if (!weapon) return;
    auto* world = GameWorld::getInstance();
    const Ref<GameWeapon> old = currentWeapon.get();
    if (animate && old) old->setState(WEAPON_CLOSE);
    if (old && old != weapon) old->setRunning(false);  // or it would fire by itself when it comes back
    if (weaponEffectId) world->removeAttrEffect(std::exchange(weaponEffectId, 0));
    if (animate) {
        if (canBeUseActiveSkill()) setAvatarState(AVATARSTATE_WEAPON_PREPARE);
        preparingWeapon = true;
        const bool isOther = old && old->getTmplId() != weapon->getTmplId();
        emit(*this, ev::WeaponPrepare, {isOther ? old.get() : nullptr, weapon});
    }
    currentWeapon = weapon;
    weaponEffectId = world->addAttrEffect(this, ServerConfigTemplate::getInstance()->weaponEffectId, weapon,
                                          weapon->getAttributes());
    calcEffectAttributes();
    if (reload) initWeaponReload();
    weapon->resetAttackList(true);
    emit(*this, ev::EngineWeaponChanged, *weapon);
}

void GameAvatar::refreshWeapons() { emit(*this, ev::EngineRefreshWeapons, *this); }

GameWeapon* GameAvatar::getPrivateWeapon() const {
    const auto own = getGameWeaponList([](GameWeapon* weapon) { return weapon->getTemplate()->isPrivate; });
    return own.empty() ? nullptr : own.front().get();
}

GameWeapon* GameAvatar::getGeneralWeapon() const {
    const auto general = getGameWeaponList([](GameWeapon* weapon) { return !weapon->getTemplate()->isPrivate; });
    for (const auto& weapon : general)
        if (weapon->isTemporary()) return weapon;
    return general.empty() ? nullptr : general.back().get();
}

void GameAvatar::setGeneralWeapon(Id weaponId) {
    auto* weapon = owner ? owner->getGameWeaponByGid(weaponId) : nullptr;
    if (!weapon || getGameWeaponByGid(weaponId)) return;
    for (const auto& old : getGameWeaponList([](GameWeapon* carried) { return !carried->getPrivateOwner(); })) {
        removeGameWeapon(old->getId());
        old->removeAvatarId(getId());
        break;
    }
    addGameWeapon(weapon);
    weapon->addAvatarId(getId());
    refreshWeapons();
}

void GameAvatar::removeGeneralWeapon(Id weaponId) {
    auto* weapon = owner ? owner->getGameWeaponByGid(weaponId) : nullptr;
    if (!weapon || weapon->getTemplate()->isPrivate) return;
    removeGameWeapon(weaponId);
    weapon->removeAvatarId(getId());
    refreshWeapons();
}

}  // namespace qd
