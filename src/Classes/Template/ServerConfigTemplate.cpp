#include "Classes/Template/ServerConfigTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ServerConfigTemplate& config) {
    row.ints("accountLevelLimit", config.accountLevelLimit, "resetGameTimeHourByDay", config.resetGameTimeHourByDay,
             "PartnerGroupExLevel", config.PartnerGroupExLevel, "maxPassStageCount", config.maxPassStageCount,
             "expandOnceCapacity", config.expandOnceCapacity, "WeaponRankLimit", config.WeaponRankLimit,
             "ClothesRankLimit", config.ClothesRankLimit, "clothesLevelLimitDict", config.clothesLevelLimitDict,
             "PartnerEquipRankLimit", config.PartnerEquipRankLimit,
             "PartnerWeaponRankLimit", config.PartnerWeaponRankLimit,
             "partnerEquipLevelLimitDict", config.partnerEquipLevelLimitDict, "EquipLevelDict", config.EquipLevelDict,
             "equipRankDict", config.equipRankDict, "PartnerEquipLevelDict", config.PartnerEquipLevelDict,
             "partnerEquipRankDict", config.partnerEquipRankDict,
             "avatarClothesUnlockPositionDict", config.avatarClothesUnlockPositionDict,
             "partnerEquipUnlockPositionDict", config.partnerEquipUnlockPositionDict,
             "partnerStarComposeDictId", config.partnerStarComposeDictId,
             "partnerStarGoldDictId", config.partnerStarGoldDictId,
             "partnerStarItemDictId", config.partnerStarItemDictId,
             "partnerDecomposeItemDictId", config.partnerDecomposeItemDictId,
             "avWeaponUpstarConsumeItemCount", config.avWeaponUpstarConsumeItemCount,
             "avWeaponUpstarConsumeGold", config.avWeaponUpstarConsumeGold,
             "avWeaponUpstarComplateItemCount", config.avWeaponUpstarComplateItemCount,
             "avWeaponStarRatioDictId", config.avWeaponStarRatioDictId,
             "parWeaponUpstarConsumeItemCount", config.parWeaponUpstarConsumeItemCount,
             "parWeaponUpstarConsumeGold", config.parWeaponUpstarConsumeGold,
             "parWeaponStarRatioDictId", config.parWeaponStarRatioDictId,
             "avGeneUpRankConsumeGold", config.avGeneUpRankConsumeGold,
             "parGeneUpRankConsumeGold", config.parGeneUpRankConsumeGold,
             "ChipCodingCostDictId", config.ChipCodingCostDictId,
             "chipWashConsumeCodeDict", config.chipWashConsumeCodeDict,
             "chipResolvedOutputDict", config.chipResolvedOutputDict, "costEnergyDictId", config.costEnergyDictId,
             "expandConsumesDictId", config.expandConsumesDictId, "ExpSupplyItemIdDict", config.ExpSupplyItemIdDict,
             "probationLevelDictId", config.probationLevelDictId, "EquipBaseAttrValDict", config.EquipBaseAttrValDict,
             "EquipMainAttrValDict", config.EquipMainAttrValDict, "geneAttrDict", config.geneAttrDict,
             "partnerGeneAttrDict", config.partnerGeneAttrDict, "costPassStagGoodsId", config.costPassStagGoodsId,
             "costEnergyGoodsId", config.costEnergyGoodsId, "costGoldGoodsId", config.costGoldGoodsId,
             "competitionShopTmplId", config.competitionShopTmplId, "normalShopId", config.normalShopId,
             "randomShopId", config.randomShopId, "GoldItemTmplId", config.GoldItemTmplId,
             "CoderBaseQuality", config.CoderBaseQuality, "EquipEffectId", config.EquipEffectId,
             "chipEffectId", config.chipEffectId, "PartnerEquipEffectId", config.PartnerEquipEffectId,
             "weaponEffectId", config.weaponEffectId, "collectEffectId", config.collectEffectId,
             "hpTriggerDamageImmuneEffectId", config.hpTriggerDamageImmuneEffectId,
             "winInvinciblEffectId", config.winInvinciblEffectId,
             "partnerSubvertEffectId", config.partnerSubvertEffectId, "AutoTurnableTime", config.AutoTurnableTime,
             "WeaponReloadDelay", config.WeaponReloadDelay, "partnerGroupId", config.partnerGroupId,
             "avatarGroupId", config.avatarGroupId, "PartnerCutGroupTime", config.PartnerCutGroupTime,
             "partnerFollowDis", config.partnerFollowDis, "probationAvatarStageId", config.probationAvatarStageId,
             "probationWeaponStageId", config.probationWeaponStageId, "physicalHitResId", config.physicalHitResId,
             "fireHitResId", config.fireHitResId, "coldHitResId", config.coldHitResId,
             "lightingHitResId", config.lightingHitResId, "acidHitResId", config.acidHitResId,
             "weaponReloadResId", config.weaponReloadResId, "getItemResId", config.getItemResId,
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
              "costGoldPaySuperMoneyDict", config.costGoldPaySuperMoneyDict, "costGoldDict", config.costGoldDict,
              "costVigourGoodsId", config.costVigourGoodsId, "upNameCostGoodsId", config.upNameCostGoodsId,
              "costBaseEnergy", config.costBaseEnergy, "costBaseVigour", config.costBaseVigour,
              "adventureEnterId", config.adventureEnterId);
    row.flags("isShowBox", config.isShowBox);
    row.reals("hatredDownForPartnerDead", config.hatredDownForPartnerDead);
    row.texts("hitAction", config.hitAction, "weaponReloadResAction", config.weaponReloadResAction,
              "getItemResAction", config.getItemResAction, "hpIncreasedAction", config.hpIncreasedAction,
              "getItemTailing", config.getItemTailing);
    row.pairsLast("geneRankIconDict", "rank", "icon", config.geneRankIconDict);
    row.pairsLast("proLoadSpineList", "resName", "spineId", config.proLoadSpineList);
    row.values("avatarBuffList", "id", config.avatarBuffList);
    row.refers<CommonDictTemplate>("WeaponRankLimit", "ClothesRankLimit", "clothesLevelLimitDict",
                                   "PartnerEquipRankLimit", "PartnerWeaponRankLimit", "partnerEquipLevelLimitDict",
                                   "EquipLevelDict", "equipRankDict", "PartnerEquipLevelDict", "partnerEquipRankDict",
                                   "avatarClothesUnlockPositionDict", "partnerEquipUnlockPositionDict");
    row.refers<CommonDictTemplate>("avatarStarComposeDictId", "avatarStarGoldDictId", "avatarStarItemDictId",
                                   "partnerStarComposeDictId", "partnerStarGoldDictId", "partnerStarItemDictId",
                                   "avWeaponUpstarConsumeItemCount", "avWeaponUpstarConsumeGold",
                                   "avWeaponStarRatioDictId", "parWeaponUpstarConsumeItemCount",
                                   "parWeaponUpstarConsumeGold", "parWeaponStarRatioDictId");
    row.refers<CommonDictTemplate>("avGeneUpRankConsumeGold", "parGeneUpRankConsumeGold", "ChipCodingCostDictId",
                                   "chipWashConsumeCodeDict", "chipResolvedOutputDict", "costEnergyDictId",
                                   "expandConsumesDictId", "costVigourDictId", "costStageCountDictId",
                                   "costGoldPaySuperMoneyDict", "costGoldDict", "ExpSupplyItemIdDict",
                                   "probationLevelDictId");
    row.refers<AttrGroupDictTemplate>("EquipBaseAttrValDict", "EquipMainAttrValDict", "geneAttrDict",
                                      "partnerGeneAttrDict");
    row.refers<GoodsTemplate>("costPassStagGoodsId", "costEnergyGoodsId", "costGoldGoodsId", "costVigourGoodsId",
                              "upNameCostGoodsId");
    row.refers<ShopTemplate>("competitionShopTmplId", "normalShopId", "randomShopId", "chipShopId");
    row.refers<EffectTemplate>("EquipEffectId", "chipEffectId", "PartnerEquipEffectId", "weaponEffectId",
                               "collectEffectId", "hpTriggerDamageImmuneEffectId", "winInvinciblEffectId",
                               "partnerSubvertEffectId");
    row.refers<ItemTemplate>("GoldItemTmplId");
    row.refers<PropGroupTemplate>("partnerGroupId", "avatarGroupId");
    row.refers<StageTemplate>("probationAvatarStageId", "probationWeaponStageId");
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
