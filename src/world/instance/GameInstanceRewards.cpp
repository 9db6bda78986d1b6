// What a run hands out, and what the special modes count.
#include <algorithm>
#include <cmath>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "account/GameAccount.h"
#include "account/GameItem.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace qd {

// An item nobody owns yet, or 0.
Id GameInstance::createRewardItem(uint32_t tmplId, int count) {
    auto* world = GameWorld::getInstance();
    const auto item = world->createGameItem(world->newId(ObjectKind::Item), nullptr, tmplId, count, true);
    if (!item) return 0;
    world->addGameObject(item);
    // The id is noted so that clearInstanceReward() can later take the item out of the world if it
    // has reached no bag by then.
    createdItems.push_back(item->getId());
    return item->getId();
}

void GameInstance::setInstanceDropItems(std::map<uint32_t, std::vector<ItemCounts>> drops) {
    dropItemsByMonster = std::move(drops);
}

// One call uses up one batch, in the order the batches were given. With two batches for a template
// the third kill adds nothing. New ids are appended, so what the caller already has in items
// stays.
void GameInstance::getOnceDropItemsByMonsterTmplId(uint32_t tmplId, std::vector<Id>& items) {
    const auto found = dropItemsByMonster.find(tmplId);
    if (found == dropItemsByMonster.end() || found->second.empty()) return;
    // Copied because the erase below destroys the element that front() refers to.
    const ItemCounts batch = found->second.front();
    found->second.erase(found->second.begin());
    for (const auto& [item, count] : batch)
        if (const Id id = createRewardItem(item, int(count))) items.push_back(id);
}

// Draws from the stage's weight table how many single coins this monster leaves, and takes them
// from the run's dropGolds. The coins given before reduce what later monsters and the final box
// can still give.
void GameInstance::getOnceDropGolds(std::vector<Id>& items) {
    const auto& rows = stageTemplate->copyWeightTable;
    if (dropGolds == 0 || rows.empty()) return;
    int sum = 0;
    for (const CopyWeightTemplate& row : rows) sum += row.weight;
    const int drawn = random_between(0, sum);
    int reached = 0;
    int copies = 0;
    // Running sum over the weights: with weights 30 and 70 a draw of 45 passes the first row (30)
    // and stops at the second (100), whose copyNum counts.
    for (const CopyWeightTemplate& row : rows) {
        copies = row.copyNum;
        reached += row.weight;
        if (reached >= drawn) break;
    }
    // A monster can't give more than the run has left: 5 copies drawn with 3 gold remaining become
    // 3.
    copies = std::clamp<int>(copies, 0, int(dropGolds));
    const uint32_t gold = ServerConfigTemplate::getInstance()->GoldItemTmplId;
    for (; copies > 0; --copies) {
        const Id id = createRewardItem(gold, 1);
        // A coin that could not be made is not charged to dropGolds, yet the loop counts it, so it
        // still ends.
        if (!id) continue;
        items.push_back(id);
        --dropGolds;
    }
}

// Makes the items and announces them on the current scene, whose onDropItemCreated() lays them on
// the ground. Without a current scene it returns before touching dropGolds, so the gold is kept.
void GameInstance::createDropBoxItems(const GamePosition& at) {
    if (!currentScene) return;
    const auto drop = [&](uint32_t tmplId, int count) {
        if (const Id id = createRewardItem(tmplId, count))
            emit(*currentScene, ev::DropItemCreated, {currentScene->getId(), at, id});
    };
    const auto* account = avatar ? avatar->getOwner() : nullptr;
    // An account with an adventure stage set gets no finishGoldCopy coins, just the gold the
    // monsters left over. A run without avatar or account gets both.
    const int ownBoxes = account && account->getAdventureStage() ? 0 : stageTemplate->finishGoldCopy;
    // The exchange empties dropGolds, so the leftover gold is laid out once and getOnceDropGolds()
    // finds nothing afterwards.
    for (int left = ownBoxes + int(std::exchange(dropGolds, 0)); left > 0; --left)
        drop(ServerConfigTemplate::getInstance()->GoldItemTmplId, 1);
    // A few piles of each kind: nobody could read the names of a hundred badges.
    constexpr int mostPiles = 3;
    for (const ItemCounts& box : boxItems)
        for (const auto& [item, count] : box) {
            int left = int(count);
            for (int piles = std::min(left, mostPiles); piles > 0; --piles) {
                // Dividing what is left by the piles still to come loses nothing to rounding: 10
                // in three piles gives 3, then 7 / 2 = 3, then 4. A count of 2 makes two piles of
                // 1, and 0 makes none.
                const int share = left / piles;
                drop(item, share);
                left -= share;
            }
        }
}

void GameInstance::addItemReward(Id account, Id item) {
    // createRewardItem() answers 0 on failure, and such an id must not get into the account's
    // list.
    if (item) itemRewards[account].push_back(item);
}

