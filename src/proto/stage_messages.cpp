#include "proto/stage_messages.h"

#include "proto/record_readers.h"

namespace qd {
namespace {

ItemCounts readDrops(In list) {
    ItemCounts drops;
    for (const In in : list.items()) {
        uint32_t item = 0, count = 0;
        in.get<uint32_t>("itemId", item);
        in.get<uint32_t>("count", count);
        if (item) drops.try_emplace(item, count);
    }
    return drops;
}

std::vector<ItemCounts> readDropGroups(In list) {
    std::vector<ItemCounts> groups;
    for (const In group : list.items())
        if (group.isArray()) groups.push_back(readDrops(group));
    return groups;
}

}  // namespace

std::string MessageGameInstance::toJsonString() const {
    Body body;
    body.head(*this);
    body.put("stageId", stageId);
    body.id("dest", destId);
    body.id("avatarId", avatarId);
    if (actId) body.put("actId", actId);
    if (actType != -1) body.obj("context", [&] { body.put("actType", actType); });
    return body.text();
}

void MessageGameInstance::read(In in) {
    lacksAnswer = !in.get<uint32_t>("stageId", stageId);
    in.get<uint32_t>("actId", actId);
    in.text("promiseId", passportId);
    in.get<uint32_t>("totalTimes", totalTimes);
    in.get("power", power);
    in.at("context").get("actType", actType);
    const In reward = in.at("reward");
    reward.get<uint32_t>("goldCopy", goldCopy);
    for (const In drop : reward.items("drop"))
        dropItems.try_emplace(drop.at("monsterId").num<uint32_t>(), readDropGroups(drop.at("reward")));
    finishBoxItems = readDrops(reward.at("finish"));
    highBoxItems = readDrops(reward.at("high"));
    firstBoxItems = readDrops(reward.at("first"));
    in.get("stageLevel", stageLevel);
    in.get("monsterDictLevel", monsterDictLevel);
    for (const In goal : in.items("limitKill")) {
        LimitKill& kill = limitKills.emplace_back();
        goal.raw("monsterId", kill.monsterId);
        goal.raw("count", kill.count);
        goal.raw("second", kill.second);
    }
    in.get<uint32_t>("randomMonsterTmplId", randomMonsterTmplId);
    for (const In entry : in.items("monsterList")) {
        FleeMonster& monster = fleeMonsters.emplace_back();
        entry.raw("monsterId", monster.tmplId);
        for (const In item : entry.items("itemList"))
            monster.drops[item.at("itemId").num<uint32_t>()] += item.at("count").num<uint16_t>();
    }
}

std::string MessageGameInstanceEnd::toJsonString() const {
    Body body;
    body.head(*this);
    body.put("stageId", uint32_t(reward.stageId));
    body.id("avatarId", avatarId);
    body.put("isWin", isWin);
    body.put("cancel", cancel);
    body.put("star", uint32_t(reward.star));
    body.put("localCount", localCount);
    body.id("dest", destId);
    if (actId) body.put("actId", actId);
    if (attacked != -1) body.put("attacked ", attacked);  // the blank belongs to the key
    if (combo != -1) body.put("combo", combo);
    if (score != -1) body.put("score", score);
    body.list("limit", limitMonsterIds);
    body.ids("partnerId", partnerIds);
    body.put("wishItemId", wishItemId);
    body.list("monsterList", killedFleeMonsters);
    return body.text();
}

void MessageGameInstanceEnd::read(In in) {
    const bool namesStage = in.get<uint32_t>("stageId", reward.stageId);
    in.get("totalTimes", totalTimes);
    in.get<uint32_t>("actId", actId);
    in.get<uint32_t>("todayTimes", todayTimes);
    in.get<uint64_t>("createTime", createTime);
    in.flag("isWin", isWin);
    lacksAnswer = !namesStage && !isWin;
    in.get<uint32_t>("level", level);
    in.get<uint64_t>("accountExp", reward.accountExp);
    in.get("score", reward.score);
    addFinances(in.at("finance"), reward.finances);
    in.get<uint32_t>("exp", reward.exp);
    in.get<uint32_t>("star", reward.star);
    readRewardList(in.at("items"), rewardData);
    reward.limitItems = readItemCounts(in.at("limitItems"));
    for (const auto& [name, power] : in.members("powerList"))
        powerList[GameObject::getObjectId(name)] = power.num<int>();
}

void MessageSweepStage::write(Body& body) const {
    body.id("avatarId", avatarId);
    body.put("stageId", stageId);
    body.put("type", type);
    body.put("isCost", isCost);
    body.put("wishItemId", wishItemId);
}

void MessageSweepStage::read(In in) {
    in.get<uint32_t>("stageId", stageId);
    in.get<uint32_t>("traderId", traderId);
    superMoney.isTold = in.get<int64_t>("superMoney", superMoney.amount);
    in.get<uint64_t>("stack", stack);
    for (const In pass : in.items("rewardList")) {
        SweepStageReward& reward = rewards.emplace_back();
        pass.get("exp", reward.exp);
        pass.get<int64_t>("gold", reward.gold);
        reward.items = readItems(pass.at("itemReward"));
    }
    if (auto extra = readItems(in.at("extraReward")); !extra.empty())
        rewards.push_back({.isExtra = true, .items = std::move(extra)});
    rewardItems = readItems(in.at("rewardDataList"));
    consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
}

}  // namespace qd
