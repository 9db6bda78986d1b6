#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// A stage that may be drawn.
struct StageWeight {
    int stageId = 0, weight = 0;
    int bossRewardId = 0;
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
};

// One difficulty of an adventure: what a run costs, gives and meets.
struct AdventureDifficultyTemplate {
    unsigned tmplId = 0;
    std::string name, description;
    uint16_t type = 0;
    uint16_t level = 0, stageLevel = 0, itemLevel = 0;
    unsigned monsterRewardId = 0;
    unsigned monsterEnergy = 0, bossEnergy = 0, monsterExp = 0, bossExp = 0, randomMonsterId = 0, randomItemId = 0,
             randomRate = 0;
    float difficultRatio = 1;  // of the monsters' health and damage
    std::vector<StageWeight> monsterStageList, bossStageList;
};

struct AdventureDrop {
    unsigned tmplId = 0, count = 0;
    bool isSpecial = false;
};

// A journey on which the hero is sent.
struct AdventureTemplate {
    unsigned tmplId = 0;
    std::string name, description, icon;
    uint16_t level = 0;
    uint16_t avatarLevel = 0;  // level unless the file says otherwise
    std::vector<unsigned> difficultyList;
    std::vector<AdventureDrop> dropTableList;
};

struct RankRewardTime {
    int week = 0, hour = 0;
};

struct ClimbReward {
    int min = 0, max = 0, rewardId = 0, mailId = 0;
    std::string icon;
};

// The rules of the tower.
struct ClimbTowerTemplate {
    int tmplId = 0;
    std::string name, description;
    int resetEveryDayTime = 0;  // hour
    std::vector<RankRewardTime> rankRewardTimeList;
    std::vector<ClimbReward> rankRewardList;
    int partnerLifeCount = 0, bigRewardId = 0, bigRewardRate = 0, bigRewardLine = 0, scoreBase = 0, scoreConst = 0;
    float scoreRevivePartner = 0;
    int climbTraderId = 0, battleTime = 0;
};

// A floor of the tower.
struct ClimbStage {
    int stageId = 0, stageLevel = 0, monsterDictLevel = 0, rewardId = 0, firstRewardId = 0;
    bool isBoss = false;
    float difficultRatio = 1;
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
};

// The floors of the tower, from the ground up.
struct ClimbStageTemplate {
    int tmplId = 0, level = 0;
    std::vector<ClimbStage> stageList;
};

}  // namespace qd

void LoadAllAdventureTemplates();
void LoadAllClimbTowerTemplates();
