// Selling items, and composing them.
#include "bag/bag.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameItem.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "chips/chips.h"
#include "frame/Feature.h"
#include "proto/item_messages.h"

namespace server {
namespace {

using namespace qd;

constexpr int notForSale = 440, ownsTheMost = 441, cabinetIsFull = 475;
constexpr size_t mostStacksSold = 2500;
constexpr int mostPieces = 65535;

bool isChipItem(uint32_t itemId) { return existing(getTemplate<ItemTemplate>(itemId)).type == ITEM_CHIP; }

// The room for loose chips: a base for everyone, the share of the account's level, and what was
// added by expanding.
int cabinetSize(const Account& account) {
    return existing(getTemplate<AccountTemplate>(1)).warehouseInitCapacity +
           existing(accountLevelRow(account.level)).warehouseCapacity +
           account.expandTimes * ServerConfigTemplate::getInstance()->expandOnceCapacity;
}

void sellStack(Player& player, const std::string& gId, int count) {
    const ItemTemplate& kind = existing(getTemplate<ItemTemplate>(player.item(gId).itemId));
    require(kind.salable || kind.isAutoSold, notForSale);
    // A fitted item must be taken off before it can be sold.
    require(!isFitted(player, gId), Refused::notNow);
    player.takeItem(gId, count);
    // Widened before multiplying, so a large stack at a high price doesn't overflow an int.
    player.earn(FinanceName::gold, int64_t(kind.price) * count);
}

Json sellItems(Turn& turn, Ask ask) {
    // Chips are named by id alone and go one piece at a time; other stacks bring their own count.
    const std::vector<std::string> chips = ask.ids("equips", mostStacksSold);
    for (const std::string& gId : chips) sellStack(turn.me, gId, 1);

    Json stacks = Json::array();
    for (const Ask& entry : ask.objects("props", mostStacksSold)) {
        const std::string gId = entry.id("gId");
        const int count = entry.number("count", 1, mostPieces);
        sellStack(turn.me, gId, count);
        stacks.push_back({{"gId", gId}, {"count", count}});
    }
    return {{"equips", chips}, {"props", stacks}};
}

Json composeItem(Turn& turn, Ask ask) {
    const auto& recipe = ask.row<RecipeTemplate>("composeId");
    // The reply and the cap below deal with a single product, so a recipe must make exactly one
    // kind and must cost items.
    require(!recipe.recipeItemList.empty() && recipe.targetItemList.size() == 1, Refused::noSuchThing);
    const auto [itemId, count] = *recipe.targetItemList.begin();
    const int cap = existing(getTemplate<ItemTemplate>(itemId)).ownCap;
    // Checked before anything is paid. With a cap of 99, someone who has 98 can't make 2 more; a
    // cap of 0 means the general limit of 65535.
    require(turn.me.count(itemId) + count <= (cap > 0 ? cap : mostPieces), ownsTheMost);

    const Json paid = turn.me.pay(Price{.items = {recipe.recipeItemList.begin(), recipe.recipeItemList.end()}});
    for (const auto& [currency, amount] : recipe.currencyList) turn.me.pay(currencyName(currency), amount);
    return {{"composeId", recipe.tmplId},
            {"items", turn.me.giveItems({{itemId, count}})},
            {"consumeItemsRemain", paid.at("consumeItemsRemain")}};
}

}  // namespace

void requireRoomForChips(Player& player, const Drops& items) {
    int64_t chips = 0;
    for (const auto& [itemId, count] : items) chips += isChipItem(itemId) ? count : 0;
    // Without new chips there is nothing to refuse, even if the cabinet is already too full.
    if (chips == 0) return;
    // Fitted chips take no room. With 100 places and 97 loose chips, 3 more are let in and 4 are
    // refused.
    for (const auto& [gId, item] : player.bag().items) chips += isChipItem(item.itemId) && !isFitted(player, gId);
    require(chips <= cabinetSize(player.account), cabinetIsFull);
}

Feature bagFeature() {
    return {.name = "bag", .operations = {answer<MessageSellItem>(sellItems), answer<MessageItemCompose>(composeItem)}};
}

}  // namespace server
