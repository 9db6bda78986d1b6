#include "Classes/Template/PartnerTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, SpellUnlockQuality& spell) {
    row.integer("spellTmplId", spell.spellTmplId);
    row.integer("unlockQuality", spell.unlockQuality);
    row.integer("spellType", spell.spellType);
    row.integer("levelDictId", spell.levelDictId);
    row.integer("goldDictId", spell.goldDictId);
    row.refers<SpellTemplate>("spellTmplId");
    row.refers<CommonDictTemplate>("levelDictId", "goldDictId");
}

// The groups keep their numbers when one is missing.
static void readSpellGroups(Row row, PartnerTemplate& partner) {
    struct Situation {
        const char *key, *value;
    };
    constexpr Situation situations[] = {{"selectSpellListForMyLifeDown", "lifePercent"},
                                        {"selectSpellListForFriendlyLifeDown", "friendLifePercent"},
                                        {"selectSpellListForBuff", "buffInterval"},
                                        {"selectSpellListForSkill", ""},
                                        {"selectSpellListForGeneralAttack", ""}};
    for (uint8_t number = 0; number < std::size(situations); ++number) {
        Row entry = row.object(situations[number].key);
        if (!entry.hasList("spellList")) continue;
        SpellGroup group;
        entry.number(situations[number].value, group.value);
        entry.pairsFirst("spellList", "_index", "spellTmplId", group.spells);
        entry.refersIn<SpellTemplate>("spellList", "spellTmplId");
        partner.spellGroups[number] = std::move(group);
    }
}

void read(Row row, PartnerTemplate& partner) {
    row.natural("tmplId", partner.tmplId);
    row.natural("animationResourceId", partner.animationResourceId);
    row.natural("itemId", partner.itemId);
    row.natural("mainProp", partner.mainProp);
    row.natural("star", partner.star);
    row.natural("quality", partner.quality);
    row.natural("auraSpellId", partner.auraSpellId);
    row.natural("levelDictId", partner.levelDictId);
    row.natural("starItemId", partner.starItemId);
    row.natural("starCollectDict", partner.starCollectDict);
    row.natural("rankCollectDict", partner.rankCollectDict);
    row.natural("clothesLevelCollectDict", partner.clothesLevelCollectDict);
    row.natural("clothesRankCollectDict", partner.clothesRankCollectDict);
    row.natural("initialPower", partner.initialPower);
    row.text("name", partner.name);
    row.text("animationConfig", partner.animationConfig);
    row.text("icon", partner.icon);
    row.text("cardIcon", partner.cardIcon);
    row.text("description", partner.description);
    row.text("attackTypeStr", partner.attackTypeStr);
    row.text("bodyImage", partner.bodyImage);
    row.text("logicType", partner.logicType);
    row.text("switchPartnerIcon", partner.switchPartnerIcon);
    row.number("attackType", partner.attackType);
    row.number("speed", partner.speed);
    row.number("hatredFactor", partner.hatredFactor);
    row.number("actionInterval", partner.actionInterval);
    row.number("recovery", partner.recovery);
    row.number("subvertTime", partner.subvertTime);
    row.number("attackInterval", partner.attackInterval);
    row.number("statusInterval", partner.statusInterval);
    row.number("hatredRange", partner.hatredRange);
    row.number("hatredForAvatarRange", partner.hatredForAvatarRange);
    row.number("dangeRange", partner.dangeRange);
    row.number("safeRange", partner.safeRange);
    row.number("safeTime", partner.safeTime);
    row.number("followDis", partner.followDis);
    row.number("gameBoxPositionX", partner.gameBoxPositionX);
    row.number("gameBoxPositionY", partner.gameBoxPositionY);
    row.number("gameBoxSizeX", partner.gameBoxSizeX);
    row.number("gameBoxSizeY", partner.gameBoxSizeY);
    row.number("gameBoxSizeZ", partner.gameBoxSizeZ);
    row.number("blockSizeX", partner.blockSizeX);
    row.number("blockSizeY", partner.blockSizeY);
    row.number("blockSizeZ", partner.blockSizeZ);
    row.integer("favorite", partner.favorite);
    row.integer("equipRankDictId", partner.equipRankDictId);
    row.integer("qualityCostDictId", partner.qualityCostDictId);
    row.integer("qualityPropDictId", partner.qualityPropDictId);
    row.integer("initWeaponTmplId", partner.initWeaponTmplId);
    row.integer("upstarTmplId", partner.upstarTmplId);
    row.integer("geneLineId", partner.geneLineId);
    row.rows("partnerSpellList", partner.partnerSpellList);
    for (const auto& spell : partner.partnerSpellList) partner.spellUnlocks.insert_or_assign(spell.spellTmplId, spell);
    row.each("equipTmplIds", [&](Row entry) {
        if (auto id = entry.id("tmplId"); id && *id >= 0) partner.equipTmplIds.push_back(*id);
    });
    readSpellGroups(row, partner);
    row.refers<ItemTemplate>("itemId", "starItemId");
    row.refers<SpellTemplate>("auraSpellId");
    row.refers<GrowUpStarTemplate>("upstarTmplId");
    row.refers<PartnerWeaponTemplate>("initWeaponTmplId");
    row.refers<CommonDictTemplate>("levelDictId", "qualityCostDictId");
    row.refers<GeneLineTemplate>("geneLineId");
    row.refers<AttrGroupDictTemplate>("qualityPropDictId", "starCollectDict", "rankCollectDict",
                                      "clothesLevelCollectDict", "clothesRankCollectDict");
    row.refersIn<ClothesTemplate>("equipTmplIds", "tmplId");
}

