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
    row.FIELDS(spell.spellTmplId, spell.unlockQuality, spell.spellType, spell.levelDictId, spell.goldDictId);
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
    row.FIELDS(partner.name, partner.animationConfig, partner.icon, partner.cardIcon, partner.description,
               partner.attackTypeStr, partner.bodyImage, partner.logicType, partner.switchPartnerIcon);
    row.number("attackType", partner.attackType);
    row.FIELDS(partner.speed, partner.hatredFactor);
    row.number("actionInterval", partner.actionInterval);
    row.FIELDS(partner.recovery, partner.subvertTime);
    row.number("attackInterval", partner.attackInterval);
    row.number("statusInterval", partner.statusInterval);
    row.FIELDS(partner.hatredRange, partner.hatredForAvatarRange, partner.dangeRange, partner.safeRange);
    row.number("safeTime", partner.safeTime);
    row.number("followDis", partner.followDis);
    row.FIELDS(partner.gameBoxPositionX, partner.gameBoxPositionY, partner.gameBoxSizeX, partner.gameBoxSizeY,
               partner.gameBoxSizeZ, partner.blockSizeX, partner.blockSizeY, partner.blockSizeZ, partner.favorite,
               partner.equipRankDictId, partner.qualityCostDictId, partner.qualityPropDictId, partner.initWeaponTmplId,
               partner.upstarTmplId, partner.geneLineId);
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
    row.FIELDS(quality.showName, quality.name, quality.nameSuffix, quality.headFrame, quality.beckonBg,
               quality.beckonTitle, quality.beckonText, quality.equipFrame, quality.weaponFrame, quality.avatarBeckonBg,
               quality.avatarBeckonTitle, quality.avatarBeckonText, quality.avatarPanelBg, quality.avatarTableIcon,
               quality.cardBg, quality.geneRank, quality.colorChange);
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
    row.FIELDS(growth.strengthRatio, growth.agilityRatio, growth.brainsRatio, growth.staminaRatio, growth.damageRatio,
               growth.maxHpRatio, growth.armorRatio, growth.resistRatio, growth.sunderAmorRatio,
               growth.sunderResistRatio);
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
    row.FIELDS(growth.armor, growth.resist, growth.sunderAmor, growth.sunderResist);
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
