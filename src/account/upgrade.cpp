#include "account/upgrade.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "account/GameAccount.h"
#include "world/combat/GameSpell.h"

namespace qd {

const AttributeMap& attributesOf(unsigned groupId, unsigned level) {
    static const AttributeMap nothing;
    const auto* group = getTemplate<AttrGroupDictTemplate>(groupId);
    return group ? group->getAttrList(uint16_t(level)) : nothing;
}

void addAttribute(AttributeMap& sum, uint16_t id, std::pair<float, float> value) {
    auto& [low, high] = sum[id];
    low += value.first;
    high += value.second;
}

void addAttributes(AttributeMap& sum, const AttributeMap& bundle, const std::vector<unsigned>& ids) {
    for (const unsigned id : ids)
        if (const auto found = bundle.find(uint16_t(id)); found != bundle.end())
            addAttribute(sum, found->first, found->second);
}

std::optional<int64_t> tableValue(unsigned dictId, int key) {
    const auto* dict = getTemplate<CommonDictTemplate>(dictId);
    if (!dict || dict->getValue(unsigned(key)).isNull()) return std::nullopt;
    return dict->getValue(unsigned(key)).getLongValue();
}

int canAfford(const GameAccount& account, const Price& price, int noPrice, int noItems) {
    if (price.gap == Price::noGold) return noPrice;
    if (account.getGold() < uint64_t(price.gold)) return UPGRADE_GOLD_SHORT;
    if (price.gap == Price::noItems) return noItems;
    for (const auto& [item, count] : price.items)
        if (account.getItemStack(item) < count)
            return account.getItemStackWithCompound(item, count) ? UPGRADE_COMPOSABLE : UPGRADE_ITEMS_SHORT;
    return UPGRADE_POSSIBLE;
}

}  // namespace qd
