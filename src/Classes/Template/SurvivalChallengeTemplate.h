#pragma once
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "core/VariableContainer.h"

namespace qd {

// A skill that can be bought during a survival fight.
struct SurvivalSpellObj : VariableContainer {
    int tmplId = 0, cost = 0;
    std::string icon, logicType;
    int rePowerTime = 0;
    bool isLocalSpell = false;

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

struct TimePhase {
    int startTime = 0, endTime = 0;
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
    int financeType = 0, costGoodsId = 0, winGetCount = 0, winGetScore = 0, failGetCount = 0, failGetScore = 0;
};

// A rank on the ladder of stars.
struct PhasePlace {
    int tmplId = 0, level = 0;
    std::string name;
    int maxStarCount = 0;
    std::string picName;
    std::vector<int> starPosVec;
    int winGetScore = 0, failGetScore = 0, rewardId = 0;
};

// Holding out longer than another player.
struct SurvivalChallengeTemplate {
    int tmplId = 0;
    std::string desc;
    int minLevel = 0, consumeVigour = 0, continuousWinCount = 0, shopTmplId = 0, continuousGetStarCount = 0;
    int initWaveDictId = 0, monsterWaveLevelDictId = 0, monsterWaveDataLevelDictId = 0;
    float killMonsterFactor = 0, killMonsterEnergy = 0, additionRatio = 1;
    int dailyMaxScore = 1000;
    std::vector<SurvivalSpellObj> externSkillVec;  // the skills, then once more their ids and costs alone
    std::vector<TimePhase> timePhaseVec;
    std::vector<FightCostMode> fightCostModeVec;
    std::vector<PhasePlace> phasePlaceVec;
    std::vector<qd::SurvivalStage> SurvivalStage;
};

}  // namespace qd

void LoadAllSurvivalChallengeTemplate();
