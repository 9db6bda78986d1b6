// What goes into the bag and out of it.
#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "collection/collection.h"
#include "frame/Feature.h"
#include "proto/records.h"

namespace server {

using namespace qd;

namespace {

constexpr int largestStack = 65535;  // replies have 16 bits for it
constexpr size_t largestBag = 2500;  // a snapshot of more chips would be too large for the game

template <class Template>
const Template* portrayedBy(uint32_t itemId) {
    // The templates stay with their manager; the caller only gets a pointer to look through.
    for (const auto& [id, kind] : *TemplateManager<Template>::getInstance())
        if (kind->itemId == itemId) return &*kind;
    return nullptr;
}

}  // namespace

Bag& Player::bag() { return state<Bag>(); }
Item& Player::item(const std::string& gId) { return existing(seek(bag().items, gId)); }

int Player::count(uint32_t itemId) {
    int sum = 0;
    // An item can lie in several entries, as each chip has its own, so all of them are added up.
    for (const auto& [gId, item] : bag().items) sum += item.itemId == itemId ? item.stack : 0;
    return sum;
}

void Player::takeItem(const std::string& gId, int count) {
    require(count >= 0, Refused::nonsense);
    Item& held = item(gId);
    require(held.stack >= count, Refused::missingMaterials);
    // An emptied stack leaves the bag at once, and references to it are no longer valid.
    if ((held.stack -= count) == 0) bag().items.erase(bag().items.find(gId));
}

// Tells the stacks that are left.
Json Player::takeItems(uint32_t itemId, int count) {
    require(count >= 0, Refused::nonsense);
    Json left = Json::array();
    // Taking 7 from stacks of 5 and 4 empties the first and leaves 2 on the second, which alone is
    // told. With a count of 0 all stacks of the item are told unchanged.
    for (auto& [gId, item] : bag().items) {
        if (item.itemId != itemId) continue;
        const int taken = std::min(count, item.stack);
        count -= taken;
        if ((item.stack -= taken) > 0) left.push_back({{"gId", gId}, {"stack", item.stack}});
    }
    // A shortage shows only after the stacks were reduced, so this refusal must end the request.
    require(count == 0, Refused::missingMaterials);
    // Empty stacks go after the loop, since erasing inside it would break the iteration.
    std::erase_if(bag().items, [](const auto& entry) { return entry.second.stack == 0; });
    return {{"itemId", itemId}, {"items", left}};
}

Item& Player::newItem(uint32_t itemId) {
    const std::string gId = turn.newId("GameItem");
    // The item lies in the bag before the features hear of it, so what they change is the stored
    // item.
    Item& item = bag().items[gId] = {gId, itemId};
    for (const Feature& feature : features())
        if (feature.onNewItem) feature.onNewItem(*this, item);
    return item;
}

// What doesn't fit on the stack is lost.
Json Player::giveStack(uint32_t itemId, int count) {
    const ItemTemplate& kind = existing(getTemplate<ItemTemplate>(itemId));
    const auto held = std::ranges::find(bag().items, itemId, [](const auto& entry) { return entry.second.itemId; });
    const bool isChip = kind.type == ITEM_CHIP;
    // Only chips are held to this size, as each takes an entry of its own; other items join the
    // stack that is there.
    require(!isChip || bag().items.size() < largestBag, Refused::storeFull);
    Item& item = isChip || held == bag().items.end() ? newItem(itemId) : held->second;
    const int most = kind.ownCap > 0 ? std::min(kind.ownCap, largestStack) : largestStack;
    // With a cap of 100 and 95 held, a gift of 10 adds 5. The lower bound of 0 keeps a stack that
    // is already above its cap from shrinking.
    count = std::max(0, std::min(count, most - item.stack));
    item.stack += count;
    // The "stack" told is what was added, not what now lies there.
    return with(item, {{"accountId", id}, {"stack", count}});
}

// Partners are searched before heroes. An item that portrays neither is put into the bag like any
// other.
Json Player::giveFighter(uint32_t itemId) {
    const auto entry = [&](const Json& data) {
        return Json{{"itemId", itemId}, {"stack", 1}, {"data", withCollectPower(*this, data)}};
    };
    const auto pieces = [&](const auto& kind, int count, int type) {
        return with(giveStack(kind.starItemId, count), {{"templateId", kind.tmplId}, {"templateType", type}});
    };
    if (const auto* kind = portrayedBy<PartnerTemplate>(itemId)) {
        // Must be asked before adding, because addPartner() refuses a kind that is already in the
        // team.
        if (partnerOfKind(kind->tmplId)) return pieces(*kind, piecesInsteadOf(*kind), BuyRewardItemInfo::PARTNER);
        return entry(addPartner(kind->tmplId));
    }
    const auto* kind = portrayedBy<AvatarTemplate>(itemId);
    if (!kind) return giveStack(itemId, 1);
    if (heroOfKind(kind->tmplId)) return pieces(*kind, piecesInsteadOf(*kind), BuyRewardItemInfo::AVATAR);
    const Hero& hero = addHero(kind->tmplId);
    // The weapon that addHero() made goes along in the hero's entry.
    return entry(with(hero, {{"weapons", Json::array({weapon(hero.specialWeaponId)})}}));
}

Json Player::giveItems(const Drops& items) {
    Json entries = Json::array();
    for (const auto& [itemId, count] : items) {
        require(count >= 0, Refused::nonsense);
        const int type = existing(getTemplate<ItemTemplate>(itemId)).type;
        // These are handed out one by one, because the first can change what the next one brings:
        // of three equal portraits the first adds the fighter and the other two give pieces.
        if (type == ITEM_CHIP || type == ITEM_FIGHTER)
            for (int i = 0; i < count; ++i)
                entries.push_back(type == ITEM_CHIP ? giveStack(itemId, 1) : giveFighter(itemId));
        else if (count > 0)
            entries.push_back(giveStack(itemId, count));
    }
    return entries;
}

}  // namespace server
