#include "world/partner/GamePartner.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "account/chips/AccountChips.h"
#include "account/events.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "proto/replies.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/fighter/growth.h"
#include "world/fighter/likeness.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/PartnerLogic.h"
#include "world/strategies.h"

namespace qd {

Ref<GamePartner> GamePartner::create(Id id, uint32_t tmplId, int star, int level, uint64_t exp, GameAccount* account) {
    const auto* tmpl = qd::getTemplate<PartnerTemplate>(tmplId);
    const auto* logic = tmpl ? findStrategy<PartnerLogic>(tmpl->logicType, "partner", tmplId) : nullptr;
    if (!logic) return {};
    auto partner = Ref<GamePartner>::adopt(new GamePartner(id, tmpl, logic, account));
    partner->setEventContainer(Platform::getInstance()->createEventContainer());
    if (star) partner->star = star;
    if (level) partner->level = level;
    if (exp) partner->exp = exp;
    partner->init();
    return partner;
}

GamePartner::GamePartner(Id id, const PartnerTemplate* tmpl, const PartnerLogic* logic, GameAccount* account)
    : GeneralGameObjectTmpl(id), account(account), partnerTemplate(tmpl), logic(logic), star(tmpl->star) {}

GamePartner::~GamePartner() = default;

void GamePartner::init() {
    const auto& record = *partnerTemplate;
    initBaseValues();
    initCastRange();
    hatreds = HatredManager::create();
    favorites = FavoriteManager::create();
    watchEffectEvents();
    initAI();
    setBoxPosition({record.gameBoxPositionX, record.gameBoxPositionY});
    setBoxSize({record.gameBoxSizeX, record.gameBoxSizeY, record.gameBoxSizeZ});
    setBlockSize({record.blockSizeX, record.blockSizeY, record.blockSizeZ});
    attackers = AttackerManager::create();
    monsterAttackList = Ref<GameMonsterAttackContainer>::adopt(new GameMonsterAttackContainer);
    hatredForAvatarRange = record.hatredForAvatarRange;
}

void GamePartner::initAI() {
    logic->onInit(this);
    bridge = std::make_unique<GamePartnerBridge>();
    bridge->setOwner(this);
    bridge->setMapSize(100, 80);
    bridge->setCornerSize(180, 130);
    bridge->setCornerDecreasingInfo(10, 4);
}

bool GamePartner::isGamePartner(const GameObject* object) {
    return object && extractType(object->getId()) == ObjectKind::Partner;
}

uint32_t GamePartner::getTmplId() const { return partnerTemplate->tmplId; }
GameAccount* GamePartner::getOwner() const { return account; }
GameAvatar* GamePartner::getGameAvatar() const { return findObject<GameAvatar>(avatarId); }

void GamePartner::addBuff(uint32_t effectInfoId) {
    auto* world = GameWorld::getInstance();
    castAndRegister(world->createBuff(world->newId(ObjectKind::Effect), effectInfoId, this), this);
}

void GamePartner::initFightData() {
    for (const int buff : ServerConfigTemplate::getInstance()->avatarBuffList) addBuff(buff);
    calcEffectAttributes();
    initHp();
    initActiveSpell();
    initCastRange();  // it has its spells by now
}

void GamePartner::initChipGroupEffect() {
    constexpr int forPartners = 2;
    if (!account) return;
    for (const GroupEffect& effect : account->chips().getChipGroupEffect(forPartners, getTmplId()))
        addBuff(effect.effectInfoTmplId);
}

void GamePartner::clearFightBaseData() {
    stopExternalControl();
    setCollisionState(true);  // it may have been away
    partnerState = PARTNERSTATE_NONE;
    paused = false;
    subvertCount = reviveLimit = skillAnger = 0;
    fightMode = FIGHTMODE_NONE;
    hatredForAvatarRange = partnerTemplate->hatredForAvatarRange;
    nextSpell = nullptr;
    orderedSpell = nullptr;
    lastSpell = nullptr;
    avatarId = extraTargetId = currentTargetId = defaultTargetId = followTargetId = currFollowTargetId = 0;
    hatreds->clearHatreds();
    favorites->clearFavorites();
    attackers->clearAttackers();
    forEachGameSpell([](GameSpell* spell) { spell->clearCacheData(); });
    monsterAttackList->clearList();
    hitAndRunPoint = cutGroupPosition = GamePartnerBridge::noPoint;
    cancelGetupMessage();
    clearNonStaticGameEffects();
}

void GamePartner::onClean() {
    clearEquip();
    GeneralGameObject::onClean();
    gene = nullptr;
    weapon = nullptr;
    account = nullptr;
    scene = nullptr;
}

void GamePartner::setScene(GameScene* place) { scene = place; }
void GamePartner::clearScene() { scene = nullptr; }

void GamePartner::clearFromScene() {
    if (scene) scene->removeGamePartner(getId());
}

// Events.

void GamePartner::watchEffectEvents() {
    for (const auto& event : effectEvents) watchOnly(this, event, [this] { calcEffectAttributes(); });
    watchOutfit();
    watchBattleEvents();
}

void GamePartner::watchBattleEvents() {
    watchOnly(this, ev::AttackKilled, [this] { on_AttackKilled(); });
    watchOnly(this, ev::AttackKill,
              [this] { addSkillAnger(ServerConfigTemplate::getInstance()->partnerSKillAngerForKillTarget, false); });
    watchTarget(this, ev::AttackDamageCommited, [this](BattleAttack& attack) { on_AttackDamageCommited(attack); });
    watchOnly(this, ev::RecoveryHpOver, [this](BattleAttack& attack) { on_RecoveryHpOver(attack); });
    watchTarget(this, ev::CriticalAttack, [this](BattleAttack& attack) {
        if (attack.getOwner() == this && partnerState != PARTNERSTATE_DEATH && partnerState != PARTNERSTATE_GETUP)
            criticalHit = true;
    });
    watchTarget(this, ev::MonsterDie, [this](GameMonster& monster) { on_MonsterDie(monster); });
    watchOnly(this, ev::PassiveSkill, [this](IdInt& order) { on_setExtarSkill({order.id, 0, order.value}); });
    watchTarget(this, ev::setExtarSkill, [this](ExtraSkill& order) { on_setExtarSkill(order); });
    watchOnly(this, ev::AddHolo, [this](Holo& holo) { receiveHolo(*this, holo); });
}

void GamePartner::unwatchEffectEvents() {
    for (const auto& event : effectEvents) unwatchTarget(this, event);
    for (const char* name :
         {ev::PartnerEquipChange.name, ev::PartnerWeaponChange.name, ev::GeneChange.name, ev::AttackKilled.name,
          ev::AttackKill.name, ev::AttackDamageCommited.name, ev::RecoveryHpOver.name, ev::CriticalAttack.name,
          ev::MonsterDie.name, ev::PassiveSkill.name, ev::setExtarSkill.name, ev::AddHolo.name})
        unwatchTarget(this, name);
}

// State.

void GamePartner::setPartnerState(PartnerState next) {
    const bool standsUp = next == PARTNERSTATE_STAND || next == PARTNERSTATE_STUN;
    if (next == partnerState || (standsUp && externalControlMoveLogic)) return;  // not while it is held
    Ref<GamePartner> keep(this);
    onExitState();
    emit(*this, ev::PartnerExitState, *this);
    partnerState = next;
    onEnterState();
    emit(*this, ev::PartnerEnterState, *this);
}

bool GamePartner::setPartnerBattleState(PartnerBattleState next) {
    if (next == battleState) return false;
    Ref<GamePartner> keep(this);
    if (battleState == PARTNER_BATTLESTATE_ATTACK) logic->onExitBattleAttack(this);
    if (battleState == PARTNER_BATTLESTATE_ASSIST) logic->onExitBattleAssist(this);
    emit(*this, ev::PartnerExitBattleState, *this);
    battleState = next;
    if (battleState == PARTNER_BATTLESTATE_ATTACK) logic->onEnterBattleAttack(this);
    if (battleState == PARTNER_BATTLESTATE_ASSIST) logic->onEnterBattleAssist(this);
    emit(*this, ev::PartnerEnterBattleState, *this);
    return true;
}

void GamePartner::onEnterState() {
    switch (partnerState) {
        case PARTNERSTATE_STAND:
            return logic->onEnterStand(this);
        case PARTNERSTATE_FOLLOW:
            return logic->onEnterFollow(this);
        case PARTNERSTATE_WALK:
            return logic->onEnterWalk(this);
        case PARTNERSTATE_ATTACK:
            return logic->onEnterAttack(this);
        case PARTNERSTATE_STUN:
            return logic->onEnterStun(this);
        case PARTNERSTATE_HITANDRUN_RUN:
            return logic->onEnterHitAndRun_run(this);
        case PARTNERSTATE_HITANDRUN_STAND:
            return logic->onEnterHitAndRun_stand(this);
        case PARTNERSTATE_EXTERNALCONTROL:
            if (externalControlMoveLogic) externalControlMoveLogic->onStart(this);
            return;
        default:
            return;
    }
}

void GamePartner::onExecuteState() {
    switch (partnerState) {
        case PARTNERSTATE_STAND:
            return logic->onExecuteStand(this);
        case PARTNERSTATE_FOLLOW:
            return logic->onExecuteFollow(this);
        case PARTNERSTATE_WALK:
            return logic->onExecuteWalk(this);
        case PARTNERSTATE_ATTACK:
            return logic->onExecuteAttack(this);
        case PARTNERSTATE_STUN:
            return logic->onExecuteStun(this);
        case PARTNERSTATE_HITANDRUN_RUN:
            return logic->onExecuteHitAndRun_run(this);
        case PARTNERSTATE_HITANDRUN_STAND:
            return logic->onExecuteHitAndRun_stand(this);
        default:
            return;
    }
}

void GamePartner::onExitState() {
    switch (partnerState) {
        case PARTNERSTATE_STAND:
            return logic->onExitStand(this);
        case PARTNERSTATE_FOLLOW:
            return logic->onExitFollow(this);
        case PARTNERSTATE_WALK:
            return logic->onExitWalk(this);
        case PARTNERSTATE_ATTACK:
            return logic->onExitAttack(this);
        case PARTNERSTATE_STUN:
            return logic->onExitStun(this);
        case PARTNERSTATE_HITANDRUN_RUN:
            return logic->onExitHitAndRun_run(this);
        case PARTNERSTATE_HITANDRUN_STAND:
            return logic->onExitHitAndRun_stand(this);
        case PARTNERSTATE_EXTERNALCONTROL:
            return stopExternalControl();
        default:
            return;
    }
}

bool GamePartner::isActive() const {
    return partnerState != PARTNERSTATE_NONE && partnerState != PARTNERSTATE_DEATH &&
           partnerState != PARTNERSTATE_GETUP;
}

void GamePartner::die() {
    subvertCount = reviveLimit;
    setPartnerState(PARTNERSTATE_DEATH);
}

void GamePartner::attack(Id targetId) {
    currentTargetId = targetId;
    setPartnerState(PARTNERSTATE_ATTACK);
}

void GamePartner::update(uint64_t ms) {
    if (paused || !isActive() || battleState != PARTNER_BATTLESTATE_ATTACK) return;
    Ref<GamePartner> keep(this);
    if (isBeExternalControl()) {
        if (externalControlMoveLogic) externalControlMoveLogic->update(this, ms);
        return;
    }
    if (getFlag("frozen")) return;
    const uint64_t now = GetBattleTime();
    if (now > lastExecuteTime + partnerTemplate->actionInterval) {
        lastExecuteTime = now;
        onExecuteState();
    }
    if (partnerState == PARTNERSTATE_FOLLOW || partnerState == PARTNERSTATE_WALK ||
        partnerState == PARTNERSTATE_HITANDRUN_RUN)
        updateWalk(ms);
    updateCutStatues();
    if (partnerState == PARTNERSTATE_ATTACK) return;
    if (++frameCounter <= checkAroundPeriod) return;
    frameCounter = 0;
    checkAround();
}

// Control by others.

bool GamePartner::canBeExternalControl() const {
    if (battleState != PARTNER_BATTLESTATE_ATTACK || data->controlImmune->value()) return false;
    return partnerState != PARTNERSTATE_DEATH && partnerState != PARTNERSTATE_GETUP &&
           partnerState != PARTNERSTATE_FLUNG && !isBeExternalControl();
}

void GamePartner::enterExternalControl(const GeneralGameObjectControlMoveLogic* move) {
    externalControlMoveLogic = move;
    setPartnerState(PARTNERSTATE_EXTERNALCONTROL);
}

void GamePartner::stopExternalControl() {
    if (const auto* move = std::exchange(externalControlMoveLogic, nullptr)) move->onCancel(this);
}

void GamePartner::externalControlComplete() {
    if (!isBeExternalControl()) return ErrorLog("externalControlComplete --->_partnerState  ==%d", partnerState);
    stopExternalControl();
    if (hp < 0.001f) {
        subvert();
    } else {
        stand();
    }
}

// Knocked down, getting up, dying.

void GamePartner::subvert() {
    setPartnerState(PARTNERSTATE_DEATH);
    handleSubvert();
}

void GamePartner::handleSubvert() {
    if (reviveLimit != 0 && (deathOnSubvert || subvertCount >= reviveLimit)) {
        emit(*this, ev::PartnerDeath, *this);
        return;
    }
    clearNonStaticGameEffects();
    setHatredDown();
    const auto delay = static_cast<int64_t>(getSubvertTime() * 1000);
    getupMessageId = GameWorld::getInstance()->enqueueMessage(MessagePartnerGetup::create(getId(), getId()), delay);
    emit(*this, ev::PartnerStateSubvert, *this);
    ++subvertCount;
}

float GamePartner::getSubvertTime() const {
    const auto* config = ServerConfigTemplate::getInstance();
    const float time = partnerTemplate->subvertTime + subvertCount * config->partnerSubvertTimeGain;
    return std::min(time, config->partnerSubvertTimeThreshold);
}

void GamePartner::relive() {
    initHp();
    stand();
}

void GamePartner::recovery() { setHp(getMaxHp() * partnerTemplate->recovery, true); }

void GamePartner::setInvincible() {
    auto* world = GameWorld::getInstance();
    const int effect = ServerConfigTemplate::getInstance()->partnerSubvertEffectId;
    if (effect) castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), effect, this), this);
}

