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
    int16_t resourceType = 0;      // a currency
    int resourceAmountDictId = 0;  // its amount by level
};

struct StageDropDeclarationTemplate {
    int monsterId = 0;     // who carries it
    int16_t numLimit = 0;  // how many of them
    int dropTmplId = 0;    // a pack or box
};

// What one of a stage's stars is given for.
struct StarEvaluationTemplate {
    int16_t index = 0;
    std::string evaluatName;  // what the page says
    std::string logicType;    // its rule, in rules/modes/stars.cpp
    Params params;
};

struct LimitKill {
    int monsterId = 0;
    int16_t count = 0;  // so many of them
    int second = 0;     // within so many seconds
    int itemId = 0;     // give this
};

// A stage of the map: where it lies, what it costs and gives, and which instance it plays.
struct StageTemplate {
    unsigned tmplId = 0;
    int tmpChapterTmplId = 0;  // its chapter
    std::string name;
    std::string description;
    int lockStageId = 0;       // the stage that it opens
    int frontLockStageId = 0;  // must be won first
    int difficultyType = 1;    // 1: a lamp, which is lit once; 2 and 3: under somebody's head
    float posX = 0;            // on the map
    float posY = 0;
    float starX = 0;  // where its win lights something on the map; 0: nowhere
    float starY = 0;
    std::string actionName;         // animation on the map
    int plotInstanceTmplId = 0;     // the first run, with its story
    int generalInstanceTmplId = 0;  // later runs
    int16_t minLevel = 0;
    int16_t maxLevel = 0;          // without effect
    int levelMode = 0;             // without effect
    int16_t stageLevel = 0;        // level of the page's advice
    int16_t monsterDictLevel = 0;  // level of the monsters; stageLevel unless the file says otherwise
    uint8_t maxStarNum = 0;        // without effect
    int castTimeDictId = 0;        // how long its monsters aim before a cast, by casting level
    int16_t castBeforeLevel = 0;   // for monsters without an entry in enemyCastMap
    int16_t reviveCount = 0;       // without effect
    int16_t count = 0;             // runs a day; 0: any number
    int consumeResourceType = 0;   // a currency
    int consumeResourceAmount = 0;
    int failConsumeResourceAmount = 0;  // when it is lost
    int rewardAllExp = 0;               // for all who fought
    int minAllCopyNum = 0;              // coins that fall, at least and at most
    int maxAllCopyNum = 0;
    int64_t goldNumByOneCopy = 0;                     // gold in each coin
    int finishGoldCopy = 0;                           // coins for the win
    int finishChestTmplId = 0;                        // a pack or box, for each win
    int firstRewardTmplId = 0;                        // for the first win
    int highRewardCounter = 0;                        // every so many wins …
    int highRewardDropTmplId = 0;                     // … this comes too
    int stageTime = 0;                                // without effect
    std::string functionOpenDesc;                     // what the map promises for it
    bool notDropItem = false;                         // its monsters drop nothing
    int stageBeginCutScene = 0;                       // plays on its notice, once
    std::vector<CopyWeightTemplate> copyWeightTable;  // how the coins are shared out
    std::vector<unsigned> enemyTable;                 // shown on its page
    std::map<unsigned, int16_t> enemyCastMap;         // casting level by monster
    std::vector<unsigned> dropItemTable;              // shown on its page
    std::vector<StageReward> rewardTable;
    std::vector<StageDropDeclarationTemplate> dropDeclarations;
    int randomEffectId = 0;  // effects that its monsters get by chance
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
