#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// The named constants of the game: limits, intervals, and which record serves which purpose.
struct ServerConfigTemplate {
    static ServerConfigTemplate* getInstance();
    int getProLoadSpineId(const std::string& resName) const;  // 0 when there is none

    int accountLevelLimit = 0;
    int resetGameTimeHourByDay = 5;  // when the day of the game begins
    int PartnerGroupExLevel = 0;     // account level of the second group of partners
    int energyBuyLimit = 0;
    int vigourBuyLimit = 0, adventureCount = 3;
    int maxPassStageCount = 0;   // patrols at once
    int expandOnceCapacity = 0;  // places that one extension of the store adds
    uint64_t upNameCDTime = 0;   // days

    // Common dictionaries
    int WeaponRankLimit = 0, ClothesRankLimit = 0, clothesLevelLimitDict = 0;  // highest one by the hero's level
    // by the partner's level
    int PartnerEquipRankLimit = 0, PartnerWeaponRankLimit = 0, partnerEquipLevelLimitDict = 0;
    // key of the bundle by level or rank
    int EquipLevelDict = 0, equipRankDict = 0, PartnerEquipLevelDict = 0, partnerEquipRankDict = 0;
    int avatarClothesUnlockPositionDict = 0, partnerEquipUnlockPositionDict = 0;          // level by place
    int avatarStarComposeDictId = 0, avatarStarGoldDictId = 0, avatarStarItemDictId = 0;  // by star
    int partnerStarComposeDictId = 0, partnerStarGoldDictId = 0, partnerStarItemDictId = 0,
        partnerDecomposeItemDictId = 0;
    int avWeaponUpstarConsumeItemCount = 0, avWeaponUpstarConsumeGold = 0, avWeaponUpstarComplateItemCount = 0,
        avWeaponStarRatioDictId = 0;
    int parWeaponUpstarConsumeItemCount = 0, parWeaponUpstarConsumeGold = 0, parWeaponStarRatioDictId = 0;
    int avGeneUpRankConsumeGold = 0, parGeneUpRankConsumeGold = 0;                          // by rank
    int ChipCodingCostDictId = 0, chipWashConsumeCodeDict = 0, chipResolvedOutputDict = 0;  // by the chip's level
    int costEnergyDictId = 0, expandConsumesDictId = 0;  // by the number of purchases
    int costVigourDictId = 0, costStageCountDictId = 0, costGoldPaySuperMoneyDict = 0;
    int costGoldDict = 0;  // by VIP level
    int ExpSupplyItemIdDict = 0, probationLevelDictId = 0;
    int armorImpactDictId = 0, resistImpactDictId = 0;

    // Bundles of attributes by level
    int EquipBaseAttrValDict = 0, EquipMainAttrValDict = 0, geneAttrDict = 0, partnerGeneAttrDict = 0;

    // Goods, shops and amounts
    int costPassStagGoodsId = 0, costEnergyGoodsId = 0, costGoldGoodsId = 0;
    int costVigourGoodsId = 0, upNameCostGoodsId = 0;
    int costBaseEnergy = 0, costBaseVigour = 0;  // that one purchase gives
    int competitionShopTmplId = 0, normalShopId = 0, randomShopId = 0;
    int chipShopId = 0, firstPayRewardId = 0;
    int GoldItemTmplId = 0, CoderBaseQuality = 0;
    int adventureEnterId = 0;

    // Effects that the game itself gives
    int EquipEffectId = 0, chipEffectId = 0, PartnerEquipEffectId = 0, weaponEffectId = 0, collectEffectId = 0;
    int hpTriggerDamageImmuneEffectId = 58, winInvinciblEffectId = 0, partnerSubvertEffectId = 0;
    float randomEffectDelay = 0;  // seconds

    // Battle
    bool isShowBox = false;                           // draws the monsters' boxes
    int AutoTurnableTime = 0, WeaponReloadDelay = 0;  // milliseconds
    int partnerGroupId = 0, avatarGroupId = 0;        // attributes on the detail screens
    int PartnerCutGroupTime = 0, partnerFollowDis = 0;
    int partnerFollowInterval = 0, partnerCutStatusInterval = 0;
    float hatredDownForPartnerDead = 0;
    float partnerSubvertTimeGain = 0, partnerSubvertTimeThreshold = 0;
    int partnerSkillAnger = 0;  // a skill is ready at this much
    int partnerSKillAngerForKillTarget = 0, partnerSkillAngerForHurt = 0;
    int probationAvatarStageId = 0, probationWeaponStageId = 0;  // stages for trying a hero or a weapon

    // Skeletons and animations of small effects
    int physicalHitResId = 0, fireHitResId = 0, coldHitResId = 0, lightingHitResId = 0, acidHitResId = 0;
    int weaponReloadResId = 0, getItemResId = 0, hpIncreasedResId = 0;
    std::string hitAction = "hit", weaponReloadResAction = "stand", getItemResAction = "stand",
                hpIncreasedAction = "hit", getItemTailing;

    std::map<unsigned, std::string> geneRankIconDict;
    std::map<std::string, int> proLoadSpineList;  // skeletons to load ahead, by resource name
    std::vector<int> avatarBuffList;
};

}  // namespace qd

void LoadServerConfigTemplate();
