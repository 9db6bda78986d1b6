#include "Classes/Template/ServerConfigTemplate.h"

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, ServerConfigTemplate& config) {
    row.ints("accountLevelLimit", config.accountLevelLimit, "WeaponRankLimit", config.WeaponRankLimit,
             "PartnerEquipRankLimit", config.PartnerEquipRankLimit,
             "PartnerWeaponRankLimit", config.PartnerWeaponRankLimit, "ClothesRankLimit", config.ClothesRankLimit,
             "PartnerGroupExLevel", config.PartnerGroupExLevel, "resetGameTimeHourByDay", config.resetGameTimeHourByDay,
             "maxPassStageCount", config.maxPassStageCount, "EquipBaseAttrValDict", config.EquipBaseAttrValDict,
             "EquipMainAttrValDict", config.EquipMainAttrValDict, "EquipLevelDict", config.EquipLevelDict,
             "equipRankDict", config.equipRankDict, "partnerStarItemDictId", config.partnerStarItemDictId,
             "partnerStarGoldDictId", config.partnerStarGoldDictId,
             "partnerStarComposeDictId", config.partnerStarComposeDictId,
             "partnerDecomposeItemDictId", config.partnerDecomposeItemDictId,
             "partnerEquipLevelLimitDict", config.partnerEquipLevelLimitDict,
             "PartnerEquipLevelDict", config.PartnerEquipLevelDict, "partnerEquipRankDict", config.partnerEquipRankDict,
             "partnerEquipUnlockPositionDict", config.partnerEquipUnlockPositionDict,
             "clothesLevelLimitDict", config.clothesLevelLimitDict,
             "avatarClothesUnlockPositionDict", config.avatarClothesUnlockPositionDict,
             "ChipCodingCostDictId", config.ChipCodingCostDictId,
             "chipWashConsumeCodeDict", config.chipWashConsumeCodeDict,
             "chipResolvedOutputDict", config.chipResolvedOutputDict, "ExpSupplyItemIdDict", config.ExpSupplyItemIdDict,
             "probationLevelDictId", config.probationLevelDictId, "expandConsumesDictId", config.expandConsumesDictId,
             "costEnergyDictId", config.costEnergyDictId, "geneAttrDict", config.geneAttrDict,
             "partnerGeneAttrDict", config.partnerGeneAttrDict,
             "avWeaponStarRatioDictId", config.avWeaponStarRatioDictId,
             "parWeaponStarRatioDictId", config.parWeaponStarRatioDictId, "GoldItemTmplId", config.GoldItemTmplId,
             "CoderBaseQuality", config.CoderBaseQuality, "costPassStagGoodsId", config.costPassStagGoodsId,
             "costEnergyGoodsId", config.costEnergyGoodsId, "costGoldGoodsId", config.costGoldGoodsId,
             "competitionShopTmplId", config.competitionShopTmplId, "normalShopId", config.normalShopId,
             "randomShopId", config.randomShopId, "expandOnceCapacity", config.expandOnceCapacity,
             "avWeaponUpstarConsumeItemCount", config.avWeaponUpstarConsumeItemCount,
             "avWeaponUpstarConsumeGold", config.avWeaponUpstarConsumeGold,
             "avWeaponUpstarComplateItemCount", config.avWeaponUpstarComplateItemCount,
             "parWeaponUpstarConsumeItemCount", config.parWeaponUpstarConsumeItemCount,
             "parWeaponUpstarConsumeGold", config.parWeaponUpstarConsumeGold,
             "avGeneUpRankConsumeGold", config.avGeneUpRankConsumeGold,
             "parGeneUpRankConsumeGold", config.parGeneUpRankConsumeGold, "EquipEffectId", config.EquipEffectId,
             "chipEffectId", config.chipEffectId, "PartnerEquipEffectId", config.PartnerEquipEffectId,
             "weaponEffectId", config.weaponEffectId, "collectEffectId", config.collectEffectId,
             "hpTriggerDamageImmuneEffectId", config.hpTriggerDamageImmuneEffectId,
             "winInvinciblEffectId", config.winInvinciblEffectId,
             "partnerSubvertEffectId", config.partnerSubvertEffectId, "AutoTurnableTime", config.AutoTurnableTime,
             "WeaponReloadDelay", config.WeaponReloadDelay, "partnerGroupId", config.partnerGroupId,
             "avatarGroupId", config.avatarGroupId, "PartnerCutGroupTime", config.PartnerCutGroupTime,
             "partnerFollowDis", config.partnerFollowDis, "probationAvatarStageId", config.probationAvatarStageId,
             "probationWeaponStageId", config.probationWeaponStageId, "weaponReloadResId", config.weaponReloadResId,
             "physicalHitResId", config.physicalHitResId, "fireHitResId", config.fireHitResId,
             "coldHitResId", config.coldHitResId, "lightingHitResId", config.lightingHitResId,
             "acidHitResId", config.acidHitResId, "getItemResId", config.getItemResId,
             "hpIncreasedResId", config.hpIncreasedResId);
    row.nums("energyBuyLimit", config.energyBuyLimit, "upNameCDTime", config.upNameCDTime,
             "armorImpactDictId", config.armorImpactDictId, "resistImpactDictId", config.resistImpactDictId,
             "chipShopId", config.chipShopId, "firstPayRewardId", config.firstPayRewardId,
             "randomEffectDelay", config.randomEffectDelay, "partnerFollowInterval", config.partnerFollowInterval,
             "partnerCutStatusInterval", config.partnerCutStatusInterval,
             "partnerSubvertTimeGain", config.partnerSubvertTimeGain,
             "partnerSubvertTimeThreshold", config.partnerSubvertTimeThreshold,
             "partnerSkillAnger", config.partnerSkillAnger,
             "partnerSKillAngerForKillTarget", config.partnerSKillAngerForKillTarget,
             "partnerSkillAngerForHurt", config.partnerSkillAngerForHurt);
    row.uints("vigourBuyLimit", config.vigourBuyLimit, "adventureCount", config.adventureCount,
              "avatarStarComposeDictId", config.avatarStarComposeDictId,
              "avatarStarGoldDictId", config.avatarStarGoldDictId, "avatarStarItemDictId", config.avatarStarItemDictId,
              "costVigourDictId", config.costVigourDictId, "costStageCountDictId", config.costStageCountDictId,
              "costGoldDict", config.costGoldDict, "costGoldPaySuperMoneyDict", config.costGoldPaySuperMoneyDict,
              "costVigourGoodsId", config.costVigourGoodsId, "upNameCostGoodsId", config.upNameCostGoodsId,
              "costBaseEnergy", config.costBaseEnergy, "costBaseVigour", config.costBaseVigour,
              "adventureEnterId", config.adventureEnterId);
    row.flags("isShowBox", config.isShowBox);
    row.reals("hatredDownForPartnerDead", config.hatredDownForPartnerDead);
    row.texts("weaponReloadResAction", config.weaponReloadResAction, "hitAction", config.hitAction,
              "getItemResAction", config.getItemResAction, "getItemTailing", config.getItemTailing,
              "hpIncreasedAction", config.hpIncreasedAction);
    row.pairsLast("geneRankIconDict", "rank", "icon", config.geneRankIconDict);
    row.pairsLast("proLoadSpineList", "resName", "spineId", config.proLoadSpineList);
    row.values("avatarBuffList", "id", config.avatarBuffList);
}

ServerConfigTemplate* ServerConfigTemplate::getInstance() {
    static auto* config = new ServerConfigTemplate;
    return config;
}

int ServerConfigTemplate::getProLoadSpineId(const std::string& resName) const {
    const auto found = proLoadSpineList.find(resName);
    return found == proLoadSpineList.end() ? 0 : found->second;
}

}  // namespace qd

void LoadServerConfigTemplate() {
    qd::DataFile file("template/tpl_serverconfig.json", {qd::ErrorLog, "tpl_serverconfig.json"});
    const auto records = file.records();
    if (records.Empty() || !file.enter(records[0])) return;
    read(qd::Row(records[0], file), *qd::ServerConfigTemplate::getInstance());
    file.rows = 1;
}
