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
    row.FIELDS(
        config.accountLevelLimit, config.resetGameTimeHourByDay, config.PartnerGroupExLevel, config.maxPassStageCount,
        config.expandOnceCapacity, config.WeaponRankLimit, config.ClothesRankLimit, config.clothesLevelLimitDict,
        config.PartnerEquipRankLimit, config.PartnerWeaponRankLimit, config.partnerEquipLevelLimitDict,
        config.EquipLevelDict, config.equipRankDict, config.PartnerEquipLevelDict, config.partnerEquipRankDict,
        config.avatarClothesUnlockPositionDict, config.partnerEquipUnlockPositionDict, config.partnerStarComposeDictId,
        config.partnerStarGoldDictId, config.partnerStarItemDictId, config.partnerDecomposeItemDictId,
        config.avWeaponUpstarConsumeItemCount, config.avWeaponUpstarConsumeGold, config.avWeaponUpstarComplateItemCount,
        config.avWeaponStarRatioDictId, config.parWeaponUpstarConsumeItemCount, config.parWeaponUpstarConsumeGold,
        config.parWeaponStarRatioDictId, config.avGeneUpRankConsumeGold, config.parGeneUpRankConsumeGold,
        config.ChipCodingCostDictId, config.chipWashConsumeCodeDict, config.chipResolvedOutputDict,
        config.costEnergyDictId, config.expandConsumesDictId, config.ExpSupplyItemIdDict, config.probationLevelDictId,
        config.EquipBaseAttrValDict, config.EquipMainAttrValDict, config.geneAttrDict, config.partnerGeneAttrDict,
        config.costPassStagGoodsId, config.costEnergyGoodsId, config.costGoldGoodsId, config.competitionShopTmplId,
        config.normalShopId, config.randomShopId, config.GoldItemTmplId, config.CoderBaseQuality, config.EquipEffectId,
        config.chipEffectId, config.PartnerEquipEffectId, config.weaponEffectId, config.collectEffectId,
        config.hpTriggerDamageImmuneEffectId, config.winInvinciblEffectId, config.partnerSubvertEffectId,
        config.AutoTurnableTime, config.WeaponReloadDelay, config.partnerGroupId, config.avatarGroupId,
        config.PartnerCutGroupTime, config.partnerFollowDis, config.probationAvatarStageId,
        config.probationWeaponStageId, config.physicalHitResId, config.fireHitResId, config.coldHitResId,
        config.lightingHitResId, config.acidHitResId, config.weaponReloadResId, config.getItemResId,
        config.hpIncreasedResId);
    row.number("energyBuyLimit", config.energyBuyLimit);
    row.number("upNameCDTime", config.upNameCDTime);
    row.number("armorImpactDictId", config.armorImpactDictId);
    row.number("resistImpactDictId", config.resistImpactDictId);
    row.number("chipShopId", config.chipShopId);
    row.number("firstPayRewardId", config.firstPayRewardId);
    row.number("randomEffectDelay", config.randomEffectDelay);
    row.number("partnerFollowInterval", config.partnerFollowInterval);
    row.number("partnerCutStatusInterval", config.partnerCutStatusInterval);
    row.FIELDS(config.partnerSubvertTimeGain, config.partnerSubvertTimeThreshold);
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
    row.FIELDS(config.hatredDownForPartnerDead, config.hitAction, config.weaponReloadResAction, config.getItemResAction,
               config.hpIncreasedAction, config.getItemTailing);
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
