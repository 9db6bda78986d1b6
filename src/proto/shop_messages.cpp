/*
 * Reads the replies of the trader, the mall and the vendor, and writes the bodies of the trader
 * and mall purchases. Trader replies share readTraderStock(), which leaves out goods that
 * isValid() can't trace to an item template. Mall replies share readMallGoods() for the details of
 * goods and readMallShelf() for the shelves, which refer to those goods by goodsId. Replies to a
 * purchase fill their reward through readRewardList().
 */
#include "proto/shop_messages.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "proto/account_record_readers.h"
#include "proto/record_readers.h"

namespace qd {

namespace {

// The trader's own fields come first because traderId is copied into each of the goods. Goods that
// fail isValid() are dropped without a log line, so a place in goodsList can differ from the place
// in the reply.
void readTraderStock(In in, TraderTmp& trader) {
    in.REQUIRED(trader.traderId, trader.refreshTimes, trader.refreshTime);
    for (const In entry : in.items("goodsList")) {
        GameGoods goods;
        entry.REQUIRED(goods.goodsId, goods.amount, goods.type, goods.index);
        entry.flagOrFalse("sold", goods.sold);
        goods.traderId = trader.traderId;
        if (isValid(goods)) trader.goodsList.push_back(goods);
    }
}

std::vector<MallGoodsInfo> readMallGoods(In reply) {
    std::vector<MallGoodsInfo> all;
    for (const auto [name, member] : reply.members("goodsInfo")) {
        MallGoodsInfo& goods = all.emplace_back();
        // The id is the member's name, so "1203" becomes 1203.
        goods.goodsId = leadingInt(name);
        member.REQUIRED(goods.buyTimes);
        // The name "goodsInfo" occurs on two levels: the outer object holds the goods by id, this
        // inner one describes a single one of them. buyTimes stands beside the inner object, not
        // in it.
        const In in = member.at("goodsInfo");
        in.OPTIONAL(goods.name);
        in.REQUIRED(goods.itemId, goods.moneyType, goods.itemNum, goods.vipLevel, goods.icon, goods.moneyValue,
                    goods.orginPrice);
        in.OPTIONAL(goods.limitNum);
    }
    return all;
}

// The caller passes shelfId, since the full list has it as a member name and a refresh reply as a
// field. Only a random shelf has refreshTimes.
MallShelfInfoData readMallShelf(In in, uint32_t shelfId, ShelfKind kind) {
    MallShelfInfoData shelf;
    shelf.shelfId = shelfId;
    if (kind == randomShelf) in.required("refreshTimes", shelf.refreshTimes);
    for (const In entry : in.items("goodsList")) {
        auto& goods = shelf.goodsList.emplace_back();
        entry.REQUIRED(goods.goodsId);
        // Entries of a normal shelf carry just the goodsId. Going on would ask for a required
        // goodsNum that belongs to random shelves.
        if (kind == normalShelf) continue;
        entry.flagOrFalse("isBuy", goods.isBuy);
        entry.REQUIRED(goods.goodsNum);
    }
    return shelf;
}

}  // namespace

// Goods for money need a goods row whose item exists; goods for items need a recipe whose first
// target item exists, further targets not being checked. With another type the recipe stays null
// and the goods are refused. The test for an empty target list must stay ahead of begin().
bool isValid(const GameGoods& goods) {
    if (goods.type == goodsForMoney) {
        const auto* row = getTemplate<GoodsTemplate>(goods.goodsId);
        return row && getTemplate<ItemTemplate>(row->itemId);
    }
    const auto* recipe = goods.type == goodsForItems ? getTemplate<RecipeTemplate>(goods.goodsId) : nullptr;
    return recipe && !recipe->targetItemList.empty() &&
           getTemplate<ItemTemplate>(recipe->targetItemList.begin()->first);
}

void MessageGetTraderInfo::read(In in) {
    const In data = in.at("data");
    data.REQUIRED(trader.type, trader.startTime);
    readTraderStock(data, trader);
}

// Here the stock lies at the top of the reply, not under "data". type and startTime aren't read,
// so this trader can't replace one from MessageGetTraderInfo whole.
void MessageRefreshTrader::read(In in) { readTraderStock(in, trader); }

void MessageBuyTrader::write(Body& body) const { body.FIELDS(traderId, goodsId, amount, index); }

void MessageBuyTrader::read(In in) {
    in.REQUIRED(goodsId, traderId, index);
    readRewardList(in.at("items"), reward);
    if (const In left = in.at("consumeItemsRemain")) consumeItemsRemain = getVecConsumeItemsRemainJson(left);
}

void MessageMallGetShelfInfo::read(In in) {
    goodsInfo = readMallGoods(in);
    const In shelves = in.at("shelfInfo");
    for (const auto [name, shelf] : shelves.members("normalShelf"))
        normalShelves.push_back(readMallShelf(shelf, leadingInt(name), normalShelf));
    for (const auto [name, shelf] : shelves.members("randomShelf"))
        randomShelves.push_back(readMallShelf(shelf, leadingInt(name), randomShelf));
}

void MessageRefreshMallShelf::read(In in) {
    goodsInfo = readMallGoods(in);
    const In told = in.at("shelfInfo");
    shelf = readMallShelf(told, told.at("shelfId").num<uint32_t>(), randomShelf);
}

void MessageBuyMallShelfGoods::write(Body& body) const {
    body.FIELDS(goodsId);
    // count goes out as "goodsNum" but is read back from "buyTimes", so after the reply it no
    // longer holds the number that was asked for.
    body.put("goodsNum", count);
    body.FIELDS(shelfType, shelfId);
}

void MessageBuyMallShelfGoods::read(In in) {
    in.REQUIRED(goodsId);
    in.required("buyTimes", count);
    in.REQUIRED(shelfId, shelfType);
    readRewardList(in.at("items"), reward);
    if (const In left = in.at("consumeItemsRemain")) consumeItemsRemain = getVecConsumeItemsRemainJson(left);
}

void MessageVendorInfo::read(In in) {
    for (const In vendor : in.items("vendInfo")) vendInfo.push_back(readVendor(vendor));
}

void MessageVendorBuy::read(In in) {
    readRewardList(in.at("dropItemList"), reward);
    const In finance = in.at("finance");
    financeType = finance.at("type").num<int>();
    // Type 0 stands for no money: the balance isn't read then and financeCount stays as it was.
    if (financeType != 0) finance.optionalBalance("count", financeCount);
    in.flagOrFalse("isTen", isTen);
    in.REQUIRED(tmplId);
}

}  // namespace qd