void GamePartner::cancelGetupMessage() {
    if (getupMessageId) GameWorld::getInstance()->cancelMessage(getupMessageId);
    getupMessageId = 0;
}

int GamePartner::handleMessage(GameMessage* message) {
    static const auto table = [] {
        auto handlers = Replies::all().tableOf<GamePartner>();
        handlers.registerHandler(MessagePartnerGetup::Type, &GamePartner::handle_PartnerGetup);
        handlers.registerHandler(MessageChangeBattleState::Type, &GamePartner::handle_ChangeBattleState);
        return handlers;
    }();
    return table.handleMessage(this, message);
}

int GamePartner::handle_PartnerGetup(GameMessage* message) {
    if (!dynamic_cast<MessagePartnerGetup*>(message) || message->senderId != getId()) return -1;
    getUp();
    recovery();
    setInvincible();
    initPassiveSpells();
    getupMessageId = 0;
    emit(*this, ev::PartnerGetUp, *this);
    return 0;
}

int GamePartner::handle_ChangeBattleState(GameMessage* message) {
    const auto* order = dynamic_cast<MessageChangeBattleState*>(message);
    if (!order || order->state == PARTNER_BATTLESTATE_NONE) return -1;
    setPartnerBattleState(order->state);
    return 0;
}

// Attributes.

