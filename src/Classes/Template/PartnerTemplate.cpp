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
    row.ints("spellTmplId", spell.spellTmplId, "unlockQuality", spell.unlockQuality, "spellType", spell.spellType,
             "levelDictId", spell.levelDictId, "goldDictId", spell.goldDictId);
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
        entry.nums(situations[number].value, group.value);
        entry.pairsFirst("spellList", "_index", "spellTmplId", group.spells);
        entry.refersIn<SpellTemplate>("spellList", "spellTmplId");
        partner.spellGroups[number] = std::move(group);
    }
}

void read(Row row, PartnerTemplate& partner) {
    row.uints("tmplId", partner.tmplId, "animationResourceId", partner.animationResourceId, "itemId", partner.itemId,
              "mainProp", partner.mainProp, "star", partner.star, "quality", partner.quality,
              "auraSpellId", partner.auraSpellId, "levelDictId", partner.levelDictId, "starItemId", partner.starItemId,
              "starCollectDict", partner.starCollectDict, "rankCollectDict", partner.rankCollectDict,
              "clothesLevelCollectDict", partner.clothesLevelCollectDict,
              "clothesRankCollectDict", partner.clothesRankCollectDict, "initialPower", partner.initialPower);
    row.texts("name", partner.name, "animationConfig", partner.animationConfig, "icon", partner.icon,
              "cardIcon", partner.cardIcon, "description", partner.description, "attackTypeStr", partner.attackTypeStr,
              "bodyImage", partner.bodyImage, "logicType", partner.logicType,
              "switchPartnerIcon", partner.switchPartnerIcon);
    row.nums("attackType", partner.attackType, "speed", partner.speed, "hatredFactor", partner.hatredFactor,
             "actionInterval", partner.actionInterval, "recovery", partner.recovery, "subvertTime", partner.subvertTime,
             "attackInterval", partner.attackInterval, "statusInterval", partner.statusInterval,
             "hatredRange", partner.hatredRange, "hatredForAvatarRange", partner.hatredForAvatarRange,
             "dangeRange", partner.dangeRange, "safeRange", partner.safeRange, "safeTime", partner.safeTime,
             "followDis", partner.followDis, "gameBoxPositionX", partner.gameBoxPositionX,
             "gameBoxPositionY", partner.gameBoxPositionY, "gameBoxSizeX", partner.gameBoxSizeX,
             "gameBoxSizeY", partner.gameBoxSizeY, "gameBoxSizeZ", partner.gameBoxSizeZ,
             "blockSizeX", partner.blockSizeX, "blockSizeY", partner.blockSizeY, "blockSizeZ", partner.blockSizeZ);
    row.ints("favorite", partner.favorite, "equipRankDictId", partner.equipRankDictId,
             "qualityCostDictId", partner.qualityCostDictId, "qualityPropDictId", partner.qualityPropDictId,
             "initWeaponTmplId", partner.initWeaponTmplId, "upstarTmplId", partner.upstarTmplId,
             "geneLineId", partner.geneLineId);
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
    row.uints("tmplId", quality.tmplId, "r", quality.r, "g", quality.g, "b", quality.b, "outlineR", quality.outlineR,
              "outlineG", quality.outlineG, "outlineB", quality.outlineB, "equipRank", quality.equipRank);
    row.texts("showName", quality.showName, "name", quality.name, "nameSuffix", quality.nameSuffix,
              "headFrame", quality.headFrame, "beckonBg", quality.beckonBg, "beckonTitle", quality.beckonTitle,
              "beckonText", quality.beckonText, "equipFrame", quality.equipFrame, "weaponFrame", quality.weaponFrame,
              "avatarBeckonBg", quality.avatarBeckonBg, "avatarBeckonTitle", quality.avatarBeckonTitle,
              "avatarBeckonText", quality.avatarBeckonText, "avatarPanelBg", quality.avatarPanelBg,
              "avatarTableIcon", quality.avatarTableIcon, "cardBg", quality.cardBg);
    row.ints("geneRank", quality.geneRank);
    row.flags("colorChange", quality.colorChange);
}

void read(Row row, TemporaryEquip& equip) {
    row.uints("rank", equip.rank, "level", equip.level, "star", equip.star);
}

void read(Row row, TemporarySpell& spell) {
    row.uints("tmplId", spell.tmplId, "level", spell.level);
    row.refers<SpellTemplate>("tmplId");
}

void read(Row row, PartnerTemporaryTemplate& partner) {
    row.uints("tmplId", partner.tmplId, "partnerId", partner.partnerId, "star", partner.star, "level", partner.level,
              "geneRank", partner.geneRank);
    row.flags("showActive", partner.showActive);
    if (row.hasObject("weapon")) read(row.object("weapon"), partner.weapon.emplace());
    if (row.hasObject("equip")) read(row.object("equip"), partner.equip.emplace());
    row.rows("spells", partner.spells);
    row.refers<PartnerTemplate>("partnerId");
}

void read(Row row, ProperGrowth& growth) {
    row.nums("strengthRatio", growth.strengthRatio, "agilityRatio", growth.agilityRatio,
             "brainsRatio", growth.brainsRatio, "staminaRatio", growth.staminaRatio, "damageRatio", growth.damageRatio,
             "maxHpRatio", growth.maxHpRatio, "armorRatio", growth.armorRatio, "resistRatio", growth.resistRatio,
             "sunderAmorRatio", growth.sunderAmorRatio, "sunderResistRatio", growth.sunderResistRatio);
}

void read(Row row, GrowUpStarTemplate& growth) {
    row.uints("tmplId", growth.tmplId, "strength", growth.strength, "agility", growth.agility, "brains", growth.brains,
              "stamina", growth.stamina, "damage", growth.damage, "maxHp", growth.maxHp);
    row.nums("hpAddition", growth.hpAddition, "armor", growth.armor, "resist", growth.resist,
             "sunderAmor", growth.sunderAmor, "sunderResist", growth.sunderResist);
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
