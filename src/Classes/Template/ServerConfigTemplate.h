#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// The named constants of the game: limits, intervals, and which record serves which purpose.
struct ServerConfigTemplate {
    static ServerConfigTemplate* getInstance();

    int accountLevelLimit = 0;
    int resetGameTimeHourByDay = 5;  // when the day of the game begins
    int PartnerGroupExLevel = 0;     // account level of the second group of partners
    int energyBuyLimit = 0;
    int vigourBuyLimit = 0;
    int adventureCount = 3;
    int maxPassStageCount = 0;   // patrols at once
    int expandOnceCapacity = 0;  // places that one extension of the store adds
    uint64_t upNameCDTime = 0;   // days

    // Common dictionaries
    int WeaponRankLimit = 0;        // highest one by the hero's level
    int ClothesRankLimit = 0;       // highest one by the hero's level
    int clothesLevelLimitDict = 0;  // highest one by the hero's level
    // by the partner's level
    int PartnerEquipRankLimit = 0;
    int PartnerWeaponRankLimit = 0;
    int partnerEquipLevelLimitDict = 0;
    // key of the bundle by level or rank
    int EquipLevelDict = 0;
    int equipRankDict = 0;
    int PartnerEquipLevelDict = 0;
    int partnerEquipRankDict = 0;
    int avatarClothesUnlockPositionDict = 0;  // level by place
    int partnerEquipUnlockPositionDict = 0;   // level by place
    int avatarStarComposeDictId = 0;          // by star
    int avatarStarGoldDictId = 0;             // by star
    int avatarStarItemDictId = 0;             // by star
    int partnerStarComposeDictId = 0;
    int partnerStarGoldDictId = 0;
    int partnerStarItemDictId = 0;
    int partnerDecomposeItemDictId = 0;
    int avWeaponUpstarConsumeItemCount = 0;
    int avWeaponUpstarConsumeGold = 0;
    int avWeaponUpstarComplateItemCount = 0;  // without effect
    int avWeaponStarRatioDictId = 0;
    int parWeaponUpstarConsumeItemCount = 0;
    int parWeaponUpstarConsumeGold = 0;
    int parWeaponStarRatioDictId = 0;
    int avGeneUpRankConsumeGold = 0;   // by rank
    int parGeneUpRankConsumeGold = 0;  // by rank
    int ChipCodingCostDictId = 0;      // by the chip's level
    int chipWashConsumeCodeDict = 0;   // by the chip's level
    int chipResolvedOutputDict = 0;    // by the chip's level
    int costEnergyDictId = 0;          // by the number of purchases
    int expandConsumesDictId = 0;      // by the number of purchases
    int costVigourDictId = 0;
    int costStageCountDictId = 0;
    int costGoldPaySuperMoneyDict = 0;
    int costGoldDict = 0;  // by VIP level
    int ExpSupplyItemIdDict = 0;
    int probationLevelDictId = 0;
    int armorImpactDictId = 0;   // without effect
    int resistImpactDictId = 0;  // without effect

    // Bundles of attributes by level
    int EquipBaseAttrValDict = 0;
    int EquipMainAttrValDict = 0;
    int geneAttrDict = 0;
    int partnerGeneAttrDict = 0;  // without effect

    // Goods, shops and amounts
    int costPassStagGoodsId = 0;
    int costEnergyGoodsId = 0;
    int costGoldGoodsId = 0;
    int costVigourGoodsId = 0;
    int upNameCostGoodsId = 0;
    int costBaseEnergy = 0;  // that one purchase gives
    int costBaseVigour = 0;  // that one purchase gives
    int competitionShopTmplId = 0;
    int normalShopId = 0;
    int randomShopId = 0;
    int chipShopId = 0;
    int firstPayRewardId = 0;
    int GoldItemTmplId = 0;
    int CoderBaseQuality = 0;
    int adventureEnterId = 0;  // without effect

    // Effects that the game itself gives
    int EquipEffectId = 0;
    int chipEffectId = 0;
    int PartnerEquipEffectId = 0;
    int weaponEffectId = 0;
    int collectEffectId = 0;
    int hpTriggerDamageImmuneEffectId = 58;
    int winInvinciblEffectId = 0;
    int partnerSubvertEffectId = 0;
    float randomEffectDelay = 0;  // seconds

    // Battle
    bool isShowBox = false;     // draws the monsters' boxes
    int AutoTurnableTime = 0;   // without effect
    int WeaponReloadDelay = 0;  // milliseconds
    int partnerGroupId = 0;     // without effect
    int avatarGroupId = 0;      // attributes on the detail screens
    int PartnerCutGroupTime = 0;
    int partnerFollowDis = 0;
    int partnerFollowInterval = 0;
    int partnerCutStatusInterval = 0;
    float hatredDownForPartnerDead = 0;
    float partnerSubvertTimeGain = 0;
    float partnerSubvertTimeThreshold = 0;
    int partnerSkillAnger = 0;  // a skill is ready at this much
    int partnerSKillAngerForKillTarget = 0;
    int partnerSkillAngerForHurt = 0;
    int probationAvatarStageId = 0;  // for trying a hero
    int probationWeaponStageId = 0;  // for trying a weapon

    // Skeletons and animations of small effects
    int physicalHitResId = 0;
    int fireHitResId = 0;
    int coldHitResId = 0;
    int lightingHitResId = 0;
    int acidHitResId = 0;
    int weaponReloadResId = 0;
    int getItemResId = 0;
    int hpIncreasedResId = 0;
    std::string hitAction = "hit";
    std::string weaponReloadResAction = "stand";
    std::string getItemResAction = "stand";
    std::string hpIncreasedAction = "hit";
    std::string getItemTailing;

    std::map<unsigned, std::string> geneRankIconDict;
    std::map<std::string, int> proLoadSpineList;  // skeletons to load ahead, by resource name
    std::vector<int> avatarBuffList;

    // --- Kept for other callers ---
    int getProLoadSpineId(const std::string& resName) const;  // 0 when there is none
};

}  // namespace qd

void LoadServerConfigTemplate();
