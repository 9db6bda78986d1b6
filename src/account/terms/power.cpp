/*
 * Adds up the attributes that a fighter's parts give and turns the sum into one number for its
 * power. Both forms of powerOf start with the weapon, which heroes and partners work out
 * differently, and hand the result to powerWith, which adds growth, genes and gear in the same way
 * for both. Parts whose template isn't found add nothing, so a build without a weapon still has a
 * power. Nothing is kept between calls; all numbers come from the templates and the build.
 */
#include "account/terms/power.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/upgrade.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/AttackData.h"

namespace qd {
namespace {

void addBundle(AttributeMap& sum, const AttributeMap& bundle) {
    for (const auto& [id, value] : bundle) addAttribute(sum, id, value);
}

// The rank lists its features, each with a level. Only the entry for level 1 of a feature is read,
// because its first parameter names the attribute table; the feature's own level then picks the
// row in it. A rank, feature or first entry that is missing is passed over.
void addFeaturesOfRank(AttributeMap& sum, const PartnerWeaponTemplate& weapon, int rank) {
    const auto reached = weapon.rankList.find(rank);
    if (reached == weapon.rankList.end()) return;
    for (const auto& [id, featureLevel] : reached->second.levelList) {
        const auto feature = weapon.featureLogicList.find(id);
        if (feature == weapon.featureLogicList.end()) continue;
        const auto first = feature->second.levels.find(1);
        if (first != feature->second.levels.end())
            addBundle(sum, attributesOf(first->second.param1.getIntValue(), featureLevel));
    }
}

// Each attribute is the growth's base plus the level times the star's ratio: a base of 10, a ratio
// of 1.5 and level 20 give 10 + 30 = 40. The star thus changes only what each level brings, not
// the base.
void addGrowth(AttributeMap& sum, uint32_t growthId, int star, int level) {
    const auto* growth = getTemplate<GrowUpStarTemplate>(growthId);
    // The star must be tested before at() below, which throws on a missing key.
    if (!growth || !growth->starGrowths.contains(star)) return;
    const auto add = [&](const char* name, float base, float aLevel) {
        // Attributes are found by name, so the spellings below must match the attribute table; an
        // unknown name is skipped without notice. Low and high end of the range are the same here.
        if (const auto* attribute = getAttrTmplIdByTypeName(name))
            addAttribute(sum, attribute->tmplId, {base + level * aLevel, base + level * aLevel});
    };
    const ProperGrowth& ratio = growth->starGrowths.at(star);
    add("str", growth->strength, ratio.strengthRatio);
    add("agi", growth->agility, ratio.agilityRatio);
    add("inte", growth->brains, ratio.brainsRatio);
    add("bodyPower", growth->stamina, ratio.staminaRatio);
    add("damage", growth->damage, ratio.damageRatio);
    add("hp", growth->maxHp, ratio.maxHpRatio);
    add("armor", growth->armor, ratio.armorRatio);
    add("resist", growth->resist, ratio.resistRatio);
    add("sunderAmor", growth->sunderAmor, ratio.sunderAmorRatio);
    add("sunderResist", growth->sunderResist, ratio.sunderResistRatio);
}

// The rank gives attributes by itself, and the filled places add those of the gene that belongs to
// this rank. A place number past the end of that gene's list counts for nothing.
void addGene(AttributeMap& sum, uint32_t lineId, const Build& build) {
    const auto* line = getTemplate<GeneLineTemplate>(lineId);
    if (!line) return;
    addBundle(sum, attributesOf(line->rankAttrDict, build.geneRank));
    const auto* gene = geneOfRank(*line, build.geneRank);
    for (const uint32_t place : build.genePlaces)
        if (gene && place < gene->geneEquipList.size()) addBundle(sum, genePlaceAttributes(gene->geneEquipList[place]));
}

// The sum is taken by value, so the caller's map stays as it was. Any kind that has upstarTmplId
// and geneLineId will do, which is how one body serves both templates.
int powerWith(AttributeMap sum, FighterKind side, const auto& kind, const Build& build) {
    addGrowth(sum, kind.upstarTmplId, build.star, build.level);
    addGene(sum, kind.geneLineId, build);
    for (const Build::Part& worn : build.gear)
        if (const auto* piece = getTemplate<ClothesTemplate>(worn.tmplId))
            addBundle(sum, gearAttributes(side, *piece, worn.level, worn.rank));
    return int(getFightingCapacity(sum));
}

}  // namespace

// Two lookups in a row: the config's dictionary for this kind turns level or rank into a key, and
// the piece's own dictionary gives the attributes under that key. A change to the config
// dictionaries therefore touches all pieces of the kind.
AttributeMap gearAttributes(FighterKind kind, const ClothesTemplate& piece, int level, int rank) {
    const auto* config = ServerConfigTemplate::getInstance();
    const bool isClothes = kind == FighterKind::hero;
    const auto levelKey = getCommonDictValue(isClothes ? config->EquipLevelDict : config->PartnerEquipLevelDict, level);
    const auto rankKey = getCommonDictValue(isClothes ? config->equipRankDict : config->partnerEquipRankDict, rank);
    AttributeMap sum;
    addAttributes(sum, attributesOf(piece.levelUpAttrGroupDictId, levelKey), piece.levelAttrList);
    addAttributes(sum, attributesOf(piece.stepUpAttrGroupDictId, rankKey), piece.stepAttrList);
    return sum;
}

// A star multiplies what the attributes have above their value at level 1; ranks and features come on top.
AttributeMap weaponAttributes(const PartnerWeaponTemplate& weapon, int level, int rank, int star) {
    AttributeMap sum;
    const std::vector<unsigned> ids(weapon.attrList.begin(), weapon.attrList.end());
    addAttributes(sum, attributesOf(weapon.levelAttrDict, level), ids);
    const AttributeMap& base = attributesOf(weapon.levelBaseAttr, 1);
    const auto* ratios = getTemplate<CommonDictTemplate>(ServerConfigTemplate::getInstance()->parWeaponStarRatioDictId);
    // A star without an entry multiplies by 1 and so leaves the level's values as they are.
    const float ratio = ratios && !ratios->getValue(star).isNull() ? ratios->getValue(star).getFloatValue() : 1;
    // With 10 to 12 at level 1, 50 to 60 at this level and a ratio of 1.5, the range becomes 10 +
    // 40 * 1.5 = 70 to 12 + 48 * 1.5 = 84. An attribute that level 1 lacks counts from 0 and is
    // multiplied whole. This must run before rank and features are added, or the star would
    // multiply them too.
    for (auto& [id, value] : sum) {
        const auto first = base.find(id);
        const auto [low, high] = first == base.end() ? std::pair(0.f, 0.f) : first->second;
        value = {low + (value.first - low) * ratio, high + (value.second - high) * ratio};
    }
    addAttributes(sum, attributesOf(weapon.rankAttrDict, rank), ids);
    addFeaturesOfRank(sum, weapon, rank);
    return sum;
}

AttributeMap genePlaceAttributes(const GeneEquipData& place) {
    AttributeMap sum;
    addAttributes(sum, attributesOf(ServerConfigTemplate::getInstance()->geneAttrDict, place.level), place.attrList);
    return sum;
}

// A rank that the line doesn't list falls back to gene 1. The result can still be null, which
// addGene checks.
const GeneTemplate* geneOfRank(const GeneLineTemplate& line, int rank) {
    const auto found = line.rankList.find(rank);
    return getTemplate<GeneTemplate>(found == line.rankList.end() ? 1 : found->second);
}

int powerOf(const AvatarTemplate& hero, const Build& build) {
    AttributeMap armed;
    if (const auto* weapon = getTemplate<WeaponTemplate>(build.weapon.tmplId))
        GameWeapon::getWeaponNextAttr(armed, weapon, build.weapon.rank, build.weapon.level, build.weapon.star);
    return powerWith(armed, FighterKind::hero, hero, build);
}

int powerOf(const PartnerTemplate& partner, const Build& build) {
    AttributeMap armed;
    if (const auto* weapon = getTemplate<PartnerWeaponTemplate>(build.weapon.tmplId))
        armed = weaponAttributes(*weapon, build.weapon.level, build.weapon.rank, build.weapon.star);
    return powerWith(armed, FighterKind::partner, partner, build);
}

}  // namespace qd
