#include "basics/stages.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "account/chat/GameBarrageManager.h"
#include "account/names.h"
#include "activities/activities.h"
#include "chat/comments.h"
#include "frame/dice.h"
#include "proto/counter_messages.h"
#include "proto/stage_messages.h"
#include "schedules/schedules.h"

namespace server {

using namespace qd;

namespace {

constexpr int mostStars = 3;
constexpr size_t mostLimitKills = 32;

struct RunningBattle {
    static constexpr const char* kind = "battle";
    uint32_t stageId = 0;  // 0: none
    Reward spoils;
    uint32_t activity = 0;
    int64_t begun = 0;
    Drops booty;  // for whoever stops the thief
    STORED(RunningBattle, stageId, spoils, activity, begun, booty)
};

// Where a stage stands on the map.
struct MapPlace {
    bool isOrdinary = false;
    bool isElite = false;
    uint32_t twin = 0;  // the ordinary stage that an elite one waits for
};

MapPlace mapPlaceOf(const StageTemplate& stage) {
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance()) {
        if (std::ranges::count(chapter->stageChapter, int(stage.tmplId), &StageInfo::stageTmplId))
            return {.isOrdinary = true};
        for (size_t i = 0; i < chapter->eliteStageChapter.size(); ++i)
            if (chapter->eliteStageChapter[i].stageTmplId == int(stage.tmplId))
                return {.isElite = true, .twin = uint32_t(chapter->generalStageTmplIds.at(i))};
    }
    return {};
}

bool isUnlocked(Player& player, const StageTemplate& stage) {
    if (stage.frontLockStageId != 0 && !player.hasWon(stage.frontLockStageId)) return false;
    const MapPlace place = mapPlaceOf(stage);
    return !place.isElite || (player.isOpen(FunctionName::eliteStage) && player.hasWon(place.twin));
}

struct Loot {
    int64_t winsBefore = 0;
    int coins = 0;  // that monsters drop; more fall at the end
    Drops finish, first, high, carried;
    Json carriers = Json::array();  // what each kind of monster carries
    Drops booty;                    // that a thief tries to get away with
    STORED(Loot, winsBefore, coins, finish, first, high, carried, carriers, booty)
};

// What lies ready in stages that have been begun and not been won: nobody chooses the loot by beginning again.
struct LootAhead {
    static constexpr const char* kind = "lootAhead";
    std::map<uint32_t, Loot> stages;
    STORED(LootAhead, stages)
};

// Now and then somebody runs off with something, where the watch has won before.
Drops drawBooty(Player& player, const StageTemplate& stage) {
    Drops booty;
    const auto& thief = existing(getTemplate<FleeMonsterTemplate>(FleeMonsterTemplate::usual));
    if (isOnMap(stage) && player.stage(stage.tmplId).totalTimes > 0 &&
        randomBetween(1, 100) <= thief.getParam("chance").getIntValue())
        draw(unsigned(thief.getParam("dropTmplId").getIntValue()), booty);
    return booty;
}

Loot drawLoot(Player& player, const StageTemplate& stage) {
    const int64_t played = player.stage(stage.tmplId).totalTimes;
    Loot loot{.winsBefore = played};
    loot.coins = randomBetween(stage.minAllCopyNum, stage.maxAllCopyNum);
    draw(stage.finishChestTmplId, loot.finish);
    if (played == 0) draw(stage.firstRewardTmplId, loot.first);
    if (stage.highRewardCounter > 0 && (played + 1) % stage.highRewardCounter == 0)
        draw(stage.highRewardDropTmplId, loot.high);
    for (const auto& carrier : stage.dropDeclarations) {
        Json bundles = Json::array();
        for (int i = 0; i < carrier.numLimit; ++i) {
            Drops drops;
            draw(carrier.dropTmplId, drops);
            bundles.push_back(toList(drops));
            for (const auto& [item, count] : drops) loot.carried[item] += count;
        }
        if (!bundles.empty()) loot.carriers.push_back({{"monsterId", carrier.monsterId}, {"reward", bundles}});
    }
    loot.booty = drawBooty(player, stage);
    return loot;
}

const Loot& lootAhead(Player& player, const StageTemplate& stage) {
    auto& ahead = player.state<LootAhead>().stages;
    const Loot* known = seek(ahead, stage.tmplId);
    if (known && known->winsBefore == player.stage(stage.tmplId).totalTimes) return *known;
    return ahead[stage.tmplId] = drawLoot(player, stage);
}

bool paysDouble(const StageTemplate& stage) {
    const MapPlace place = mapPlaceOf(stage);
    return (place.isOrdinary && isDoubled(DoubleRewardType::ordinaryStage)) ||
           (place.isElite && isDoubled(DoubleRewardType::eliteStage));
}

Reward spoilsOf(const StageTemplate& stage, const Loot& loot) {
    Reward spoils;
    if (currencyOf(stage) == FinanceName::energy)
        spoils.exp = stage.consumeResourceAmount * existing(getTemplate<AccountTemplate>(1)).expEnergyRate;
    for (const Drops* box : {&loot.finish, &loot.first, &loot.high, &loot.carried})
        for (const auto& [item, count] : *box) spoils.items[item] += count;
    int64_t& gold = spoils.money[FinanceName::gold] = (loot.coins + stage.finishGoldCopy) * stage.goldNumByOneCopy;
    for (const StageReward& reward : stage.rewardTable)
        if (reward.resourceType == int(getMoneyTmplIdByTypeName(FinanceName::gold)))
            gold += getCommonDictValue(reward.resourceAmountDictId, stage.stageLevel);
    if (paysDouble(stage)) gold *= 2;
    return spoils;
}

Json thiefWith(const Drops& booty) {
    if (booty.empty()) return Json::array();
    const auto& thief = existing(getTemplate<FleeMonsterTemplate>(FleeMonsterTemplate::usual));
    return {{{"monsterId", thief.getParam("monsterTmplId").getIntValue()}, {"itemList", toList(booty)}}};
}

Json limitKillsOf(const StageTemplate& stage) {
    Json list = Json::array();
    for (const LimitKill& kill : stage.limitKill)
        list.push_back({{"monsterId", kill.monsterId}, {"count", kill.count}, {"second", kill.second}});
    return list;
}

// As in the game, the fighters grow first, within the limits of the account's old level.
Json bookWin(Player& player, const StageTemplate& stage, Reward spoils, const Outcome& outcome) {
    Drops limitItems;
    for (const LimitKill& kill : stage.limitKill)
        if (kill.itemId && std::ranges::count(outcome.beatenInTime, kill.monsterId)) {
            ++limitItems[kill.itemId];
            ++spoils.items[kill.itemId];
        }
    for (const auto& [currency, amount] : outcome.bonus.money) spoils.money[currency] += amount;
    const Json powers = growFighters(player, stage.rewardAllExp);
    const Json given = player.give(spoils);
    recordWin(player, stage, outcome.star, outcome.starMarks);
    player.state<LootAhead>().stages.erase(stage.tmplId);
    letComment(player, GameBarrageManager::keyOf(int(stage.tmplId), GameBarrageManager::storyStage));
    return with(given, {{"todayTimes", player.stage(stage.tmplId).todayTimes.get()},
                        {"starMarks", player.stage(stage.tmplId).starMarks},
                        {"accountExp", spoils.exp},
                        {"exp", stage.rewardAllExp},
                        {"limitItems", toList(limitItems)},
                        {"powerList", powers}});
}

int64_t goldOf(const Reward& reward) {
    const int64_t* gold = seek(reward.money, FinanceName::gold);
    return gold ? *gold : 0;
}

// The operations.

Json startStage(Turn& turn, Ask ask) {
    const auto& stage = ask.row<StageTemplate>("stageId");
    checkEntry(turn.me, stage);
    if (ask.numberOr("actId", 0, INT32_MAX, 0) == 0) {
        require(isOnMap(stage), Refused::stageClosed);
        return beginBattle(turn.me, stage);
    }
    const auto& activity = ask.row<ActivityTemplate>("actId");
    checkActivity(turn, activity, stage);
    const Json begun = beginBattle(turn.me, stage);
    turn.me.state<RunningBattle>().activity = activity.tmplId;
    return with(begun, {{"actId", activity.tmplId}, {"context", {{"actType", activity.type}}}});
}

Json endStage(Turn& turn, Ask ask) {
    Outcome outcome{ask.flag("isWin"), ask.number("star", 0, mostStars), ask.numberOr("starMarks", 0, allStarMarks, 0)};
    if (ask.has("limit")) outcome.beatenInTime = ask.numbers("limit", mostLimitKills, 0, INT32_MAX);
    outcome.thiefCaught = ask.has("monsterList") && !ask.numbers("monsterList", 1, 0, 0).empty();
    const auto& stage = ask.row<StageTemplate>("stageId");
    const RunningBattle battle = turn.me.state<RunningBattle>();
    const auto* activity = getTemplate<ActivityTemplate>(battle.activity);
    if (!activity || battle.stageId != stage.tmplId) return endBattle(turn.me, stage, outcome);
    const int points = outcome.isWin ? winActivity(turn, *activity, stage, battle.begun, ask, outcome) : 0;
    const Json end = endBattle(turn.me, stage, outcome);
    if (outcome.isWin && isCashOffice(*activity))
        turn.did(Deed::cashOfficeScored, goldOf(battle.spoils) + goldOf(outcome.bonus));
    if (outcome.isWin)
        letComment(turn.me, GameBarrageManager::keyOf(int(activity->tmplId), GameBarrageManager::activity));
    return with(end, {{"actId", activity->tmplId}, {"score", points}});
}

// Gems buy a whole day's battles anew.
Json buyStageCount(Turn& turn, Ask ask) {
    const auto& stage = ask.row<StageTemplate>("stageId");
    require(isUnlocked(turn.me, stage) && stage.count >= 0, Refused::stageClosed);
    StageRecord& record = turn.me.stage(stage.tmplId);
    const int price = stageCountPrice(int(record.costCount.get()));
    const auto& vip = existing(getTemplate<VipTemplate>(turn.me.account.vipLevel));
    require(price > 0 && record.costCount.get() < vip.resetEliteStageCount, Refused::enoughForToday);
    require(record.todayTimes.get() >= stage.count, Refused::hasItAlready);
    turn.me.pay(FinanceName::superMoney, price);
    record.costCount.add();
    record.costCountDate = now();
    record.todayTimes.set(0);
    return {{"dest", toTheWorld},
            {"stageId", stage.tmplId},
            {"costCount", record.costCount.get()},
            {"superMoney", turn.me.money(FinanceName::superMoney)}};
}

Json heartBeat(Turn&, Ask) { return {}; }

void tellStages(Player& player, Json& data) {
    Json& told = data["stages"] = Json::array();
    for (const auto& [id, record] : player.state<Progress>().stages)
        told.push_back(with(
            record, {{"stageId", id}, {"todayTimes", record.todayTimes.get()}, {"costCount", record.costCount.get()}}));
}

}  // namespace

