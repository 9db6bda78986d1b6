// Battles on the map: who may enter, what they cost and what they give.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "drops.h"
#include "operations.h"

using namespace qd;

namespace {

// Takes a player through a battle in two requests. startStage checks the entry, draws all the loot
// at once and keeps it in player.hidden under "battle"; endStage takes the cost and, for a win,
// hands out that kept loot along with gold and experience. The stage records in player.data count
// the wins, which open further stages, use up the day's battles and decide on first and high
// rewards. buyStageCount sets the day's count back for gems. Requests are refused by throwing
// Refused.
const StageTemplate& getStage(const Json& ask) {
    if (const auto* stage = getTemplate<StageTemplate>(ask["stageId"])) return *stage;
    throw Refused{Refused::noSuchThing};
}

// A record alone proves nothing, as entering a stage creates one; totalTimes rises only with a
// win.
bool isFinished(Player& player, uint32_t stageId) {
    const Json* stage = player.seek("stages", "stageId", stageId);
    return stage && (*stage)["totalTimes"] > 0;
}

// Elite stages also wait for the ordinary one that their chapter names.
bool isOpen(Player& player, const StageTemplate& stage) {
    if (stage.frontLockStageId != 0 && !isFinished(player, stage.frontLockStageId)) return false;
    // The two lists of a chapter run in parallel: the elite stage at place i waits for the general
    // stage at place i, so they must be kept in step. A stage in no elite list falls through and
    // is open.
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance())
        for (size_t i = 0; i < chapter->eliteStageChapter.size(); ++i)
            if (chapter->eliteStageChapter[i].stageTmplId == int(stage.tmplId))
                return isFinished(player, chapter->generalStageTmplIds[i]);
    return true;
}

// Adds a record of zeros on first use. The reference points into the "stages" array, which may
// move when another record is added, so don't hold it across a call for a different stage.
Json& stageRecord(Player& player, uint32_t stageId) {
    if (Json* known = player.seek("stages", "stageId", stageId)) return *known;
    player.data["stages"].push_back({{"stageId", stageId},
                                     {"star", 0},
                                     {"todayTimes", 0},
                                     {"totalTimes", 0},
                                     {"costCount", 0},
                                     {"costCountDate", 0}});
    return player.data["stages"].back();
}

// A stage whose resource type has no row among the currencies costs energy.
const char* currencyOf(const StageTemplate& stage) {
    const auto* money = getTemplate<MoneyTemplate>(stage.consumeResourceType);
    return money ? money->typeName.c_str() : "energy";
}

void checkEntry(Player& player, const StageTemplate& stage) {
    if (!isOpen(player, stage)) throw Refused{Refused::stageClosed};
    if (player.level() < stage.minLevel) throw Refused{Refused::levelTooLow};
    // The player must be able to afford a win, but nothing is taken yet; endStage does that.
    if (player.money(currencyOf(stage)) < stage.consumeResourceAmount) throw Refused{Refused::notEnoughEnergy};
    const Json& record = stageRecord(player, stage.tmplId);
    // A negative count means no daily limit. With a count of 3, entry is refused once todayTimes
    // has reached 3.
    if (stage.count >= 0 && record["todayTimes"] >= stage.count) throw Refused{Refused::stageClosed};
}

// The boxes are kept apart because the game shows them separately; allItems merges them for the
// handing out.
struct Loot {
    int coins = 0;  // that monsters drop; more fall at the end
    Drops finish, first, high;
    Json drops = Json::array();  // what each kind of monster carries
};

