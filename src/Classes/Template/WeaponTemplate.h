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
    bool penetrate = false;   // bullets fly on after a hit
    uint8_t sectionId = 0;    // without effect
    uint8_t bulletRatio = 0;  // bullets of a shot
    int16_t sectorAngle = 0;  // degrees over which they spread
    int duration = 0;         // milliseconds
    int interval = 0;         // milliseconds
    std::string flyAction;
    std::string flyLogic;   // how a bullet flies, in rules/fighting
    std::string makeLogic;  // how a shot's bullets are made
};

struct WeaponEffectParam {
    uint16_t level = 0;
    AnyValue param1;
    AnyValue param2;  // without effect
};

// An ability of a weapon, with its values by level.
struct WeaponEffectInfo {
    int effectId = 0;
    std::string effectType;  // class name of the ability
    int effectLogicId = 0;   // without effect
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
    std::vector<WeaponItemInfo> decomposition;  // without effect
    std::string name;
    std::string icon;
    std::string inclinedIcon;
    std::string bgLine;  // without effect
    std::string IconPathForCollect;
    std::string boxPathForCollect;
    std::string actionImgPath;  // skin of the weapon at this rank
    std::map<int, WeaponRankEffect> effects;
};

// A weapon the hero can carry.
struct WeaponTemplate {
    unsigned tmplId = 0;
    std::string name;
    uint8_t weaponType = 0;          // a row of tpl_weaponType
    uint8_t damageType = 0;          // a row of tpl_damageType
    bool isTemporary = false;        // lent for a battle
    float temporaryDamageRadio = 0;  // times the damage of a gun that is lent in its place
    uint8_t bulletNeed = 0;          // bullets a shot uses
    uint16_t initRank = 0;           // that it comes with
    uint16_t minLevel = 0;           // without effect
    int rankLevelMaxDictId = 0;      // highest level by rank
    int16_t portability = 0;         // speed of the carrier: portability / 4000 + 0.75
    int reloadSpeed = 0;             // ten thousandths of the animation's speed
    std::vector<int> avatars;        // heroes who may carry it
    float GunStageDamageRadio = 1;   // without effect
    float numberPerSec = 4;          // shots a second
    int16_t bulletRecover = 0;       // bullets that come back by themselves
    int bulletSpeed = 0;             // units a second
    int bulletRange = 0;             // game space
    bool isPrivate = false;          // belongs to one hero
    int bgSpine = 0;                 // without effect
    std::string desc;
    std::string fireFlowIcon;  // picture at the muzzle
    float fireFlowScale = 0;
    float bulletMass = 0;         // the heavier, the further it pushes
    int bulletResId = 0;          // skeleton of the bullet
    std::string bulletFlyAction;  // its animation
    std::string bulletLogic;      // how it flies, in rules/fighting
    int16_t sizeX = 0;            // the bullet's box
    int16_t sizeY = 0;            // the bullet's box
    int16_t sizeZ = 0;            // the bullet's box
    int hitResId = 0;             // skeleton on whoever is struck
    std::string hitAction;
    int bombResId = 0;  // skeleton of the burst
    std::string bombAction;
    int bombRadius = 0;           // game space
    float bombDamageRadio = 1;    // times the damage, for whoever the burst reaches
    std::string bulletFlowIcon1;  // its trail
    std::string bulletFlowIcon2;
    std::string bulletCasingIcon;
    std::string fireSound;
    std::string casingSound;
    std::string reloadSound;   // without effect
    uint8_t bulletType = 0;    // without effect
    uint8_t maxAngle = 0;      // degrees
    int16_t precision = 0;     // percent
    int16_t stability = 0;     // steps until the widest angle
    float accelerate = 0;      // units a second, each second
    uint8_t shootType = 0;     // 3 aims before it fires
    int shootSpeed = 0;        // ten thousandths of the animation's speed
    int shootMoveSpeed = 0;    // ten thousandths of the carrier's speed while she fires
    int attackStartSpeed = 0;  // as shootSpeed, for taking aim
    int autoShootTime = 300;   // milliseconds from one shot to the next; longer than the animation
    std::string standAction;   // these are groups of json/role/avatarAnimations.json
    std::string woundAction;
    std::string aimAction;
    std::string aimLoopAction;  // without effect
    std::string attackStartAction;
    std::string attackAction;     // without effect
    std::string attackEndAction;  // without effect
    std::string reloadAction;
    std::string closeGunAction;
    std::string prepareGunAction;
    std::string attackSpecial;  // without effect
    uint16_t initLevel = 1;
    uint16_t levelMax = 1;
    uint16_t stoneLevel = 9999;  // from here on a level costs the premium currency
    int levelUpConsumeDictId = 0;
    int levelAttrDictId = 0;  // attributes by level
    int levelBaseAttr = 0;
    std::vector<ShootSection> shootSections;                        // by rising duration
    std::map<int, std::vector<WeaponItemInfo>> levelUpItemConsume;  // what reaching a level costs
    int starCollectDict = 0;
    int levelCollectDict = 0;
    int rankCollectDict = 0;
    int initialPower = 0;  // counts for the collection
    std::map<int, WeaponEffectInfo> effects;
    int rankTmpIdDict = 0;  // without effect
    int rankAttrDict = 0;   // attributes by rank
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
    std::string frame;  // without effect
    std::string name;
    std::string icon;
    std::string iconFrame;
    std::string itemFrame;  // without effect
};

// A family of weapons: its fire button and attack animations.
struct WeaponTypeTemplate {
    uint8_t tmplId = 0;
    std::string name;
    std::string enTypeName;
    std::string iconFireNormal;
    std::string iconFirePress;
    std::string fireWord;
    std::vector<int> attrsShowList;  // without effect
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
