// What a monster's rule steers it by: targets, places round them, movement and spells.
#include <algorithm>
#include <cmath>

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "base/seek.h"
#include "core/clock.h"
#include "core/geometry.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/events.h"
#include "world/fighter/targets.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/monster/MonsterLogic.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

float signOf(float value) { return value > 0 ? 1.f : value < 0 ? -1.f : 0.f; }

// Stops short of the goal by the reach, on either side: with a reach of 30, 100 becomes 70, -100
// becomes -70 and 20 becomes 0.
float shortenedBy(float distance, float reach) {
    return std::abs(distance) <= reach ? 0 : distance - signOf(distance) * reach;
}

// A step from one value to another stops at a goal on the way.
bool passes(float from, float to, float goal) { return (from < goal && goal <= to) || (to <= goal && goal < from); }

bool isSmall(float value) { return std::abs(value) <= 0.0001f; }

}  // namespace

// Threat.

void GameMonster::setHatredManager(HatredManager* manager) {
    // Null is ignored, so a manager once set can be replaced but not taken away.
    if (manager) hatredManager = manager;
}

int GameMonster::getHatred(Id id) const { return hatredManager ? hatredManager->getHatred(id) : 0; }
// The && turns the manager's answer into 0 or 1, so callers learn whether it was non-zero, not an
// amount. Without a manager it is 0.
int GameMonster::addHatred(GeneralGameObject* object, int amount) {
    return hatredManager && hatredManager->addHatred(object, amount);
}
int GameMonster::addHatredByScale(GeneralGameObject* object, float scale) {
    return hatredManager && hatredManager->addHatredByScale(object, scale);
}
int GameMonster::changeHatredByScale(GeneralGameObject* object, float scale) {
    return hatredManager && hatredManager->changeHatredByScale(object, scale);
}
int GameMonster::clearHatred(GeneralGameObject* object) { return hatredManager && hatredManager->clearHatred(object); }
bool GameMonster::checkInHatred(GeneralGameObject* object) const {
    return hatredManager && hatredManager->checkInHatred(object);
}
int GameMonster::clearHatredWithGid(Id id) { return hatredManager && hatredManager->clearHatredWithGid(id); }
int GameMonster::getHartedSize() const { return hatredManager ? static_cast<int>(hatredManager->size()) : 0; }
bool GameMonster::isJoinHateList() const { return !tmpl->isNoJoinHateList; }
bool GameMonster::takesEffects() const { return !tmpl->isNoSufferEffect && !tmpl->isNoJoinHateList; }

// The favourite calls below use the manager without asking whether it exists, so this has to come
// before them.
void GameMonster::initFavoriteManager() { favoriteManager = FavoriteManager::create(); }
int GameMonster::getMyFavorite() const { return tmpl->favorite; }
int GameMonster::getFavorite(Id id) const { return favoriteManager->getFavorite(id); }
bool GameMonster::addFavorite(GeneralGameObject* object, int weight) {
    return object != this && favoriteManager->addFavorite(object, weight);
}
bool GameMonster::clearFavorite(GeneralGameObject* object) { return favoriteManager->clearFavorite(object); }
void GameMonster::clearFavorites() { favoriteManager->clearFavorites(); }

// The cast is unchecked: the caller must already know the other's kind. The cast type is what
// picks the matching overload of the rule, and the same goes for the three methods below.
bool GameMonster::checkGameAvatar(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GameAvatar*>(other), mask);
}
bool GameMonster::checkGameMonster(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GameMonster*>(other), mask);
}
bool GameMonster::checkGamePartner(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GamePartner*>(other), mask);
}
bool GameMonster::checkGameBullet(const GeneralGameObject* other, int mask) const {
    return logic->checkGameObject(this, static_cast<const GameBullet*>(other), mask);
}

// Targets.

GeneralGameObject* GameMonster::getCurrentTarget() const { return findFighter(currentTargetId); }

