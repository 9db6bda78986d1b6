#include "proto/shop_messages.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "proto/account_record_readers.h"
#include "proto/record_readers.h"

namespace qd {

namespace {

void readTraderStock(In in, TraderTmp& trader) {
    in.required("traderId", trader.traderId);
    in.required("refreshTimes", trader.refreshTimes);
    in.required("refreshTime", trader.refreshTime);
    for (const In entry : in.items("goodsList")) {
        GameGoods goods;
        entry.required("goodsId", goods.goodsId);
        entry.required("amount", goods.amount);
        entry.required("type", goods.type);
        entry.required("index", goods.index);
        entry.flagOrFalse("sold", goods.sold);
        goods.traderId = trader.traderId;
        if (isValid(goods)) trader.goodsList.push_back(goods);
    }
}

std::vector<MallGoodsInfo> readMallGoods(In reply) {
    std::vector<MallGoodsInfo> all;
    for (const auto [name, member] : reply.members("goodsInfo")) {
        MallGoodsInfo& goods = all.emplace_back();
        goods.goodsId = leadingInt(name);
        member.required("buyTimes", goods.buyTimes);
        const In in = member.at("goodsInfo");
        in.optionalText("name", goods.name);
        in.required("itemId", goods.itemId);
        in.required("moneyType", goods.moneyType);
        in.required("itemNum", goods.itemNum);
        in.required("vipLevel", goods.vipLevel);
        in.required("icon", goods.icon);
        in.required("moneyValue", goods.moneyValue);
        in.required("orginPrice", goods.orginPrice);
        in.optional("limitNum", goods.limitNum);
    }
    return all;
}

MallShelfInfoData readMallShelf(In in, uint32_t shelfId, ShelfKind kind) {
    MallShelfInfoData shelf;
    shelf.shelfId = shelfId;
    if (kind == randomShelf) in.required("refreshTimes", shelf.refreshTimes);
    for (const In entry : in.items("goodsList")) {
        auto& goods = shelf.goodsList.emplace_back();
        entry.required("goodsId", goods.goodsId);
        if (kind == normalShelf) continue;
        entry.flagOrFalse("isBuy", goods.isBuy);
        entry.required("goodsNum", goods.goodsNum);
    }
    return shelf;
}

}  // namespace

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
    data.required("type", trader.type);
    data.required("startTime", trader.startTime);
    readTraderStock(data, trader);
}

void MessageRefreshTrader::read(In in) { readTraderStock(in, trader); }

void MessageBuyTrader::write(Body& body) const {
    body.put("traderId", traderId);
    body.put("goodsId", goodsId);
    body.put("amount", amount);
    body.put("index", index);
}

void MessageBuyTrader::read(In in) {
    in.required("goodsId", goodsId);
    in.required("traderId", traderId);
    in.required("index", index);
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
    body.put("goodsId", goodsId);
    body.put("goodsNum", count);
    body.put("shelfType", shelfType);
    body.put("shelfId", shelfId);
}

void MessageBuyMallShelfGoods::read(In in) {
    in.required("goodsId", goodsId);
    in.required("buyTimes", count);
    in.required("shelfId", shelfId);
    in.required("shelfType", shelfType);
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
    if (financeType != 0) finance.optionalBalance("count", financeCount);
    in.flagOrFalse("isTen", isTen);
    in.required("tmplId", tmplId);
}

}  // namespace qd
