/*
 * Runs the player's fighter through a stage: its states, movement, hit points, timed messages and
 * spells. update takes the elapsed milliseconds and hands the frame to an external control, to
 * walking or to the behaviour trees; walking steps end in moveBy, which tests the ground, the
 * walls and the locked sections. State changes go through setAvatarState, which lets go of a
 * control, rechecks the reload and sends the exit and enter events. Effects and hits arrive as
 * events and work on the same state, so an avatar that is stunned or dies stops reloading.
 * clearFightBaseData puts the fight's fields back.
 */
#include "world/avatar/GameAvatar.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/events.h"
#include "core/GameMessage.h"
#include "core/Platform.h"
#include "proto/replies.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/fighter/targets.h"
#include "world/instance/GameScene.h"
#include "world/monster/BeTree.h"
#include "world/strategies.h"

namespace qd {

Ref<GameAvatar> GameAvatar::create(Id id, uint32_t avatarTmplId, GameAccount* account) {
    const auto* tmpl = qd::getTemplate<AvatarTemplate>(avatarTmplId);
    if (!account || !tmpl) return {};
    auto avatar = Ref<GameAvatar>::adopt(new GameAvatar(id, tmpl, account));
    avatar->setEventContainer(Platform::getInstance()->createEventContainer());
    avatar->refreshWeapons();
    return avatar;
}

GameAvatar::GameAvatar(Id id, const AvatarTemplate* tmpl, GameAccount* account)
    : GeneralGameObjectTmpl(id),
      GameWeaponContainer(this),
      owner(account),
      tmpl(tmpl),
      appearanceId(tmpl->defaultResourceId),
      favoriteManager(FavoriteManager::create()),
      monsterAttackList(Ref<GameMonsterAttackContainer>::adopt(new GameMonsterAttackContainer)) {
    setVariable("hp", 1.f);
    setBoxPosition({tmpl->gameBoxPositionX, tmpl->gameBoxPositionY});
    setBoxSize({tmpl->gameBoxSizeX, tmpl->gameBoxSizeY, tmpl->gameBoxSizeZ});
    setBlockSize({tmpl->blockSizeX, tmpl->blockSizeY, tmpl->blockSizeZ});
}

GameAvatar::~GameAvatar() = default;

void GameAvatar::onClean() {
    GeneralGameObject::onClean();
    scene = nullptr;
    gene = nullptr;
    clearGameWeapons();
}

bool GameAvatar::isGameAvatar(const GameObject* object) {
    return object && extractType(object->getId()) == ObjectKind::Avatar;
}

uint32_t GameAvatar::getTmplId() const { return tmpl->tmplId; }
GameAccount* GameAvatar::getOwner() const { return owner; }
void GameAvatar::setScene(GameScene* place) { scene = place; }
void GameAvatar::clearScene() { scene = nullptr; }

// Events.

void GameAvatar::watchEvents() {
    watchTarget(this, ev::ClothesUpgrade, [this](Id& clothesId) { on_ClothesUpgrade(clothesId); });
    watchTarget(this, ev::GeneChange, [this](IdInt& changed) {
        if (changed.id == getId()) calcEffectAttributes();
    });
}

void GameAvatar::unwatchEvents() {
    unwatchTarget(this, ev::ClothesUpgrade);
    unwatchTarget(this, ev::GeneChange);
}

void GameAvatar::watchEffectEvents() {
    // Pairs what an effect reports with what the avatar announces; finished, cancelled and
    // dispelled all become AvatarEffectEnd. The announcement is captured by value, since the
    // handler outlives this call.
    const auto watch = [this](Ev<GameEffect> event, Ev<GameEffect> shown) {
        watchOnly(this, event, [this, shown](GameEffect& effect) { onEffectEvent(effect, shown); });
    };
    watch(ev::GameEffectActivated, ev::AvatarEffectStart);
    watch(ev::GameEffectChanged, ev::AvatarEffectChanged);
    watch(ev::GameEffectFinished, ev::AvatarEffectEnd);
    watch(ev::GameEffectCancelled, ev::AvatarEffectEnd);
    watch(ev::GameEffectDispelled, ev::AvatarEffectEnd);
}

void GameAvatar::unwatchEffectEvents() {
    // Walks effectEvents, not the pairs above, so an event added to watchEffectEvents must stand
    // in that list too, or it stays watched.
    for (const auto& event : effectEvents) unwatchTarget(this, event);
}

void GameAvatar::watchBattleEvents() {
    watchOnly(this, ev::AttackBegin, [this](BattleAttack& attack) { on_AttackBegin(attack); });
    watchOnly(this, ev::DefendBegin, [this](BattleAttack& attack) { on_DefendBegin(attack); });
    watchOnly(this, ev::AttackKilled, [this] { on_AttackKilled(); });
    watchOnly(this, ev::AddHolo, [this](Holo& holo) { receiveHolo(*this, holo); });
}

void GameAvatar::unwatchBattleEvents() {
    for (const auto& event : {ev::AttackBegin, ev::DefendBegin, ev::AttackKilled}) unwatchTarget(this, event);
    unwatchTarget(this, ev::AddHolo);
}

void GameAvatar::onEffectEvent(GameEffect& effect, Ev<GameEffect> announcement) {
    // Read before the recalculation, which may switch the stun attribute. When a stun ends, this
    // is false and canBeUseActiveSkill turns true, so recheckReload begins the reload anew.
    const bool couldAct = canBeUseActiveSkill();
    calcEffectAttributes();
    recheckReload(couldAct);
    if (effect.isShownInBattle()) emit(*this, announcement, effect);
}

// The elite percentages of both sides travel with each hit.
void GameAvatar::on_AttackBegin(BattleAttack& attack) {
    // As attacker the avatar reads the target's resistance; as defender, in on_DefendBegin, it
    // reads the attacker's bonus. A side without the attribute leaves the attack's own value
    // untouched.
    if (auto* resist = attack.getTarget()->get("eliteResistPercent"))
        attack.data->eliteResistPercent->setBaseValue(attributeNumber(resist));
}

void GameAvatar::on_DefendBegin(BattleAttack& attack) {
    if (auto* bonus = attack.getOwner()->get("eliteDamageAddPercent"))
        attack.data->eliteDamageAddPercent->setBaseValue(attributeNumber(bonus));
}

void GameAvatar::on_AttackKilled() {
    // Killed in the air at a height of 0.5, the avatar keeps its controlled state;
    // externalControlComplete later finds the hit points used up and calls die.
    const bool isFlying = isBeExternalControl() && gamePosition.y >= 0.001f;  // dies when it lands
    if (!isFlying) die();
}

void GameAvatar::die() {
    // The state goes first: with DEATH set, canBeUseActiveSkill is already false, so an effect
    // removed below cannot set off a reload through onEffectEvent.
    setAvatarState(AVATARSTATE_DEATH);
    clearNonStaticGameEffects();
}

// State.

void GameAvatar::setAvatarState(AvatarState next) {
    const bool standsUp = next == AVATARSTATE_STAND || next == AVATARSTATE_STUN;
    if (next == state || (standsUp && controlMoveLogic)) return;  // not while he is held
    // The order matters. couldAct and onExitState need the old state, the latter to see whether a
    // control must be cancelled; recheckReload and onEnterState need the new one. Each event
    // follows its matching hook.
    const bool couldAct = canBeUseActiveSkill();
    onExitState();
    emit(*this, ev::AvatarExitState, *this);
    state = next;
    recheckReload(couldAct);
    onEnterState();
    emit(*this, ev::AvatarEnterState, *this);
}

// Who can't act can't reload; who can again begins anew.
void GameAvatar::recheckReload(bool couldAct) {
    if (!canBeUseActiveSkill()) {
        cancelWeaponReload();
    } else if (!couldAct) {
        initWeaponReload();
    }
}

void GameAvatar::onExitState() {
    if (!isBeExternalControl()) return;
    // The pointer is emptied before onCancel runs, so a callback that asks for a standing state is
    // not refused by setAvatarState, and a second pass finds nothing to cancel.
    if (const auto* move = std::exchange(controlMoveLogic, nullptr)) move->onCancel(this);
}

void GameAvatar::onEnterState() {
    if (!isBeExternalControl()) return;
    // update skips the trees during a control, so they are reset here and do not go on afterwards
    // with a plan made before it.
    resetTrees();
    if (controlMoveLogic) controlMoveLogic->onStart(this);
}

void GameAvatar::resetTrees() {
    if (decisionTree) decisionTree->reset();
    if (executeTree) executeTree->reset();
}

bool GameAvatar::isStun() const { return data->stun->value(); }

bool GameAvatar::canBeUseActiveSkill() const {
    return isActive() && !isStun() && state != AVATARSTATE_PROTECTED && !isBeExternalControl();
}

bool GameAvatar::canBeExternalControl() const {
    return isCanAttacked() && state != AVATARSTATE_PROTECTED && !isBeExternalControl() && !data->controlImmune->value();
}

void GameAvatar::enterExternalControl(const GeneralGameObjectControlMoveLogic* logic) {
    controlMoveLogic = logic;
    setAvatarState(AVATARSTATE_EXTERNAL_CONTROL);
}

void GameAvatar::externalControlComplete() {
    if (!isBeExternalControl()) return;
    // Releases the logic by hand, because setAvatarState refuses to stand or stun while one is
    // set. The onExitState inside setAvatarState then finds no logic left. Hit points below 0.001
    // belong to a death that on_AttackKilled put off.
    onExitState();
    if (hp < 0.001f) {
        die();
    } else {
        stand();
    }
}

void GameAvatar::setAutoFight(bool on) {
    if (on == autoFight) return;
    autoFight = on;
    if (on) {
        // Any value above the one-second limit in update would do; the next frame that counts the
        // time finds it exceeded.
        playerHandleTime = 10;  // the trees take over at once
        return;
    }
    playerHandleTime = 0;
    underPlayerHandle = true;
    resetTrees();
    if (state != AVATARSTATE_WEAPON_PREPARE && state != AVATARSTATE_STAND) return;
    setVelocity({});
    // Sent by hand, since setAvatarState ignores a change to the state already held. Only standing
    // or preparing a weapon gets here; in other states the velocity is left alone.
    emit(*this, ev::AvatarEnterState, *this);
}

void GameAvatar::setUnderPlayerHandle(bool on) {
    if (on) playerHandleTime = 0;
    if (on == underPlayerHandle) return;
    underPlayerHandle = on;
    if (on) resetTrees();
}

// Movement.

void GameAvatar::update(uint64_t ms) {
    if (paused) return;
    // Holds the avatar to the end of the frame, in case something called from here lets the last
    // other reference go.
    Ref<GameAvatar> keep(this);
    if (isBeExternalControl()) {
        if (controlMoveLogic) controlMoveLogic->update(this, ms);
        return;
    }
    const float seconds = ms / 1000.f;
    if (autoFight && underPlayerHandle) {
        playerHandleTime += seconds;
        // A hand that setUnderPlayerHandle does not renew loses control after just over a second:
        // a time of 0.98 and a frame of 50 ms give 1.03.
        if (playerHandleTime > 1) {
            playerHandleTime = 0;
            underPlayerHandle = false;
        }
    }
    if (underPlayerHandle || playingSpell) {
        updateWalk(ms);
    } else if (autoFight && state != AVATARSTATE_DEATH) {
        if (decisionTree) decisionTree->update(seconds);
        if (executeTree) executeTree->update(seconds);
    }
    updateWeaponReload();
    clearPartnerPosList();
}

Point2D GameAvatar::getVelocity() const { return {velocity.x * velocityFactorX, velocity.y * velocityFactorZ}; }

float GameAvatar::getSpeed() const {
    const float speed = data->speed->value() * (1 + data->speedPercent->value());
    return state == AVATARSTATE_BACK_WALK ? speed * 0.8f : speed;
}

void GameAvatar::updateWalk(uint64_t ms) {
    if (!isActive() || isStun()) return;
    setPreviousGamePosition(gamePosition);
    const float ratio = (currentWeapon ? currentWeapon->getSpeedRatio() : 1) * ms / 1000.f * moveFactor;
    const Point2D walking = getVelocity();
    const float speed = getSpeed();
    // Racing and walking add up, each with its own speed; y is the way into depth and counts one
    // and a half times. A walking speed of 200 over 50 ms, with all factors at 1, gives 10 across
    // or 15 in depth.
    const Point2D step{(racingVelocity.x * racingSpeed + walking.x * speed) * ratio,
                       (racingVelocity.y * racingSpeed + walking.y * speed) * ratio * 1.5f};
    if (controlled) return moveBy(step);
    if (turnable && step.x * orientation < 0) setOrientation(-orientation);
    if (!data->movable->value()) return;
    if (std::abs(step.x) <= 0.0001f && std::abs(step.y) <= 0.0001f) return stand();
    // A turnable avatar has faced its step by now, so backward walking is left to one that cannot
    // turn. Facing 1 with a step of -3, the first turns and walks; for the second the product
    // stays -3 and backwalk follows.
    if (canBackWalk && step.x * orientation < -0.0001f) {
        backwalk();
    } else {
        walk();
    }
    moveBy(step);
    checkCollectDropItem();
}

void GameAvatar::moveBy(const Point2D& delta) {
    if (!scene) return DebugLog("no scene in avatar");
    // Keeps the scene alive through checkSection and checkTrigger, in case they take the avatar
    // out of it.
    Ref<GameScene> place(scene);
    const float half = boxSize.x / 2;
    GamePosition next{std::max(gamePosition.x + delta.x, half), gamePosition.y, gamePosition.z + delta.y};
    // Half the box keeps its edge inside: in a scene 2000 wide, a box of 60 stays between 30 and
    // 1970. The inner max keeps the limit valid when the scene is narrower than the box.
    if (!unboundedRight) next.x = std::min(next.x, std::max(half, place->getWidth() - half));
    next.z = std::max(place->getGroudDown(), std::min(next.z, place->getGroudUp()));
    // Each axis is tried alone, so a blocked one is given up and the avatar slides along the
    // obstacle on the other.
    if (!place->checkMovable({gamePosition.x, next.z}, 0)) next.z = gamePosition.z;
    if (!place->checkMovable({next.x, gamePosition.z}, 0)) next.x = gamePosition.x;
    if (!place->checkMovable({next.x, next.z}, 0)) next.z = gamePosition.z;  // not across a corner
    const auto isLocked = [&](float x) {
        const auto* section = place->getGameSectionByX(x);
        return section && section->isLocked();
    };
    const GameSection* right = place->getNextGameSectionByX(gamePosition.x, true);
    const GameSection* left = place->getPreGameSectionByX(gamePosition.x, true);
    // One long step could jump a whole neighbouring section, and isLocked would then ask only
    // about the place beyond it; ending past the neighbour's far edge therefore counts as blocked.
    const bool isOver = (right && next.x > right->getRight()) || (left && next.x < left->getLeft());  // in a long frame
    if (isOver || isLocked(next.x)) next.x = gamePosition.x;  // along the wall, as at the ground's edge
    // Tests again after the fallback: if even the present x lies in a locked section, or
    // isAvatarBlock objects, nothing moves and no trigger is checked.
    if (isLocked(next.x) || place->isAvatarBlock(getId(), {next.x, next.z})) return;
    setGamePosition(next);
    place->checkSection(this);
    place->checkTrigger(this);
    emitUpdateAvatarPosition();
}

void GameAvatar::faceTo(float dx) {
    if (dx != 0) setOrientation(dx > 0 ? 1 : -1);
}

void GameAvatar::moveToDest(const Point2D& destination, float seconds) {
    const float dx = destination.x - gamePosition.x;
    const float dz = destination.y - gamePosition.z;
    const float distance = std::hypot(dx, dz);
    if (distance < 1) return setVelocity({});
    // The share of the remaining way that this frame covers. Speed 200 over 0.05 s is 10: at
    // distance 40 the share is 0.25; at 8 it is 1.25, cut to 1 below so that the step aims at the
    // spot itself, with the velocity cleared.
    const float part = getSpeed() * seconds / distance;
    setVelocity(part >= 1 ? Point2D{} : Point2D{dx / distance, dz / distance});
    faceTo(dx);
    const float way = std::min(part, 1.f);
    moveBy({dx * way, dz * way});
}

void GameAvatar::updateVelocity(const GamePosition& target) {
    if (!isActive()) return;
    // What remains of a distance past the reach, with its sign: -150 with a reach of 100 gives
    // -50, and anything within reach gives 0.
    const auto beyond = [](float distance, float reach) {
        return std::abs(distance) > reach ? std::copysign(std::abs(distance) - reach, distance) : 0.f;
    };
    const Range2D reach = getCastRange();
    const float dx = target.x - gamePosition.x;
    if (std::abs(dx) > 2 * reach.x) {
        setVelocity({std::copysign(1.f, dx), 0});
    } else {
        const float x = beyond(dx, reach.x);
        const float z = beyond(target.z - gamePosition.z, reach.y / 2);
        const float length = std::hypot(x, z);
        setVelocity(length > 0 ? Point2D{x / length, z / length} : Point2D{});
    }
    faceTo(dx);
}

// Hit points and shield.

float GameAvatar::getMaxHp() const { return data->hpMax->value(); }
float GameAvatar::getHpPercent() const { return getMaxHp() > 0 ? hp / getMaxHp() : 0; }

void GameAvatar::setHp(float value, bool showEffect) {
    // The inner max matters because std::clamp needs a lower bound that is not above the upper
    // one. The event carries the change after clamping: 90 of 100 healed by 30 reports 10.
    value = std::clamp(value, 0.f, std::max(0.f, getMaxHp()));
    const float change = value - hp;
    if (std::abs(change) <= 0.0001f) return;
    hp = value;
    emit(*this, ev::AvatarHpChanged, {getId(), change, showEffect});
}

void GameAvatar::setShield(float value) {
    value = std::max(0.f, value);
    const float change = value - std::exchange(shield, value);
    if (std::abs(change) > 0.0001f) emit(*this, ev::AvatarShieldChanged, {getId(), change});
}

void GameAvatar::startHpRecoveryAuto() {
    constexpr int interval = 5000;  // ms
    cancelHpRecoveryAuto();
    hpRecoveryMessageId =
        GameWorld::getInstance()->enqueueMessage(MessageHpRecoveryAuto::create(getId(), getId()), interval);
}

void GameAvatar::cancelHpRecoveryAuto() {
    if (hpRecoveryMessageId) GameWorld::getInstance()->cancelMessage(hpRecoveryMessageId);
    hpRecoveryMessageId = 0;
}

int GameAvatar::handle_hpRocoveryAuto(GameMessage*) {
    // This message has been delivered, so its id is forgotten before startHpRecoveryAuto would try
    // to cancel it. A dead avatar queues no further tick, while one that recovers nothing does, so
    // a later bonus still takes effect.
    hpRecoveryMessageId = 0;
    if (state == AVATARSTATE_DEATH) return -1;
    const float recovered = data->hpRecoverAuto->value();
    if (recovered > 0.001f) setHp(hp + recovered, true);
    startHpRecoveryAuto();
    return 0;
}

int GameAvatar::handleMessage(GameMessage* message) {
    static const auto table = [] {
        auto handlers = Replies::all().tableOf<GameAvatar>();
        handlers.registerHandler(MessageWeaponReloadStart::Type, &GameAvatar::handle_weaponReloadStart);
        handlers.registerHandler(MessageWeaponReloadEnd::Type, &GameAvatar::handle_weaponReloadEnd);
        handlers.registerHandler(MessageHpRecoveryAuto::Type, &GameAvatar::handle_hpRocoveryAuto);
        return handlers;
    }();
    return table.handleMessage(this, message);
}

// Friend or foe.

bool GameAvatar::checkGameAvatar(const GeneralGameObject* other, int mask) const {
    // The avatar itself passes only with the TARGET_SELF bit; suitsMask is not asked about it.
    return other == this ? mask & TARGET_SELF : suitsMask(*this, *other, mask);
}
bool GameAvatar::checkGameMonster(const GeneralGameObject* other, int mask) const {
    return suitsMask(*this, *other, mask);
}
bool GameAvatar::checkGamePartner(const GeneralGameObject* other, int mask) const {
    return suitsMask(*this, *other, mask);
}
bool GameAvatar::checkGameBullet(const GeneralGameObject* other, int mask) const {
    return suitsMask(*this, *other, mask);
}

int GameAvatar::getMyFavorite() const { return tmpl->favorite; }
void GameAvatar::initFavoriteManager() { favoriteManager = FavoriteManager::create(); }
int GameAvatar::getFavorite(Id id) const { return favoriteManager->getFavorite(id); }
bool GameAvatar::addFavorite(GeneralGameObject* target, int weight) {
    return target != this && favoriteManager->addFavorite(target, weight);
}
bool GameAvatar::clearFavorite(GeneralGameObject* target) { return favoriteManager->clearFavorite(target); }
void GameAvatar::clearFavorites() { favoriteManager->clearFavorites(); }

// Spells.

void GameAvatar::initPassiveSpells() {
    for (const auto& spell : getGameSpellList())
        if (spell->getSpellType() == SPELL_PASSIVE && spell->isPublic()) spell->castTo(spell->getOwner());
}

void GameAvatar::resetSpellsPower() {
    forEachGameSpell([](GameSpell* spell) { spell->resetPower(); });
}

std::vector<const SpellTemplate*> GameAvatar::getUnlockedSpellList() const {
    std::vector<const SpellTemplate*> spells;
    for (const auto& [id, unlock] : tmpl->spells)
        if (const auto* spell = findGameSpell(id) ? nullptr : qd::getTemplate<SpellTemplate>(id))
            spells.push_back(spell);
    return spells;
}

void GameAvatar::addBuff(uint32_t effectTmplId) {
    auto* world = GameWorld::getInstance();
    castAndRegister(world->createBuff(world->newId(ObjectKind::Effect), effectTmplId, this), this);
}

GameSpell* GameAvatar::grant(LentSpell& slot) {
    if (slot.spell || !slot.tmplId) return slot.spell;
    auto* world = GameWorld::getInstance();
    const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), slot.tmplId, this);
    if (!spell) return nullptr;
    world->addGameObject(spell);
    addGameSpell(spell);
    slot.spell = spell.get();
    return spell;
}

