#include "world/monster/MonsterLogic.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "core/GameMessage.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/fighter/targets.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

bool looksAround(const GameMonster& monster) { return !monster.getTemplate()->noFullScreenHate; }

bool huntsTarget(GameMonster& monster) {
    if (!monster.getDefaultTarget() || !monster.checkSpellsCD()) return false;
    monster.refreshCastRange();
    monster.broadcastHatred();
    monster.follow();
    return true;
}

void walkToRoamPosition(GameMonster& monster) { monster.updateVelocity(monster.roamPosition, 0, {}); }

void steerToTarget(GameMonster& monster) {
    if (const auto* target = monster.getDefaultTarget())
        monster.updateVelocity(target->getGamePosition(), monster.defaultCastRange.x, monster.getCastRange());
}

// Threat of somebody in sight, by level; above the last level the highest counts.
int threatOf(int dictId, int level) {
    const auto* dict = getTemplate<CommonDictTemplate>(dictId);
    if (!dict) return 0;
    const AnyValue& value = dict->getValue(static_cast<unsigned>(level));
    if (!value.isNull()) return value.getIntValue();
    int highest = 0;
    dict->dict.forEach([&](const AnyValue&, const AnyValue& each) {
        highest = std::max(highest, each.getIntValue());
        return false;
    });
    return highest;
}

}  // namespace

void MonsterLogicBridging::setActionsRoam(GameMonster* monster) const { monster->roam(); }

bool MonsterLogicBridging::checkActionInterval(GameMonster* monster) const {
    if (!monster->isAiActionInterval()) return false;
    setActionsRoam(monster);
    return true;
}

bool MonsterLogicBridging::checkActionSpell(GameMonster* monster) const {
    if (monster->checkSpellsCD()) return false;
    setActionsRoam(monster);
    return true;
}

bool MonsterLogicBridging::checkRoamAttackSpell(GameMonster* monster) const {
    GameSpell* spell = monster->nextSpell;
    if (monster->attackSlotStatus != ROLE_ROAMER || !spell || !spell->isInitiativeSpell()) return false;
    spell->updateLastCastTime();
    monster->refreshCastRange();
    setActionsRoam(monster);
    return true;
}

// The first check that holds starts a new interval and is then asked again.
bool MonsterLogicBridging::actionsFactor(GameMonster* monster) const {
    if (monster->attackSlotStatus == ROLE_FREE) return false;
    for (const auto check : {&MonsterLogicBridging::checkActionInterval, &MonsterLogicBridging::checkActionSpell,
                             &MonsterLogicBridging::checkRoamAttackSpell}) {
        if (!(this->*check)(monster)) continue;
        monster->refreshAiActionInterval();
        return (this->*check)(monster);
    }
    return false;
}

void MonsterLogic::onInit(GameMonster* monster) const { monster->idle(); }

void MonsterLogic::onExecuteIdle(GameMonster* monster) const {
    if (looksAround(*monster) || monster->getTemplate()->hateRange > 0) monster->checkAround();
    if (huntsTarget(*monster)) return;
    if (monster->getTemplate()->roam) monster->roam();
}

void MonsterLogic::onExecuteStand(GameMonster* monster) const {
    if (monster->isControlled() || bridging.actionsFactor(monster)) return;
    GeneralGameObject* target = monster->getDefaultTarget();
    if (!target) return monster->idle();
    if (!target->isCanAttacked()) {
        monster->reCalDefaultTarget();
        target = monster->getDefaultTarget();
        if (!target) return monster->roam();
    }
    const GamePosition from = monster->getGamePosition(), to = target->getGamePosition();
    if (isInFrontOf(*monster, to, monster->getCastRange()))
        monster->attack(target->getId());
    else
        onTargetOutOfReach(monster);
    if (from.x != to.x) monster->setOrientation(from.x < to.x ? 1 : -1);
}

void MonsterLogic::onTargetOutOfReach(GameMonster* monster) const { monster->follow(); }

void MonsterLogic::onEnterFollow(GameMonster* monster) const { monster->setHoldSpellTime0(); }
void MonsterLogic::onExitFollow(GameMonster* monster) const { monster->setHoldSpellTime0(); }

void MonsterLogic::onExecuteFollow(GameMonster* monster) const {
    if (!monster->getDefaultTarget()) return;
    monster->reCalDefaultTarget();
    if (!monster->getDefaultTarget()) return monster->roam();
    steerToTarget(*monster);
}

void MonsterLogic::onEnterFollowLockSpell(GameMonster* monster) const { steerToTarget(*monster); }
void MonsterLogic::onExecuteFollowLockSpell(GameMonster* monster) const { steerToTarget(*monster); }
void MonsterLogic::onEnterDeath(GameMonster* monster) const { monster->cancelMonsterTimingDeathMsg(); }

