// What a partner's rule steers it by: movement, targets, spells and the skill energy.
#include <algorithm>
#include <cmath>

#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "base/seek.h"
#include "core/clock.h"
#include "core/random.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameBullet.h"
#include "world/events.h"
#include "world/fighter/targets.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/monster/SelectSpellLogic.h"
#include "world/partner/GamePartner.h"
#include "world/partner/PartnerLogic.h"

namespace qd {

namespace {

const ServerConfigTemplate& config() { return *ServerConfigTemplate::getInstance(); }

bool isOver(uint64_t since, int64_t ms) { return GetBattleTime() - static_cast<int64_t>(since) > ms; }

constexpr float stillSpeed = 0.5f;  // of a velocity of length 1

}  // namespace

// Timers.

void GamePartner::refreshTimer_Stand() { standTime = GetBattleTime(); }
void GamePartner::refreshTimer_Attack() { attackTime = GetBattleTime(); }
void GamePartner::refreshTimer_Follow() { followTime = GetBattleTime(); }
void GamePartner::refreshTimer_Fight() { fightTime = GetBattleTime(); }
void GamePartner::refreshTimer_HitAndRun() { hitAndRunTime = GetBattleTime(); }
void GamePartner::refreshTimer_Buff() { buffTime = GetBattleTime(); }
bool GamePartner::isTimeOut_Stand() const { return isOver(standTime, partnerTemplate->statusInterval); }
bool GamePartner::isTimeOut_Attack() const { return isOver(attackTime, partnerTemplate->attackInterval); }
bool GamePartner::isTimeOut_Follow() const { return isOver(followTime, config().partnerFollowInterval); }
bool GamePartner::isTimeOut_Fight() const { return isOver(fightTime, config().partnerCutStatusInterval); }
bool GamePartner::isTimeOut_HitAndRun() const { return isOver(hitAndRunTime, partnerTemplate->safeTime); }
bool GamePartner::isTimeOut_Buff(float seconds) const {
    return GetBattleTime() - static_cast<int64_t>(buffTime) < seconds * 1000;
}

// Movement.

void GamePartner::turnTo(GameOrientation facing) {
    if (facing != orientation) setOrientation(facing);
}

void GamePartner::faceTo(const GamePosition& position) {
    if (position.x != gamePosition.x) turnTo(position.x > gamePosition.x ? 1 : -1);
}

void GamePartner::moveBy(const Point2D& delta) {
    if (!scene) return DebugLog("no scene in avatar");
    GamePosition next{gamePosition.x + delta.x, gamePosition.y, gamePosition.z + delta.y};
    const EdgeFlag side = gamePosition.x > next.x ? EDGE_LEFT : EDGE_RIGHT;
    const float half = boxSize.x / 2;
    const float right = scene->getWidth() - half;
    bool isBlocked = next.x < half || next.x > right;
    if (isBlocked) edgeFlag = next.x < half ? EDGE_LEFT : EDGE_RIGHT;
    next.x = std::max(half, std::min(next.x, right));
    next.z = std::max(scene->getGroudDown(), std::min(next.z, scene->getGroudUp()));
    if (!scene->checkMovable({gamePosition.x, next.z}, 0)) next.z = gamePosition.z;
    if (!scene->checkMovable({next.x, gamePosition.z}, 0)) {
        edgeFlag = side;
        next.x = gamePosition.x;
        isBlocked = true;
    }
    if (scene->isPartnerBlock(getId(), {next.x, next.z})) return;
    const auto* section = fightMode == FIGHTMODE_FIGHT ? scene->getGameSectionByX(next.x) : nullptr;
    if (section && section->isLocked()) {
        edgeFlag = side;
    } else if (!isBlocked) {
        edgeFlag = EDGE_FREE;
    }
    setGamePosition(next);
    announcePosition();
}

void GamePartner::updateWalk(uint64_t ms) {
    setPreviousGamePosition(gamePosition);
    const float distance = ms / 1000.f * getSpeed();
    const Point2D step{velocity.x * distance, velocity.y * distance * 1.5f};
    const bool goesLeft = step.x < -0.0001f;
    const bool goesRight = step.x > 0.0001f;
    if ((orientation == 1 && goesLeft) || (orientation == -1 && goesRight)) {
        setOrientation(-orientation);
        emit(*this, ev::PartnerOrientationChanged, orientation);
    }
    if (!data->movable->value()) return;
    if (goesLeft || goesRight || std::abs(step.y) > 0.0001f) moveBy(step);
}

void GamePartner::updateVelocity_walk() {
    auto* avatar = getGameAvatar();
    if (!avatar) return setVelocity({});
    // Partners think in different frames: each passes over the places of those before it, or all would take the first.
    avatar->clearPartnerPosList();
    GamePosition place = avatar->getPartnerNearPos();
    for (const auto& other : scene ? scene->getBattlePartner() : std::vector<Ref<GamePartner>>())
        if (other->getId() < getId()) place = avatar->getPartnerNearPos();
    if (place == GameAvatar::noPosition) return setVelocity({});
    const float dx = place.x - gamePosition.x;
    const float dz = place.z - gamePosition.z;
    const float near = static_cast<float>(config().partnerFollowDis);
    if (std::abs(dx) <= near && std::abs(dz) <= near) return setVelocity({});
    const float angle = std::atan2(dz, dx);
    setVelocity({std::cos(angle), std::sin(angle) / 1.5f});
}

void GamePartner::updateVelocity_follow(const GamePosition& position) {
    if (!isActive()) return;
    const float dx = position.x - gamePosition.x;
    const float dz = position.z - gamePosition.z;
    const float farX = 0.8f * castRange.x;
    const float farZ = 0.8f * castRange.y;
    const float near = 1.2f * minCastDistance;
    const int corner = bridge->getCornerInfo();
    const float towards = dx >= 0 ? 1 : -1;
    float x = 0;
    if (std::abs(dx) > farX) {
        x = towards * (std::abs(dx) - farX);
    } else if (std::abs(dx) < near && edgeFlag == EDGE_FREE) {
        // Too near: back off, but not into the corner it stands in.
        const float gap = near - std::abs(dx);
        const float away = dx >= 0 ? (corner == -1 ? 1 : -1) : (corner == 1 ? -1 : 1);
        x = away * gap;
    }
    const float z = std::abs(dz) > farZ ? std::copysign(std::abs(dz) - farZ, dz) : 0;
    const float length = std::hypot(x, z);
    if (length > 0) return setVelocity({x / length, z / length});
    setVelocity({});
    faceTo(position);
}

void GamePartner::updateVelocity_hitAndRun(const GamePosition& position) {
    // It decides only now and then: nearer than the way until then counts as there.
    const float near = std::max(5.f, getSpeed() * partnerTemplate->actionInterval / 1000);
    const auto towards = [near](float distance) {
        return std::abs(distance) > near ? std::copysign(1.f, distance) : 0.f;
    };
    setVelocity({towards(hitAndRunPoint.x - gamePosition.x), towards(hitAndRunPoint.z - gamePosition.z)});
    faceTo(position);
}

void GamePartner::updateFaceAvatarOrientation() {
    if (const auto* avatar = getGameAvatar()) faceTo(avatar->getGamePosition());
}

bool GamePartner::checkForWalk() {
    const bool isMoving = std::abs(velocity.x) > stillSpeed || std::abs(velocity.y) > stillSpeed;
    if (!isMoving || !isTimeOut_Stand() || fightMode == FIGHTMODE_FIGHT) return false;
    walk();
    return true;
}

bool GamePartner::checkForStand() {
    const bool isStill = std::abs(velocity.x) < stillSpeed && std::abs(velocity.y) < stillSpeed;
    if (!isStill && !(fightMode == FIGHTMODE_FIGHT && isEmptyHatredList())) return false;
    stand();
    return true;
}

bool GamePartner::checkForHitAndRun() {
    constexpr int hitsAndRuns = 2;
    if (fightMode != FIGHTMODE_FIGHT || partnerTemplate->attackType != hitsAndRuns) return false;
    if (isTimeOut_Attack() && nextSpell && nextSpell->isCoolDown()) return false;
    const auto* target = getDefaultTarget();
    const float danger = partnerTemplate->dangeRange;
    if (!target || getDistanceSquare(target) >= danger * danger) return false;
    hitAndRun_stand();
    return true;
}

bool GamePartner::checkForHitAndRun_Stand() const { return hitAndRunPoint == GamePartnerBridge::noPoint; }

FollowType GamePartner::getSearchFollowType() const {
    if (!isTimeOut_Follow()) return FOLLOW_SEARCH;
    if (nextSpell && nextSpell->isCoolDown()) return FOLLOW_ATTACK;
    const auto* target = getCurrFollowTarget();
    if (!target) return FOLLOW_SEARCH;
    const auto& at = target->getGamePosition();
    const float away = std::max(std::abs(at.x - gamePosition.x), std::abs(at.z - gamePosition.z));
    return away >= partnerTemplate->followDis + 0.001f ? FOLLOW_KEEPUP : FOLLOW_SEARCH;
}

// What the player sees, narrowed by the partner's width; everything while nobody looks.
base::Rect GamePartner::visibleRect() const {
    const auto* instance = scene ? scene->getInstance() : nullptr;
    base::Rect rect = instance ? instance->screenRect : base::Rect{};
    if (rect.width <= 0 && scene)
        rect = {0, scene->getGroudDown(), scene->getWidth(), scene->getGroudUp() - scene->getGroudDown()};
    return {rect.x + boxSize.x / 2, rect.y, rect.width - boxSize.x, rect.height};
}

void GamePartner::initBridgeMap() {
    bridge->clearMap();
    std::vector<Id> enemies;
    attackers->getAttackerList(enemies);
    enemies.push_back(currentTargetId);
    enemies.push_back(getNearAttackerId());
    for (const Id id : enemies) bridge->addObjectIntoMap(findFighter(id));
    const base::Rect rect = visibleRect();
    setCurrentSceneRect(rect.x, rect.y, rect.width, rect.height);
}

bool GamePartner::setCurrentSceneRect(float x, float z, float width, float depth) {
    bridge->setSceneRect({x, z, width, depth});
    hitAndRunPoint = bridge->getSafePoint();
    const bool isMovable = scene && scene->checkMovable({hitAndRunPoint.x, hitAndRunPoint.z}, 3);
    if (!isMovable) hitAndRunPoint = GamePartnerBridge::noPoint;
    return isMovable;
}

namespace {

// Just beyond the nearer end of a stretch.
float beside(float at, float from, float size, float margin) {
    return at >= from + size / 2 ? from + size + 3 + margin : from - 3 - margin;
}

void stepOutOf(const GameMonster& monster, GamePosition& place) {
    const GamePosition at = monster.getBoxGamePosition();
    const GamePosition size = monster.getBoxSize();
    const base::Rect ground{at.x - size.x / 2, at.z - size.z / 2, size.x, size.z};
    if (!ground.contains({place.x, place.z})) return;
    const int margins = random_between(0, 3);  // 0: in depth, 1: both ways, else along x
    place.x = beside(place.x, ground.x, ground.width, margins == 0 ? 0 : random_between(0, 30));
    place.z = beside(place.z, ground.y, ground.height, margins >= 2 ? 0 : random_between(0, 30));
}

bool isOnTheField(const GamePosition& place) { return place.x >= 0 && place.z >= 0; }

}  // namespace

// A partner that is switched in appears at its place, beside the monsters and not in them.
// Without a place it takes its last one, or else the avatar's own.
void GamePartner::getPostionForCutGroup() {
    auto* avatar = getGameAvatar();
    if (!avatar) return;
    if (const GamePosition offered = avatar->getPartnerNearPos(); isOnTheField(offered)) cutGroupPosition = offered;
    const GamePosition& own = avatar->getGamePosition();
    GamePosition place = isOnTheField(cutGroupPosition) ? cutGroupPosition : GamePosition{own.x, 0, own.z};
    for (int pass = 0; scene && pass < 3; ++pass)
        scene->forEachGameMonster([&](GameMonster* monster) {
            if (monster->isActive()) stepOutOf(*monster, place);
        });
    setGamePosition(place);
    announcePosition();
}

// Targets and threat.

GeneralGameObject* GamePartner::getCurrentTarget() const { return findFighter(currentTargetId); }
GeneralGameObject* GamePartner::getFollowTarget() const { return findFighter(followTargetId); }
GeneralGameObject* GamePartner::getCurrFollowTarget() const { return findFighter(currFollowTargetId); }

GeneralGameObject* GamePartner::getDefaultTarget() {
    auto* target = findFighter(defaultTargetId);
    if (!target) clearHatredWithGid(defaultTargetId);
    return target;
}

int GamePartner::addHatred(GeneralGameObject* object, int amount) {
    if (!object || !checkTargetType(object, TARGET_ENEMY)) {
        ErrorLog("%s: no threat from one of its own", getStringId().c_str());
        return 0;
    }
    return hatreds->addHatred(object, amount);
}

int GamePartner::changeHatredByScale(GeneralGameObject* object, float scale) {
    return hatreds->changeHatredByScale(object, scale);
}
int GamePartner::addHatredByScale(GeneralGameObject* object, float scale) {
    return hatreds->addHatredByScale(object, scale);
}

int GamePartner::getMyFavorite() const { return partnerTemplate->favorite; }
bool GamePartner::addFavorite(GeneralGameObject* object, int weight) {
    return object != this && favorites->addFavorite(object, weight);
}

bool GamePartner::checkGameAvatar(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GameAvatar*>(other), mask);
}
bool GamePartner::checkGameMonster(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GameMonster*>(other), mask);
}
bool GamePartner::checkGamePartner(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GamePartner*>(other), mask);
}
bool GamePartner::checkGameBullet(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GameBullet*>(other), mask);
}

