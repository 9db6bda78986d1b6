#pragma once
#include <string>
#include <vector>

#include "Classes/Template/MonsterSequence.h"
#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// Monsters that a summoning brings in together.
struct SpawnsWave {
    int waittingTime = 0;
    std::string startMessge;
    int interval = 0, spawnEndmode = 1;
    std::string monsterLogic;
    int loopTimes = 0, spawnMonsterMode = 1, positionListId = 0, referenceType = 0, amount = 0;
    std::vector<MonsterSequence> monsterSequence;
};

struct SummonMonsterTemplate {
    unsigned tmplId = 0;
    int amountLimit = -1;
    int monsterWaveDictId = 0;
    std::string monsterSummonAniStr;
    int survivalTmplId = -1;
    bool isLoop = false;
    std::vector<SpawnsWave> spawnWaves;
};

// A monster that runs away with its treasure.
struct FleeMonsterTemplate {
    unsigned tmplId = 0;
    Params params;

    const AnyValue& getParam(const std::string& name) const { return paramOf(params, name); }
};

// How a boss is introduced.
struct BossShowTemplate {
    unsigned tmplId = 0;
    int bossSpineId = 0;
    std::string actionName = "stand";
    float scalex = 0.6f, scaley = 0.6f;
    std::string bossName, description, background;
};

}  // namespace qd

void LoadAllSummonMonsterTemplates();
void LoadAllFleeMonsterTemplates();
void LoadAllBossShowTemplates();