// This lookup can change state. It reads the default id, or the extra id when the default is 0,
// and zeroes whichever it read if that target is gone or can't be attacked. With default 7 dead
// and extra 9 alive, the first call clears 7 and returns null, and the next one returns 9.
GeneralGameObject* GameMonster::getDefaultTarget() {
    Id& source = defaultTargetId ? defaultTargetId : extraTargetId;
    auto* target = findFighter(source);
    if (target && target->isCanAttacked()) return target;
    source = 0;
    return nullptr;
}

GeneralGameObject* GameMonster::getTopEnemy() const {
    if (!hatredManager) return nullptr;
    for (const Id id : hatredManager->ids()) {
        auto* object = findFighter(id);
        if (object && checkTargetType(object, TARGET_ENEMY) && object->isCanAttacked()) return object;
    }
    return nullptr;
}

// Counts from 1 in the manager's order: for 2, the first enemy brings the count to 1 and the
// second to 0. An order of 0 or less finds nobody. Unlike getTopEnemy, it also counts enemies that
// can't be attacked at the moment.
GeneralGameObject* GameMonster::getEnemyByOrder(int order) const {
    if (!hatredManager) return nullptr;
    for (const Id id : hatredManager->ids()) {
        auto* object = findFighter(id);
        if (object && checkTargetType(object, TARGET_ENEMY) && --order == 0) return object;
    }
    return nullptr;
}

void GameMonster::initDefaultTarget() {
    // When reCalDefaultTarget comes here, its own lookup has just cleared a stale default, so this
    // one can read the extra target. If that holds, the default id stays 0 and later lookups keep
    // going to the extra one.
    if (getDefaultTarget()) {
        defaultTargetId = 0;
    } else if (const auto* enemy = getTopEnemy()) {
        defaultTargetId = currentTargetId = enemy->getId();
    }
}

float GameMonster::getHateRangeSquare() const {
    // A negative range must become 0 before it is squared, or -300 would count as a range of 300.
    const float range = std::max(0.f, tmpl->hateRange);
    return range * range;
}

// The margins keep the monster from swinging between two targets of nearly equal threat. Against a
// current threat of 100, 105 is too little and 120 is enough. With noFullScreenHate set, 120 is
// enough only within 400; farther off it takes more than 130 and a place inside the hate range.
bool GameMonster::isBetterTarget(GeneralGameObject* other, int threat, int currentThreat) const {
    if (threat <= 1.1f * currentThreat) return false;
    if (!tmpl->noFullScreenHate) return true;
    constexpr float nearSquare = 400 * 400;
    const float square = getDistanceSquare(other);
    return square <= nearSquare || (threat > 1.3f * currentThreat && square < getHateRangeSquare());
}

// Without a usable target it picks one and asks for a place round it. With one, it changes only to
// somebody clearly better, and takes the first such in the manager's order without comparing the
// rest.
void GameMonster::reCalDefaultTarget() {
    if (!getDefaultTarget()) {
        initDefaultTarget();
        return addAttackAiList(defaultTargetId);
    }
    // Only the default is dropped here; the extra target may still serve the next lookup.
    if (getHartedSize() == 0) {
        defaultTargetId = 0;
        return;
    }
    const Id current = getDefaultTargetId();
    const int currentThreat = getHatred(current);
    for (const Id id : hatredManager->ids()) {
        auto* object = id == current ? nullptr : findFighter(id);
        if (!object || !object->isCanAttacked() || !isBetterTarget(object, getHatred(id), currentThreat)) continue;
        defaultTargetId = id;
        return changeAttackAiList(id, current);
    }
}

// Offers every attackable enemy around to the rule, and chooses a target anew only if the rule
// reports somebody new. The hate range limits the search only when noFullScreenHate is set.
void GameMonster::checkAround() {
    if (!scene) return;
    const auto around = scene->getBattleObjectList([this](GeneralGameObject* object) {
        if (!object->isCanAttacked() || !checkTargetType(object, TARGET_ENEMY)) return false;
        return !tmpl->noFullScreenHate || getDistanceSquare(object) < getHateRangeSquare();
    });
    // The highest level has to be known before the first object is offered, hence the separate
    // pass.
    int highest = 0;
    for (const auto& object : around) highest = std::max(highest, object->getLevel());
    bool hasNew = false;
    // With |= the rule is called for each object; || would stop asking after the first new one.
    for (const auto& object : around) hasNew |= logic->onCheckAroundObject(this, object, highest);
    if (hasNew) reCalDefaultTarget();
}

