#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// A stage that may be drawn.
struct StageWeight {
    int stageId = 0;
    int weight = 0;
    int bossRewardId = 0;
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
};

// One difficulty of an adventure: what a run costs, gives and meets.
struct AdventureDifficultyTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string description;
    uint16_t type = 0;  // without effect
    uint16_t level = 0;
    uint16_t stageLevel = 0;
    uint16_t itemLevel = 0;  // without effect
    unsigned monsterRewardId = 0;
    unsigned monsterEnergy = 0;
    unsigned bossEnergy = 0;
    unsigned monsterExp = 0;
    unsigned bossExp = 0;
    unsigned randomMonsterId = 0;
    unsigned randomItemId = 0;
    unsigned randomRate = 0;
    float difficultRatio = 1;  // of the monsters' health and damage
    std::vector<StageWeight> monsterStageList;
    std::vector<StageWeight> bossStageList;
};

struct AdventureDrop {
    unsigned tmplId = 0;
    unsigned count = 0;  // without effect
    bool isSpecial = false;
};

// A journey on which the hero is sent.
struct AdventureTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string description;
    std::string icon;
    uint16_t level = 0;
    uint16_t avatarLevel = 0;  // level unless the file says otherwise
    std::vector<unsigned> difficultyList;
    std::vector<AdventureDrop> dropTableList;
};

struct RankRewardTime {
    int week = 0;  // without effect
    int hour = 0;  // without effect
};

struct ClimbReward {
    int min = 0;       // without effect
    int max = 0;       // without effect
    int rewardId = 0;  // without effect
    int mailId = 0;    // without effect
    std::string icon;  // without effect
};

// The rules of the tower.
struct ClimbTowerTemplate {
    int tmplId = 0;
    std::string name;
    std::string description;
    int resetEveryDayTime = 0;                       // hour
    std::vector<RankRewardTime> rankRewardTimeList;  // without effect
    std::vector<ClimbReward> rankRewardList;         // without effect
    int partnerLifeCount = 0;
    int bigRewardId = 0;
    int bigRewardRate = 0;
    int bigRewardLine = 0;
    int scoreBase = 0;
    int scoreConst = 0;
    float scoreRevivePartner = 0;
    int climbTraderId = 0;
    int battleTime = 0;
};

// A floor of the tower.
struct ClimbStage {
    int stageId = 0;
    int stageLevel = 0;
    int monsterDictLevel = 0;
    int rewardId = 0;
    int firstRewardId = 0;
    bool isBoss = false;
    float difficultRatio = 1;
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
};

// The floors of the tower, from the ground up.
struct ClimbStageTemplate {
    int tmplId = 0;
    int level = 0;
    std::vector<ClimbStage> stageList;
};

}  // namespace qd

void LoadAllAdventureTemplates();
void LoadAllClimbTowerTemplates();
