// One battle: its start, its end, and its settling without a fight.
#pragma once
#include <map>

#include "proto/message.h"
#include "proto/records.h"
#include "world/instance/GameInstance.h"

namespace qd {

struct MessageGameInstance : Message<MessageGameInstance, 204, GameWorld> {
    Id destId = 0;  // the account
    uint32_t stageId = 0;
    uint32_t actId = 0;  // the activity, if any
    int power = 0;       // of the player, as the server reckons it
    int actType = -1;
    uint32_t totalTimes = 0;
    uint32_t goldCopy = 0;
    std::map<uint32_t, std::vector<ItemCounts>> dropItems;  // by monster template
    ItemCounts finishBoxItems;
    ItemCounts firstBoxItems;
    ItemCounts highBoxItems;
    int16_t stageLevel = 0;
    int16_t monsterDictLevel = 0;
    std::vector<LimitKill> limitKills;
    Id avatarId = 0;
    uint32_t randomMonsterTmplId = 0;
    std::vector<FleeMonster> fleeMonsters;

    std::string toJsonString() const override;
    void read(In in);
};

struct MessageGameInstanceEnd : Message<MessageGameInstanceEnd, 210, GameWorld> {
    Id destId = 0;  // the account
    Id avatarId = 0;
    bool isWin = false;
    uint32_t actId = 0;
    int totalTimes = 0;
    int attacked = 0;  // this, the next and the score are not sent when they are -1
    int combo = 0;
    int score = -1;
    uint32_t level = 0;
    uint32_t todayTimes = 0;
    uint64_t createTime = 0;
    uint32_t localCount = 0;  // heartbeats heard during the battle
    uint32_t fightTime = 0;   // ms, without pauses
    bool cancel = false;      // the player left it
    std::vector<uint32_t> limitMonsterIds;
    StageEndReward reward;
    std::vector<Id> partnerIds;
    std::map<Id, int> powerList;
    RewardData rewardData;
    uint32_t wishItemId = 0;
    std::vector<int> killedFleeMonsters;

    std::string toJsonString() const override;
    void read(In in);
};

struct MessageSweepStage : Message<MessageSweepStage, 255, GameWorld> {
    uint32_t stageId = 0;
    uint32_t traderId = 0;  // a shop that opens by it
    uint32_t sweepCount = 0;
    uint32_t type = 1;  // 2: again and again
    bool isCost = false;
    Id avatarId = 0;
    Balance superMoney;
    uint64_t stack = 0;  // of the sweep ticket
    std::vector<SweepStageReward> rewards;
    std::vector<ItemTmp> rewardItems;
    uint32_t wishItemId = 0;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;
    // Noted when the reply is booked, for the screen that shows it.
    uint64_t energyBefore = 0;
    uint64_t energyAfter = 0;
    int accountLevelBefore = 0;

    void write(Body& body) const;
    void read(In in);
};

}  // namespace qd
