#include "Classes/Template/WeaponTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, ShootSection& section) {
    row.flag("penetrate", section.penetrate);
    row.integer("sectionId", section.sectionId);
    row.integer("bulletRatio", section.bulletRatio);
    row.integer("sectorAngle", section.sectorAngle);
    row.integer("duration", section.duration);
    row.integer("interval", section.interval);
    row.text("flyAction", section.flyAction);
    row.text("flyLogic", section.flyLogic);
    row.text("makeLogic", section.makeLogic);
}

void read(Row row, WeaponEffectInfo& effect) {
    row.integer("effectId", effect.effectId);
    row.integer("effectLogicId", effect.effectLogicId);
    row.text("effectType", effect.effectType);
    row.text("name", effect.name);
    row.text("icon", effect.icon);
    row.text("description", effect.description);
    row.text("description2", effect.description2);
    Row values = row.object("effectInfoObj");
    row.each("effectInfoList", [&](Row entry) {
        WeaponEffectParam param;
        entry.integer("level", param.level);
        Row value = values.object(std::to_string(param.level));
        param.param1 = value.typed(entry.text("paramType"), "paramNum");
        param.param2 = value.typed(entry.text("param2Type"), "param2Num");
        effect.params.try_emplace(param.level, std::move(param));
    });
}

void read(Row row, WeaponRankEffect& effect) {
    row.integer("level", effect.level);
    row.integer("effectId", effect.effectId);
}

static void readPrices(Row row, std::string_view list, std::string_view id, std::vector<WeaponItemInfo>& prices) {
    row.each(list, [&](Row entry) {
        WeaponItemInfo price;
        entry.integer(id, price.id);
        entry.integer("num", price.count);
        entry.refers<ItemTemplate>(id);
        prices.push_back(price);
    });
}

void read(Row row, WeaponRankInfo& info) {
    row.integer("rank", info.rank);
    row.integer("minLevel", info.minLevel);
    row.integer("dx", info.dx);
    row.integer("dy", info.dy);
    row.text("name", info.name);
    row.text("icon", info.icon);
    row.text("inclinedIcon", info.inclinedIcon);
    row.text("bgLine", info.bgLine);
    row.text("IconPathForCollect", info.IconPathForCollect);
    row.text("boxPathForCollect", info.boxPathForCollect);
    row.text("actionImgPath", info.actionImgPath);
    WeaponItemInfo money;
    row.integer("moneyType", money.id);
    row.integer("moneyConsume", money.count);
    row.refers<MoneyTemplate>("moneyType");
    info.moneyCost.push_back(money);
    readPrices(row, "itemsConsume", "type", info.itemCost);
    readPrices(row, "itemsDecom", "type", info.decomposition);
    row.mapFirst("effects", info.effects, &WeaponRankEffect::effectId);
}