float GamePartner::getHateRangeSquare() const {
    const float range = std::max(0.f, partnerTemplate->hatredRange);
    return range * range;
}

// The threat list, rid of those who are gone or down.
std::vector<Id> GamePartner::getLivingThreats() {
    std::vector<Id> ids = hatreds->ids();
    std::erase_if(ids, [this](Id id) {
        const auto* object = findFighter(id);
        return (!object || !object->isActive()) && clearHatredWithGid(id);
    });
    return ids;
}

GeneralGameObject* GamePartner::getEnemyByOrder(int order) {
    const auto* avatar = getGameAvatar();
    for (const Id id : getLivingThreats()) {
        auto* object = findFighter(id);
        if (!object->isCanAttacked() || !checkTargetType(object, TARGET_ENEMY)) continue;
        const bool isNear = !avatar || avatar->getDistanceSquare(object) < hatredForAvatarRange * hatredForAvatarRange;
        if (isNear && --order == 0) return object;
    }
    return nullptr;
}

void GamePartner::reCalDefaultTarget() {
    if (!findFighter(defaultTargetId)) {
        if (const auto* enemy = getEnemyByOrder(1)) defaultTargetId = enemy->getId();
        return;
    }
    if (isEmptyHatredList()) {
        defaultTargetId = 0;
        return;
    }
    const int currentThreat = getHatred(defaultTargetId);
    for (const Id id : getLivingThreats()) {
        auto* object = findFighter(id);
        if (id == defaultTargetId || !object->isCanAttacked()) continue;
        const int threat = getHatred(id);
        const bool isNear = getDistanceSquare(object) < getHateRangeSquare();
        if (threat <= 1.3f * currentThreat && !(threat > currentThreat && isNear)) continue;
        defaultTargetId = id;
        return;
    }
}