const std::string& currencyOf(const StageTemplate& stage) {
    const auto* money = getTemplate<MoneyTemplate>(stage.consumeResourceType);
    return (money ? *money : existing(getMoneyTmplByTypeName(FinanceName::energy))).typeName;
}

bool isOnMap(const StageTemplate& stage) {
    const MapPlace place = mapPlaceOf(stage);
    return place.isOrdinary || place.isElite;
}

void checkEntry(Player& player, const StageTemplate& stage) {
    require(isUnlocked(player, stage), Refused::stageClosed);
    require(player.account.level >= stage.minLevel, Refused::levelTooLow);
    require(player.money(currencyOf(stage)) >= stage.consumeResourceAmount,
            currencyOf(stage) == FinanceName::energy ? Refused::notEnoughEnergy : Refused::notEnoughMoney);
    require(stage.count < 0 || player.stage(stage.tmplId).todayTimes.get() < stage.count, Refused::enoughForToday);
}

Json beginBattle(Player& player, const StageTemplate& stage) {
    const Loot& loot = lootAhead(player, stage);
    player.state<RunningBattle>() = {
        .stageId = stage.tmplId, .spoils = spoilsOf(stage, loot), .begun = now(), .booty = loot.booty};
    return {{"stageId", stage.tmplId},
            {"power", player.currentHero().power},
            {"stageLevel", stage.stageLevel},
            {"monsterDictLevel", stage.monsterDictLevel},
            {"reward",
             {{"goldCopy", loot.coins},
              {"drop", loot.carriers},
              {"finish", toList(loot.finish)},
              {"high", toList(loot.high)},
              {"first", toList(loot.first)}}},
            {"limitKill", limitKillsOf(stage)},
            {"monsterList", thiefWith(loot.booty)}};
}

