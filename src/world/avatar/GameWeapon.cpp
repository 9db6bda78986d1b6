/*
 * Drives a gun through firing, aiming and its attack animations, and works out the values others
 * read from it. startFire opens a burst, each fire pays for a shot and passes it to shoot, and
 * stopFire ends the burst; these steps are announced as events, and bullets are made by whoever
 * answers MakeBullet. The running flag, spread, bullet count and animation index are shared by
 * these steps. The container at the end holds weapons by id and has its owner recompute when one
 * grows.
 */
#include "world/avatar/GameWeapon.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "base/seek.h"
#include "core/GameMessage.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "proto/replies.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"

namespace qd {

Ref<GameWeapon> GameWeapon::create(Id id, uint32_t weaponTmplId, GameAccount* account, GameAvatar* privateOwner) {
    const auto* tmpl = qd::getTemplate<WeaponTemplate>(weaponTmplId);
    // Checked before construction, because the constructor reads the template at once.
    if (!account || !tmpl) return {};
    auto weapon = Ref<GameWeapon>::adopt(new GameWeapon(id, tmpl, account, privateOwner));
    weapon->setEventContainer(Platform::getInstance()->createEventContainer());
    weapon->watchEffectEvents();
    return weapon;
}

GameWeapon::GameWeapon(Id id, const WeaponTemplate* tmpl, GameAccount* account, GameAvatar* privateOwner)
    : GeneralGameObjectTmpl(id), tmpl(tmpl), account(account), privateOwner(privateOwner) {
    GameWeapon::initTmpl();
}

GameWeapon::~GameWeapon() = default;

void GameWeapon::initTmpl() {
    // Stays 0 when the template lists no ranks. getRankInfo and getRankTmpl limit their argument
    // to it.
    for (const auto& [number, info] : tmpl->rankInfoMap) maxRank = std::max<int>(maxRank, number);
    initWithWeaponInfo({tmpl->initRank, tmpl->initLevel, 1});
    typeTemplate = qd::getTemplate<WeaponTypeTemplate>(tmpl->weaponType);
    if (!typeTemplate) return;
    // Decided once, from the owner given at construction; a later setPrivateOwner does not choose
    // the list again.
    const bool isSpecial = privateOwner && !typeTemplate->specialAttackList.empty();
    attackList = isSpecial ? typeTemplate->specialAttackList : typeTemplate->attackList;
}

bool GameWeapon::initWithWeaponInfo(const WeaponInfo& info) {
    level = info.level;
    rank = info.rank;
    star = info.star;
    doRankChange();
    return true;
}

bool GameWeapon::isGameWeapon(const GameObject* object) {
    // Goes by the kind held in the id, not by the C++ class.
    return object && extractType(object->getId()) == ObjectKind::Weapon;
}

void GameWeapon::onClean() {
    GeneralGameObject::onClean();
    privateOwner = nullptr;
    account = nullptr;
}

uint32_t GameWeapon::getTmplId() const { return tmpl->tmplId; }
void GameWeapon::setPrivateOwner(GameAvatar* avatar) { privateOwner = avatar; }
void GameWeapon::setHolder(GameAvatar* avatar) { holder = avatar; }
bool GameWeapon::isTemporaryWeapon() const { return tmpl->isTemporary; }

bool GameWeapon::addAvatarId(Id id) {
    // Refusing duplicates keeps getAvatarCount a count of different avatars.
    if (std::find(avatarIds.begin(), avatarIds.end(), id) != avatarIds.end()) return false;
    avatarIds.push_back(id);
    return true;
}

bool GameWeapon::removeAvatarId(Id id) { return std::erase(avatarIds, id) > 0; }

void GameWeapon::watchEffectEvents() {
    for (const auto& event : effectEvents) watchOnly(this, event, [this] { calcEffectAttributes(); });
}

void GameWeapon::unwatchEffectEvents() {
    for (const auto& event : effectEvents) unwatchTarget(this, event);
}

// Firing.

void GameWeapon::announce(Ev<WeaponStep> event, int phase, int result) { emit(*this, event, {this, phase, result}); }

void GameWeapon::startFire() {
    // On an empty magazine listeners hear the stop first, then a start with RESULT_NO_BULLETS and
    // no STEP_BEFORE.
    if (bulletCount < 1) {
        stopFire();
        return announce(ev::WeaponStartFire, STEP_AFTER, RESULT_NO_BULLETS);
    }
    announce(ev::WeaponStartFire, STEP_BEFORE);
    // Set before setState emits, so a listener asking getSpeedRatio already gets the firing speed.
    setRunning(true);
    if (holder) holder->setCancelShooting(getShootMode() == SHOOT_TYPE_SINGLE);
    setState(WEAPON_ATTACK);
    announce(ev::WeaponStartFire, STEP_AFTER);
}

bool GameWeapon::fire() {
    if (!holder) return false;
    // Without the needBullet flag a shot costs nothing and the count is left alone.
    if (holder->getFlag("needBullet") && !takeBullets()) return refuseShot();
    shoot();
    return true;
}

bool GameWeapon::takeBullets() {
    // The first test also refuses -1, and a gun whose bulletNeed is 0. With 2 bullets and a need
    // of 3 the shot is refused and the 2 stay.
    if (bulletCount < 1 || bulletCount < tmpl->bulletNeed) return false;
    setBulletCount(bulletCount - tmpl->bulletNeed);
    return true;
}

bool GameWeapon::refuseShot() {
    stopFire();
    announce(ev::EngineWeaponFire, STEP_AFTER, RESULT_NO_BULLETS);
    return false;
}

int GameWeapon::shoot() {
    // Widened before the bullets are made, so even the first shot of a burst has one step of extra
    // spread.
    scatteringAngle += getDeltaScatteringAngle();
    ++firedCount;
    announce(ev::EngineWeaponFire, STEP_AFTER);
    Shot shot{this};
    emit(*this, ev::MakeBullet, shot);
    resetAttackList(false);
    // Read after the emit, so that it carries what the bullet makers wrote into the shot.
    return shot.result;
}

void GameWeapon::stopFire() {
    announce(ev::WeaponStopFire, STEP_BEFORE);
    afterAim();
    announce(ev::WeaponStopFire, STEP_AFTER);
}

void GameWeapon::startAim() {
    announce(ev::WeaponStartAim, STEP_BEFORE);
    setRunning(true);
    if (holder) holder->setCancelShooting(false);
    aimStartTime = GetBattleTime();
    setState(WEAPON_AIM);
    announce(ev::WeaponStartAim, STEP_AFTER);
}

void GameWeapon::stopAim() {
    announce(ev::WeaponStopAim, STEP_BEFORE);
    // Kept after aiming ends, since getCurrentSection picks by it. The gun is still running here;
    // afterAim is what ends that and resets the spread.
    aimTime = GetBattleTime() - aimStartTime;
    if (holder) holder->setCancelShooting(true);
    announce(ev::WeaponStopAim, STEP_AFTER);
}

void GameWeapon::afterAim() {
    setRunning(false);
    if (holder) holder->setCancelShooting(true);
}

void GameWeapon::setState(WeaponState next) {
    state = next;
    emit(*this, ev::WeaponSetState, *this);
    if (state != WEAPON_ATTACK) return;
    // Moves on after the event, so listeners still see the current animation. Three entries go 0,
    // 1, 2, 0; an empty list stays at 0.
    ++attackIndex;
    if (attackIndex >= static_cast<int>(attackList.size())) attackIndex = 0;
}

void GameWeapon::setRunning(bool on) {
    running = on;
    // Only stopping resets the spread and shot count; starting again while running keeps both.
    if (running) return;
    scatteringAngle = getDefaultScatteringAngle();
    firedCount = 0;
}

// Shots less than a second apart walk through the attack animations; a pause starts them again.
void GameWeapon::resetAttackList(bool immediately) {
    auto* world = GameWorld::getInstance();
    // Only one reset may be pending, or an older one would break into the burst. Shots at 0 and
    // 600 ms move the reset from 1000 to 1600.
    if (resetAttackListMessageId) world->cancelMessage(resetAttackListMessageId);
    resetAttackListMessageId = 0;
    if (immediately) {
        attackIndex = 0;
    } else {
        resetAttackListMessageId = world->enqueueMessage(MessageWeaponResetAttackList::create(getId(), getId()), 1000);
    }
}

int GameWeapon::handleMessage(GameMessage* message) {
    // Built on the first call and shared by all weapons: the common reply handlers plus the
    // animation reset.
    static const auto table = [] {
        auto handlers = Replies::all().tableOf<GameWeapon>();
        handlers.registerHandler(MessageWeaponResetAttackList::Type, &GameWeapon::handle_resetAttackList);
        return handlers;
    }();
    return table.handleMessage(this, message);
}

int GameWeapon::handle_resetAttackList(GameMessage* message) {
    if (!dynamic_cast<MessageWeaponResetAttackList*>(message)) return -1;
    // This message has arrived, so its id must not be cancelled later.
    resetAttackListMessageId = 0;
    attackIndex = 0;
    return 0;
}

// Values.

void GameWeapon::setBulletCount(int count) {
    // With a cap of 30, a count of 45 becomes 30. The unsigned cast turns a cap of -1 into 65535,
    // so it doesn't limit the count, and a count of -1 passes unchanged.
    bulletCount = std::min<int>(count, static_cast<uint16_t>(getAmmunitionCap()));
    emit(*this, ev::BulletNumChanged);
}

int GameWeapon::getAmmunitionCap() const {
    const int capacity = static_cast<int16_t>(data->ammunitionCap->value());
    // The avatar holding the gun adjusts the capacity first; the private owner counts only when
    // nobody holds it.
    if (holder) return holder->getAmmunitionCap(capacity, tmpl->weaponType);
    if (privateOwner) return privateOwner->getAmmunitionCap(capacity, tmpl->weaponType);
    return capacity;
}

int GameWeapon::getReloadTime() const {
    float time = data->reloadTime->value();
    // 1500 ms at 0.75 gives 1125; the result is rounded and never negative.
    if (holder) time *= holder->getReloadTimePercent();
    return std::max(0, static_cast<int>(std::round(time)));
}

int GameWeapon::getMagazineCap() const { return static_cast<int>(getNumber("magazineCap")); }
// Drops the fraction, while getBallNumberSqrt works from the full number: 5.8 gives 5 here but the
// root of 5.8 there.
int GameWeapon::getBallNumber() const { return static_cast<uint8_t>(getNumber("ballNumber")); }
float GameWeapon::getBallNumberSqrt() const { return std::sqrt(getNumber("ballNumber")); }
float GameWeapon::getBulletRecover() const { return getNumber("bulletRecover"); }
float GameWeapon::getBulletSpeed() const { return getNumber("bulletSpeed"); }
float GameWeapon::getBulletRange() const { return getNumber("bulletRange"); }
float GameWeapon::getCriticalRatio() const { return getNumber("criticalRatio"); }
float GameWeapon::getCriticalMultiply() const { return getNumber("criticalMultiply"); }
float GameWeapon::getMinDamage() const { return data->damage->current().low; }
float GameWeapon::getMaxDamage() const { return data->damage->current().high; }

// Precision 100 gives 0 degrees, 80 gives 6 and 0 gives 30.
float GameWeapon::getDefaultScatteringAngle() const { return (100 - tmpl->precision) * 30 / 100.f; }

float GameWeapon::getDeltaScatteringAngle() const {
    if (scatteringAngle >= tmpl->maxAngle) return 0;
    // With maxAngle 18, precision 80 and stability 4, each shot adds (18 - 6) / 4 = 3 degrees, so
    // four shots go from 6 to 18 and then growth stops. The lower limit of 1 prevents division by
    // zero.
    return (tmpl->maxAngle - getDefaultScatteringAngle()) / std::max<int>(1, tmpl->stability);
}

float GameWeapon::getSpeedRatio() const {
    const float whileFiring = running ? tmpl->shootMoveSpeed / 10000.f : 1;
    // Portability 1000 gives 1; a shootMoveSpeed of 5000 halves that while running, which covers
    // aiming too.
    return (tmpl->portability / 4000.f + 0.75f) * whileFiring;
}

int GameWeapon::getShootMode() const { return tmpl->shootType; }

const ShootSection* GameWeapon::getCurrentSection(int index) const {
    const auto& sections = tmpl->shootSections;
    if (sections.empty()) return nullptr;
    size_t next = std::clamp<int>(index, 0, static_cast<int>(sections.size()) - 1);
    const ShootSection* result = nullptr;
    // An index above 0 grants that section whatever the aim time; index 0 must still be earned, so
    // a short aim gives null.
    if (next > 0) result = &sections[next++];
    // Stops at the first duration not exceeded, so sections must be in rising order. For 300, 800
    // and 1500, an aim of 1000 from index 0 gives the second.
    while (next < sections.size() && static_cast<int64_t>(aimTime) > sections[next].duration)
        result = &sections[next++];
    return result;
}

std::string GameWeapon::getAnimationName(int kind) const {
    // WEAPON_NONE asks for the current state; if that is also WEAPON_NONE, the standing animation
    // is used.
    if (kind == WEAPON_NONE) kind = state;
    switch (kind) {
        case WEAPON_ATTACK:
            return attackList.empty() ? std::string() : attackList[attackIndex];
        case WEAPON_CLOSE:
            return tmpl->closeGunAction;
        case WEAPON_PREPARE:
            return tmpl->prepareGunAction;
        case WEAPON_RELOAD:
            return tmpl->reloadAction;
        case WEAPON_WOUND:
            return tmpl->woundAction;
        case WEAPON_AIM:
            return tmpl->aimAction;
    }
    return tmpl->standAction;
}

const WeaponRankInfo* GameWeapon::getRankInfo(int asked) const {
    // Too high a rank is logged and lowered to the highest one; getRankTmpl does the same
    // silently.
    if (asked > maxRank) {
        ErrorLog("GameWeapon::getRankTmpl: error rank:%d - %d", asked, maxRank);
        asked = maxRank;
    }
    return base::seek(tmpl->rankInfoMap, asked);
}

const WeaponRankTemplate* GameWeapon::getRankTmpl(int asked) const {
    return qd::getTemplate<WeaponRankTemplate>(std::min(asked, maxRank));
}

Point2D GameWeapon::getGunPoint() const {
    const auto* info = getRankInfo(rank);
    return info ? Point2D{static_cast<float>(info->dx), static_cast<float>(info->dy)} : Point2D{};
}

std::string GameWeapon::getSkinId() const {
    const auto* info = getRankInfo(rank);
    return info ? info->actionImgPath : std::string();
}

// The container.

bool GameWeaponContainer::addGameWeapon(GameWeapon* weapon) {
    if (!weapon) return false;
    // Adding the same object again is a success and sets no second watch. A different object with
    // the same id replaces the old one, whose watches are removed first.
    if (getGameWeaponByGid(weapon->getId()) == weapon) return true;
    removeGameWeapon(weapon->getId());
    weapons.add(weapon);
    // The callback captures this container, so a weapon must leave through removeGameWeapon, which
    // ends the watches.
    if (owner)
        for (const auto& event : {ev::WeaponRankChanged, ev::WeaponLevelChanged, ev::WeaponStarChanged})
            owner->watchOnly(weapon, event, [this](GameWeapon& grown) { onWeaponRankUp(grown); });
    return true;
}

bool GameWeaponContainer::removeGameWeapon(Id weaponId) {
    Ref<GameWeapon> weapon = getGameWeaponByGid(weaponId);
    if (!weapon) return false;
    if (owner)
        for (const auto& event : {ev::WeaponRankChanged, ev::WeaponLevelChanged, ev::WeaponStarChanged})
            owner->unwatchTarget(weapon, event);
    return weapons.remove(weaponId);
}

void GameWeaponContainer::clearGameWeapons() {
    // Removed one by one, so the owner stops watching each. The destructor relies on this too.
    for (const auto& weapon : weapons.list()) removeGameWeapon(weapon->getId());
}

GameWeapon* GameWeaponContainer::getGameWeaponByTmplId(uint32_t tmplId) const {
    return weapons.find([&](GameWeapon* weapon) { return weapon->getTmplId() == tmplId; });
}

void GameWeaponContainer::onWeaponRankUp(GameWeapon& weapon) {
    // Runs for level and star changes as well as rank. The owner can't be null, as watches are set
    // only when there is one.
    if (getGameWeaponByGid(weapon.getId())) owner->calcEffectAttributes();
}

}  // namespace qd
