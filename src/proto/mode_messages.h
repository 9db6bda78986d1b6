// The tower and the trials.
#pragma once

#include <map>
#include <optional>

#include "proto/message.h"
#include "proto/records.h"
#include "world/instance/GameInstance.h"

namespace qd {

// Where the player stands in the tower. A reply tells those of it that have changed.
struct ClimbState {
    int stageTmplId = 0;  // the list of floors
    int curLevel = 0;     // the floor, from 0; -1 when none is left
    int isCross = 0;      // it is won, and its box still shut
    int curScore = 0;
    int maxScore = 0;
    int resetCount = 0;
    std::map<Id, int> hpMap;  // in ten-thousandths
};

struct MessageStartClimb : Message<MessageStartClimb, 259> {
    Id avatarId = 0;
    uint32_t hp = 0;
    int power = 0;
    int stageId = 0;
    int stageLevel = 0;
    int monsterDictLevel = 0;

    void write(Body& body) const;
    void read(In in);
};

struct MessageEndClimb : Message<MessageEndClimb, 260> {
    Id avatarId = 0;
    uint32_t hp = 0;
    uint32_t reviveCount = 0;
    uint32_t localCount = 0;
    uint32_t fightTime = 0;  // ms on the floor's clock
    bool isWin = false;
    ClimbState tower;
    std::optional<int> rank;
    StageEndReward reward;

    void write(Body& body) const;
    void read(In in);
};

struct MessageGetClimbInfo : Message<MessageGetClimbInfo, 261> {
    ClimbState tower;
    int rank = 0;

    void read(In in);
};

struct MessageClimbReceiveReward : Message<MessageClimbReceiveReward, 262> {
    std::vector<ItemTmp> items;
    Finances finances;
    ClimbState tower;

    void read(In in);
};

struct MessageResetClimb : Message<MessageResetClimb, 263> {
    ClimbState tower;

    void read(In in);
};

// How far the player has come in the trials of one element.
struct ElementInfo {
    uint32_t stageGroupId = 0;
    int count = 0;                           // tries left today
    std::map<uint32_t, uint32_t> stageStar;  // by stage
    std::map<uint32_t, uint32_t> starMarks;  // what those are for, as in BattleEntranceData
};

struct MessageGetElementInstance : Message<MessageGetElementInstance, 270> {
    std::map<uint32_t, ElementInfo> elementExercise;  // those that are open today

    void read(In in);
};

struct MessageStartElementInstance : Message<MessageStartElementInstance, 271> {
    Id avatarId = 0;
    uint32_t stageGroupId = 0;
    uint32_t index = 0;
    int power = 0;
    int stageId = 0;
    int stageLevel = 0;
    int monsterDictLevel = 0;
    ItemCounts items;
    uint32_t randomMonsterTmplId = 0;
    std::vector<FleeMonster> monsterList;

    void write(Body& body) const;
    void read(In in);
};

struct MessageEndElementInstance : Message<MessageEndElementInstance, 272> {
    bool isWin = false;
    uint32_t star = 0;
    uint32_t starMarks = 0;
    uint32_t localCount = 0;
    std::vector<int> monsterList;
    uint32_t stageGroupId = 0;
    uint32_t stageId = 0;
    int count = 0;
    StageEndReward reward;
    std::map<Id, int> powerList;

    void write(Body& body) const;
    void read(In in);
};

struct MessageSweepElementInstance : Message<MessageSweepElementInstance, 273> {
    uint32_t stageGroupId = 0;
    uint32_t index = 0;
    uint32_t count = 0;  // asked: passes; told: tries left
    bool isCost = false;
    std::vector<SweepStageReward> rewards;  // the last is the extra one
    Balance superMoney;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;  // of the passes

    void write(Body& body) const;
    void read(In in);
};

}  // namespace qd