// Pays out a won run; in another state nothing happens and the rewards stay booked. The experience
// is split by the number of avatars, which can't be zero inside the loop.
void GameInstance::distributeInstanceReward() {
    if (state != INSTANCE_WON) return;
    const auto avatars = getGameAvatarList();
    for (const auto& avatar : avatars) {
        // Comes before the booked rewards are read, so anything it adds to them is still part of
        // this payment.
        avatar->autoCollectInstanceAllDropItem();
        avatar->addExp(stageTemplate->rewardAllExp / int(avatars.size()));
        auto* account = avatar->getOwner();
        if (!account) continue;
        // Items here and gold below are taken out of the books as they are paid, so a second call
        // finds nothing left to pay.
        const std::vector<Id> items = std::exchange(itemRewards[account->getId()], {});
        account->addGameItems(items);
        account->setGold(account->getGold() + std::exchange(goldRewards[account->getId()], 0));
    }
}

void GameInstance::clearInstanceReward() {
    itemRewards.clear();
    goldRewards.clear();
    dropItemsByMonster.clear();
    boxItems.clear();
    dropGolds = 0;
    auto* world = GameWorld::getInstance();
    // The list is emptied before the walk, so removals can't disturb the vector being walked.
    for (const Id id : std::exchange(createdItems, {})) {
        const auto item = findObject<GameItem>(id);
        // Having an owner is not enough: the item must also be found in that owner's bag,
        // otherwise it leaves the world.
        const bool isInBag = item && item->getOwner() && item->getOwner()->getGameItem(id);
        if (!isInBag) world->removeGameObject(id);
    }
}

// Flee monsters.

void GameInstance::setInstanceFleeMonsterList(std::vector<FleeMonster> list) {
    fleeList.assign(list.begin(), list.end());
    // The index is fixed before anything is popped, so it still tells the place in the stage's
    // list later: after two pops the front monster has index 2.
    for (size_t i = 0; i < fleeList.size(); ++i) fleeList[i].index = int(i);
}

// When the list is empty, next is left as it was, so the caller must look at the result first.
bool GameInstance::popFrontInstanceFleeMonster(FleeMonster& next) {
    if (fleeList.empty()) return false;
    next = fleeList.front();
    fleeList.pop_front();
    return true;
}

// Works in two steps on passTime, which stands still in pauses. Past fleeTime a moment is drawn,
// and once it is reached the event goes out and the next update draws again. With fleeTime 10000
// and a delay of 3000 drawn at 10016, the monster is due at 13016.
void GameInstance::updateFleeTimer() {
    if (!fleeTmplId) return;
    const auto* flee = qd::getTemplate<FleeMonsterTemplate>(fleeTmplId);
    if (!flee) return;
    const AnyValue& from = flee->getParam("fleeTime");
    const AnyValue& least = flee->getParam("fleeTimeDelayMin");
    const AnyValue& most = flee->getParam("fleeTimeDelayMax");
    if (from.isNull() || least.isNull() || most.isNull()) return;
    if (!nextFleeTime && passTime > uint64_t(from.getLongValue()))
        nextFleeTime = passTime + random_between(least.getIntValue(), most.getIntValue());
    // A due moment is kept while the run is not going on or the list is empty, so the event
    // follows as soon as both allow it.
    if (state != INSTANCE_RUNNING || !nextFleeTime || passTime < nextFleeTime || fleeList.empty()) return;
    // Zero means that no moment is set. The monster itself stays in the list until
    // popFrontInstanceFleeMonster() takes it.
    nextFleeTime = 0;
    emit(*this, ev::FleeMonsterCreate, *this);
}

// Monsters that count.

void GameInstance::setLimitKillData(const std::vector<LimitKill>& kills) {
    limitKills.clear();
    // The entries are copies that begin as WAITING, so onMonsterDie() can count them down without
    // changing the caller's data.
    for (const LimitKill& kill : kills) limitKills.push_back({kill});
}

void GameInstance::onMonsterCreated(Id monsterId) {
    const auto monster = findObject<GameMonster>(monsterId);
    if (!monster || !monster->getScene() || monster->getScene()->getInstance() != this) return;
    if (std::ranges::any_of(limitKills, [](const auto& kill) { return kill.state == LimitKillEntry::ACTIVE; })) return;
    // The appearance of the wanted monster sets an entry going, not the start of the run. Several
    // waiting entries for the same template become active together.
    for (LimitKillEntry& kill : limitKills) {
        if (kill.state != LimitKillEntry::WAITING || uint32_t(kill.monsterId) != monster->getTmplId()) continue;
        kill.state = LimitKillEntry::ACTIVE;
        emit(*this, ev::onLimitKillActivate, kill.second);
    }
    logic->onMonsterCreate(this, monster);
}

// Counts deaths in this run's own scenes for flee monsters, limit kills and monster-kill runs
// alike.
void GameInstance::onMonsterDie(GameMonster& monster) {
    if (!monster.getScene() || monster.getScene()->getInstance() != this) return;
    const AnyValue& fled = monster.getVariable("fleeMonsterDie");
    if (!fled.isNull()) killedFleeMonsters.push_back(fled.getIntValue());
    for (LimitKillEntry& kill : limitKills) {
        if (kill.state != LimitKillEntry::ACTIVE || uint32_t(kill.monsterId) != monster.getTmplId() || kill.count <= 0)
            continue;
        // The count holds the kills still to do. From 2, the first kill announces onLimitKilled
        // alone; the second announces it again and then onLimitKillFinished.
        --kill.count;
        emit(*this, ev::onLimitKilled);
        if (kill.count > 0) continue;
        kill.state = LimitKillEntry::DONE;
        emit(*this, ev::onLimitKillFinished);
    }
    checkForMonsterDead_MK(monster);
}