void GamePartner::initBaseValues() {
    data->speed->setBaseValue(partnerTemplate->speed);
    data->hatredScale->setBaseValue(partnerTemplate->hatredFactor);
    // Once the groups are switched, the role of the formation no longer says who waits.
    const PartnerBattleState role = battleState == PARTNER_BATTLESTATE_NONE ? formationRole : battleState;
    data->assistable->setValue(role == PARTNER_BATTLESTATE_ASSIST);
    setGrownValues(*data, partnerTemplate->upstarTmplId, star, level);
}

void GamePartner::resetEffectAttributes() {
    data.resetValues();
    initBaseValues();
    if (gene) addAttrData(gene->getAttributes());
}

void GamePartner::addAttrData(const AttributeMap& values) { addAttributes(*this, values); }

void GamePartner::calcEffectAttributes() {
    const float before = getMaxHp();
    resetEffectAttributes();
    updateEffects();
    data->mainAttrDamageAddPercent->setBaseValue(0.01f * mainAttributeOf(*this, partnerTemplate->mainProp));
    // Unlike an avatar's, a partner's own armour and resistance give way to those of its strength.
    data->armor->setBaseValue(data->str->value() + data->agi->value());
    data->resist->setBaseValue(static_cast<float>(data->inte->value() * 0.1));
    data->hpMax->setBaseValue(grownHpMax(*data));
    restoreLikeness(*this);
    spreadOverElements(*data, AttributePart::Base);
    hp = healthUnder(getMaxHp(), before, hp);
}

float GamePartner::getMaxHp() const { return data->hpMax->value(); }
void GamePartner::setMaxHp(float value) { data->hpMax->setBaseValue(value); }
void GamePartner::initHp() { setHp(getMaxHp(), true); }
float GamePartner::getHpPercent() const { return getMaxHp() > 0 ? hp / getMaxHp() : 0; }
float GamePartner::getSpeed() const { return data->speed->value(); }

void GamePartner::setHp(float value, bool show) {
    value = std::clamp(value, 0.f, std::max(0.f, getMaxHp()));
    const float change = value - hp;
    if (std::abs(change) <= 0.0001f) return;
    hp = value;
    emit(*this, ev::PartnerHpChanged, {getId(), change, show});
}

float GamePartner::getAttackValue() const { return attackValueOf(*this, partnerTemplate->mainProp); }
float GamePartner::getDefenseValue() const { return defenseValueOf(*this); }
uint32_t GamePartner::getFightingCapacity() const {
    return fightingCapacityOf(*this, partnerTemplate->mainProp, weapon ? weapon->getDamageType() : DAMAGE_PHYSICAL, 1);
}

}  // namespace qd