// Spreads the threat of the present target through the hatred group, where group 0 means none. The
// amount is added to what a member already feels, so each member weighs its target again straight
// afterwards.
void GameMonster::broadcastHatred() {
    auto* target = getDefaultTarget();
    if (!hatredGroup || !target || !scene) return;
    const int threat = getHatred(target->getId());
    if (threat < 1) return;
    const auto group =
        scene->getGameMonsterList([this](GameMonster* other) { return other->hatredGroup == hatredGroup; });
    for (const auto& monster : group) {
        monster->addHatred(target, threat);
        monster->reCalDefaultTarget();
    }
}

// Places round a target.

namespace {

// Frees the places of the dead, and that of one who leaves or comes anew.
GameMonsterAttackContainer* placesRound(const GeneralGameObject* target, const GameMonster& without) {
    auto* places = target ? target->getMonsterAttackList() : nullptr;
    if (!places) return nullptr;
    // The predicate names those to drop. The monster itself is among them, so that one who joins
    // again isn't listed twice.
    places->forget(without.getTemplate()->monsterLogicType, [&](Id id) {
        const auto monster = findObject<GameMonster>(id);
        return !monster || !monster->isLive() || monster.get() == &without;
    });
    return places;
}

// True when a roamer moved up.
bool leavePlace(const GameMonster& leaving, const GeneralGameObject* target) {
    auto* places = placesRound(target, leaving);
    if (!places) return false;
    const MonsterTemplate& record = *leaving.getTemplate();
    const auto next = findObject<GameMonster>(
        places->removeFromList(record.monsterLogicType, leaving.getId(), record.attackerUpperLimit));
    // The list only hands back an id, so the one who moves up must be given its new role here.
    if (next) next->attackSlotStatus = ROLE_ATTACKER;
    return next.get() != nullptr;
}

}  // namespace

// A monster whose role is ROLE_FREE stays out of the lists altogether. For others the list decides
// the role from the upper limit of attackers; if the target keeps no list, the old role stands.
void GameMonster::addAttackAiList(Id targetId) {
    if (attackSlotStatus == ROLE_FREE) return;
    if (auto* places = placesRound(findFighter(targetId), *this))
        attackSlotStatus = places->addListFactor(tmpl->monsterLogicType, getId(), tmpl->attackerUpperLimit);
}

// The old place is given up before the new one is asked for, so that somebody waiting round the
// old target can move up.
void GameMonster::changeAttackAiList(Id newTargetId, Id oldTargetId) {
    if (attackSlotStatus == ROLE_FREE) return;
    leavePlace(*this, findFighter(oldTargetId));
    addAttackAiList(newTargetId);
}

// It isn't recorded here whose list the dying one was in, so the enemies are gone through until a
// roamer moves up somewhere. A target where nobody moves up doesn't end the search.
void GameMonster::onMonsterDie(GameMonster* dying) {
    if (!scene) return;
    for (const auto& target : scene->getBattleObjectListWithType(this, TARGET_ENEMY))
        if (leavePlace(*dying, target)) return;
}

// Movement.

void GameMonster::update(uint64_t ms) {
    if (paused) return;
    // The rule may end this monster on the way, for instance through walkToEnd. The reference
    // keeps the object in being until the update is done.
    Ref<GameMonster> keep(this);
    const uint64_t now = GetBattleTime();
    // With an interval of 500 and a last action at 1000, the rule is next asked at 1501 or later.
    // Time lost in a long frame isn't made up, since the clock restarts from now. The rule runs
    // before the movement below, so a state it sets already steers this frame.
    if (now > lastActionTime + tmpl->actionInterval) {
        lastActionTime = now;
        onExecuteState();
    }
    switch (state) {
        case MONSTERSTATE_ROAM:
            updateRoam(ms);
            break;
        case MONSTERSTATE_EXTERNALCONTROL:
            if (externalControlMoveLogic) externalControlMoveLogic->update(this, ms);
            break;
        case MONSTERSTATE_SWITCHPHASE:
            fall(ms);
            break;
        default:
            updateWalk(ms);
    }
    // Only time spent following counts, and counting stops once the limit is passed, so the value
    // exceeds it by no more than one frame.
    if (state == MONSTERSTATE_FOLLOW && holdSpellTime <= holdSpellLimit) holdSpellTime += ms;
}

