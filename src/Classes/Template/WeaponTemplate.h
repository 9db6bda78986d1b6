#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// A price in items or money.
struct WeaponItemInfo {
    uint8_t type = 0;
    int id = 0;  // an item, or a currency where it is a money cost
    int count = 0;
};

// How a weapon fires once it has been aimed for longer than duration.
struct ShootSection {
    bool penetrate = false;
    uint8_t sectionId = 0;
    uint8_t bulletRatio = 0;
    int16_t sectorAngle = 0;
    int duration = 0;  // milliseconds
    int interval = 0;  // milliseconds
    std::string flyAction;
    std::string flyLogic;
    std::string makeLogic;
};

struct WeaponEffectParam {
    uint16_t level = 0;
    AnyValue param1;
    AnyValue param2;
};

// An ability of a weapon, with its values by level.
struct WeaponEffectInfo {
    int effectId = 0;
    std::string effectType;  // class name of the ability
    int effectLogicId = 0;
    std::string name;
    std::string icon;
    std::string description;
    std::string description2;
    std::map<uint16_t, WeaponEffectParam> params;
};

struct WeaponRankEffect {
    uint16_t level = 0;
    int effectId = 0;
};

// A weapon at one rank: what reaching it costs, how it looks, which abilities it opens.
struct WeaponRankInfo {
    uint16_t rank = 0;
    uint16_t minLevel = 0;
    int16_t dx = 0;  // the gun's mouth
    int16_t dy = 0;  // the gun's mouth
    std::vector<WeaponItemInfo> moneyCost;
    std::vector<WeaponItemInfo> itemCost;
    std::vector<WeaponItemInfo> decomposition;
    std::string name;
    std::string icon;
    std::string inclinedIcon;
    std::string bgLine;
    std::string IconPathForCollect;
    std::string boxPathForCollect;
    std::string actionImgPath;  // skin of the weapon at this rank
    std::map<int, WeaponRankEffect> effects;
};

// A weapon the hero can carry.
struct WeaponTemplate {
    unsigned tmplId = 0;
    std::string name;
    uint8_t weaponType = 0;
    uint8_t damageType = 0;
    bool isTemporary = false;  // lent for a battle
    float temporaryDamageRadio = 0;
    uint8_t bulletNeed = 0;  // bullets a shot uses
    uint16_t initRank = 0;
    uint16_t minLevel = 0;
    int rankLevelMaxDictId = 0;
    int16_t portability = 0;  // speed of the carrier: portability / 4000 + 0.75
    int reloadSpeed = 0;
    std::vector<int> avatars;  // heroes who may carry it
    float GunStageDamageRadio = 1;
    float numberPerSec = 4;  // shots a second
    int16_t bulletRecover = 0;
    int bulletSpeed = 0;
    int bulletRange = 0;
    bool isPrivate = false;  // belongs to one hero
    int bgSpine = 0;
    std::string desc;
    std::string fireFlowIcon;
    float fireFlowScale = 0;
    float bulletMass = 0;
    int bulletResId = 0;
    std::string bulletFlyAction;
    std::string bulletLogic;
    int16_t sizeX = 0;  // the bullet's box
    int16_t sizeY = 0;  // the bullet's box
    int16_t sizeZ = 0;  // the bullet's box
    int hitResId = 0;
    std::string hitAction;
    int bombResId = 0;
    std::string bombAction;
    int bombRadius = 0;
    float bombDamageRadio = 1;
    std::string bulletFlowIcon1;
    std::string bulletFlowIcon2;
    std::string bulletCasingIcon;
    std::string fireSound;
    std::string casingSound;
    std::string reloadSound;
    uint8_t bulletType = 0;
    uint8_t maxAngle = 0;   // degrees
    int16_t precision = 0;  // percent
    int16_t stability = 0;  // steps until the widest angle
    float accelerate = 0;
    uint8_t shootType = 0;  // 3 aims before it fires
    int shootSpeed = 0;
    int shootMoveSpeed = 0;
    int attackStartSpeed = 0;
    int autoShootTime = 300;
    std::string standAction;
    std::string woundAction;
    std::string aimAction;
    std::string aimLoopAction;
    std::string attackStartAction;
    std::string attackAction;
    std::string attackEndAction;
    std::string reloadAction;
    std::string closeGunAction;
    std::string prepareGunAction;
    std::string attackSpecial;
    uint16_t initLevel = 1;
    uint16_t levelMax = 1;
    uint16_t stoneLevel = 9999;  // from here on a level costs the premium currency
    int levelUpConsumeDictId = 0;
    int levelAttrDictId = 0;
    int levelBaseAttr = 0;
    std::vector<ShootSection> shootSections;                        // by rising duration
    std::map<int, std::vector<WeaponItemInfo>> levelUpItemConsume;  // what reaching a level costs
    int starCollectDict = 0;
    int levelCollectDict = 0;
    int rankCollectDict = 0;
    int initialPower = 0;
    std::map<int, WeaponEffectInfo> effects;
    int rankTmpIdDict = 0;
    int rankAttrDict = 0;
    std::map<uint16_t, WeaponRankInfo> rankInfoMap;
    uint16_t weaponStar = 0;
    int upstarConsumeItemId = 0;
    std::map<uint16_t, std::vector<int>> starAttrList;  // attribute ids; as many entries as stars
};

// How the screens show a weapon's rank; the id is the rank.
struct WeaponRankTemplate {
    unsigned tmplId = 0;
    uint16_t rank = 0;
    uint8_t quality = 0;
    std::string frame;
    std::string name;
    std::string icon;
    std::string iconFrame;
    std::string itemFrame;
};

// A family of weapons: its fire button and attack animations.
struct WeaponTypeTemplate {
    uint8_t tmplId = 0;
    std::string name;
    std::string enTypeName;
    std::string iconFireNormal;
    std::string iconFirePress;
    std::string fireWord;
    std::vector<int> attrsShowList;  // attribute ids
    std::vector<std::string> attackList;
    std::vector<std::string> specialAttackList;
};

struct DamageTypeTemplate {
    uint8_t tmplId = 0;
    std::string name;
    std::string icon;
};

}  // namespace qd

// The weapons, then their ranks, types and damage types; a file that does not parse ends it.
void LoadAllWeaponTemplates();