void read(Row row, WeaponTemplate& weapon) {
    row.integer("tmplId", weapon.tmplId);
    row.integer("weaponType", weapon.weaponType);
    row.integer("damageType", weapon.damageType);
    row.integer("bulletNeed", weapon.bulletNeed);
    row.integer("initRank", weapon.initRank);
    row.integer("minLevel", weapon.minLevel);
    row.integer("rankLevelMaxDictId", weapon.rankLevelMaxDictId);
    row.integer("portability", weapon.portability);
    row.integer("reloadSpeed", weapon.reloadSpeed);
    row.integer("bulletRecover", weapon.bulletRecover);
    row.integer("bulletSpeed", weapon.bulletSpeed);
    row.integer("bulletRange", weapon.bulletRange);
    row.integer("bgSpine", weapon.bgSpine);
    row.integer("bulletResId", weapon.bulletResId);
    row.integer("sizeX", weapon.sizeX);
    row.integer("sizeY", weapon.sizeY);
    row.integer("sizeZ", weapon.sizeZ);
    row.integer("hitResId", weapon.hitResId);
    row.integer("bombResId", weapon.bombResId);
    row.integer("bulletType", weapon.bulletType);
    row.integer("maxAngle", weapon.maxAngle);
    row.integer("precision", weapon.precision);
    row.integer("stability", weapon.stability);
    row.integer("shootType", weapon.shootType);
    row.integer("shootSpeed", weapon.shootSpeed);
    row.integer("shootMoveSpeed", weapon.shootMoveSpeed);
    row.integer("attackStartSpeed", weapon.attackStartSpeed);
    row.integer("autoShootTime", weapon.autoShootTime);
    row.integer("initLevel", weapon.initLevel);
    row.integer("levelMax", weapon.levelMax);
    row.integer("stoneLevel", weapon.stoneLevel);
    row.integer("levelUpConsumeDictId", weapon.levelUpConsumeDictId);
    row.integer("levelAttrDictId", weapon.levelAttrDictId);
    row.integer("levelBaseAttr", weapon.levelBaseAttr);
    row.integer("starCollectDict", weapon.starCollectDict);
    row.integer("levelCollectDict", weapon.levelCollectDict);
    row.integer("rankCollectDict", weapon.rankCollectDict);
    row.integer("initialPower", weapon.initialPower);
    row.integer("rankTmpIdDict", weapon.rankTmpIdDict);
    row.integer("rankAttrDict", weapon.rankAttrDict);
    row.integer("weaponStar", weapon.weaponStar);
    row.integer("upstarConsumeItemId", weapon.upstarConsumeItemId);
    row.text("name", weapon.name);
    row.text("desc", weapon.desc);
    row.text("fireFlowIcon", weapon.fireFlowIcon);
    row.text("bulletFlyAction", weapon.bulletFlyAction);
    row.text("bulletLogic", weapon.bulletLogic);
    row.text("bulletFlowIcon1", weapon.bulletFlowIcon1);
    row.text("bulletFlowIcon2", weapon.bulletFlowIcon2);
    row.text("bulletCasingIcon", weapon.bulletCasingIcon);
    row.text("fireSound", weapon.fireSound);
    row.text("casingSound", weapon.casingSound);
    row.text("reloadSound", weapon.reloadSound);
    row.text("standAction", weapon.standAction);
    row.text("woundAction", weapon.woundAction);
    row.text("aimAction", weapon.aimAction);
    row.text("aimLoopAction", weapon.aimLoopAction);
    row.text("attackStartAction", weapon.attackStartAction);
    row.text("attackAction", weapon.attackAction);
    row.text("attackEndAction", weapon.attackEndAction);
    row.text("reloadAction", weapon.reloadAction);
    row.text("closeGunAction", weapon.closeGunAction);
    row.text("prepareGunAction", weapon.prepareGunAction);
    row.flag("isTemporary", weapon.isTemporary);
    row.flag("isPrivate", weapon.isPrivate);
    row.number("fireFlowScale", weapon.fireFlowScale);
    row.number("bulletMass", weapon.bulletMass);
    row.fraction("GunStageDamageRadio", weapon.GunStageDamageRadio);
    row.fraction("numberPerSec", weapon.numberPerSec);
    row.fraction("accelerate", weapon.accelerate);
    if (!weapon.isTemporary) row.number("temporaryDamageRadio", weapon.temporaryDamageRadio);
    if (row.has("hitResId")) row.text("hitAction", weapon.hitAction);
    if (row.has("bombResId")) {
        row.text("bombAction", weapon.bombAction);
        row.integer("bombRadius", weapon.bombRadius);
        row.number("bombDamageRadio", weapon.bombDamageRadio);
    }
    if (weapon.isPrivate) row.text("attackSpecial", weapon.attackSpecial);
    row.values("avatars", "avatarRoleType", weapon.avatars);
    row.rows("shootSections", weapon.shootSections);
    row.each("levelUpItemConsume", [&](Row entry) {
        std::vector<WeaponItemInfo> items;
        readPrices(entry, "items", "tmplId", items);
        weapon.levelUpItemConsume.try_emplace(entry.id("level").value_or(0), std::move(items));
    });
    row.mapFirst("effects", weapon.effects, &WeaponEffectInfo::effectId);
    row.mapFirst("rankInfoMap", weapon.rankInfoMap, &WeaponRankInfo::rank);
    row.each("starAttrList", [&](Row entry) {
        auto& attributes = weapon.starAttrList[uint16_t(entry.id("star").value_or(0))];
        attributes.clear();
        entry.values("attrList", "attrId", attributes);
        entry.refersIn<AttributeTemplate>("attrList", "attrId");
    });
    row.refers<WeaponTypeTemplate>("weaponType");
    row.refers<DamageTypeTemplate>("damageType");
    row.refers<CommonDictTemplate>("rankLevelMaxDictId", "levelUpConsumeDictId");
    row.refers<AttrGroupDictTemplate>("levelAttrDictId", "rankAttrDict", "starCollectDict", "levelCollectDict",
                                      "rankCollectDict");
    row.refers<ItemTemplate>("upstarConsumeItemId");
}

void read(Row row, WeaponRankTemplate& rank) {
    row.integer("tmplId", rank.tmplId);
    row.integer("rank", rank.rank);
    row.integer("quality", rank.quality);
    row.text("frame", rank.frame);
    row.text("name", rank.name);
    row.text("icon", rank.icon);
    row.text("iconFrame", rank.iconFrame);
    row.text("itemFrame", rank.itemFrame);
}

void read(Row row, WeaponTypeTemplate& type) {
    row.integer("tmplId", type.tmplId);
    row.text("name", type.name);
    row.text("enTypeName", type.enTypeName);
    row.text("iconFireNormal", type.iconFireNormal);
    row.text("iconFirePress", type.iconFirePress);
    row.text("fireWord", type.fireWord);
    row.values("attrsShowList", "attrId", type.attrsShowList);
    row.values("attackList", "attackName", type.attackList);
    row.values("specialAttackList", "attackName", type.specialAttackList);
    row.refersIn<AttributeTemplate>("attrsShowList", "attrId");
}

void read(Row row, DamageTypeTemplate& type) {
    row.integer("tmplId", type.tmplId);
    row.text("name", type.name);
    row.text("icon", type.icon);
}

}  // namespace qd

void LoadAllWeaponTemplates() {
    using namespace qd;
    loadTable<WeaponTemplate>("template/tpl_weapon.json", {ErrorLog, "weaponTemplate.json"}) &&
        loadTable<WeaponRankTemplate>("template/tpl_weaponRank.json", {ErrorLog, "weaponRankTemplate.json"}) &&
        loadTable<WeaponTypeTemplate>("template/tpl_weaponType.json", {ErrorLog, "weaponTypeTemplate.json"}) &&
        loadTable<DamageTypeTemplate>("template/tpl_damageType.json", {ErrorLog, "damageTemplate.json"});
}
