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

    // Levels, ranks and daily limits
    int accountLevelLimit = 0, WeaponRankLimit = 0, PartnerEquipRankLimit = 0, PartnerWeaponRankLimit = 0,
        ClothesRankLimit = 0;
    int PartnerGroupExLevel = 0;  // opens the second group of partners
    int resetGameTimeHourByDay = 5, maxPassStageCount = 0;
    int energyBuyLimit = 0;
    int vigourBuyLimit = 0, adventureCount = 3;
    uint64_t upNameCDTime = 0;

    // Common dictionaries, by level, rank, star or count
    int EquipBaseAttrValDict = 0, EquipMainAttrValDict = 0, EquipLevelDict = 0, equipRankDict = 0;
    int partnerStarItemDictId = 0, partnerStarGoldDictId = 0, partnerStarComposeDictId = 0,
        partnerDecomposeItemDictId = 0;
    int partnerEquipLevelLimitDict = 0, PartnerEquipLevelDict = 0, partnerEquipRankDict = 0,
        partnerEquipUnlockPositionDict = 0;
    int clothesLevelLimitDict = 0, avatarClothesUnlockPositionDict = 0;
    int avatarStarComposeDictId = 0, avatarStarGoldDictId = 0, avatarStarItemDictId = 0;
    int ChipCodingCostDictId = 0, chipWashConsumeCodeDict = 0, chipResolvedOutputDict = 0;
    int ExpSupplyItemIdDict = 0, probationLevelDictId = 0, expandConsumesDictId = 0, costEnergyDictId = 0;
    int costVigourDictId = 0, costStageCountDictId = 0, costGoldDict = 0, costGoldPaySuperMoneyDict = 0;
    int armorImpactDictId = 0, resistImpactDictId = 0;
    int geneAttrDict = 0, partnerGeneAttrDict = 0, avWeaponStarRatioDictId = 0, parWeaponStarRatioDictId = 0;

    // Prices, goods and shops
    int GoldItemTmplId = 0, CoderBaseQuality = 0;
    int costPassStagGoodsId = 0, costEnergyGoodsId = 0, costGoldGoodsId = 0;
    int costVigourGoodsId = 0, upNameCostGoodsId = 0, costBaseEnergy = 0, costBaseVigour = 0, adventureEnterId = 0;
    int competitionShopTmplId = 0, normalShopId = 0, randomShopId = 0;
    int chipShopId = 0, firstPayRewardId = 0;
    int expandOnceCapacity = 0;  // places that one extension of the warehouse adds
    int avWeaponUpstarConsumeItemCount = 0, avWeaponUpstarConsumeGold = 0, avWeaponUpstarComplateItemCount = 0;
    int parWeaponUpstarConsumeItemCount = 0, parWeaponUpstarConsumeGold = 0, avGeneUpRankConsumeGold = 0,
        parGeneUpRankConsumeGold = 0;

    // Effects that the game itself gives
    int EquipEffectId = 0, chipEffectId = 0, PartnerEquipEffectId = 0, weaponEffectId = 0, collectEffectId = 0;
    int hpTriggerDamageImmuneEffectId = 58, winInvinciblEffectId = 0, partnerSubvertEffectId = 0;
    float randomEffectDelay = 0;

    // Battle
    bool isShowBox = false;  // draws the monsters' boxes
    int AutoTurnableTime = 0, WeaponReloadDelay = 0;  // milliseconds
    int partnerGroupId = 0, avatarGroupId = 0, PartnerCutGroupTime = 0, partnerFollowDis = 0;
    int partnerFollowInterval = 0, partnerCutStatusInterval = 0;
    float hatredDownForPartnerDead = 0;
    float partnerSubvertTimeGain = 0, partnerSubvertTimeThreshold = 0;
    int partnerSkillAnger = 0;  // a skill is ready at this much
    int partnerSKillAngerForKillTarget = 0, partnerSkillAngerForHurt = 0;
    int probationAvatarStageId = 0, probationWeaponStageId = 0;  // stages for trying a hero or a weapon

    // Skeletons and animations of small effects
    int weaponReloadResId = 0, physicalHitResId = 0, fireHitResId = 0, coldHitResId = 0, lightingHitResId = 0,
        acidHitResId = 0;
    int getItemResId = 0, hpIncreasedResId = 0;
    std::string weaponReloadResAction = "stand", hitAction = "hit", getItemResAction = "stand", getItemTailing,
        hpIncreasedAction = "hit";

    std::map<unsigned, std::string> geneRankIconDict;
    std::map<std::string, int> proLoadSpineList;  // skeletons to load ahead, by resource name
    std::vector<int> avatarBuffList;
};

}  // namespace qd

void LoadServerConfigTemplate();
