#include "Classes/Template/WeaponTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, ShootSection& section) {
    row.flags("penetrate", section.penetrate);
    row.ints("sectionId", section.sectionId, "bulletRatio", section.bulletRatio, "sectorAngle", section.sectorAngle,
             "duration", section.duration, "interval", section.interval);
    row.texts("flyAction", section.flyAction, "flyLogic", section.flyLogic, "makeLogic", section.makeLogic);
}

void read(Row row, WeaponEffectInfo& effect) {
    row.ints("effectId", effect.effectId, "effectLogicId", effect.effectLogicId);
    row.texts("effectType", effect.effectType, "name", effect.name, "icon", effect.icon,
              "description", effect.description, "description2", effect.description2);
    Row values = row.object("effectInfoObj");
    row.each("effectInfoList", [&](Row entry) {
        WeaponEffectParam param;
        entry.ints("level", param.level);
        Row value = values.object(std::to_string(param.level));
        param.param1 = value.typed(entry.text("paramType"), "paramNum");
        param.param2 = value.typed(entry.text("param2Type"), "param2Num");
        effect.params.try_emplace(param.level, std::move(param));
    });
}

void read(Row row, WeaponRankEffect& effect) {
    row.ints("level", effect.level, "effectId", effect.effectId);
}

static void readPrices(Row row, std::string_view list, std::string_view id, std::vector<WeaponItemInfo>& prices) {
    row.each(list, [&](Row entry) {
        WeaponItemInfo price;
        entry.ints(id, price.id, "num", price.count);
        entry.refers<ItemTemplate>(id);
        prices.push_back(price);
    });
}

void read(Row row, WeaponRankInfo& info) {
    row.ints("rank", info.rank, "minLevel", info.minLevel, "dx", info.dx, "dy", info.dy);
    row.texts("name", info.name, "icon", info.icon, "inclinedIcon", info.inclinedIcon, "bgLine", info.bgLine,
              "IconPathForCollect", info.IconPathForCollect, "boxPathForCollect", info.boxPathForCollect,
              "actionImgPath", info.actionImgPath);
    WeaponItemInfo money;
    row.ints("moneyType", money.id, "moneyConsume", money.count);
    row.refers<MoneyTemplate>("moneyType");
    info.moneyCost.push_back(money);
    readPrices(row, "itemsConsume", "type", info.itemCost);
    readPrices(row, "itemsDecom", "type", info.decomposition);
    row.mapFirst("effects", info.effects, &WeaponRankEffect::effectId);
}