void read(Row row, PartnerQualityTemplate& quality) {
    row.natural("tmplId", quality.tmplId);
    row.natural("r", quality.r);
    row.natural("g", quality.g);
    row.natural("b", quality.b);
    row.natural("outlineR", quality.outlineR);
    row.natural("outlineG", quality.outlineG);
    row.natural("outlineB", quality.outlineB);
    row.natural("equipRank", quality.equipRank);
    row.text("showName", quality.showName);
    row.text("name", quality.name);
    row.text("nameSuffix", quality.nameSuffix);
    row.text("headFrame", quality.headFrame);
    row.text("beckonBg", quality.beckonBg);
    row.text("beckonTitle", quality.beckonTitle);
    row.text("beckonText", quality.beckonText);
    row.text("equipFrame", quality.equipFrame);
    row.text("weaponFrame", quality.weaponFrame);
    row.text("avatarBeckonBg", quality.avatarBeckonBg);
    row.text("avatarBeckonTitle", quality.avatarBeckonTitle);
    row.text("avatarBeckonText", quality.avatarBeckonText);
    row.text("avatarPanelBg", quality.avatarPanelBg);
    row.text("avatarTableIcon", quality.avatarTableIcon);
    row.text("cardBg", quality.cardBg);
    row.integer("geneRank", quality.geneRank);
    row.flag("colorChange", quality.colorChange);
}

void read(Row row, TemporaryEquip& equip) {
    row.natural("rank", equip.rank);
    row.natural("level", equip.level);
    row.natural("star", equip.star);
}

void read(Row row, TemporarySpell& spell) {
    row.natural("tmplId", spell.tmplId);
    row.natural("level", spell.level);
    row.refers<SpellTemplate>("tmplId");
}

void read(Row row, PartnerTemporaryTemplate& partner) {
    row.natural("tmplId", partner.tmplId);
    row.natural("partnerId", partner.partnerId);
    row.natural("star", partner.star);
    row.natural("level", partner.level);
    row.natural("geneRank", partner.geneRank);
    row.flag("showActive", partner.showActive);
    if (row.hasObject("weapon")) read(row.object("weapon"), partner.weapon.emplace());
    if (row.hasObject("equip")) read(row.object("equip"), partner.equip.emplace());
    row.rows("spells", partner.spells);
    row.refers<PartnerTemplate>("partnerId");
}

void read(Row row, ProperGrowth& growth) {
    row.number("strengthRatio", growth.strengthRatio);
    row.number("agilityRatio", growth.agilityRatio);
    row.number("brainsRatio", growth.brainsRatio);
    row.number("staminaRatio", growth.staminaRatio);
    row.number("damageRatio", growth.damageRatio);
    row.number("maxHpRatio", growth.maxHpRatio);
    row.number("armorRatio", growth.armorRatio);
    row.number("resistRatio", growth.resistRatio);
    row.number("sunderAmorRatio", growth.sunderAmorRatio);
    row.number("sunderResistRatio", growth.sunderResistRatio);
}

void read(Row row, GrowUpStarTemplate& growth) {
    row.natural("tmplId", growth.tmplId);
    row.natural("strength", growth.strength);
    row.natural("agility", growth.agility);
    row.natural("brains", growth.brains);
    row.natural("stamina", growth.stamina);
    row.natural("damage", growth.damage);
    row.natural("maxHp", growth.maxHp);
    row.number("hpAddition", growth.hpAddition);
    row.number("armor", growth.armor);
    row.number("resist", growth.resist);
    row.number("sunderAmor", growth.sunderAmor);
    row.number("sunderResist", growth.sunderResist);
    row.each("starGrowths", [&](Row entry) {
        ProperGrowth star;
        read(entry, star);
        growth.starGrowths.try_emplace(static_cast<uint8_t>(entry.id("star").value_or(0)), star);
    });
}

}  // namespace qd

void LoadAllPartnerTemplates() { qd::loadTable<qd::PartnerTemplate>("template/tpl_partner.json"); }
void LoadAllPartnerQualityTemplates() { qd::loadTable<qd::PartnerQualityTemplate>("template/tpl_partnerQuality.json"); }

void LoadAllPartnerTemporaryTemplates() {
    qd::loadTable<qd::PartnerTemporaryTemplate>("template/tpl_partnerTemporary.json");
}

void LoadAllGrowUpStarTemplates() {
    qd::loadTable<qd::GrowUpStarTemplate>("template/tpl_growUpStar.json", {qd::DebugLog, "tpl_growUpStar.json"});
}
