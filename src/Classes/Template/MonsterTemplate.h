#pragma once
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// One spell of a phase.
struct MonsterCasting {
    unsigned spell_tmpl_id = 0;
    float duration = 0;  // milliseconds; -1: until it has come count times
    uint8_t can_skip = 0;
    int16_t count = 0;  // casts
};

// How a boss fights until its health falls below hp_ratio.
struct MonsterPhaseTemplate {
    bool changeForm = false;            // without effect
    int phase_id = 0;                   // without effect
    float hp_ratio = 0;                 // share of its health at which the next phase begins
    unsigned normal_spell_tmpl_id = 0;  // the blow between the spells of the table
    int trigger_spell_tmpl_id = 0;      // cast as the phase ends
    std::vector<MonsterCasting> casting_table;
    std::string walkAnimation;  // these replace the usual ones; empty: as usual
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
    uint8_t type = 0;             // MonsterType
    int animationResourceId = 0;  // skeleton
    uint8_t gender = 0;           // without effect
    uint8_t race = 0;             // MonsterRace, or any other
    unsigned levelDictId = 0;     // its strength by level: tpl_mob_dict
    bool breakable = false;       // a hit interrupts what it does
    bool roam = false;            // walks about while it has no enemy
    float speed = 0;              // units a second
    float mass = 0;               // the heavier, the less a shot pushes it
    float gameBoxPositionX = 0;   // where it is hit: the middle of the box, from its feet
    float gameBoxPositionY = 0;
    float floatHeight = 0;   // of its figure above the ground
    float gameBoxSizeX = 0;  // game space: along the ground, height, depth
    float gameBoxSizeY = 0;
    float gameBoxSizeZ = 0;
    float blockSizeX = 0;  // what others bump into, in game space
    float blockSizeY = 0;
    float blockSizeZ = 0;
    float castRangeX = 0;  // of a blow without a range of its own
    float castRangeY = 0;
    int favorite = 0;               // how much its enemies like to aim at it
    int inithatredDictId = -1;      // hatred of each enemy at first sight, by level; -1: none
    float bossScale = 0.6f;         // of its picture on an adventure's page
    bool noFullScreenHate = false;  // notices only who comes within hateRange
    float hateRange = -1;           // game space; -1: the whole picture
    float actionRange = 0;          // without effect
    float hatredFactor = 1;         // times the hatred that it draws from others
    std::string name;
    std::string icon;
    std::string description;
    std::string monsterLogicType = "DefaultMonsterLogic";
    std::vector<unsigned> spellTmpls;              // all that it can cast
    std::vector<MonsterPhaseTemplate> enemyPhase;  // bosses only, in their order
    int deathSpellTmplId = 0;                      // cast as it dies
    int dropListId = 0;                            // an item of type 4 or 5, with the same id in tpl_droplist
    uint8_t deathType = 0;                         // without effect
    bool blockEnable = false;                      // nobody walks through it
    float shadowScale = 0;                         // of its shadow
    float minBaseDamageRatio = 0;                  // all ratios: times the value of its level
    float maxBaseDamageRatio = 0;
    float damageAddPercentRatio = 0;
    float criticalRatioAdd = 0;      // added to the value of its level
    float antiCriticalRatioAdd = 0;  // added
    float criticalDamagePercentRatio = 0;
    float antiCriticalDamagePercentRatio = 0;
    float blockRatioAdd = 0;  // added
    float minBlockDamageRatio = 0;
    float maxBlockDamageRatio = 0;
    float dodgeRatioAdd = 0;  // added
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
    int actionInterval = 0;  // milliseconds between two of its actions
    float hpRecoverAutoRatio = 0;
    std::vector<unsigned> showMonsTypeList;  // the lines under its name when it is held
    float aiActionInterval = 2;              // seconds between two changes of mind
    int aiLogicType = 1;                     // 1 takes a place in the ring around its target
    int roamInsideRadius = 500;              // it waits between these two distances from its target
    int roamOutsideRadius = 1000;
    int attackerUpperLimit = 3;      // how many of its kind attack one target at once
    bool isNoJoinHateList = false;   // nobody turns against it by himself
    bool isNoSufferEffect = false;   // takes no effects
    bool isNoHoloInfluence = false;  // no aura reaches it
    int killScore = 100;             // points in the modes that count
    bool noShowTip = false;          // no arrow points at it from outside the picture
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
