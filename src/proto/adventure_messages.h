// Adventures, and counters by type.
#pragma once

#include <map>

#include "proto/message.h"
#include "proto/records.h"
#include "world/instance/GameInstance.h"

namespace qd {

// An adventure that was opened: some stages, and then its boss.
struct AdventureInfo {
    uint64_t updateTime = 0;
    uint32_t adventureId = 0;
    uint32_t difficultyId = 0;
    uint32_t bossStageId = 0;                // 0: beaten, or given up
    std::map<uint32_t, bool> monsterStages;  // whether each is cleared
};

struct MessageGetAdventureInfo : Message<MessageGetAdventureInfo, 224> {
    std::vector<AdventureInfo> list;

    void read(In in);
};

struct MessageOpenAdventure : Message<MessageOpenAdventure, 232> {
    AdventureInfo info;
    int type = 0;  // of the counter that went up
    int count = 0;
    int64_t updateTime = 0;

    void write(Body& body) const;
    void read(In in);
};

struct MessageCloseAdventure : Message<MessageCloseAdventure, 233> {
    uint32_t adventureId = 0;

    void write(Body& body) const { body.FIELDS(adventureId); }
    void read(In in) { in.REQUIRED(adventureId); }
};

struct MessageGetTypeCount : Message<MessageGetTypeCount, 306> {
    int type = 0;
    int count = 0;
    int64_t updateTime = 0;

    void write(Body& body) const { body.FIELDS(type); }
    void read(In in) { in.REQUIRED(type, count, updateTime); }
};

// What the start of any battle of an adventure tells.
struct AdventureBattle {
    uint32_t adventureId = 0;
    uint32_t randomMonsterId = 0;
    std::vector<RewardItemInfo> randomRewards;
    ItemCounts rewardItemCounts;
    int power = 0;
    uint16_t stageLevel = 0;
    uint16_t monsterDictLevel = 0;
    std::vector<LimitKill> limitKill;
    std::vector<FleeMonster> monsterList;

    void readBattle(In in);
};

struct MessageMonsterAdventure : Message<MessageMonsterAdventure, 230>, AdventureBattle {
    Id avatarId = 0;
    uint32_t stageId = 0;

    void write(Body& body) const;
    void read(In in);
};

struct MessageBossAdventure : Message<MessageBossAdventure, 231>, AdventureBattle {
    Id avatarId = 0;

    void write(Body& body) const;
    void read(In in) { readBattle(in); }
};

struct MessageAdventureEnd : Message<MessageAdventureEnd, 234> {
    uint32_t adventureId = 0;
    uint32_t localCount = 0;  // heartbeats heard during the battle
    std::vector<uint32_t> limit;
    std::vector<int> monsterList;
    StageEndReward reward;
    std::map<Id, int> powerList;

    void write(Body& body) const;
    void read(In in);
};

}  // namespace qd