GeneralGameObject* GamePartner::getAttackTarget() {
    if (!nextSpell) return nullptr;
    auto* current = getCurrentTarget();
    if (current && checkTargetType(current, nextSpell->getTemplate()->spellTargetType) && current->isCanAttacked())
        return current;
    currentTargetId = 0;
    if (auto* extra = getExtraTarget(); extra && extra->isCanAttacked()) return extra;
    extraTargetId = 0;
    if (auto* usual = getDefaultTarget(); usual && usual->isCanAttacked()) return usual;
    clearHatredWithGid(defaultTargetId);
    defaultTargetId = 0;
    if (!isEmptyHatredList()) reCalDefaultTarget();
    return nullptr;
}

GeneralGameObject* GamePartner::getExtraTarget() {
    checkExtraTarget();
    return findFighter(extraTargetId);
}

void GamePartner::checkExtraTarget() {
    if (extraTargetId || !nextSpell) return;
    const int mask = nextSpell->getTemplate()->spellTargetType;
    if (mask == TARGET_SELF) extraTargetId = getId();
    if (mask != TARGET_ALLY || !scene) return;
    const GeneralGameObject* best = nullptr;
    for (const auto& ally : scene->getBattleObjectListWithType(this, TARGET_ALLY))
        if (ally->isActive() && (!best || ally->getMyFavorite() > best->getMyFavorite())) best = ally;
    if (best) extraTargetId = best->getId();
}

