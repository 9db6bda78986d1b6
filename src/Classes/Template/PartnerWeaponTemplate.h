#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

struct PartnerEquipConsumeItem {
    int itemId = 0;
    int count = 0;
};

struct PartnerWeaponFeatureLevelInfo {
    int id = 0;
    int level = 0;
};

// How a partner's weapon looks at one rank, and the level of its features.
struct PartnerWeaponRankInfo {
    int id = 0;
    std::string name;
    std::string icon;
    std::string inclinedIcon;  // without effect
    std::string resource;      // without effect
    int spineId = 0;           // without effect
    std::string actName;
    std::vector<PartnerWeaponFeatureLevelInfo> levelList;
};

struct PartnerWeaponFeatureLevel {
    uint16_t level = 0;
    AnyValue param1;
    AnyValue param2;  // without effect
};

struct PartnerWeaponFeature {
    int id = 0;
    std::string effectType;  // without effect
    std::string icon;
    std::string desc;
    int effectId = 0;  // without effect
    std::map<uint16_t, PartnerWeaponFeatureLevel> levels;
};

// A weapon that a partner carries.
struct PartnerWeaponTemplate {
    unsigned tmplId = 0;
    std::string name;
    int damageType = 0;
    std::vector<uint16_t> attrList;                                     // attribute ids
    std::map<int, std::vector<PartnerEquipConsumeItem>> rankItemList;   // what reaching one costs
    std::map<int, std::vector<PartnerEquipConsumeItem>> levelItemList;  // what reaching one costs
    int rankMoneyDict = 0;
    int rankAttrDict = 0;
    int levelMoneyDict = 0;
    int levelAttrDict = 0;
    int levelBaseAttr = 0;
    std::map<int, PartnerWeaponRankInfo> rankList;
    std::map<int, PartnerWeaponFeature> featureLogicList;
    int starCollectDict = 0;
    int levelCollectDict = 0;
    int rankCollectDict = 0;
    uint16_t weaponStar = 0;
    int upstarConsumeItemId = 0;
    std::map<uint16_t, std::vector<int>> starAttrList;  // attribute ids; as many entries as stars
};

}  // namespace qd

void LoadALLPartnerWeaponTemplates();