// Lowers a monster left in the air by 400 units a second: 50 ms take off 20, and a height of 10
// ends at 0. On the ground it returns early, so no position is announced.
void GameMonster::fall(uint64_t ms) {
    if (gamePosition.y <= 0.001f) return;
    constexpr float speed = 400;
    const float height = std::max(0.f, gamePosition.y - ms * speed / 1000);
    setGamePosition({gamePosition.x, height, gamePosition.z});
    announcePosition();
}

// Velocity holds a direction, not a speed, and its y is the depth, z on the ground. At speed 200,
// 50 ms cover 10, so {0.6, 0.8} gives a step of {6, 8}.
Point2D GameMonster::stepOf(uint64_t ms) const {
    const float distance = ms / 1000.f * getSpeed();
    return {velocity.x * distance, velocity.y * distance};
}

// A turn takes the walk along.
void GameMonster::turnTo(GameOrientation facing) {
    if (facing == orientation) return;
    setOrientation(facing);
    // The absolute value comes first because the walk may already go that way: -0.6 facing -1 must
    // stay -0.6.
    velocity.x = std::abs(velocity.x) * facing;
}

// Moves only in the states listed, and in an attack only if the monster may move while attacking.
// States that fall to the default leave the position and the previous position untouched.
void GameMonster::updateWalk(uint64_t ms) {
    if (!data->movable->value()) return;
    switch (state) {
        case MONSTERSTATE_ATTACK:
            if (!data->attackMovable->value()) return;
            break;
        case MONSTERSTATE_FOLLOW:
        case MONSTERSTATE_EVADE:
        case MONSTERSTATE_RETURN:
        case MONSTERSTATE_FOLLOW_LOCK_SPELL:
        case MONSTERSTATE_SLUGGISH:
            break;
        default:
            return;
    }
    setPreviousGamePosition(gamePosition);
    const Point2D step = stepOf(ms);
    if (!isSmall(step.x) || !isSmall(step.y)) {
        // walkToEnd clears this flag to walk on without a target. With the flag set and no target
        // to be found, the monster stays where it is.
        if (!followMoveTarget) {
            moveByNoTarget(step);
        } else if (const auto* target = getCurrentMoveTarget()) {
            moveBy(step, target->getGamePosition());
        }
    }
    // The facing follows the step taken above, not the velocity, which moveBy may have set to 0 on
    // arrival.
    if (step.x < 0) turnTo(-1);
    if (step.x > 0) turnTo(1);
}

void GameMonster::updateRoam(uint64_t ms) {
    moveBy(stepOf(ms), roamPosition);
    // moveBy zeroes each axis as it gets there, so only both at 0 mean arrival. Entering the state
    // again lets the rule choose where to go next.
    if (isSmall(velocity.x) && isSmall(velocity.y)) onEnterState();  // arrived: a new place
    auto* target = getDefaultTarget();
    if (!target) target = getCurrentTarget();
    if (!target) return;
    // It looks at the target wherever it walks; a turn that took the walk along would never let it get away.
    const GameOrientation facing = gamePosition.x < target->getGamePosition().x ? 1 : -1;
    if (facing != orientation) setOrientation(facing);
}

// Each axis arrives by itself: from x 95, a step of 10 towards 100 ends at 100 and stops x, while
// the depth goes on. Without this the monster would step over its goal and walk away from it.
void GameMonster::moveBy(const Point2D& step, const GamePosition& destination) {
    GamePosition next{gamePosition.x + step.x, gamePosition.y, gamePosition.z + step.y};
    if (passes(gamePosition.x, next.x, destination.x)) {
        next.x = destination.x;
        velocity.x = 0;
    }
    if (passes(gamePosition.z, next.z, destination.z)) {
        next.z = destination.z;
        velocity.y = 0;
    }
    moveTo(next);
}

