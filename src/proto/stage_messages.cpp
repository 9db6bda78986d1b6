/*
 * Builds the request bodies for starting, ending and sweeping a stage, and fills the same message
 * objects from the replies. The start and the end compose their whole text in toJsonString, head
 * first, and leave out keys whose value means nothing to tell; the sweep only supplies its own
 * keys through write. The read methods append to lists and merge into maps without clearing them,
 * so one object should take one reply.
 */
#include "proto/stage_messages.h"

#include "proto/record_readers.h"

namespace qd {
namespace {

// An entry without an item id, or with id 0, is skipped. try_emplace keeps the first count of a
// repeated item: entries of 2 and then 5 for item 7 leave 2.
ItemCounts readDrops(In list) {
    ItemCounts drops;
    for (const In in : list.items()) {
        uint32_t item = 0, count = 0;
        in.optional<uint32_t>("itemId", item);
        in.optional<uint32_t>("count", count);
        if (item) drops.try_emplace(item, count);
    }
    return drops;
}

std::vector<ItemCounts> readDropGroups(In list) {
    std::vector<ItemCounts> groups;
    // A group that is not an array is dropped rather than kept as an empty one, so the groups
    // behind it move up by one place.
    for (const In group : list.items())
        if (group.isArray()) groups.push_back(readDrops(group));
    return groups;
}

}  // namespace

std::string MessageGameInstance::toJsonString() const {
    Body body;
    body.head(*this);
    body.FIELDS(stageId);
    body.id("dest", destId);
    body.id("avatarId", avatarId);
    if (actId) body.put("actId", actId);
    // The type travels inside a nested context object, and read looks for it in the same place. At
    // -1 the whole object is left out.
    if (actType != -1) body.obj("context", [&] { body.FIELDS(actType); });
    return body.text();
}

void MessageGameInstance::read(In in) {
    // The missing stage id alone marks the reply as no answer; reading still goes on through the
    // other keys.
    lacksAnswer = !in.optional<uint32_t>("stageId", stageId);
    in.optional<uint32_t>("actId", actId);
    in.optionalText("promiseId", passportId);
    in.optional<uint32_t>("totalTimes", totalTimes);
    in.OPTIONAL(power);
    in.at("context").optional("actType", actType);
    const In reward = in.at("reward");
    reward.optional<uint32_t>("goldCopy", goldCopy);
    // If a monster is listed twice, its first drop groups stay.
    for (const In drop : reward.items("drop"))
        dropItems.try_emplace(drop.at("monsterId").num<uint32_t>(), readDropGroups(drop.at("reward")));
    finishBoxItems = readDrops(reward.at("finish"));
    highBoxItems = readDrops(reward.at("high"));
    firstBoxItems = readDrops(reward.at("first"));
    in.OPTIONAL(stageLevel, monsterDictLevel);
    for (const In goal : in.items("limitKill")) {
        LimitKill& kill = limitKills.emplace_back();
        goal.REQUIRED(kill.monsterId, kill.count, kill.second);
    }
    in.optional<uint32_t>("randomMonsterTmplId", randomMonsterTmplId);
    for (const In entry : in.items("monsterList")) {
        FleeMonster& monster = fleeMonsters.emplace_back();
        entry.required("monsterId", monster.tmplId);
        // Counts of a repeated item are summed here, unlike in readDrops: entries of 2 and then 5
        // make 7.
        for (const In item : entry.items("itemList"))
            monster.drops[item.at("itemId").num<uint32_t>()] += item.at("count").num<uint16_t>();
    }
}

std::string MessageGameInstanceEnd::toJsonString() const {
    Body body;
    body.head(*this);
    body.put("stageId", uint32_t(reward.stageId));
    body.id("avatarId", avatarId);
    body.FIELDS(isWin, cancel);
    body.put("star", uint32_t(reward.star));
    if (reward.starMarks) body.put("starMarks", reward.starMarks);
    body.FIELDS(localCount);
    body.id("dest", destId);
    if (actId) body.put("actId", actId);
    // attacked and combo start at 0, so they are sent unless someone sets them to -1; score starts
    // at -1 and is sent only once it is set.
    if (attacked != -1) body.put("attacked ", attacked);  // the blank belongs to the key
    if (combo != -1) body.put("combo", combo);
    if (score != -1) body.put("score", score);
    body.list("limit", limitMonsterIds);
    body.ids("partnerId", partnerIds);
    body.FIELDS(wishItemId);
    body.list("monsterList", killedFleeMonsters);
    if (fightTime) body.put("fightTime", fightTime);
    return body.text();
}

void MessageGameInstanceEnd::read(In in) {
    const bool namesStage = in.optional<uint32_t>("stageId", reward.stageId);
    in.OPTIONAL(totalTimes);
    in.optional<uint32_t>("actId", actId);
    in.optional<uint32_t>("todayTimes", todayTimes);
    in.optional<uint64_t>("createTime", createTime);
    in.flagOrFalse("isWin", isWin);
    // Needs isWin from the line above. A reply without a stage id still counts as an answer if it
    // reports a win.
    lacksAnswer = !namesStage && !isWin;
    in.optional<uint32_t>("level", level);
    in.optional<uint64_t>("accountExp", reward.accountExp);
    in.OPTIONAL(reward.score);
    addFinances(in.at("finance"), reward.finances);
    in.optional<uint32_t>("exp", reward.exp);
    in.optional<uint32_t>("star", reward.star);
    in.OPTIONAL(reward.starMarks);
    readRewardList(in.at("items"), rewardData);
    reward.limitItems = readItemCounts(in.at("limitItems"));
    for (const auto& [name, power] : in.members("powerList"))
        powerList[GameObject::getObjectId(name)] = power.num<int>();
}

void MessageSweepStage::write(Body& body) const {
    body.id("avatarId", avatarId);
    body.FIELDS(stageId, type, isCost, wishItemId);
}

void MessageSweepStage::read(In in) {
    in.optional<uint32_t>("stageId", stageId);
    in.optional<uint32_t>("traderId", traderId);
    // isTold keeps a balance that the reply states apart from one it doesn't mention, which the
    // amount alone could not show.
    superMoney.isTold = in.optional<int64_t>("superMoney", superMoney.amount);
    in.optional<uint64_t>("stack", stack);
    for (const In pass : in.items("rewardList")) {
        SweepStageReward& reward = rewards.emplace_back();
        pass.OPTIONAL(reward.exp);
        pass.optional<int64_t>("gold", reward.gold);
        reward.items = readItems(pass.at("itemReward"));
    }
    // The extra reward goes behind the passes as one more entry, marked isExtra, and only if it
    // holds something. Three passes with an extra reward make four entries, so the size of rewards
    // is not the number of passes.
    if (auto extra = readItems(in.at("extraReward")); !extra.empty())
        rewards.push_back({.isExtra = true, .items = std::move(extra)});
    rewardItems = readItems(in.at("rewardDataList"));
    consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
}

}  // namespace qd
