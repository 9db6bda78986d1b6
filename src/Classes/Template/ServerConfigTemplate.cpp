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
    row.integer("accountLevelLimit", config.accountLevelLimit);
    row.integer("resetGameTimeHourByDay", config.resetGameTimeHourByDay);
    row.integer("PartnerGroupExLevel", config.PartnerGroupExLevel);
    row.integer("maxPassStageCount", config.maxPassStageCount);
    row.integer("expandOnceCapacity", config.expandOnceCapacity);
    row.integer("WeaponRankLimit", config.WeaponRankLimit);
    row.integer("ClothesRankLimit", config.ClothesRankLimit);
    row.integer("clothesLevelLimitDict", config.clothesLevelLimitDict);
    row.integer("PartnerEquipRankLimit", config.PartnerEquipRankLimit);
    row.integer("PartnerWeaponRankLimit", config.PartnerWeaponRankLimit);
    row.integer("partnerEquipLevelLimitDict", config.partnerEquipLevelLimitDict);
    row.integer("EquipLevelDict", config.EquipLevelDict);
    row.integer("equipRankDict", config.equipRankDict);
    row.integer("PartnerEquipLevelDict", config.PartnerEquipLevelDict);
    row.integer("partnerEquipRankDict", config.partnerEquipRankDict);
    row.integer("avatarClothesUnlockPositionDict", config.avatarClothesUnlockPositionDict);
    row.integer("partnerEquipUnlockPositionDict", config.partnerEquipUnlockPositionDict);
    row.integer("partnerStarComposeDictId", config.partnerStarComposeDictId);
    row.integer("partnerStarGoldDictId", config.partnerStarGoldDictId);
    row.integer("partnerStarItemDictId", config.partnerStarItemDictId);
    row.integer("partnerDecomposeItemDictId", config.partnerDecomposeItemDictId);
    row.integer("avWeaponUpstarConsumeItemCount", config.avWeaponUpstarConsumeItemCount);
    row.integer("avWeaponUpstarConsumeGold", config.avWeaponUpstarConsumeGold);
    row.integer("avWeaponUpstarComplateItemCount", config.avWeaponUpstarComplateItemCount);
    row.integer("avWeaponStarRatioDictId", config.avWeaponStarRatioDictId);
    row.integer("parWeaponUpstarConsumeItemCount", config.parWeaponUpstarConsumeItemCount);
    row.integer("parWeaponUpstarConsumeGold", config.parWeaponUpstarConsumeGold);
    row.integer("parWeaponStarRatioDictId", config.parWeaponStarRatioDictId);
    row.integer("avGeneUpRankConsumeGold", config.avGeneUpRankConsumeGold);
    row.integer("parGeneUpRankConsumeGold", config.parGeneUpRankConsumeGold);
    row.integer("ChipCodingCostDictId", config.ChipCodingCostDictId);
    row.integer("chipWashConsumeCodeDict", config.chipWashConsumeCodeDict);
    row.integer("chipResolvedOutputDict", config.chipResolvedOutputDict);
    row.integer("costEnergyDictId", config.costEnergyDictId);
    row.integer("expandConsumesDictId", config.expandConsumesDictId);
    row.integer("ExpSupplyItemIdDict", config.ExpSupplyItemIdDict);
    row.integer("probationLevelDictId", config.probationLevelDictId);
    row.integer("EquipBaseAttrValDict", config.EquipBaseAttrValDict);
    row.integer("EquipMainAttrValDict", config.EquipMainAttrValDict);
    row.integer("geneAttrDict", config.geneAttrDict);
    row.integer("partnerGeneAttrDict", config.partnerGeneAttrDict);
    row.integer("costPassStagGoodsId", config.costPassStagGoodsId);
    row.integer("costEnergyGoodsId", config.costEnergyGoodsId);
    row.integer("costGoldGoodsId", config.costGoldGoodsId);
    row.integer("competitionShopTmplId", config.competitionShopTmplId);
    row.integer("normalShopId", config.normalShopId);
    row.integer("randomShopId", config.randomShopId);
    row.integer("GoldItemTmplId", config.GoldItemTmplId);
    row.integer("CoderBaseQuality", config.CoderBaseQuality);
    row.integer("EquipEffectId", config.EquipEffectId);
    row.integer("chipEffectId", config.chipEffectId);
    row.integer("PartnerEquipEffectId", config.PartnerEquipEffectId);
    row.integer("weaponEffectId", config.weaponEffectId);
    row.integer("collectEffectId", config.collectEffectId);
    row.integer("hpTriggerDamageImmuneEffectId", config.hpTriggerDamageImmuneEffectId);
    row.integer("winInvinciblEffectId", config.winInvinciblEffectId);
    row.integer("partnerSubvertEffectId", config.partnerSubvertEffectId);
    row.integer("AutoTurnableTime", config.AutoTurnableTime);
    row.integer("WeaponReloadDelay", config.WeaponReloadDelay);
    row.integer("partnerGroupId", config.partnerGroupId);
    row.integer("avatarGroupId", config.avatarGroupId);
    row.integer("PartnerCutGroupTime", config.PartnerCutGroupTime);
    row.integer("partnerFollowDis", config.partnerFollowDis);
    row.integer("probationAvatarStageId", config.probationAvatarStageId);
    row.integer("probationWeaponStageId", config.probationWeaponStageId);
    row.integer("physicalHitResId", config.physicalHitResId);
    row.integer("fireHitResId", config.fireHitResId);
    row.integer("coldHitResId", config.coldHitResId);
    row.integer("lightingHitResId", config.lightingHitResId);
    row.integer("acidHitResId", config.acidHitResId);
    row.integer("weaponReloadResId", config.weaponReloadResId);
    row.integer("getItemResId", config.getItemResId);
    row.integer("hpIncreasedResId", config.hpIncreasedResId);
    row.number("energyBuyLimit", config.energyBuyLimit);
    row.number("upNameCDTime", config.upNameCDTime);
    row.number("armorImpactDictId", config.armorImpactDictId);
    row.number("resistImpactDictId", config.resistImpactDictId);
    row.number("chipShopId", config.chipShopId);
    row.number("firstPayRewardId", config.firstPayRewardId);
    row.number("randomEffectDelay", config.randomEffectDelay);
    row.number("partnerFollowInterval", config.partnerFollowInterval);
    row.number("partnerCutStatusInterval", config.partnerCutStatusInterval);
    row.number("partnerSubvertTimeGain", config.partnerSubvertTimeGain);
    row.number("partnerSubvertTimeThreshold", config.partnerSubvertTimeThreshold);
    row.number("partnerSkillAnger", config.partnerSkillAnger);
    row.number("partnerSKillAngerForKillTarget", config.partnerSKillAngerForKillTarget);
    row.number("partnerSkillAngerForHurt", config.partnerSkillAngerForHurt);
    row.natural("vigourBuyLimit", config.vigourBuyLimit);
    row.natural("adventureCount", config.adventureCount);
    row.natural("avatarStarComposeDictId", config.avatarStarComposeDictId);
    row.natural("avatarStarGoldDictId", config.avatarStarGoldDictId);
    row.natural("avatarStarItemDictId", config.avatarStarItemDictId);
    row.natural("costVigourDictId", config.costVigourDictId);
    row.natural("costStageCountDictId", config.costStageCountDictId);
    row.natural("costGoldPaySuperMoneyDict", config.costGoldPaySuperMoneyDict);
    row.natural("costGoldDict", config.costGoldDict);
    row.natural("costVigourGoodsId", config.costVigourGoodsId);
    row.natural("upNameCostGoodsId", config.upNameCostGoodsId);
    row.natural("costBaseEnergy", config.costBaseEnergy);
    row.natural("costBaseVigour", config.costBaseVigour);
    row.natural("adventureEnterId", config.adventureEnterId);
    row.flag("isShowBox", config.isShowBox);
    row.fraction("hatredDownForPartnerDead", config.hatredDownForPartnerDead);
    row.text("hitAction", config.hitAction);
    row.text("weaponReloadResAction", config.weaponReloadResAction);
    row.text("getItemResAction", config.getItemResAction);
    row.text("hpIncreasedAction", config.hpIncreasedAction);
    row.text("getItemTailing", config.getItemTailing);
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