void GameMonster::moveByNoTarget(const Point2D& step) {
    moveTo({gamePosition.x + step.x, gamePosition.y, gamePosition.z + step.y});
}

// Between the walls that hold the hero, for beyond them a boss would be half out of the picture. Whom a move has
// carried past one walks back.
float GameMonster::insideRoom(float x, float half) const {
    const auto* instance = scene->getInstance();
    const auto* hero = instance ? instance->getAvatar() : nullptr;
    if (!hero) return x;
    // Half the body is taken off each wall, so the bounds hold for the centre and the whole body
    // stays inside.
    const float left = scene->getMovableLeftDownPoint(hero->getGamePosition().x).x + half;
    const float right = scene->getMovableRightUpPoint(hero->getGamePosition().x).x - half;
    const float step = std::abs(x - gamePosition.x);
    // A room narrower than the body has no valid place, so it sets no bound.
    if (left > right) return x;
    // Somebody beyond the wall goes back by the length of the step asked for and doesn't jump.
    // With the bound at 500, a monster at 540 that wants to go to 550 gets 530. One at 490 that
    // wants 505 gets 500.
    if (x > right) return std::max(right, gamePosition.x - step);
    if (x < left) return std::min(left, gamePosition.x + step);
    return x;
}

// Every walking and roaming step ends here. The goal is first brought inside the scene, for a boss
// also inside the hero's room, and then tested against the ground. It may therefore end up
// elsewhere than asked, or nowhere new.
void GameMonster::moveTo(GamePosition next) {
    if (!scene) return;
    const float half = boxSize.x / 2;
    next.x = std::max(half, std::min(next.x, scene->getWidth() - half));
    if (getMonsterType() == MONSTER_BOSS) next.x = insideRoom(next.x, half);
    next.z = std::max(scene->getGroudDown(), std::min(next.z, scene->getGroudUp()));
    // Each axis is tested from the present place, so a monster that meets an obstacle slides along
    // it on the other axis.
    if (!scene->checkMovable({gamePosition.x, next.z}, 0)) next.z = gamePosition.z;
    if (!scene->checkMovable({next.x, gamePosition.z}, 0)) next.x = gamePosition.x;
    // Another monster in the way cancels the whole step, on both axes.
    if (scene->isMonsterBlock(getId(), {next.x, next.z})) return;
    setGamePosition(next);
    announcePosition();
}

// Sets the direction of the walk and the facing, and stops the monster once it is near enough.
// Range is how far from the destination it may stop on each axis; an inactive monster keeps its
// old velocity.
void GameMonster::updateVelocity(const GamePosition& destination, float approachDistance, const Range2D& range) {
    if (!isActive()) return;
    const float dx = destination.x - gamePosition.x;
    const float dz = destination.z - gamePosition.z;
    const float approachSquare = 4 * approachDistance * approachDistance;
    // Far off and nearly level, it walks straight along x and leaves the depth for later. With an
    // approach distance of 50 the threshold is 100: dx 300 and dz 40 give direction {1, 0}. An
    // approach distance of 0 rules this case out.
    const bool isFarAhead = dz * dz < approachSquare && dx * dx + dz * dz > approachSquare;
    // Aiming at 90% of the range brings it a little inside the edge, so a small move of the target
    // doesn't put it out of reach at once. With a range of {100, 50}, dx 300 and dz 200 become 210
    // and 155.
    const float x = isFarAhead ? dx : shortenedBy(dx, range.x * 0.9f);
    const float z = isFarAhead ? 0 : shortenedBy(dz, range.y * 0.9f);
    if (x == 0 && z == 0) {
        velocity = {};
        // While it follows with a locked spell it only halts; standing would take it out of that
        // state.
        if (state != MONSTERSTATE_FOLLOW_LOCK_SPELL) stand();
        return;
    }
    // Both parts can't be 0 here, so the division holds. Bringing the length to 1 keeps a slanting
    // walk as fast as a straight one.
    const float length = std::hypot(x, z);
    velocity = {x / length, z / length};
    if (isSevereWounded()) velocity = {velocity.x / 2, velocity.y / 2};
    // Uses the full dx, not the shortened one, so a monster that only has depth left to cover
    // still faces its destination.
    if (dx != 0) setOrientation(dx > 0 ? 1 : -1);
}