void GamePartner::updateCutStatues() {
    if (fightMode != FIGHTMODE_FIGHT) {
        if (!isEmptyHatredList()) fightMode = FIGHTMODE_FIGHT;
    } else if (isTimeOut_Fight() && isEmptyHatredList()) {
        fightMode = FIGHTMODE_CALM;
    }
}

void GamePartner::checkAround() {
    if (!scene || partnerTemplate->hatredRange <= 0) return;
    const auto* avatar = getGameAvatar();
    const base::Rect visible = visibleRect();
    bool hasChanged = false;
    for (const auto& enemy : scene->getBattleObjectListWithType(this, TARGET_ENEMY)) {
        const auto& at = enemy->getGamePosition();
        const bool isNear = getDistanceSquare(enemy) <= getHateRangeSquare() && visible.contains({at.x, at.z}) &&
                            (!avatar || avatar->checkDistance(enemy, hatredForAvatarRange));
        if (isNear) {
            logic->onCheckAroundObject(this, enemy);
            hasChanged = true;
        } else if (clearHatred(enemy)) {
            hasChanged = true;
        }
    }
    if (hasChanged) reCalDefaultTarget();
}

// Who lies on the ground is hated less.
void GamePartner::setHatredDown() {
    if (!scene) return;
    for (const auto& object : scene->getBattleObjectList()) {
        if (!object->isActive() || !object->checkTargetType(this, TARGET_ENEMY)) continue;
        object->changeHatredByScale(this, config().hatredDownForPartnerDead);
        object->reCalDefaultTarget();
    }
}