Loot drawLoot(Player& player, const StageTemplate& stage) {
    Loot loot;
    const int64_t played = stageRecord(player, stage.tmplId)["totalTimes"];
    loot.coins = randomBetween(stage.minAllCopyNum, stage.maxAllCopyNum);
    draw(stage.finishChestTmplId, loot.finish);
    if (played == 0) draw(stage.firstRewardTmplId, loot.first);
    // The battle about to begin is counted in. With a counter of 5, the high reward is drawn when
    // 4, 9 or 14 battles have been won. A loss leaves the count alone, so the next try has the
    // same chance.
    if (stage.highRewardCounter > 0 && (played + 1) % stage.highRewardCounter == 0)
        draw(stage.highRewardDropTmplId, loot.high);
    for (const auto& carried : stage.dropDeclarations) {
        if (carried.numLimit == 0) continue;
        Json bundles = Json::array();
        // Each of the numLimit monsters gets a draw of its own, so bundles of the same kind can
        // differ.
        for (int i = 0; i < carried.numLimit; ++i) {
            Drops drops;
            draw(carried.dropTmplId, drops);
            bundles.push_back(toList(drops));
        }
        loot.drops.push_back({{"monsterId", carried.monsterId}, {"reward", bundles}});
    }
    return loot;
}

// Adds up equal items from the three boxes and the monsters' bundles, so win gives each item once
// with its total count.
Json allItems(const Loot& loot) {
    Drops all;
    for (const auto* box : {&loot.finish, &loot.first, &loot.high})
        for (const auto& [item, count] : *box) all[item] += count;
    for (const Json& monster : loot.drops)
        for (const Json& bundle : monster["reward"])
            for (const Json& drop : bundle) all[drop["itemId"]] += drop["count"].get<int>();
    return toList(all);
}

Json limitKills(const StageTemplate& stage) {
    Json list = Json::array();
    for (const LimitKill& kill : stage.limitKill)
        list.push_back({{"monsterId", kill.monsterId}, {"count", kill.count}, {"second", kill.second}});
    return list;
}

Json startStage(Player& player, const Json& ask) {
    const StageTemplate& stage = getStage(ask);
    checkEntry(player, stage);
    const Loot loot = drawLoot(player, stage);
    // Loot is settled here, so the later report has no say in these items. Starting again replaces
    // the battle, together with any reply kept from the one before.
    player.hidden["battle"] = {{"stageId", stage.tmplId}, {"coins", loot.coins}, {"items", allItems(loot)}};
    return {{"stageId", stage.tmplId},
            {"actId", ask.value("actId", 0)},
            {"power", player.currentAvatar()["power"]},
            {"stageLevel", stage.stageLevel},
            {"monsterDictLevel", stage.monsterDictLevel},
            {"reward",
             {{"goldCopy", loot.coins},
              {"drop", loot.drops},
              {"finish", toList(loot.finish)},
              {"high", toList(loot.high)},
              {"first", toList(loot.first)}}},
            {"limitKill", limitKills(stage)},
            {"monsterList", Json::array()}};
}

// Of those the player has beaten in time.
Json earnedLimitItems(const StageTemplate& stage, const Json& beaten) {
    Json items = Json::array();
    for (const LimitKill& kill : stage.limitKill) {
        // Kills without an item, and those that the report does not name, earn nothing.
        if (!kill.itemId || std::ranges::find(beaten, Json(kill.monsterId)) == beaten.end()) continue;
        items.push_back({{"itemId", kill.itemId}, {"count", 1}});
    }
    return items;
}