void GameMonster::checkAvatarDistance() {
    const auto* target = getCurrentMoveTarget();
    if (!target) return;
    const auto& at = target->getGamePosition();
    const Range2D reach = getCastRange();
    // The reach is a box in front of the monster, open to both sides in depth. At x 100 with a
    // reach of 80, facing left, it covers 20 to 100, and a target at 130 is outside it.
    const float left = orientation == 1 ? gamePosition.x : gamePosition.x - reach.x;
    const bool isInReach = (at.x >= left && at.x <= left + reach.x && std::abs(at.z - gamePosition.z) <= reach.y) ||
                           (at.x == gamePosition.x && at.z == gamePosition.z);
    // Out of reach it follows; in reach it attacks if the interval has passed and a spell is
    // ready. In reach but not yet ready, it changes nothing but its facing.
    if (!isInReach) {
        follow();
    } else if (GetBattleTime() > static_cast<int64_t>(lastCastTime + castInterval) && checkGameSpellCooldown()) {
        attack(target->getId());
    }
    // The turn comes after the test, so a target close behind is first followed and falls into the
    // box at a later check.
    if (at.x != gamePosition.x) setOrientation(at.x > gamePosition.x ? 1 : -1);
}

// The end of the road, for monsters that must not get there. Its area is in screen units.

namespace {

const InstanceEndTemplate* findEnd(const GameScene* scene, int endId) {
    const auto* instance = scene ? scene->getInstance() : nullptr;
    // A negative id stands for no end at all, and callers take the null as nothing to do.
    if (!instance || endId < 0) return nullptr;
    const auto& ends = instance->getTemplate()->ends;
    return base::seek(ends, endId);
}

}  // namespace

void GameMonster::initEndPos() {
    const auto* end = findEnd(scene, endPositionId);
    if (!end) return;
    const float x = end->monsterEndX + end->monsterEndWidth / 2.f;
    // Screen height becomes depth through groundFactor: a middle at 120 with a factor of 0.5 is a
    // depth of 240. If the result isn't above 0, the monster keeps its own depth and walks along x
    // only.
    const float depth = (end->monsterEndY + end->monsterEndHeight / 2.f) / groundFactor;
    // No approach distance and an empty range mean it heads for the exact middle.
    updateVelocity({x, 0, depth > 0 ? depth : gamePosition.z}, 0, {});
}

void GameMonster::walkToEnd() {
    const auto* end = findEnd(scene, endPositionId);
    if (!end) return;
    // Steers afresh at each call, so a monster that was pushed aside finds its way back to the
    // end.
    initEndPos();
    followMoveTarget = false;
    const float x = gamePosition.x;
    // The reverse of the conversion in initEndPos: height plus scaled depth gives the screen
    // position that the area is compared with.
    const float y = gamePosition.y + gamePosition.z * groundFactor;
    if (x <= end->monsterEndX || x >= end->monsterEndX + end->monsterEndWidth) return;
    // An area without height counts at any depth. The borders themselves lie outside.
    if (end->monsterEndHeight > 0 && (y <= end->monsterEndY || y >= end->monsterEndY + end->monsterEndHeight)) return;
    endReached = false;
    // Both events go out before the change to the death state.
    emit(*this, ev::endWarningEvent, endPositionId);
    emit(*this, ev::MonsterEscape, getId());
    setMonsterState(MONSTERSTATE_DEATH);
}

// Spells and timers.

void GameMonster::loadPassiveSpells() {
    for (const auto& spell : getGameSpellList())
        if (spell->getSpellType() == SPELL_PASSIVE) spell->castTo(spell->getOwner());
}

