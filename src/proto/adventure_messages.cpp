/*
 * Turns replies about adventures into plain values and writes the fields of their requests. The
 * list of open adventures and the opening of one share readAdventure; the start of a stage battle
 * goes through readBattle, which also serves the boss battle and takes its monster list from
 * readFleeMonster. The end of a battle is read apart, with its rewards and the power of the
 * fighters. Lists are appended to, so a message should be read once, while its lists are still
 * empty.
 */
#include "proto/adventure_messages.h"

#include "proto/record_readers.h"

namespace qd {

namespace {

// Leaves updateTime at 0: the list fills it in from the same entry, while the reply to an opening
// keeps it in the message itself. A stage told twice keeps its first clear flag, since emplace
// does not overwrite.
AdventureInfo readAdventure(In in) {
    AdventureInfo info;
    in.REQUIRED(info.adventureId, info.difficultyId, info.bossStageId);
    for (const In stage : in.items("monsterStageList"))
        info.monsterStages.emplace(stage.at("stageId").num<uint32_t>(), stage.at("clear").yes());
    return info;
}

FleeMonster readFleeMonster(In in) {
    FleeMonster monster;
    in.optional<uint32_t>("monsterId", monster.tmplId);
    for (const In item : in.items("itemList")) {
        uint32_t itemId = 0;
        uint16_t count = 0;
        item.optional<uint32_t>("itemId", itemId);
        item.OPTIONAL(count);
        // Entries of one item add up: counts of 2 and 3 for the same itemId give 5.
        monster.drops[itemId] += count;
    }
    return monster;
}

}  // namespace

void MessageGetAdventureInfo::read(In in) {
    for (const In entry : in.items("list")) {
        list.push_back(readAdventure(entry));
        list.back().updateTime = entry.at("updateTime").num<uint32_t>();
    }
}

void MessageOpenAdventure::write(Body& body) const { body.FIELDS(info.adventureId, info.difficultyId); }

void MessageOpenAdventure::read(In in) {
    lacksAnswer = !in.at("bossStageId");
    // Replaces the whole info, the ids that write sends included, so the reply has to name them
    // again.
    info = readAdventure(in);
    in.REQUIRED(type, count, updateTime);
}

void AdventureBattle::readBattle(In in) {
    in.REQUIRED(adventureId);
    in.OPTIONAL(power);
    for (const In item : in.at("reward").items("item"))
        rewardItemCounts.emplace(item.at("itemId").num<uint32_t>(), item.at("count").num<uint32_t>());
    in.OPTIONAL(stageLevel, monsterDictLevel);
    for (const In goal : in.items("limitKill")) {
        LimitKill& kill = limitKill.emplace_back();
        goal.optional<uint32_t>("monsterId", kill.monsterId);
        goal.optional<uint32_t>("count", kill.count);
        goal.optional<uint32_t>("second", kill.second);
    }
    // Without a random object the monster id stays 0 and its rewards stay empty.
    if (const In random = in.at("random"); random.isObject()) {
        random.required("monsterId", randomMonsterId);
        for (const In item : random.items("reward"))
            randomRewards.push_back({item.at("itemId").num<uint32_t>(), item.at("count").num<uint16_t>()});
    }
    for (const In monster : in.items("monsterList")) monsterList.push_back(readFleeMonster(monster));
}

void MessageMonsterAdventure::write(Body& body) const { body.FIELDS(adventureId, stageId, avatarId); }

void MessageMonsterAdventure::read(In in) {
    in.REQUIRED(stageId);
    readBattle(in);
}

void MessageBossAdventure::write(Body& body) const { body.FIELDS(adventureId, avatarId); }

void MessageAdventureEnd::write(Body& body) const {
    body.FIELDS(localCount, adventureId);
    body.list("limit", limit);
    body.list("monsterList", monsterList);
}

void MessageAdventureEnd::read(In in) {
    in.REQUIRED(adventureId);
    reward.items = readItems(in.at("item"));
    reward.limitItems = readItemCounts(in.at("limit"));
    reward.randomItems = readItemCounts(in.at("randomItems"));
    for (const In money : in.items("finance"))
        reward.finances.emplace(money.at("type").num<uint32_t>(), money.at("value").num<uint32_t>());
    in.OPTIONAL(reward.accountExp, reward.exp);
    // The name of each member stands for a fighter and is turned into the Id that serves as key.
    for (const auto& [fighter, power] : in.members("powerList"))
        powerList[GameObject::getObjectId(fighter)] = power.num<int>();
}

}  // namespace qd
