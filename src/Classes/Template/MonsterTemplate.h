#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// One spell of a phase.
struct MonsterCasting {
    unsigned spell_tmpl_id = 0;
    float duration = 0;
    uint8_t can_skip = 0;
    int16_t count = 0;
};

// How a boss fights until its health falls below hp_ratio.
struct MonsterPhaseTemplate {
    bool changeForm = false;
    int phase_id = 0;
    float hp_ratio = 0;
    unsigned normal_spell_tmpl_id = 0;
    int trigger_spell_tmpl_id = 0;
    std::vector<MonsterCasting> casting_table;
    std::string walkAnimation;
    std::string standAnimation;
    std::string stunAnimation;
    std::string woundAnimation;
    std::string deathAnimation;
    std::string walkWoundedAnimation;
};

// Those that rules single out. Nobody fears scenery: it has no bar, no buffs and no cold.
enum MonsterRace : uint8_t { RACE_OBSTACLE = 12, RACE_SCENERY = 13, RACE_SUMMONER = 14 };

enum MonsterType : uint8_t { MONSTER_COMMON = 1, MONSTER_ELITE = 2, MONSTER_BOSS = 3 };

// A kind of monster. Its level values come from levelDictId and are scaled by the ratios here.
struct MonsterTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0;  // MonsterType
    int animationResourceId = 0;
    uint8_t gender = 0;
    uint8_t race = 0;
    unsigned levelDictId = 0;
    bool breakable = false;
    bool roam = false;
    float speed = 0;
    float mass = 0;
    float gameBoxPositionX = 0;
    float gameBoxPositionY = 0;
    float floatHeight = 0;
    float gameBoxSizeX = 0;
    float gameBoxSizeY = 0;
    float gameBoxSizeZ = 0;
    float blockSizeX = 0;
    float blockSizeY = 0;
    float blockSizeZ = 0;
    float castRangeX = 0;
    float castRangeY = 0;
    int favorite = 0;
    int inithatredDictId = -1;
    float bossScale = 0.6f;
    bool noFullScreenHate = false;
    float hateRange = -1;
    float actionRange = 0;
    float hatredFactor = 1;
    std::string name;
    std::string icon;
    std::string description;
    std::string monsterLogicType = "DefaultMonsterLogic";
    std::vector<unsigned> spellTmpls;
    std::vector<MonsterPhaseTemplate> enemyPhase;
    int deathSpellTmplId = 0;
    int dropListId = 0;
    uint8_t deathType = 0;
    bool blockEnable = false;
    float shadowScale = 0;
    float minBaseDamageRatio = 0;
    float maxBaseDamageRatio = 0;
    float damageAddPercentRatio = 0;
    float criticalRatioAdd = 0;
    float antiCriticalRatioAdd = 0;
    float criticalDamagePercentRatio = 0;
    float antiCriticalDamagePercentRatio = 0;
    float blockRatioAdd = 0;
    float minBlockDamageRatio = 0;
    float maxBlockDamageRatio = 0;
    float dodgeRatioAdd = 0;
    float armorRatio = 0;
    float physicalResistRatio = 0;
    float fireResistRatio = 0;
    float coldResistRatio = 0;
    float lightingResistRatio = 0;
    float acidResistRatio = 0;
    float sunderAmorRatio = 1;
    float sunderPhysicalResistRatio = 1;
    float sunderFireResistRatio = 1;
    float sunderColdResistRatio = 1;
    float sunderLightingResistRatio = 1;
    float sunderAcidResistRatio = 1;
    float hpMaxRatio = 0;
    int actionInterval = 0;
    float hpRecoverAutoRatio = 0;
    std::vector<unsigned> showMonsTypeList;
    float aiActionInterval = 2;
    int aiLogicType = 1;
    int roamInsideRadius = 500;
    int roamOutsideRadius = 1000;
    int attackerUpperLimit = 3;
    bool isNoJoinHateList = false;
    bool isNoSufferEffect = false;
    bool isNoHoloInfluence = false;
    int killScore = 100;
    bool noShowTip = false;
    Params params;

    const AnyValue& getParam(const std::string& name) const { return paramOf(params, name); }
};

// What a monster of one level can do.
struct MonsterDictContent {
    int level = 0;
    float minBaseDamage = 0;
    float maxBaseDamage = 0;
    float damageAddPercent = 0;
    float criticalRatio = 0;
    float antiCriticalRatio = 0;
    float criticalDamagePercent = 0;
    float antiCriticalDamagePercent = 0;
    float blockRatio = 0;
    int minBlock = 0;
    int maxBlock = 0;
    float dodgeRatio = 0;
    int armor = 0;
    float physicalResist = 0;
    float fireResist = 0;
    float coldResist = 0;
    float lightingResist = 0;
    float acidResist = 0;
    int hpMax = 0;
    int hpRecoverAuto = 0;
    float sunderAmor = 0;
    float sunderPhysicalResist = 0;
    float sunderFireResist = 0;
    float sunderColdResist = 0;
    float sunderLightingResist = 0;
    float sunderAcidResist = 0;
};

// The level values that several kinds of monster share.
struct MonsterDict {
    unsigned tmplId = 0;
    std::vector<MonsterDictContent> dicts;

    // By place in the list, from 1; null outside it.
    static const MonsterDictContent* getDictContent(unsigned dictId, unsigned index);
};

}  // namespace qd

void LoadAllMonsterTemplates();
void LoadAllMonsterDicts();