// The scale comes from the id and runs from 0.6 to 1.0 in five steps: id 12 gives 2 + 6 = 8, so
// 0.8. The default range is the shortest among the active spells, or 0 without any; -1 marks that
// none has been seen yet.
void GameMonster::initCastRange() {
    // So that a crowd doesn't stop at one line. Who can't come nearer reaches as far as its spells do.
    if (getMonsterType() == MONSTER_COMMON && tmpl->speed > 0) castRangeScale = (getId() % 5 + 6) / 10.f;
    float smallest = -1;
    forEachGameSpell([&](GameSpell* spell) {
        if (spell->getSpellType() == SPELL_ACTIVE && (smallest < 0 || spell->getCastRangeX() < smallest))
            smallest = spell->getCastRangeX();
    });
    defaultCastRange.x = std::max(0.f, smallest);
}

// Plans the ready public active spell with the longest range, so the monster starts from as far
// off as it can. Ranges of 120 and 200 with a scale of 0.8 give 160. With none ready, the planned
// spell stays and the range falls back to the default, with no reach in depth.
void GameMonster::refreshCastRange() {
    GameSpell* best = nullptr;
    forEachGameSpell([&](GameSpell* spell) {
        if (spell->getSpellType() != SPELL_ACTIVE || !spell->isCoolDown() || !spell->isPublic()) return;
        if (spell->getCastRangeX() > (best ? best->getCastRangeX() : 0)) best = spell;
    });
    if (best) nextSpell = best;
    castRange = {(best ? best->getCastRangeX() : defaultCastRange.x) * castRangeScale,
                 best ? best->getCastRangeY() * castRangeScale : 0};
}

bool GameMonster::checkSpellsCD() {
    // Waits for the action interval since the last cast, whereas checkAvatarDistance waits for
    // castInterval.
    return GetBattleTime() > static_cast<int64_t>(lastCastTime + tmpl->actionInterval) && checkGameSpellCooldown();
}

// Keeps the planned spell if it is ready and can hit the target; otherwise it takes the first
// other public spell that fits. If none does, nothing changes and there is no attack.
void GameMonster::switchToFitSpell(GeneralGameObject* target) {
    if (!target) return;
    const auto fits = [target](GameSpell* spell) { return spell->isCoolDown() && spell->canCastTo(target); };
    if (!nextSpell || !fits(nextSpell)) {
        const auto others = getGameSpellList(
            [&](GameSpell* spell) { return spell != nextSpell.get() && spell->isPublic() && fits(spell); });
        if (others.empty()) return;
        nextSpell = others.front().get();
        // The range must change with the spell, or later distance checks would use the reach of
        // the old one.
        castRange = {nextSpell->getCastRangeX() * castRangeScale, nextSpell->getCastRangeY() * castRangeScale};
    }
    setHoldSpellTime0();
    attack(target->getId());
}

// These four stamp the battle clock; the checks on intervals and running away measure from the
// stamps.
void GameMonster::refreshLastCastTime() { lastCastTime = GetBattleTime(); }
void GameMonster::refreshRunAwayTime() { runAwayStartTime = GetBattleTime(); }
void GameMonster::refreshPrepRunAwayTime() { prepRunAwayStartTime = GetBattleTime(); }
void GameMonster::refreshAiActionInterval() { aiActionTime = GetBattleTime(); }

// True once the time is over, not while it runs: with a start at 5000 and a runAwayTime of 3000,
// from 8001 on.
bool GameMonster::isRunAwayTime() const {
    return GetBattleTime() > static_cast<int64_t>(runAwayStartTime) + getParam("runAwayTime").getLongValue();
}

bool GameMonster::isPrepRunAwayTime() const {
    return GetBattleTime() > static_cast<int64_t>(prepRunAwayStartTime) + getParam("prepRunAwayTime").getLongValue();
}

bool GameMonster::isAiActionInterval() const {
    // This interval is multiplied by 1000 before the comparison, while actionInterval is compared
    // with the clock as it stands. A value of 3 here means more than 3000 on the clock.
    return GetBattleTime() - static_cast<int64_t>(aiActionTime) > tmpl->aiActionInterval * 1000;
}

}  // namespace qd