// One that is thrown about goes down when it lands.
void GamePartner::on_AttackKilled() {
    if (partnerState == PARTNERSTATE_DEATH || partnerState == PARTNERSTATE_GETUP || isBeExternalControl()) return;
    subvert();
}

void GamePartner::on_AttackDamageCommited(BattleAttack& attack) {
    if (battleState == PARTNER_BATTLESTATE_NONE || attack.isDodge()) return;
    const bool isHurt = attack.getTarget() == this;
    const bool isAvatarHurt = attack.getTarget()->getId() == avatarId && battleState == PARTNER_BATTLESTATE_ATTACK;
    if (!isHurt && !isAvatarHurt) return;
    auto* attacker = attack.getOwner();
    if (checkTargetType(attacker, TARGET_ENEMY)) {
        addHatred(attacker, static_cast<int>(attack.getDamage()));
        if (isHurt) addAttacker(attacker);
    }
    reCalDefaultTarget();
    if (isHurt) addSkillAnger(config().partnerSkillAngerForHurt, false);
}

void GamePartner::on_MonsterDie(GameMonster& monster) {
    if (battleState == PARTNER_BATTLESTATE_NONE) return;
    if (followTargetId == monster.getId()) followTargetId = currFollowTargetId = 0;
    clearHatred(&monster);
    removeAttacker(&monster);
    reCalDefaultTarget();
    if (isEmptyHatredList()) refreshTimer_Fight();
}

void GamePartner::on_RecoveryHpOver(BattleAttack& attack) {
    for (const Id id : std::vector<Id>(hatreds->ids())) {
        auto* enemy = findFighter(id);
        if (enemy && enemy->checkTargetType(this, TARGET_ENEMY))
            enemy->addHatred(this, static_cast<int>(attack.getHatred()));
    }
}

void GamePartner::on_setExtarSkill(const ExtraSkill& order) {
    if (order.partnerId != getId() || !isActive()) return;
    auto* spell = findGameSpell(order.spellTmplId);
    if (!spell) return;
    if (order.targetId) extraTargetId = order.targetId;
    setNextSpell(spell);
}

// Spells.

void GamePartner::initCastRange() {
    const GameSpell* nearest = nullptr;
    forEachGameSpell([&](GameSpell* spell) {
        if (spell->getSpellType() == SPELL_ACTIVE && (!nearest || spell->getCastRangeX() < nearest->getCastRangeX()))
            nearest = spell;
    });
    if (nearest) defaultCastRange = {nearest->getCastRangeX(), nearest->getCastRangeY()};
}