void GameInstance::setLimitKillFailed() {
    for (LimitKillEntry& kill : limitKills) {
        // Finished entries stay finished, and waiting ones can still become active later.
        if (kill.state != LimitKillEntry::ACTIVE) continue;
        kill.state = LimitKillEntry::FAILED;
        emit(*this, ev::onLimitKillFailed);
    }
}

// Collect runs.

void GameInstance::setCollectData(const CollectInstanceData& data) {
    // Replaces the goals but not the counters: collectedSpecialItems and collectAccRandTimes keep
    // their values.
    collectData = std::make_unique<CollectInstanceData>(data);
}

int GameInstance::getCollectProbability() const {
    if (!collectData) return 0;
    // With adjustCount 5, the counts 0 to 4 use the initial chance and 5 or more the adjusted one.
    return collectAccRandTimes < collectData->adjustCount ? collectData->initProbability
                                                          : collectData->adjustProbability;
}

// The item goes through createRewardItem(), so clearInstanceReward() covers it even if the drop
// can't be made. The drop gets no position here and is not entered in a scene's dropItems; that is
// left to the caller.
Ref<GameDropItem> GameInstance::getCollectGameDropItem() {
    const Id item = collectData ? createRewardItem(collectData->dropItemTmplId, 1) : 0;
    if (!item) return nullptr;
    auto* world = GameWorld::getInstance();
    auto drop = world->createGameDropItem(world->newId(ObjectKind::DropItem), item);
    if (drop) world->addGameObject(drop);
    return drop;
}

bool GameInstance::isCollectFinished() const {
    // A run without collect data counts as finished.
    return !collectData || collectedSpecialItems >= collectData->targetCount;
}

void GameInstance::setCollectedSpecialItemCount(int count) {
    // Sets the total rather than adding to it. Without collect data the number is merely stored.
    collectedSpecialItems = count;
    if (collectData && count >= collectData->targetCount) finish(INSTANCE_WON);
}

std::string GameInstance::getCollectTargetItemName() const {
    const auto* item = collectData ? qd::getTemplate<ItemTemplate>(collectData->dropItemTmplId) : nullptr;
    return item ? item->name : "";
}

// Monster-kill runs.

void GameInstance::setMonsterKillData(const MonsterKillData& data) {
    // failedRolls comes along with the data, so a run can begin with misses already counted.
    monsterKillData = std::make_unique<MonsterKillData>(data);
}

float GameInstance::getCreateMonsterPercent_MK() const {
    if (!monsterKillData) return 0;
    const MonsterKillData& data = *monsterKillData;
    // With total 3, the base chance holds for 0 to 2 misses in a row and the threshold chance from
    // the third on.
    return data.failedRolls < data.total ? data.basePercent : data.thresholdPercent;
}

bool GameInstance::randSpecificMonster_MK() {
    if (!monsterKillData) return false;
    const bool hit = dice(getCreateMonsterPercent_MK());
    // The chance was read before this changes the misses. A hit starts the row over.
    monsterKillData->failedRolls = hit ? 0 : monsterKillData->failedRolls + 1;
    return hit;
}

void GameInstance::checkForMonsterDead_MK(GameMonster& monster) {
    if (!monsterKillData || monsterKillData->monsterId != monster.getTmplId()) return;
    // Incremented first, so the event carries the count including this kill.
    emit(*this, ev::MonsterKillDead, ++monsterKillData->killCount);
}

// For a hero with less power than the stage expects creatures are stronger.
void GameInstance::setSuppressCorrectInfo(uint32_t suppressTmplId, float required, float actual) {
    const auto* tmpl = qd::getTemplate<FightSuppressTemplate>(suppressTmplId);
    // An unknown template leaves the former factor and attributes in force.
    if (!tmpl) return;
    // Whole steps of missing power: required 1000, actual 750 and an offset of 100 give 2. With a
    // base of 1.1 the factor is then 1.21, held between the template's two limits. Surplus power
    // gives negative steps, and an offset of 0 gives none, hence a factor of 1 before the limits.
    const float steps = tmpl->fightBaseOffset ? std::floor((required - actual) / tmpl->fightBaseOffset) : 0;
    suppressFactor = std::min(std::max(std::pow(tmpl->base, steps), tmpl->minCorrectRatio), tmpl->maxCorrectRatio);
    suppressedAttributes.clear();
    // Stored by type name because beSuppressed() asks by name; ids without a template are left
    // out.
    for (const int attribute : tmpl->attributeGroup)
        if (const auto* known = qd::getTemplate<AttributeTemplate>(attribute))
            suppressedAttributes.insert(known->typeName);
}

}  // namespace qd
