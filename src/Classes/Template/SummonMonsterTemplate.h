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
    int interval = 0;
    int spawnEndmode = 1;
    std::string monsterLogic;
    int loopTimes = 0;
    int spawnMonsterMode = 1;
    int positionListId = 0;
    int referenceType = 0;
    int amount = 0;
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

// A monster that runs away with its treasure: which, when it comes, and what the server gives it to carry.
struct FleeMonsterTemplate {
    static constexpr unsigned usual = 1;

    unsigned tmplId = 0;
    Params params;

    const AnyValue& getParam(const std::string& name) const { return paramOf(params, name); }
};

// How a boss is introduced.
struct BossShowTemplate {
    unsigned tmplId = 0;
    int bossSpineId = 0;
    std::string actionName = "stand";
    float scalex = 0.6f;
    float scaley = 0.6f;
    std::string bossName;
    std::string description;
    std::string background;
};

}  // namespace qd

void LoadAllSummonMonsterTemplates();
void LoadAllFleeMonsterTemplates();
void LoadAllBossShowTemplates();
