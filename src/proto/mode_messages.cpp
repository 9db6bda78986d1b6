#include "proto/mode_messages.h"

#include "proto/record_readers.h"

namespace qd {

// --- The tower ---

namespace {

void readFloor(In in, ClimbState& tower) { in.REQUIRED(tower.curLevel, tower.isCross); }

void readRound(In in, ClimbState& tower) { in.REQUIRED(tower.stageTmplId, tower.resetCount); }

void readStanding(In in, ClimbState& tower) {
    readFloor(in, tower);
    in.REQUIRED(tower.curScore, tower.maxScore);
    for (auto [fighter, hp] : in.members("hp")) tower.hpMap[GameObject::getObjectId(fighter)] = hp.num<int>();
}

void readScoreProcess(In in, StageEndReward& reward) {
    in.REQUIRED(reward.layerScore);
    reward.time = static_cast<int>(std::clamp(in.at("time").real(), 0.0, 1e9));
    in.REQUIRED(reward.timeScore, reward.reviveCount, reward.reviveScore, reward.buffScore, reward.allScore);
}

}  // namespace

void MessageStartClimb::write(Body& body) const {
    body.id("avatarId", avatarId);
    body.FIELDS(hp);
}

void MessageStartClimb::read(In in) {
    in.REQUIRED(stageId, monsterDictLevel, stageLevel);
    in.OPTIONAL(power);
}

void MessageEndClimb::write(Body& body) const {
    body.FIELDS(localCount);
    body.id("avatarId", avatarId);
    body.FIELDS(hp, reviveCount, isWin);
    if (fightTime) body.put("fightTime", fightTime);
}

void MessageEndClimb::read(In in) {
    lacksAnswer = !in.at("climbTower").isObject();
    in.flagOrFalse("isWin", isWin);
    readStanding(in.at("climbTower"), tower);
    if (int told = 0; in.optional("rank", told)) rank = told;
    const In given = in.at("reward");
    reward.items = readItems(given.at("item"));
    addFinances(given.at("finance"), reward.finances);
    for (In bonus : given.items("financeBuff"))
        reward.financeBuffs[bonus.at("type").num<int>()] += bonus.at("value").num<int>();
    if (!in.at("scoreProcess").isObject()) return;
    readScoreProcess(in.at("scoreProcess"), reward);
    reward.score = tower.curScore;
}

void MessageGetClimbInfo::read(In in) {
    lacksAnswer = !in.at("climbTower").isObject();
    readRound(in.at("climbTower"), tower);
    readStanding(in.at("climbTower"), tower);
    in.REQUIRED(rank);
}

void MessageClimbReceiveReward::read(In in) {
    lacksAnswer = !in.at("climbTower").isObject();
    items = readItems(in.at("reward").at("item"));
    addFinances(in.at("reward").at("finance"), finances);
    readFloor(in.at("climbTower"), tower);
}

void MessageResetClimb::read(In in) {
    lacksAnswer = !in.at("climbTower").isObject();
    readRound(in.at("climbTower"), tower);
}

// --- The trials ---

namespace {

ElementInfo readGroup(In in) {
    ElementInfo group;
    in.REQUIRED(group.stageGroupId, group.count);
    for (auto [stage, star] : in.members("stageStar")) group.stageStar[leadingInt(stage)] = star.num<uint32_t>();
    for (auto [stage, marks] : in.members("starMarks")) group.starMarks[leadingInt(stage)] = marks.num<uint32_t>();
    return group;
}

// Of an item listed twice the first count stays.
ItemCounts readDropCounts(In list) {
    ItemCounts counts;
    for (In entry : list.items()) {
        if (const auto item = entry.at("itemId").num<uint32_t>())
            counts.emplace(item, entry.at("count").num<uint32_t>());
    }
    return counts;
}

SweepStageReward readTrialPass(In in) {
    constexpr uint32_t gold = 1;
    Finances finances;
    addFinances(in.at("finance"), finances);
    SweepStageReward pass{.gold = static_cast<int64_t>(finances[gold]), .items = readItems(in.at("item"))};
    in.required("accountExp", pass.exp);
    return pass;
}

}  // namespace

void MessageGetElementInstance::read(In in) {
    for (In entry : in.items("elementExercise")) {
        const ElementInfo group = readGroup(entry);
        elementExercise[group.stageGroupId] = group;
    }
}

void MessageStartElementInstance::write(Body& body) const { body.FIELDS(stageGroupId, index, avatarId); }

void MessageStartElementInstance::read(In in) {
    in.REQUIRED(stageId, monsterDictLevel, stageLevel);
    in.OPTIONAL(power);
    in.optional<uint32_t>("stageGroupId", stageGroupId);
    items = readDropCounts(in.at("items"));
    in.optional<uint32_t>("randomMonsterTmplId", randomMonsterTmplId);
    for (In monster : in.items("monsterList")) {
        monsterList.push_back(
            {monster.at("monsterId").num<uint32_t>(), int(monsterList.size()), readDropCounts(monster.at("itemList"))});
    }
}

void MessageEndElementInstance::write(Body& body) const {
    body.FIELDS(localCount, isWin, star);
    if (starMarks) body.put("starMarks", starMarks);
    body.list("monsterList", monsterList);
}

void MessageEndElementInstance::read(In in) {
    in.flagOrFalse("isWin", isWin);
    reward.items = readItems(in.at("reward").at("item"));
    addFinances(in.at("reward").at("finance"), reward.finances);
    in.OPTIONAL(reward.accountExp, reward.exp);
    for (auto [fighter, power] : in.members("powerList"))
        powerList[GameObject::getObjectId(fighter)] = power.num<int>();
    const In group = in.at("stageGroup");
    if (!group.isObject()) return;
    group.REQUIRED(stageGroupId, count);
    group.OPTIONAL(starMarks);
    for (auto [stage, stars] : group.members("stageStar")) {
        reward.stageId = stageId = leadingInt(stage);
        reward.star = star = stars.num<uint32_t>();
        break;
    }
}

void MessageSweepElementInstance::write(Body& body) const { body.FIELDS(stageGroupId, index, count, isCost); }

void MessageSweepElementInstance::read(In in) {
    lacksAnswer = !in.at("stageGroup").isObject();
    in.optionalBalance("superMoney", superMoney);
    consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
    for (In pass : in.items("reward")) rewards.push_back(readTrialPass(pass));
    rewards.push_back({.isExtra = true, .items = readItems(in.at("extraReward"))});
    in.at("stageGroup").required("stageGroupId", stageGroupId);
    in.at("stageGroup").required("count", count);
}

}  // namespace qd
