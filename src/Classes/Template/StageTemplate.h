#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

struct CopyWeightTemplate {
    int copyNum = 0;
    int weight = 0;
};

struct StageReward {
    int16_t resourceType = 0;
    int resourceAmountDictId = 0;
};

struct StageDropDeclarationTemplate {
    int monsterId = 0;
    int16_t numLimit = 0;
    int dropTmplId = 0;
};

// What one of a stage's stars is given for.
struct StarEvaluationTemplate {
    int16_t index = 0;
    std::string evaluatName;
    std::string logicType;
    Params params;
};

struct LimitKill {
    int monsterId = 0;
    int16_t count = 0;
    int second = 0;
    int itemId = 0;
};

// A stage of the map: where it lies, what it costs and gives, and which instance it plays.
struct StageTemplate {
    unsigned tmplId = 0;
    int tmpChapterTmplId = 0;
    std::string name;
    std::string description;
    int lockStageId = 0;
    int frontLockStageId = 0;
    int difficultyType = 1;  // 1: a lamp, which is lit once; 2 and 3: under somebody's head
    float posX = 0;
    float posY = 0;
    float starX = 0;
    float starY = 0;
    std::string actionName;
    int plotInstanceTmplId = 0;     // the first run, with its story
    int generalInstanceTmplId = 0;  // later runs
    int16_t minLevel = 0;
    int16_t maxLevel = 0;
    int levelMode = 0;
    int16_t stageLevel = 0;
    int16_t monsterDictLevel = 0;  // level of the monsters; stageLevel unless the file says otherwise
    uint8_t maxStarNum = 0;
    int castTimeDictId = 0;
    int16_t castBeforeLevel = 0;  // for monsters without an entry in enemyCastMap
    int16_t reviveCount = 0;
    int16_t count = 0;
    int consumeResourceType = 0;
    int consumeResourceAmount = 0;
    int failConsumeResourceAmount = 0;
    int rewardAllExp = 0;
    int minAllCopyNum = 0;
    int maxAllCopyNum = 0;
    int64_t goldNumByOneCopy = 0;
    int finishGoldCopy = 0;
    int finishChestTmplId = 0;
    int firstRewardTmplId = 0;
    int highRewardCounter = 0;
    int highRewardDropTmplId = 0;
    int stageTime = 0;
    std::string functionOpenDesc;
    bool notDropItem = false;
    int stageBeginCutScene = 0;
    std::vector<CopyWeightTemplate> copyWeightTable;
    std::vector<unsigned> enemyTable;
    std::map<unsigned, int16_t> enemyCastMap;  // casting level by monster
    std::vector<unsigned> dropItemTable;
    std::vector<StageReward> rewardTable;
    std::vector<StageDropDeclarationTemplate> dropDeclarations;
    int randomEffectId = 0;
    bool castElite = false;  // random effects for all monsters, not only for elite ones
    std::vector<StarEvaluationTemplate> starEvaluations;
    std::vector<LimitKill> limitKill;

    bool isLamp() const { return difficultyType == 1; }
};

// A stage in a chapter, with the fighting power it expects.
struct StageInfo {
    int stageTmplId = 0;
    int suppressTmplId = 0;
    unsigned recommendFight = 100;
};

// A chapter of the map: its ordinary and its elite stages in order.
struct StageChapterTemplate {
    unsigned tmplId = 0;
    int index = 0;
    std::string name;
    std::string desc;
    std::string routeResName;
    float difficultRatio = 1;
    std::vector<StageInfo> stageChapter;
    std::vector<StageInfo> eliteStageChapter;
    std::vector<int> generalStageTmplIds;  // ordinary stages that elite ones name
};

struct EffectWeight {
    int effectInfoTmplId = 0;
    int weight = 0;
    int group = 0;
};

// Effects of which a stage gives its monsters a few.
struct RandomEffectTemplate {
    unsigned tmplId = 0;
    std::vector<EffectWeight> effectWeightList;
    int16_t minEffectNum = 0;
    int16_t maxEffectNum = 0;
};

}  // namespace qd

void LoadAllStageTemplates();
void LoadAllStageChapterTemplates();
void LoadAllRandomEffectTemplate();
