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

// How a boss fights once its health is below hp_ratio.
struct MonsterPhaseTemplate {
    bool changeForm = false;
    int phase_id = 0;
    float hp_ratio = 0;
    unsigned normal_spell_tmpl_id = 0;
    int trigger_spell_tmpl_id = 0;
    std::vector<MonsterCasting> casting_table;
    std::string walkAnimation, standAnimation, stunAnimation, woundAnimation, deathAnimation, walkWoundedAnimation;
};

// A kind of monster. Its level values come from levelDictId and are scaled by the ratios here.
struct MonsterTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0;  // 2 elite, 3 boss
    int animationResourceId = 0;
    uint8_t gender = 0, race = 0;
    unsigned levelDictId = 0;
    bool breakable = false, roam = false;
    float speed = 0, mass = 0;
    float gameBoxPositionX = 0, gameBoxPositionY = 0, floatHeight = 0;
    float gameBoxSizeX = 0, gameBoxSizeY = 0, gameBoxSizeZ = 0;
    float blockSizeX = 0, blockSizeY = 0, blockSizeZ = 0;
    float castRangeX = 0, castRangeY = 0;
    int favorite = 0;
    int inithatredDictId = -1;
    float bossScale = 0.6f;
    bool noFullScreenHate = false;
    float hateRange = -1, actionRange = 0;
    float hatredFactor = 1;
    std::string name, icon, description;
    std::string monsterLogicType = "DefaultMonsterLogic";
    std::vector<unsigned> spellTmpls;
    std::vector<MonsterPhaseTemplate> enemyPhase;
    int deathSpellTmplId = 0, dropListId = 0;
    uint8_t deathType = 0;
    bool blockEnable = false;
    float shadowScale = 0;
    float minBaseDamageRatio = 0, maxBaseDamageRatio = 0, damageAddPercentRatio = 0, criticalRatioAdd = 0;
    float antiCriticalRatioAdd = 0;
    float criticalDamagePercentRatio = 0;
    float antiCriticalDamagePercentRatio = 0;
    float blockRatioAdd = 0, minBlockDamageRatio = 0, maxBlockDamageRatio = 0, dodgeRatioAdd = 0, armorRatio = 0;
    float physicalResistRatio = 0, fireResistRatio = 0, coldResistRatio = 0, lightingResistRatio = 0,
          acidResistRatio = 0;
    float sunderAmorRatio = 1, sunderPhysicalResistRatio = 1, sunderFireResistRatio = 1;
    float sunderColdResistRatio = 1, sunderLightingResistRatio = 1, sunderAcidResistRatio = 1;
    float hpMaxRatio = 0;
    int actionInterval = 0;
    float hpRecoverAutoRatio = 0;
    std::vector<unsigned> showMonsTypeList;
    float aiActionInterval = 2;
    int aiLogicType = 1, roamInsideRadius = 500, roamOutsideRadius = 1000, attackerUpperLimit = 3;
    bool isNoJoinHateList = false, isNoSufferEffect = false, isNoHoloInfluence = false;
    int killScore = 100;
    bool noShowTip = false;
    Params params;

    const AnyValue& getParam(const std::string& name) const { return paramOf(params, name); }
};

// What a monster of one level can do.
struct MonsterDictContent {
    int level = 0;
    float minBaseDamage = 0, maxBaseDamage = 0, damageAddPercent = 0, criticalRatio = 0;
    float antiCriticalRatio = 0;
    float criticalDamagePercent = 0;
    float antiCriticalDamagePercent = 0;
    float blockRatio = 0;
    int minBlock = 0, maxBlock = 0;
    float dodgeRatio = 0;
    int armor = 0;
    float physicalResist = 0, fireResist = 0, coldResist = 0, lightingResist = 0, acidResist = 0;
    int hpMax = 0, hpRecoverAuto = 0;
    float sunderAmor = 0, sunderPhysicalResist = 0, sunderFireResist = 0, sunderColdResist = 0,
          sunderLightingResist = 0, sunderAcidResist = 0;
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