Json win(Player& player, const StageTemplate& stage, const Json& battle, const Json& ask) {
    Json& record = stageRecord(player, stage.tmplId);
    // The best result stays: a record of 2 and a report of 1 leave 2, while a reported 5 counts as
    // 3.
    record["star"] = std::max(record["star"].get<int>(), std::clamp(ask["star"].get<int>(), 0, 3));
    record["todayTimes"] = record["todayTimes"].get<int>() + 1;
    record["totalTimes"] = record["totalTimes"].get<int64_t>() + 1;

    Json items = Json::array();
    const Json limitItems = earnedLimitItems(stage, ask.value("limit", Json::array()));
    for (const Json& list : {battle["items"], limitItems})
        for (const Json& item : list) items.push_back(player.addItem(item["itemId"], item["count"]));
    // The coins that fall at the end join those of the monsters before the rate applies: 20 and 10
    // coins at 50 gold each make 1500.
    int64_t gold = (battle["coins"].get<int64_t>() + stage.finishGoldCopy) * stage.goldNumByOneCopy;
    for (const StageReward& reward : stage.rewardTable)
        if (reward.resourceType == int(getMoneyTmplIdByTypeName("gold")))
            gold += getCommonDictValue(reward.resourceAmountDictId, stage.stageLevel);
    player.earn("gold", gold);
    // Account experience follows the full cost of a win, even if endStage could take less than
    // that from the player.
    const int accountExp = stage.consumeResourceAmount * getTemplate<AccountTemplate>(1)->expEnergyRate;
    player.addFighterExp(stage.rewardAllExp);
    player.addAccountExp(accountExp);

    Json powers = Json::object();
    // Worked out after the experience was added, so that the powers in the answer take it into
    // account.
    for (Json* fighter : player.fighters()) powers[(*fighter)["gId"].get<std::string>()] = player.updatePower(*fighter);
    return {{"todayTimes", record["todayTimes"]},
            {"accountExp", accountExp},
            {"exp", stage.rewardAllExp},
            {"finance", Json::array({{{"type", getMoneyTmplIdByTypeName("gold")}, {"value", gold}}})},
            {"items", items},
            {"limitItems", limitItems},
            {"powerList", powers}};
}

// A repeated report, after an answer that got lost, is answered as the first time and changes nothing.
Json endStage(Player& player, const Json& ask) {
    const StageTemplate& stage = getStage(ask);
    // This is a copy, which is why the reply is later written to player.hidden itself. Without a
    // battle the stage id falls back to 0 and the report is refused.
    const Json battle = player.hidden.value("battle", Json::object());
    if (battle.value("stageId", 0u) != stage.tmplId) throw Refused{Refused::stageClosed};
    if (battle.contains("reply")) return battle["reply"];

    const bool isWin = ask["isWin"];
    const int cost = isWin ? stage.consumeResourceAmount : stage.failConsumeResourceAmount;
    // The player may have spent some of the currency since the start. Then the rest is taken
    // instead of a refusal: a cost of 6 with 4 left takes 4.
    player.pay(currencyOf(stage), std::min<int64_t>(cost, player.money(currencyOf(stage))));
    Json reply = {{"stageId", stage.tmplId}, {"isWin", isWin}, {"star", ask["star"]}, {"createTime", now()}};
    if (isWin) reply.update(win(player, stage, battle, ask));
    player.hidden["battle"]["reply"] = reply;
    return reply;
}

// Gems buy a whole day's battles anew.
Json buyStageCount(Player& player, const Json& ask) {
    const StageTemplate& stage = getStage(ask);
    // A stage without a daily limit has nothing to buy.
    if (!isOpen(player, stage) || stage.count < 0) throw Refused{Refused::stageClosed};
    Json& record = stageRecord(player, stage.tmplId);
    const int bought = record["costCount"];
    // The number of this purchase picks the price: after 2 purchases, the dictionary's value for 3
    // names the goods whose moneyValue is charged. Where no such goods exist, buying ends.
    const auto* goods = getTemplate<GoodsTemplate>(
        getCommonDictValue(ServerConfigTemplate::getInstance()->costStageCountDictId, bought + 1));
    if (!goods) throw Refused{Refused::stageClosed};
    player.pay("superMoney", goods->moneyValue);
    record["costCount"] = bought + 1;
    record["costCountDate"] = now();
    record["todayTimes"] = 0;
    return {{"stageId", stage.tmplId}, {"costCount", bought + 1}, {"superMoney", player.money("superMoney")}};
}

Json heartBeat(Player&, const Json&) { return Json::object(); }

}  // namespace

Operations stageOperations() {
    return {
        {204, startStage},
        {210, endStage},
        {248, buyStageCount},
        {12345, heartBeat},
    };
}