void read(Row row, WeaponTemplate& weapon) {
    row.ints("tmplId", weapon.tmplId, "weaponType", weapon.weaponType, "damageType", weapon.damageType,
             "bulletNeed", weapon.bulletNeed, "initRank", weapon.initRank, "minLevel", weapon.minLevel,
             "rankLevelMaxDictId", weapon.rankLevelMaxDictId, "portability", weapon.portability,
             "reloadSpeed", weapon.reloadSpeed, "bulletRecover", weapon.bulletRecover,
             "bulletSpeed", weapon.bulletSpeed, "bulletRange", weapon.bulletRange, "bgSpine", weapon.bgSpine,
             "bulletResId", weapon.bulletResId, "sizeX", weapon.sizeX, "sizeY", weapon.sizeY, "sizeZ", weapon.sizeZ,
             "hitResId", weapon.hitResId, "bombResId", weapon.bombResId, "bulletType", weapon.bulletType,
             "maxAngle", weapon.maxAngle, "precision", weapon.precision, "stability", weapon.stability,
             "shootType", weapon.shootType, "shootSpeed", weapon.shootSpeed, "shootMoveSpeed", weapon.shootMoveSpeed,
             "attackStartSpeed", weapon.attackStartSpeed, "autoShootTime", weapon.autoShootTime,
             "initLevel", weapon.initLevel, "levelMax", weapon.levelMax, "stoneLevel", weapon.stoneLevel,
             "levelUpConsumeDictId", weapon.levelUpConsumeDictId, "levelAttrDictId", weapon.levelAttrDictId,
             "levelBaseAttr", weapon.levelBaseAttr, "starCollectDict", weapon.starCollectDict,
             "levelCollectDict", weapon.levelCollectDict, "rankCollectDict", weapon.rankCollectDict,
             "initialPower", weapon.initialPower, "rankTmpIdDict", weapon.rankTmpIdDict,
             "rankAttrDict", weapon.rankAttrDict, "weaponStar", weapon.weaponStar,
             "upstarConsumeItemId", weapon.upstarConsumeItemId);
    row.texts("name", weapon.name, "desc", weapon.desc, "fireFlowIcon", weapon.fireFlowIcon,
              "bulletFlyAction", weapon.bulletFlyAction, "bulletLogic", weapon.bulletLogic,
              "bulletFlowIcon1", weapon.bulletFlowIcon1, "bulletFlowIcon2", weapon.bulletFlowIcon2,
              "bulletCasingIcon", weapon.bulletCasingIcon, "fireSound", weapon.fireSound,
              "casingSound", weapon.casingSound, "reloadSound", weapon.reloadSound, "standAction", weapon.standAction,
              "woundAction", weapon.woundAction, "aimAction", weapon.aimAction, "aimLoopAction", weapon.aimLoopAction,
              "attackStartAction", weapon.attackStartAction, "attackAction", weapon.attackAction,
              "attackEndAction", weapon.attackEndAction, "reloadAction", weapon.reloadAction,
              "closeGunAction", weapon.closeGunAction, "prepareGunAction", weapon.prepareGunAction);
    row.flags("isTemporary", weapon.isTemporary, "isPrivate", weapon.isPrivate);
    row.nums("fireFlowScale", weapon.fireFlowScale, "bulletMass", weapon.bulletMass);
    row.reals("GunStageDamageRadio", weapon.GunStageDamageRadio, "numberPerSec", weapon.numberPerSec, "accelerate",
              weapon.accelerate);
    if (!weapon.isTemporary) row.nums("temporaryDamageRadio", weapon.temporaryDamageRadio);
    if (row.has("hitResId")) row.texts("hitAction", weapon.hitAction);
    if (row.has("bombResId")) {
        row.texts("bombAction", weapon.bombAction);
        row.ints("bombRadius", weapon.bombRadius);
        row.nums("bombDamageRadio", weapon.bombDamageRadio);
    }
    if (weapon.isPrivate) row.texts("attackSpecial", weapon.attackSpecial);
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
    row.ints("tmplId", rank.tmplId, "rank", rank.rank, "quality", rank.quality);
    row.texts("frame", rank.frame, "name", rank.name, "icon", rank.icon, "iconFrame", rank.iconFrame,
              "itemFrame", rank.itemFrame);
}

void read(Row row, WeaponTypeTemplate& type) {
    row.ints("tmplId", type.tmplId);
    row.texts("name", type.name, "enTypeName", type.enTypeName, "iconFireNormal", type.iconFireNormal,
              "iconFirePress", type.iconFirePress, "fireWord", type.fireWord);
    row.values("attrsShowList", "attrId", type.attrsShowList);
    row.values("attackList", "attackName", type.attackList);
    row.values("specialAttackList", "attackName", type.specialAttackList);
    row.refersIn<AttributeTemplate>("attrsShowList", "attrId");
}

void read(Row row, DamageTypeTemplate& type) {
    row.ints("tmplId", type.tmplId);
    row.texts("name", type.name, "icon", type.icon);
}

}  // namespace qd

void LoadAllWeaponTemplates() {
    using namespace qd;
    loadTable<WeaponTemplate>("template/tpl_weapon.json", {ErrorLog, "weaponTemplate.json"}) &&
        loadTable<WeaponRankTemplate>("template/tpl_weaponRank.json", {ErrorLog, "weaponRankTemplate.json"}) &&
        loadTable<WeaponTypeTemplate>("template/tpl_weaponType.json", {ErrorLog, "weaponTypeTemplate.json"}) &&
        loadTable<DamageTypeTemplate>("template/tpl_damageType.json", {ErrorLog, "damageTemplate.json"});
}