void GamePartner::initPassiveSpells() {
    for (const auto& spell : getGameSpellList())
        if (spell->getSpellType() == SPELL_PASSIVE && spell->isPublic()) spell->castTo(spell->getOwner());
}

void GamePartner::initActiveSpell() {
    forEachGameSpell([this](GameSpell* spell) {
        if (spell->getPartnerSpellType() == PARTNER_SPELL_ACTIVE) activeSpell = spell;
    });
}

void GamePartner::setNextSpell(GameSpell* spell) {
    nextSpell = spell;
    castRange = defaultCastRange;
    if (spell && spell->getCastRangeX() > 0) castRange.x = spell->getCastRangeX();
    if (spell && spell->getCastRangeY() > 0) castRange.y = spell->getCastRangeY();
}

void GamePartner::orderSpell(GameSpell* spell) {
    orderedSpell = spell;
    setNextSpell(spell);
}

void GamePartner::seleteNextSpell() {
    if (orderedSpell && !orderedSpell->isCoolDown()) orderedSpell = nullptr;
    setNextSpell(orderedSpell ? orderedSpell.get() : SelectSpellLogic::selectFactor(this));
    minCastDistance = nextSpell ? std::max(0.f, nextSpell->getCastRangeXMin()) : 0;
}

void GamePartner::updateNextSpellWithTmplId(uint32_t tmplId) {
    if (auto* spell = findGameSpell(tmplId)) nextSpell = lastSpell = spell;
}

bool GamePartner::searchTargetCondition() {
    const bool isReady = nextSpell && nextSpell->isCoolDown();
    if (isReady && (isTimeOut_Attack() || nextSpell->getSpellType() != SPELL_ACTIVE)) {
        nextSpell->setDefaultOwnerExtraId();
        return true;
    }
    if (partnerState != PARTNERSTATE_FOLLOW && getSearchFollowType() == FOLLOW_KEEPUP) follow();
    if (!isReady && partnerState != PARTNERSTATE_STAND) seleteNextSpell();
    return false;
}

const SpellGroup* GamePartner::getSelectSpellGroup(int kind) const {
    return base::seek(partnerTemplate->spellGroups, kind);
}

std::vector<const SpellTemplate*> GamePartner::getUnlockedSpellList() const {
    std::vector<const SpellTemplate*> spells;
    for (const auto& entry : partnerTemplate->partnerSpellList) {
        const auto* spell = qd::getTemplate<SpellTemplate>(entry.spellTmplId);
        if (spell && entry.spellType != PARTNER_SPELL_ACTIVE && !findGameSpell(entry.spellTmplId))
            spells.push_back(spell);
    }
    return spells;
}

std::vector<Ref<GameSpell>> GamePartner::getSpellList() const {
    auto spells = getGameSpellList([](GameSpell* spell) {
        const int type = spell->getPartnerSpellType();
        return type == PARTNER_SPELL_ACTIVE || type == PARTNER_SPELL_GROWING;
    });
    std::stable_sort(spells.begin(), spells.end(),
                     [](const auto& a, const auto& b) { return sortGameSpell(a.get(), b.get()); });
    return spells;
}

// Skill energy.

bool GamePartner::checkSkillAnerOverflow() const { return skillAnger >= config().partnerSkillAnger; }

void GamePartner::addSkillAnger(int amount, bool force) {
    if (!force && checkSkillAnerOverflow()) return;
    const int full = config().partnerSkillAnger;
    skillAnger = std::min(skillAnger + amount, full);
    emit(*this, ev::addPartnerSkillAnger, {getId(), full > 0 ? skillAnger * 100 / full : 0});
}

bool GamePartner::canBeUseActiveSkill() const {
    if (getFlag("frozen") || !isActive() || !activeSpell) return false;
    return checkSkillAnerOverflow() && partnerState != PARTNERSTATE_EXTERNALCONTROL &&
           partnerState != PARTNERSTATE_STUN;
}

void GamePartner::playActiveSpell() {
    if (!isActive() || !activeSpell) return;
    correctness();
    extraTargetId = 0;
    lastSpell = activeSpell;
    nextSpell = nullptr;
    orderedSpell = nullptr;
    activeSpell->castTo(nullptr);
    skillAnger = 0;
    addSkillAnger(0, false);
}

}  // namespace qd
