#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// How much gold a score of this range is worth.
struct ScoreTransGold {
    int minScore = 0;
    int maxScore = 0;
    double transRatio = 0;
};

struct ActivityStageTemplate {
    int stageId = 0;
    std::string difficulty;
    int score = 0;
    int level = 0;
    float difficultRatio = 1;  // of the monsters' health and damage
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
    std::vector<ScoreTransGold> scoreTransGoldTable;
};

struct ExtraRewardTemplate {
    int param1 = 0;
    int param2 = 0;  // without effect
    int rewardScore = 0;
    std::string logicType;
};

struct RankingBoardRewardTemplate {
    int itemId = 0;  // of an ActivityRewardTemplate, not of an item
    int min = 0;
    int max = 0;
    std::string sunshineImage;  // without effect
};

struct ScoreRewardTemplate {
    int itemId = 0;  // likewise
    int value = 0;
    std::string sunshineImage;  // without effect
};

struct HuntingPartner {
    int partnertmplId = 0;
    int scoreAddPercent = 0;
    int weight = 0;
};

// An activity in which stages are played for a score.
struct ActivityTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::vector<ActivityStageTemplate> stageList;
    int functionId = 0;
    int64_t weekday = 0;
    int64_t duration = 0;
    int64_t closeTime = 0;  // without effect
    int level = 0;
    int count = 0;
    int type = 0;                               // from 0; the file counts from 1
    bool isDaily() const { return type == 0; }  // the others are competitions
    int subType = 0;
    std::string description;
    std::string competitionBGImage;
    std::vector<ExtraRewardTemplate> bonusList;
    std::vector<RankingBoardRewardTemplate> boardList;
    std::map<unsigned, ScoreRewardTemplate> scoreList;
    std::vector<HuntingPartner> huntingPartnerList;
};

struct ActivityItemTemplate {
    int itemId = 0;
    int count = 0;
};

struct ActivityFinance {
    int type = 0;
    int value = 0;
};

// A bundle of prizes.
struct ActivityRewardTemplate {
    unsigned tmplId = 0;
    std::string name;
    int64_t times = 0;  // without effect
    std::vector<ActivityItemTemplate> itemList;
    std::vector<ActivityItemTemplate> showItemList;
    std::vector<ActivityFinance> financeList;
    std::vector<int> dropList;  // boxes
};

// The pictures of a group of activities.
struct ActivityZoneTemplate {
    unsigned tmplId = 0;
    int64_t index = 0;
    std::string name;
    std::string raceActPic;
    std::string weeklyActPic;
    std::string adventureWorkingPic;  // without effect
    std::string adventureWaitingPic;  // without effect
};

struct ScoreRankReward {
    int rewardId = 0;
    int minRank = 0;
    int maxRank = 0;
    int64_t score = 0;  // without effect
};

// What the places of a ranking win.
struct ScoreRankTemplate {
    unsigned tmplId = 0;
    int limitLevel = 0;  // without effect
    int limitPower = 0;  // without effect
    std::string name;
    std::string logicType;  // without effect
    std::map<std::string, std::string> baseParams;
    std::vector<ScoreRankReward> rewardList;
    std::vector<ScoreRankReward> allRewardList;  // across all servers
};

struct BoardInfo {
    int opCode = 0;  // what asks the server for it
    std::string name;
    std::string desc;
    std::string change;
};

// A group of ranking boards.
struct RankBoardTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::vector<BoardInfo> boardList;
};

}  // namespace qd

void LoadAllActivityTemplates();
void LoadAllActivityRewardTemplates();
void LoadAllActivityZoneTemplates();
void LoadAllScoreRankTemplate();
void LoadAllRankBoardTemplates();