void GameAvatar::takeBack(LentSpell& slot) {
    // The reference keeps the spell alive between the two removals, the second of which still
    // needs its id.
    if (const Ref<GameSpell> spell = slot.spell.get()) {
        GameWorld::getInstance()->removeGameObject(spell->getId());
        removeGameSpell(spell->getId());
    }
    slot = {};
}

void GameAvatar::lend(LentSpell& slot, uint32_t tmplId) {
    if (slot.tmplId == tmplId) return;
    takeBack(slot);
    slot.tmplId = tmplId;
}

GameSpell* GameAvatar::getTemporarySpell() { return grant(temporarySpell); }
void GameAvatar::setTemporaryTmpId(uint32_t tmplId) { lend(temporarySpell, tmplId); }
void GameAvatar::destroyTemporarySpell() { takeBack(temporarySpell); }
GameSpell* GameAvatar::getTempSkillFirst() { return grant(tempSkillFirst); }
void GameAvatar::setTempSkillFirstTmpId(uint32_t tmplId) { lend(tempSkillFirst, tmplId); }
GameSpell* GameAvatar::getTempSkillSecond() { return grant(tempSkillSecond); }
void GameAvatar::setTempSkillSecondTmpId(uint32_t tmplId) { lend(tempSkillSecond, tmplId); }

void GameAvatar::destroyTempSkills() {
    takeBack(tempSkillFirst);
    takeBack(tempSkillSecond);
}

void GameAvatar::clearFightBaseData() {
    destroyTemporarySpell();
    cancelHpRecoveryAuto();
    clearChipEffect();
    if (const auto* move = std::exchange(controlMoveLogic, nullptr)) move->onCancel(this);
    monsterAttackList->clearList();
    setVelocity({});
    racingVelocity = {};
    racingDistance = racingSpeed = comboDamage = 0;
    velocityFactorX = velocityFactorZ = 1;
    // autoFight is cleared directly, so neither the tree reset nor the event of setAutoFight takes
    // place here.
    unboundedRight = holdAutoShoot = playingSpell = autoFight = false;
    underPlayerHandle = true;
    playerHandleTime = 0;
}

}  // namespace qd
