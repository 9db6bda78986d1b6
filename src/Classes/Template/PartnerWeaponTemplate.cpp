#include "Classes/Template/PartnerWeaponTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/WeaponTemplate.h"

namespace qd {

void read(Row row, PartnerEquipConsumeItem& item) {
    row.FIELDS(item.itemId, item.count);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, PartnerWeaponFeatureLevelInfo& info) { row.FIELDS(info.id, info.level); }

void read(Row row, PartnerWeaponRankInfo& rank) {
    row.FIELDS(rank.id, rank.spineId, rank.name, rank.icon, rank.inclinedIcon, rank.resource, rank.actName);
    row.rows("levelList", rank.levelList);
}

void read(Row row, PartnerWeaponFeature& feature) {
    row.FIELDS(feature.id, feature.effectId, feature.effectType, feature.icon, feature.desc);
    Row values = row.object("levelDictObj");
    row.each("levelDict", [&](Row entry) {
        PartnerWeaponFeatureLevel level;
        entry.integer("level", level.level);
        Row value = values.object(std::to_string(level.level));
        level.param1 = value.typed(entry.text("paramType"), "paramNum");
        level.param2 = value.typed(entry.text("param2Type"), "param2Num");
        feature.levels.insert_or_assign(level.level, std::move(level));
    });
}

void read(Row row, PartnerWeaponTemplate& weapon) {
    row.FIELDS(weapon.tmplId, weapon.damageType, weapon.rankMoneyDict, weapon.rankAttrDict, weapon.levelMoneyDict,
               weapon.levelAttrDict, weapon.levelBaseAttr, weapon.starCollectDict, weapon.rankCollectDict,
               weapon.weaponStar, weapon.upstarConsumeItemId, weapon.name);
    row.natural("levelCollectDict", weapon.levelCollectDict);
    row.values("attrList", "id", weapon.attrList);
    row.each("rankItemList",
             [&](Row entry) { entry.rows("itemList", weapon.rankItemList[entry.id("rank").value_or(0)]); });
    row.each("levelItemList",
             [&](Row entry) { entry.rows("itemList", weapon.levelItemList[entry.id("level").value_or(0)]); });
    row.each("rankList", [&](Row entry) {
        if (auto id = entry.id("id")) read(entry, weapon.rankList[*id] = {});
    });
    row.each("featureLogicList", [&](Row entry) {
        if (auto id = entry.id("id")) read(entry, weapon.featureLogicList[*id] = {});
    });
    row.each("starAttrList", [&](Row entry) {
        auto& attributes = weapon.starAttrList[static_cast<uint16_t>(entry.id("star").value_or(0))];
        attributes.clear();
        entry.values("attrList", "attrId", attributes);
        entry.refersIn<AttributeTemplate>("attrList", "attrId");
    });
    row.refersIn<AttributeTemplate>("attrList", "id");
    row.refers<DamageTypeTemplate>("damageType");
    row.refers<CommonDictTemplate>("rankMoneyDict", "levelMoneyDict");
    row.refers<AttrGroupDictTemplate>("rankAttrDict", "levelAttrDict", "starCollectDict", "levelCollectDict",
                                      "rankCollectDict");
    row.refers<ItemTemplate>("upstarConsumeItemId");
}

}  // namespace qd

void LoadALLPartnerWeaponTemplates() {
    qd::loadTable<qd::PartnerWeaponTemplate>("template/tpl_partnerWeapon.json",
                                             {qd::ErrorLog, "tpl_partnerWeaponTemplate.json"});
}
