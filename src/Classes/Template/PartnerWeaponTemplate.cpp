#include "Classes/Template/PartnerWeaponTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/WeaponTemplate.h"

namespace qd {

void read(Row row, PartnerEquipConsumeItem& item) {
    row.integer("itemId", item.itemId);
    row.integer("count", item.count);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, PartnerWeaponFeatureLevelInfo& info) {
    row.integer("id", info.id);
    row.integer("level", info.level);
}

void read(Row row, PartnerWeaponRankInfo& rank) {
    row.integer("id", rank.id);
    row.integer("spineId", rank.spineId);
    row.text("name", rank.name);
    row.text("icon", rank.icon);
    row.text("inclinedIcon", rank.inclinedIcon);
    row.text("resource", rank.resource);
    row.text("actName", rank.actName);
    row.rows("levelList", rank.levelList);
}

void read(Row row, PartnerWeaponFeature& feature) {
    row.integer("id", feature.id);
    row.integer("effectId", feature.effectId);
    row.text("effectType", feature.effectType);
    row.text("icon", feature.icon);
    row.text("desc", feature.desc);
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
    row.integer("tmplId", weapon.tmplId);
    row.integer("damageType", weapon.damageType);
    row.integer("rankMoneyDict", weapon.rankMoneyDict);
    row.integer("rankAttrDict", weapon.rankAttrDict);
    row.integer("levelMoneyDict", weapon.levelMoneyDict);
    row.integer("levelAttrDict", weapon.levelAttrDict);
    row.integer("levelBaseAttr", weapon.levelBaseAttr);
    row.integer("starCollectDict", weapon.starCollectDict);
    row.integer("rankCollectDict", weapon.rankCollectDict);
    row.integer("weaponStar", weapon.weaponStar);
    row.integer("upstarConsumeItemId", weapon.upstarConsumeItemId);
    row.text("name", weapon.name);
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
