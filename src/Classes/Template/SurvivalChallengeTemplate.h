#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "core/VariableContainer.h"

namespace qd {

// A skill that can be bought during a survival fight.
struct SurvivalSpellObj : VariableContainer {
    int tmplId = 0;
    int cost = 0;
    std::string icon;
    std::string logicType;
    int rePowerTime = 0;
    bool isLocalSpell = false;

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

struct TimePhase {
    int startTime = 0;
    int endTime = 0;
};

struct SurvivalStage {
    int tmplId = 0;
    std::vector<int> eliteMonsterVec;
    int64_t survivalTime = 0;
};

// One way to pay for a fight.
struct FightCostMode {
    int tmplId = 0;
    std::string name;
    int financeType = 0;
    int costGoodsId = 0;
    int winGetCount = 0;
    int winGetScore = 0;
    int failGetCount = 0;
    int failGetScore = 0;
};

// A rank on the ladder of stars.
struct PhasePlace {
    int tmplId = 0;
    int level = 0;
    std::string name;
    int maxStarCount = 0;
    std::string picName;
    std::vector<int> starPosVec;
    int winGetScore = 0;
    int failGetScore = 0;
    int rewardId = 0;  // without effect
};

// Holding out longer than another player.
struct SurvivalChallengeTemplate {
    int tmplId = 0;
    std::string desc;
    int minLevel = 0;
    int consumeVigour = 0;
    int continuousWinCount = 0;
    int shopTmplId = 0;
    int continuousGetStarCount = 0;
    int initWaveDictId = 0;
    int monsterWaveLevelDictId = 0;
    int monsterWaveDataLevelDictId = 0;
    float killMonsterFactor = 0;
    float killMonsterEnergy = 0;  // without effect
    float additionRatio = 1;
    int dailyMaxScore = 1000;
    std::vector<SurvivalSpellObj> externSkillVec;  // the skills, then once more their ids and costs alone
    std::vector<TimePhase> timePhaseVec;
    std::vector<FightCostMode> fightCostModeVec;
    std::vector<PhasePlace> phasePlaceVec;
    std::vector<qd::SurvivalStage> SurvivalStage;
};

}  // namespace qd

void LoadAllSurvivalChallengeTemplate();
