/*
 * Builds chips from an item record and an equip record that share one template id, and holds their
 * rolled attributes as pairs of numbers. A server record fills the base, main and extra attributes
 * through setAttributes; the getters then search those three stores. Group membership is a plain
 * list that also blocks selling. The static methods work from templates alone and tell what a chip
 * could become before one exists.
 */
#include "account/GameEquip.h"

#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/terms/chips.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/strategies.h"

namespace qd {
namespace {

// Turns a list of numbers into a pair: {3, 7} gives 3 and 7, {5} gives 5 twice, an empty list
// gives two zeros. Numbers after the second are ignored.
std::pair<float, float> ends(const std::vector<float>& numbers) {
    if (numbers.empty()) return {};
    return {numbers[0], numbers.size() > 1 ? numbers[1] : numbers[0]};
}

}  // namespace

Ref<GameEquip> GameEquip::create(Id id, GameAccount* account, uint32_t tmplId, int stack, bool isNew) {
    const auto* item = qd::getTemplate<ItemTemplate>(tmplId);
    const auto* equip = qd::getTemplate<EquipTemplate>(tmplId);
    // Both records must exist under the same id and the item must be of the chip type, so equip
    // can be read without a null check later on.
    if (!item || !equip || item->type != ITEM_CHIP || stack == 0) return nullptr;
    const auto* logic = findOptionalStrategy<ItemLogic>(item->logicType, "item", tmplId);
    auto chip = Ref<GameEquip>::adopt(new GameEquip(id, account, item, equip, logic, stack, isNew));
    chip->setEventContainer(Platform::getInstance()->createEventContainer());
    return chip;
}

GameEquip::GameEquip(Id id, GameAccount* account, const ItemTemplate* item, const EquipTemplate* equip,
                     const ItemLogic* logic, int stack, bool isNew)
    : GameItem(id, account, item, logic, stack, isNew), equip(equip) {}

uint8_t GameEquip::getEquipPosition() const { return equip->equipPosition; }
uint32_t GameEquip::getBaseAttrId() const { return equip->baseAttrId; }
uint32_t GameEquip::getGroupEffectTmplId() const { return equip->groupEffectTmplId; }

std::string GameEquip::getName() const {
    if (const auto* group = qd::getTemplate<ChipGroupEffectTemplate>(equip->groupEffectTmplId))
        return group->prefix + GameItem::getName();
    // No group effect has this id, so the same id is tried as a key in the main attribute library,
    // whose entries carry prefixes of their own. If that fails as well, the plain item name is
    // used.
    const auto* library = qd::getTemplate<ChipMainAttrTemplate>(equip->mainAttrLibId);
    if (!library) return GameItem::getName();
    const auto entry = library->tmpList.find(equip->groupEffectTmplId);
    return (entry == library->tmpList.end() ? "" : entry->second.prefix) + GameItem::getName();
}

bool GameEquip::isSalable(int count) const { return GameItem::isSalable(count) && !isInAnyGroup(); }

// Takes out one entry and ignores a group that isn't there. Since euqip appends without looking
// for duplicates, a group put in twice needs two discharges.
void GameEquip::discharge(uint8_t group) {
    if (const auto found = std::ranges::find(groups, group); found != groups.end()) groups.erase(found);
}

bool GameEquip::getIsEquip(uint8_t group) const { return std::ranges::find(groups, group) != groups.end(); }

// Attributes.

void GameEquip::setAttributes(const ItemTmp& record) {
    setBaseAttr(record.baseAttrs);
    mainAttrsRandTplId = record.mainAttrsRandTplId;
    setMainAttr(record.mainAttrs);
    setExtraAttr(record.extraAttrs);
}

void GameEquip::setBaseAttr(const AttributeLists& lists) {
    // Reads the first list only and gives both ends its first number, so {12, 20} becomes 12 and
    // 12. The list's id is not compared with getBaseAttrId, and an empty record keeps the present
    // value.
    if (!lists.empty()) base.first = base.second = ends(lists.begin()->second).first;
}

void GameEquip::setMainAttr(const AttributeLists& lists) {
    // try_emplace skips ids already present, so a second call adds new attributes but doesn't
    // change old values.
    for (const auto& [id, numbers] : lists) main.try_emplace(uint16_t(id), ends(numbers));
}

void GameEquip::setExtraAttr(const AttributeLists& lists) {
    // Clearing first makes the new lists replace the old ones; without it try_emplace would keep
    // outdated values.
    extra.clear();
    for (const auto& [id, numbers] : lists) extra.try_emplace(uint16_t(id), ends(numbers));
}

std::pair<float, float> GameEquip::getAttrValue(uint16_t attrId) const {
    // The order matters when an id occurs twice: main is preferred to extra, and the base
    // attribute is tried last. An unknown id gives two zeros.
    for (const AttributeMap* attributes : {&main, &extra})
        if (const auto found = attributes->find(attrId); found != attributes->end()) return found->second;
    return attrId == getBaseAttrId() ? base : std::pair(0.f, 0.f);
}

std::pair<float, float> GameEquip::getAttrValue(const std::string& typeName) const {
    const auto isMeant = [&](uint32_t id) {
        const auto* attribute = qd::getTemplate<AttributeTemplate>(id);
        return attribute && attribute->typeName == typeName;
    };
    // Ids are resolved to their type names one by one, and the first match is returned. Several
    // ids may share a type name; their values are not added up.
    for (const AttributeMap* attributes : {&main, &extra})
        for (const auto& [id, value] : *attributes)
            if (isMeant(id)) return value;
    return isMeant(getBaseAttrId()) ? base : std::pair(0.f, 0.f);
}

void GameEquip::getEquipAttrList(AttributeMap& out) const {
    // Neither try_emplace nor insert overwrites, so for a repeated id the value already in out
    // wins, then base, main and extra in that order. Nothing is summed.
    out.try_emplace(uint16_t(getBaseAttrId()), base);
    out.insert(main.begin(), main.end());
    out.insert(extra.begin(), extra.end());
}

// Prices.

uint32_t GameEquip::getRecastGold() const { return chipRecastGold(*getTemplate()); }
uint32_t GameEquip::getRecastCode() const { return chipRecastCode(*getTemplate()); }
uint32_t GameEquip::getResolveCode() const { return chipResolveCode(*getTemplate()); }

int GameEquip::isCanRecast() const {
    constexpr int goldShort = 1, codeShort = 10, tooPlain = 11;
    // The first obstacle decides the answer: a chip below the base quality is too plain whatever
    // the player owns, and gold is reported before code when both are short. A chip without an
    // owner counts as short of gold.
    if (getQuality() < ServerConfigTemplate::getInstance()->CoderBaseQuality) return tooPlain;
    if (!getOwner() || getOwner()->getGold() < getRecastGold()) return goldShort;
    return getOwner()->getCode() < getRecastCode() ? codeShort : 0;
}

// Before there is one.

const ChipGroupEffectTemplate* GameEquip::getChipGroupEffectTemplate(uint32_t tmplId) {
    const auto* equip = qd::getTemplate<EquipTemplate>(tmplId);
    return equip ? qd::getTemplate<ChipGroupEffectTemplate>(equip->groupEffectTmplId) : nullptr;
}

AttributeMap GameEquip::getBaseAttrTemplate(uint32_t tmplId) {
    AttributeMap base;
    const auto* equip = qd::getTemplate<EquipTemplate>(tmplId);
    const auto* item = qd::getTemplate<ItemTemplate>(tmplId);
    // Either record missing leaves the map empty, which callers can't tell from a level without
    // values.
    if (equip && item)
        addAttributes(base, attributesOf(ServerConfigTemplate::getInstance()->EquipBaseAttrValDict, item->level),
                      {unsigned(equip->baseAttrId)});
    return base;
}

// Only a library with a single entry leaves nothing to chance.
AttributeMap GameEquip::getMainAttrTemplate(uint32_t tmplId) {
    AttributeMap sure;
    const auto* equip = qd::getTemplate<EquipTemplate>(tmplId);
    const auto* item = qd::getTemplate<ItemTemplate>(tmplId);
    const auto* library = equip ? qd::getTemplate<ChipMainAttrTemplate>(equip->mainAttrLibId) : nullptr;
    if (item && library && library->tmpList.size() == 1)
        addAttributes(sure, attributesOf(ServerConfigTemplate::getInstance()->EquipMainAttrValDict, item->level),
                      {library->tmpList.begin()->first});
    return sure;
}

std::pair<int, int> GameEquip::getRandomAttrCount(uint32_t tmplId) {
    const auto* item = qd::getTemplate<ItemTemplate>(tmplId);
    const auto* quality = item ? qd::getTemplate<QualityTemplate>(item->quality) : nullptr;
    if (!quality) return {};
    // Main attributes that are already certain are taken off, and the open ones are added to both
    // ends of the extra range. With 2 main attributes, 1 of them certain, and 1 to 3 extras, 1
    // stays open and the result is 2 to 4.
    const int open = quality->mainAttrCount - int(getMainAttrTemplate(tmplId).size());
    return {quality->extraAttrMinCount + open, quality->extraAttrMaxCount + open};
}

}  // namespace qd
