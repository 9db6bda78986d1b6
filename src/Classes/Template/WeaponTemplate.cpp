#include "Classes/Template/WeaponTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, ShootSection& section) {
    row.FIELDS(section.penetrate, section.sectionId, section.bulletRatio, section.sectorAngle, section.duration,
               section.interval, section.flyAction, section.flyLogic, section.makeLogic);
}

void read(Row row, WeaponEffectInfo& effect) {
    row.FIELDS(effect.effectId, effect.effectLogicId, effect.effectType, effect.name, effect.icon, effect.description,
               effect.description2);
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

void read(Row row, WeaponRankEffect& effect) { row.FIELDS(effect.level, effect.effectId); }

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
    row.FIELDS(info.rank, info.minLevel, info.dx, info.dy, info.name, info.icon, info.inclinedIcon, info.bgLine,
               info.IconPathForCollect, info.boxPathForCollect, info.actionImgPath);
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
    row.FIELDS(weapon.tmplId, weapon.weaponType, weapon.damageType, weapon.bulletNeed, weapon.initRank, weapon.minLevel,
               weapon.rankLevelMaxDictId, weapon.portability, weapon.reloadSpeed, weapon.bulletRecover,
               weapon.bulletSpeed, weapon.bulletRange, weapon.bgSpine, weapon.bulletResId, weapon.sizeX, weapon.sizeY,
               weapon.sizeZ, weapon.hitResId, weapon.bombResId, weapon.bulletType, weapon.maxAngle, weapon.precision,
               weapon.stability, weapon.shootType, weapon.shootSpeed, weapon.shootMoveSpeed, weapon.attackStartSpeed,
               weapon.autoShootTime, weapon.initLevel, weapon.levelMax, weapon.stoneLevel, weapon.levelUpConsumeDictId,
               weapon.levelAttrDictId, weapon.levelBaseAttr, weapon.starCollectDict, weapon.levelCollectDict,
               weapon.rankCollectDict, weapon.initialPower, weapon.rankTmpIdDict, weapon.rankAttrDict,
               weapon.weaponStar, weapon.upstarConsumeItemId, weapon.name, weapon.desc, weapon.fireFlowIcon,
               weapon.bulletFlyAction, weapon.bulletLogic, weapon.bulletFlowIcon1, weapon.bulletFlowIcon2,
               weapon.bulletCasingIcon, weapon.fireSound, weapon.casingSound, weapon.reloadSound, weapon.standAction,
               weapon.woundAction, weapon.aimAction, weapon.aimLoopAction, weapon.attackStartAction,
               weapon.attackAction, weapon.attackEndAction, weapon.reloadAction, weapon.closeGunAction,
               weapon.prepareGunAction, weapon.isTemporary, weapon.isPrivate, weapon.fireFlowScale, weapon.bulletMass,
               weapon.GunStageDamageRadio, weapon.numberPerSec, weapon.accelerate);
    if (!weapon.isTemporary) row.number("temporaryDamageRadio", weapon.temporaryDamageRadio);
    if (row.has("hitResId")) row.FIELDS(weapon.hitAction);
    if (row.has("bombResId")) {
        row.FIELDS(weapon.bombAction, weapon.bombRadius, weapon.bombDamageRadio);
    }
    if (weapon.isPrivate) row.FIELDS(weapon.attackSpecial);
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
    row.FIELDS(rank.tmplId, rank.rank, rank.quality, rank.frame, rank.name, rank.icon, rank.iconFrame, rank.itemFrame);
}

void read(Row row, WeaponTypeTemplate& type) {
    row.FIELDS(type.tmplId, type.name, type.enTypeName, type.iconFireNormal, type.iconFirePress, type.fireWord);
    row.values("attrsShowList", "attrId", type.attrsShowList);
    row.values("attackList", "attackName", type.attackList);
    row.values("specialAttackList", "attackName", type.specialAttackList);
    row.refersIn<AttributeTemplate>("attrsShowList", "attrId");
}

void read(Row row, DamageTypeTemplate& type) { row.FIELDS(type.tmplId, type.name, type.icon); }

}  // namespace qd

void LoadAllWeaponTemplates() {
    using namespace qd;
    loadTable<WeaponTemplate>("template/tpl_weapon.json", {ErrorLog, "weaponTemplate.json"}) &&
        loadTable<WeaponRankTemplate>("template/tpl_weaponRank.json", {ErrorLog, "weaponRankTemplate.json"}) &&
        loadTable<WeaponTypeTemplate>("template/tpl_weaponType.json", {ErrorLog, "weaponTypeTemplate.json"}) &&
        loadTable<DamageTypeTemplate>("template/tpl_damageType.json", {ErrorLog, "damageTemplate.json"});
}