Json endBattle(Player& player, const StageTemplate& stage, const Outcome& outcome) {
    RunningBattle battle = std::exchange(player.state<RunningBattle>(), {});
    require(battle.stageId == stage.tmplId, Refused::stageClosed);
    if (outcome.isWin) checkEntry(player, stage);  // what it takes may have gone elsewhere meanwhile
    if (outcome.thiefCaught)
        for (const auto& [item, count] : battle.booty) battle.spoils.items[item] += count;
    const int cost = outcome.isWin ? stage.consumeResourceAmount : stage.failConsumeResourceAmount;
    player.pay(currencyOf(stage), std::min<int64_t>(cost, player.money(currencyOf(stage))));
    const Json end = {
        {"stageId", stage.tmplId}, {"isWin", outcome.isWin}, {"star", outcome.star}, {"createTime", now()}};
    return outcome.isWin ? with(end, bookWin(player, stage, battle.spoils, outcome)) : end;
}

Json growFighters(Player& player, int64_t exp, int64_t accountExp) {
    Hero& hero = player.currentHero();
    if (exp) player.addExp(hero, exp);
    if (accountExp) player.addAccountExp(accountExp);
    Json powers = {{hero.gId, hero.power}};
    for (Partner* partner : player.fightingPartners()) {
        if (exp) player.addExp(*partner, exp);
        powers[partner->gId] = partner->power;
    }
    return powers;
}

Reward drawSpoils(Player& player, const StageTemplate& stage) { return spoilsOf(stage, drawLoot(player, stage)); }

void recordWin(Player& player, const StageTemplate& stage, int star, int starMarks) {
    StageRecord& record = player.stage(stage.tmplId);
    record.todayTimes.add();
    ++record.totalTimes;
    if (isBetterWin(star, record.star, record.starMarks)) record.starMarks = starMarks;
    if (star > record.star) player.did(Deed::starsEarned, star - std::exchange(record.star, star), stage.tmplId);
    const MapPlace place = mapPlaceOf(stage);
    if (place.isOrdinary) player.did(Deed::stageWon, 1, stage.tmplId);
    if (place.isElite) player.did(Deed::eliteStageWon, 1, stage.tmplId);
}

Feature stagesFeature() {
    return {.name = "stages",
            .operations =
                {
                    answer<MessageGameInstance>(startStage),
                    answer<MessageGameInstanceEnd>(endStage),
                    answer<MessageStageCostCount>(buyStageCount),
                    tell<MessageFightHeartBeat>(heartBeat),
                },
            .snapshot = tellStages};
}

}  // namespace server