void MonsterLogic::onEnterAttack(GameMonster* monster) const {
    Ref<GeneralGameObject> target(monster->getCurrentTarget());
    Ref<GameSpell> spell(monster->nextSpell);
    if (!target || !spell || !target->isCanAttacked() || !spell->isCoolDown() || !spell->canCastTo(target))
        return monster->roam();
    monster->refreshLastCastTime();
    spell->updateLastCastTime();
    const Id id = monster->getId();
    GameWorld::getInstance()->enqueueMessage(RefreshSpellMessage::create(id, id), spell->getTemplate()->cdTime);
    monster->castingSpell = spell.get();
    spell->castTo(target);
    monster->refreshCastRange();
}

// Roaming.

void MonsterLogic::onEnterRoam(GameMonster* monster) const {
    const auto* centre = monster->getDefaultTarget();
    if (!centre) centre = monster->getCurrentTarget();
    onSelectRoam(monster, centre ? centre->getGamePosition() : monster->getOriginalGamePosition());
}

void MonsterLogic::onExecuteRoam(GameMonster* monster) const {
    if (monster->attackSlotStatus == ROLE_ROAMER) return walkToRoamPosition(*monster);
    if (!monster->getDefaultTarget() && (looksAround(*monster) || monster->getTemplate()->hateRange >= 0))
        monster->checkAround();
    if (!huntsTarget(*monster)) walkToRoamPosition(*monster);
}

void MonsterLogic::onSelectRoam(GameMonster* monster, GamePosition centre) const {
    if (monster->attackSlotStatus != ROLE_NONE)
        setPosForRoam(monster, monster->attackSlotStatus != ROLE_ROAMER, centre);
}

void MonsterLogic::setPosForRoam(GameMonster* monster, bool inside, GamePosition centre) const {
    const auto& record = *monster->getTemplate();
    const int nearest = inside ? 0 : record.roamInsideRadius;
    const int farthest = inside ? record.roamInsideRadius : record.roamOutsideRadius;
    monster->roamPosition = checkRoamPos(monster, nearest, farthest, centre);
}

GamePosition MonsterLogic::checkRoamPos(GameMonster* monster, int min, int max, GamePosition centre) const {
    constexpr int attempts = 20;
    const GameScene* scene = monster->getScene();
    for (int i = 0; scene && i < attempts; ++i) {
        const Point2D offset = getRoamPos(min, max);
        GamePosition place{centre.x + offset.x, centre.y, centre.z + offset.y};
        getRoamPosValid(monster, place);
        place.x -= monster->getTemplate()->gameBoxSizeX / 2;
        if (place.z >= scene->getGroudDown() && place.z <= scene->getGroudUp() &&
            scene->checkMovable({place.x, place.z}, 0))
            return place;
    }
    return centre;
}

Point2D MonsterLogic::getRoamPos(int min, int max) const {
    const int radius = static_cast<int>(frandom_between(min, max));
    const float angle = degreesToRadians(static_cast<float>(frandom_between(0, 360)));
    return {radius * std::cos(angle), radius * std::sin(angle)};
}

bool MonsterLogic::getRoamPosValid(GameMonster* monster, GamePosition& place) const {
    constexpr float nearest = 300, farthest = 900;  // from the sides
    const GameScene* scene = monster->getScene();
    if (!scene) return false;
    const float x = monster->getGamePosition().x;
    Point2D lower = scene->getMovableLeftDownPoint(x), upper = scene->getMovableRightUpPoint(x);
    const GameSection* section = scene->getGameSectionByX(x);
    if (section && section->isLocked()) {
        lower = {section->getLeft(), scene->getGroudDown()};
        upper = {section->getRight(), scene->getGroudUp()};
    }
    if (place.x < lower.x + nearest) place.x = lower.x + static_cast<float>(frandom_between(nearest, farthest));
    if (place.x > upper.x - nearest) place.x = upper.x - static_cast<float>(frandom_between(nearest, farthest));
    const float depth = std::min(std::max(place.z, lower.y), upper.y);
    return std::exchange(place.z, depth) != depth;
}

// Targets.

bool MonsterLogic::checkGameObject(const GameMonster* monster, const GameAvatar* target, int mask) const {
    return suitsMask(*monster, *target, mask);
}

bool MonsterLogic::checkGameObject(const GameMonster* monster, const GamePartner* target, int mask) const {
    return suitsMask(*monster, *target, mask);
}

bool MonsterLogic::checkGameObject(const GameMonster* monster, const GameBullet* target, int mask) const {
    return suitsMask(*monster, *target, mask);
}

bool MonsterLogic::checkGameObject(const GameMonster* monster, const GameMonster* target, int mask) const {
    return suitsMaskOfOwnKind(*monster, *target, mask);
}

bool MonsterLogic::onCheckAroundObject(GameMonster* monster, GeneralGameObject* object, int level) const {
    constexpr int partnerThreat = 16, threat = 20;  // a level
    if (!object->isCanAttacked()) return false;
    const int dictId = object->getInithatredDictId();
    if (dictId == -1) {
        const bool isPartner = GameObject::extractType(object->getId()) == ObjectKind::Partner;
        monster->addHatred(object, object->getLevel() * (isPartner ? partnerThreat : threat));
        return true;
    }
    monster->addHatred(object, threatOf(dictId, object->getLevel()) + threat * level);
    return true;
}

}  // namespace qd
