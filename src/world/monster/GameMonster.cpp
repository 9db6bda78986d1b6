#include "world/monster/GameMonster.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameItem.h"
#include "core/GameMessage.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/fighter/likeness.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/MonsterLogic.h"
#include "world/strategies.h"

namespace qd {

GameMonster::Records GameMonster::findRecords(const MonsterRequest& request) {
    const auto* tmpl = qd::getTemplate<MonsterTemplate>(request.templateId);
    const auto* row = tmpl ? MonsterDict::getDictContent(tmpl->levelDictId, request.dictLevel) : nullptr;
    if (!row) {
        ErrorLog("monster %u: no record, or no row for level %d", request.templateId, request.dictLevel);
        return {};
    }
    const auto& name = request.logicName.empty() ? tmpl->monsterLogicType : request.logicName;
    return {tmpl, row, findStrategy<MonsterLogic>(name, "monster", request.templateId)};
}

Ref<GameMonster> GameMonster::create(GameScene* scene, Id id, const MonsterRequest& request) {
    const Records records = findRecords(request);
    if (!records.logic) return {};
    auto monster = Ref<GameMonster>::adopt(new GameMonster(scene, id, records, request));
    monster->init();
    return monster;
}

GameMonster::GameMonster(GameScene* scene, Id id, const Records& records, const MonsterRequest& request)
    : GeneralGameObjectTmpl(id),
      scene(scene),
      tmpl(records.tmpl),
      row(records.row),
      logic(records.logic),
      level(request.level),
      hpAddRatio(request.hpAddRatio),
      strengthRatio(request.strengthRatio),
      hpMultiple(request.hpMultiple),
      lastActionTime(GetBattleTime()),
      favoriteManager(FavoriteManager::create()),
      monsterAttackList(Ref<GameMonsterAttackContainer>::adopt(new GameMonsterAttackContainer)) {
    if (isTracing())
        TraceLog("GameMonster::GameMonster(), this=%p, %s, tmpl=%ld", static_cast<void*>(this), getStringId().c_str(),
                 static_cast<long>(tmpl->tmplId));
    castRange = {tmpl->castRangeX, tmpl->castRangeY};
    GameMonster::resetEffectAttributes();
    hp = getMaxHp();
    setVelocity({static_cast<float>(orientation), 0});
    setBoxPosition({tmpl->gameBoxPositionX, tmpl->gameBoxPositionY});
    setBoxSize({tmpl->gameBoxSizeX, tmpl->gameBoxSizeY, tmpl->gameBoxSizeZ});
    setBlockSize({tmpl->blockSizeX, tmpl->blockSizeY, tmpl->blockSizeZ});
    mass = tmpl->mass;
    if (tmpl->aiLogicType == 1) attackSlotStatus = ROLE_FREE;
}

GameMonster::~GameMonster() {
    if (isTracing())
        TraceLog("GameMonster::~GameMonster(), this=%p, %s, tmpl=%ld", static_cast<void*>(this), getStringId().c_str(),
                 static_cast<long>(tmpl->tmplId));
    cancelExternalControl();
}

void GameMonster::init() {
    setEventContainer(Platform::getInstance()->createEventContainer());
    watchEvents();
}

void GameMonster::watchEvents() {
    watchOnly(this, ev::TriggerSpell, [this](IdInt& order) { on_TriggerSpell(order); });
    watchOnly(this, ev::AddHolo, [this](Holo& holo) {
        if (!tmpl->isNoHoloInfluence) receiveHolo(*this, holo);
    });
}

// Elite and boss fights bring special percentages into a hit.

void GameMonster::onAttackBegin(BattleAttack& attack) {
    auto* resist = getMonsterType() > MONSTER_COMMON ? attack.getTarget()->get("eliteResistPercent") : nullptr;
    if (resist) copyAttribute(attack.data->eliteResistPercent, resist);
}

void GameMonster::onDefendBegin(BattleAttack& attack) {
    auto* bonus = getMonsterType() > MONSTER_COMMON ? attack.getOwner()->get("eliteDamageAddPercent") : nullptr;
    if (bonus) copyAttribute(attack.data->eliteDamageAddPercent, bonus);
}

void GameMonster::onDamageCommited(BattleAttack& attack) {
    if (!attack.isKilled()) {
        addHatred(attack.getOwner(), static_cast<int>(attack.getHatred()));
        reCalDefaultTarget();
    }
    if (isActive()) logic->beAttackDamageCommited(this);
}

void GameMonster::on_TriggerSpell(IdInt& order) {
    auto* spell = findGameSpell(order.value);
    if (controlled || !spell || !isActive()) return;
    nextSpell = spell;
    setMonsterState(MONSTERSTATE_ATTACK);
    cancelSwitchSpellMessage();
}

void GameMonster::onLoaded() {
    initCastRange();
    loadPassiveSpells();
}

void GameMonster::initAI() { logic->onInit(this); }

bool GameMonster::isGameMonster(const GameObject* object) {
    return object && extractType(object->getId()) == ObjectKind::Monster;
}

uint32_t GameMonster::getTmplId() const { return tmpl->tmplId; }
int GameMonster::getMonsterType() const { return tmpl->type; }
const AnyValue& GameMonster::getParam(const std::string& name) const { return tmpl->getParam(name); }

void GameMonster::setScene(GameScene* place) { scene = place; }

void GameMonster::clearFromScene() {
    if (scene) scene->removeGameMonster(getId());
}

void GameMonster::onClean() {
    GeneralGameObject::onClean();
    scene = nullptr;
}

// State.

void GameMonster::setMonsterState(MonsterState next) {
    const bool isFree = next == MONSTERSTATE_STAND || next == MONSTERSTATE_STUN || next == MONSTERSTATE_SLUGGISH;
    if (next == state || (isFree && externalControlMoveLogic)) return;  // not while it is held
    Ref<GameMonster> keep(this);
    onExitState();
    emit(*this, ev::MonsterExitState, *this);
    state = next;
    onEnterState();
    emit(*this, ev::MonsterEnterState, *this);
}

void GameMonster::onEnterState() {
    switch (state) {
        case MONSTERSTATE_ATTACK:
            return onEnter_MONSTERSTATE_ATTACK();
        case MONSTERSTATE_DEATH:
            return onEnter_MONSTERSTATE_DEATH();
        case MONSTERSTATE_IDLE:
            return logic->onEnterIdle(this);
        case MONSTERSTATE_STAND:
            return logic->onEnterStand(this);
        case MONSTERSTATE_FOLLOW:
            return logic->onEnterFollow(this);
        case MONSTERSTATE_ROAM:
            return logic->onEnterRoam(this);
        case MONSTERSTATE_EVADE:
            return logic->onEnterEvade(this);
        case MONSTERSTATE_RETURN:
            return logic->onEnterReturn(this);
        case MONSTERSTATE_STUN:
            return logic->onEnterStun(this);
        case MONSTERSTATE_SWITCHPHASE:
            return onEnter_MONSTERSTATE_SWITCHPHASE();
        case MONSTERSTATE_EXTERNALCONTROL:
            if (externalControlMoveLogic) externalControlMoveLogic->onStart(this);
            return;
        case MONSTERSTATE_RUNAWAY:
            return logic->onEnterRunAway(this);
        case MONSTERSTATE_SLUGGISH:
            return logic->onEnterSluggish(this);
        case MONSTERSTATE_FLEE:
            if (scene) emit(*scene, ev::MonsterFled, *this);
            return;
        case MONSTERSTATE_NONE:
        case MONSTERSTATE_FOLLOW_LOCK_SPELL:
            return;
    }
}

void GameMonster::onExitState() {
    switch (state) {
        case MONSTERSTATE_IDLE:
            return logic->onExitIdle(this);
        case MONSTERSTATE_STUN:
            return logic->onExitStun(this);
        case MONSTERSTATE_SWITCHPHASE:
            return onExit_MONSTERSTATE_SWITCHPHASE();
        case MONSTERSTATE_EXTERNALCONTROL:
            return cancelExternalControl();
        case MONSTERSTATE_RUNAWAY:
            return logic->onExitRunAway(this);
        case MONSTERSTATE_SLUGGISH:
            return logic->onExitSluggish(this);
        default:
            return;
    }
}

void GameMonster::onExecuteState() {
    switch (state) {
        case MONSTERSTATE_IDLE:
            return logic->onExecuteIdle(this);
        case MONSTERSTATE_STAND:
            return logic->onExecuteStand(this);
        case MONSTERSTATE_FOLLOW:
            return logic->onExecuteFollow(this);
        case MONSTERSTATE_ROAM:
            return logic->onExecuteRoam(this);
        case MONSTERSTATE_EVADE:
            return logic->onExecuteEvade(this);
        case MONSTERSTATE_RETURN:
            return logic->onExecuteReturn(this);
        case MONSTERSTATE_STUN:
            return logic->onExecuteStun(this);
        case MONSTERSTATE_RUNAWAY:
            return logic->onExecuteRunAway(this);
        case MONSTERSTATE_SLUGGISH:
            return logic->onExecuteSluggish(this);
        default:
            return;
    }
}

void GameMonster::onEnter_MONSTERSTATE_ATTACK() { logic->onEnterAttack(this); }
void GameMonster::onEnter_MONSTERSTATE_SWITCHPHASE() { logic->onEnterSwitchPhase(this); }
void GameMonster::onExit_MONSTERSTATE_SWITCHPHASE() { logic->onExitSwitchPhase(this); }

void GameMonster::attack(Id targetId) {
    currentTargetId = targetId;
    setMonsterState(MONSTERSTATE_ATTACK);
}

bool GameMonster::canBeExternalControl() const {
    return isCanAttacked() && state != MONSTERSTATE_EXTERNALCONTROL && !data->controlImmune->value();
}

void GameMonster::enterExternalControl(const GeneralGameObjectControlMoveLogic* move) {
    externalControlMoveLogic = move;
    setMonsterState(MONSTERSTATE_EXTERNALCONTROL);
}

void GameMonster::cancelExternalControl() {
    if (const auto* move = std::exchange(externalControlMoveLogic, nullptr)) move->onCancel(this);
}

void GameMonster::externalControlComplete() {
    if (state != MONSTERSTATE_EXTERNALCONTROL) return;
    cancelExternalControl();
    if (hp < 0.001f) {
        emit(*this, ev::MonsterLandDeath, *this);
    } else {
        stand();
    }
}

// Messages.

int GameMonster::handleMessage(GameMessage* message) {
    static const auto table = [] {
        MessageHandlingLogic<GameMonster> handlers;
        handlers.registerHandler(ChangeStateMessage::Type, &GameMonster::handle_ChangeState);
        handlers.registerHandler(RefreshSpellMessage::Type, &GameMonster::handle_RefreshSpell);
        handlers.registerHandler(SwitchSpellMessage::Type, &GameMonster::handle_SwitchSpell);
        handlers.registerHandler(ChangeStateDeathMessage::Type, &GameMonster::handle_TimingDeath);
        return handlers;
    }();
    return table.handleMessage(this, message);
}

int GameMonster::handle_ChangeState(GameMessage* message) {
    const auto* order = dynamic_cast<ChangeStateMessage*>(message);
    if (!order || state == MONSTERSTATE_DEATH) return -1;
    if (order->state < MONSTERSTATE_ATTACK || order->state > MONSTERSTATE_FLEE) return -1;
    setMonsterState(static_cast<MonsterState>(order->state));
    return 0;
}

int GameMonster::handle_RefreshSpell(GameMessage*) {
    refreshCastRange();
    return 0;
}

int GameMonster::handle_TimingDeath(GameMessage*) {
    timingDeathMessageId = 0;
    setMonsterState(MONSTERSTATE_DEATH);
    return 0;
}

void GameMonster::timingSetMonsterDeath(int64_t delayMs) {
    timingDeathMessageId =
        GameWorld::getInstance()->enqueueMessage(ChangeStateDeathMessage::create(getId(), getId()), delayMs);
}

void GameMonster::cancelMonsterTimingDeathMsg() {
    if (timingDeathMessageId) GameWorld::getInstance()->cancelMessage(timingDeathMessageId);
    timingDeathMessageId = 0;
}

// Attributes.

void GameMonster::initBaseValues() {
    const auto* instance = scene ? scene->getInstance() : nullptr;
    const auto suppressed = [&](const char* attribute) {
        return instance && instance->beSuppressed(attribute) ? instance->getSuppressFactor() : 1.f;
    };
    const float hpDifficulty = instance ? instance->getHpDifficultRatio() : 1;
    const float damageDifficulty = instance ? instance->getDamageDifficultRatio() : 1;

    data->damageImmune->setValue(false);
    data->hpMax->setBaseValue(row->hpMax * tmpl->hpMaxRatio * (1 + hpAddRatio) * hpDifficulty * suppressed("hpMax") *
                              hpMultiple);
    data->speed->setBaseValue(tmpl->speed);
    data->breakable->setValue(tmpl->breakable);
    const float strength = damageDifficulty * suppressed("damage") * strengthRatio;
    data->damage->setBaseValue({tmpl->minBaseDamageRatio * row->minBaseDamage * strength,
                                tmpl->maxBaseDamageRatio * row->maxBaseDamage * strength});
    data->damageAddPercent->setBaseValue(tmpl->damageAddPercentRatio * row->damageAddPercent);
    data->criticalRatio->setBaseValue(tmpl->criticalRatioAdd + row->criticalRatio);
    data->antiCriticalRatio->setBaseValue(tmpl->antiCriticalRatioAdd + row->antiCriticalRatio);
    data->criticalDamagePercent->setBaseValue(tmpl->criticalDamagePercentRatio * row->criticalDamagePercent);
    data->antiCriticalDamagePercent->setBaseValue(tmpl->antiCriticalDamagePercentRatio *
                                                  row->antiCriticalDamagePercent);
    data->blockRatio->setBaseValue(tmpl->blockRatioAdd + row->blockRatio);
    data->block->setBaseValue({tmpl->minBlockDamageRatio * row->minBlock, tmpl->maxBlockDamageRatio * row->maxBlock});
    data->dodgeRatio->setBaseValue(tmpl->dodgeRatioAdd + row->dodgeRatio);
    data->armor->setBaseValue(row->armor * tmpl->armorRatio * suppressed("armor") * strengthRatio);
    data->physicalResist->setBaseValue(tmpl->physicalResistRatio * row->physicalResist * suppressed("physicalResist"));
    data->fireResist->setBaseValue(tmpl->fireResistRatio * row->fireResist * suppressed("fireResist"));
    data->coldResist->setBaseValue(tmpl->coldResistRatio * row->coldResist * suppressed("coldResist"));
    data->lightingResist->setBaseValue(tmpl->lightingResistRatio * row->lightingResist * suppressed("lightingResist"));
    data->acidResist->setBaseValue(tmpl->acidResistRatio * row->acidResist * suppressed("acidResist"));
    data->hpRecoverAuto->setBaseValue(row->hpRecoverAuto * tmpl->hpRecoverAutoRatio);
    data->sunderAmor->setBaseValue(tmpl->sunderAmorRatio * row->sunderAmor * suppressed("sunderAmor"));
    data->sunderPhysicalResist->setBaseValue(tmpl->sunderPhysicalResistRatio * row->sunderPhysicalResist *
                                             suppressed("sunderPhysicalResist"));
    data->sunderFireResist->setBaseValue(tmpl->sunderFireResistRatio * row->sunderFireResist *
                                         suppressed("sunderFireResist"));
    data->sunderColdResist->setBaseValue(tmpl->sunderColdResistRatio * row->sunderColdResist *
                                         suppressed("sunderColdResist"));
    data->sunderLightingResist->setBaseValue(tmpl->sunderLightingResistRatio * row->sunderLightingResist *
                                             suppressed("sunderLightingResist"));
    data->sunderAcidResist->setBaseValue(tmpl->sunderAcidResistRatio * row->sunderAcidResist *
                                         suppressed("sunderAcidResist"));
    data->hatredScale->setBaseValue(tmpl->hatredFactor);
    for (const auto& whole :
         {data->treatmentEffectPercent, data->beTreatmentEffectPercent, data->physicalDamageBeAddPercent,
          data->fireDamageBeAddPercent, data->coldDamageBeAddPercent, data->lightingDamageBeAddPercent,
          data->acidDamageBeAddPercent})
        whole->setBaseValue(1);
}

void GameMonster::resetEffectAttributes() {
    data.resetValues();
    initBaseValues();
    restoreLikeness(*this);
}

void GameMonster::calcEffectAttributes() {
    const float before = getMaxHp();
    resetEffectAttributes();
    updateEffects();
    data->hpMax->add(AttributePart::Per, data->effectHpPercent->value());
    hp = healthUnder(getMaxHp(), before, hp);
}

float GameMonster::getMaxHp() const { return data->hpMax->value(); }
float GameMonster::getHpPercent() const { return getMaxHp() > 0 ? hp / getMaxHp() : 0; }
bool GameMonster::isStandWounded() const { return standWoundedRatio > getHpPercent(); }
bool GameMonster::isSevereWounded() const { return getHpPercent() < 0.3f; }

void GameMonster::setHp(float value, bool showEffect) {
    value = std::clamp(value, 0.f, std::max(0.f, getMaxHp()));
    const float change = value - hp;
    if (std::abs(change) <= 0.0001f) return;
    hp = value;
    emit(*this, ev::MonsterHpChanged, {getId(), change, showEffect});
}

float GameMonster::getSpeed() const { return data->speed->value() * (1 + data->speedPercent->value()); }
void GameMonster::setSpeed(float speed) { data->speed->setBaseValue(speed); }
void GameMonster::resetSpeed() { setSpeed(tmpl->speed); }

// Buffs that a stage gives its monsters, drawn by weight, one a group.
void GameMonster::loadBuff(const RandomEffectTemplate* random) {
    if (!random) return;
    auto candidates = random->effectWeightList;
    const int most = std::min<int>(random->maxEffectNum, static_cast<int>(candidates.size()));
    const int count = random_between(std::min<int>(random->minEffectNum, most), most);
    auto* world = GameWorld::getInstance();
    std::set<int> usedGroups;
    int loaded = 0;
    while (loaded < count && !candidates.empty()) {
        int sum = 0;
        for (const auto& entry : candidates) sum += entry.weight;
        const int drawn = random_between(0, sum);
        int reached = 0;
        auto chosen = std::find_if(candidates.begin(), candidates.end(),
                                   [&](const EffectWeight& entry) { return (reached += entry.weight) >= drawn; });
        if (chosen == candidates.end()) return;
        const EffectWeight entry = *chosen;
        candidates.erase(chosen);
        if (!usedGroups.insert(entry.group).second) continue;
        buffTmplIds.push_back(entry.effectInfoTmplId);
        if (const auto buff = world->createBuff(world->newId(ObjectKind::Effect), entry.effectInfoTmplId, this)) {
            buff->delay = ServerConfigTemplate::getInstance()->randomEffectDelay * loaded;
            castAndRegister(buff, this);
        }
        ++loaded;
    }
}

// Death and drops.

void GameMonster::onEnter_MONSTERSTATE_DEATH() {
    logic->onEnterDeath(this);
    setVelocity({});
    if (scene) {
        Ref<GameScene> place(scene);
        const auto* instance = place->getInstance();
        const auto* stage = instance ? instance->getStageTemplate() : nullptr;
        if (!stage || !stage->notDropItem) createDropItems(place);  // it may be the last, and then they are collected
        if (!instance || !instance->isOver()) {
            emit(*place, ev::MonsterDieBegin, *this);
            emit(*place, ev::MonsterDie, *this);
            dropCollectItem();
        }
        onMonsterDie(this);
    }
    unloadEffects();
}

void GameMonster::dropCollectItem() {
    auto* instance = scene ? scene->getInstance() : nullptr;
    if (!instance || !instance->isCollectInstance() || instance->isCollectFinished()) return;
    if (random_between(1, 100) > instance->getCollectProbability()) return instance->addCollectAccRandTimes();
    instance->setCollectAccRandTimes(0);
    const auto drop = instance->getCollectGameDropItem();
    if (!drop) return;
    announceDrop(scene, drop->getItemId());  // the scene lays it down as a drop of its own
    GameWorld::getInstance()->removeGameObject(drop->getId());
}

void GameMonster::setDropItems(const std::vector<Id>& ids) {
    dropItemIds.insert(dropItemIds.end(), ids.begin(), ids.end());
}

void GameMonster::announceDrop(GameScene* place, Id itemId) {
    emit(*place, ev::DropItemCreated, {place->getId(), gamePosition, itemId});
}

void GameMonster::createDropItems(GameScene* place) {
    if (!dropEnabled || !place) return;
    auto* world = GameWorld::getInstance();
    const auto drop = [&](uint32_t itemTmplId, int count) {
        const auto item = world->createGameItem(world->newId(ObjectKind::Item), nullptr, itemTmplId, count, true);
        if (!item) return;
        world->addGameObject(item);
        announceDrop(place, item->getId());
    };
    const auto* instance = place->getInstance();
    if (!dropList.empty()) {
        for (const auto& entry : dropList) drop(entry.tmplId, entry.count);
    } else if (instance && instance->randomMonsterTmplId == getTmplId()) {
        for (const auto& reward : instance->getRandomRewards()) drop(reward.tmplId, reward.count);
    } else {
        if (!instance || !instance->isOver()) setDropItems(world->getDropItemList(tmpl->dropListId));
        for (const Id id : dropItemIds) announceDrop(place, id);
    }
}

}  // namespace qd
