/*
 * Keeps an account's traders and turns the server's replies about them and the mall into goods,
 * sold marks, balances and events. A trader is held in the shops map and in the world at once:
 * openShop enters it in both and handle_traderTimeOver takes it out of both. Mall replies go to
 * the GameMall singleton instead, which load empties before it takes the traders of the snapshot.
 * Purchases and restocks are charged here through pay, from prices in the templates.
 */
#include "account/shops/AccountShops.h"

#include "account/GameAccount.h"
#include "account/reply_times.h"
#include "account/shops/GameMall.h"
#include "account/terms/trade.h"
#include "account/upgrade.h"
#include "base/seek.h"
#include "core/clock.h"
#include "proto/MessageGameInit.h"
#include "proto/replies.h"

namespace qd {

void AccountShops::load(const MessageGameInit& snapshot) {
    GameMall::getInstance()->clear();
    for (const TraderTmp& trader : snapshot.traders) takeTrader(trader);
}

void AccountShops::onClean() {
    // Only stops the timers that would end timed shops; the shops themselves stay in the map.
    for (const auto& [tmplId, shop] : shops) shop->onClean();
}

GameShop* AccountShops::getGameShop(uint32_t tmplId) const { return base::seek(shops, tmplId); }

std::vector<Ref<GameShop>> AccountShops::getGameShops() const {
    // The copied references let a caller go on walking the list while traders leave the map.
    std::vector<Ref<GameShop>> all;
    for (const auto& [tmplId, shop] : shops) all.push_back(shop);
    return all;
}

// Sets neither type nor end time, which is left to addShop and takeTrader. An unknown template
// gives null and enters nothing in world or map.
GameShop* AccountShops::openShop(uint32_t tmplId) {
    if (GameShop* known = getGameShop(tmplId)) return known;
    GameWorld& world = *GameWorld::getInstance();
    const auto shop = GameShop::create(world.newId(ObjectKind::Shop), tmplId);
    if (!shop) return nullptr;
    world.addGameObject(shop.get());
    return (shops[tmplId] = shop).get();
}

GameShop* AccountShops::addShop(uint32_t tmplId) {
    // A known shop comes back unchanged, so asking again doesn't prolong its stay.
    if (GameShop* known = getGameShop(tmplId)) return known;
    GameShop* shop = openShop(tmplId);
    if (shop && shop->getTemplate().duration != 0) {
        // The type goes first because setEndTime ignores any shop that isn't timed. With a
        // duration of 3600, a shop added at server second 1000 ends at 4600.
        shop->type = timedShop;
        shop->setEndTime(serverSeconds() + shop->getTemplate().duration);
    }
    return shop;
}

GameShop* AccountShops::takeTrader(const TraderTmp& trader) {
    GameShop* shop = openShop(trader.traderId);
    if (!shop) return nullptr;
    // Type before end time here too. The end counts from the trader's own start, so being told the
    // same trader again doesn't move it.
    shop->type = trader.type;
    shop->setEndTime(calendarSeconds(int64_t(trader.startTime)) + shop->getTemplate().duration);
    shop->goods = trader.goodsList;
    shop->setRefreshTimes(trader.refreshTimes, trader.refreshTime);
    return shop;
}

void AccountShops::pay(const GoodsTemplate* price, int64_t count) {
    if (!price) return;
    const auto money = uint8_t(price->moneyType);
    account.setFinance(money, left(account.getFinance(money), totalPrice(price->moneyValue, count)));
}

void AccountShops::pay(const GameGoods& goods, uint32_t purchases, const std::vector<ConsumeItemsRemain>& remains) {
    // The count is in pieces: an amount of 5 bought twice is charged as 10 times the unit price.
    if (goods.type == goodsForMoney)
        pay(getTemplate<GoodsTemplate>(goods.goodsId), totalPrice(goods.amount, purchases));
    // Items used up aren't reckoned here; the account gets the remains that the reply lists.
    if (goods.type == goodsForItems) account.consumeGameItem(remains);
}

// --- Traders ---

void AccountShops::handle_getTraderInfo(MessageGetTraderInfo& reply) {
    if (GameShop* shop = takeTrader(reply.trader)) emit(account, ev::ShopGoodsRefreshed, *shop);
}

void AccountShops::handle_refreshTrader(MessageRefreshTrader& reply) {
    const TraderTmp& trader = reply.trader;
    GameShop* shop = getGameShop(trader.traderId);
    if (!shop) return;
    // Charged by the refresh count in the reply, which already includes this restock, and not by
    // the count stored so far.
    pay(restockPrice(shop->getTemplate(), int(trader.refreshTimes)));
    shop->goods = trader.goodsList;
    shop->setRefreshTimes(trader.refreshTimes, trader.refreshTime);
    emit(account, ev::ShopGoodsRefreshed, *shop);
}

void AccountShops::handle_buyTrader(MessageBuyTrader& reply) {
    GameShop* shop = getGameShop(reply.traderId);
    if (GameGoods* goods = shop ? shop->getGoodsByIndex(reply.index) : nullptr) {
        goods->sold = true;
        pay(*goods, 1, reply.consumeItemsRemain);
    }
    // Event and reward follow even when the shop or the index is unknown here; only the mark and
    // the payment depend on them.
    emit(account, ev::GameGoodsSold, reply);
    account.dealRewardItem(reply.reward);
}

void AccountShops::handle_traderTimeOver(MessageTraderTimeOver& message) {
    // This reference keeps the shop alive until the end of the method, past its removal from world
    // and map. A second message for the same trader finds nothing and stops here.
    const Ref<GameShop> shop(getGameShop(message.traderId));
    if (!shop) return;
    emit(account, ev::ShopTimeOver, *shop);
    GameWorld::getInstance()->removeGameObject(shop->getId());
    shops.erase(message.traderId);
}

// --- The mall ---

void AccountShops::handle_getMallShelfInfo(MessageMallGetShelfInfo& reply) {
    GameMall& mall = *GameMall::getInstance();
    // Goods must come before random shelves: this resets each entry to amount 1, and
    // addRandomShelfs then puts in the shelf's own amounts and sold marks.
    mall.addGameGoods(reply.goodsInfo);
    mall.addNormalShelfs(reply.normalShelves);
    mall.addRandomShelfs(reply.randomShelves);
    emit(account, ev::MallShelfListUpdated, reply);
}

void AccountShops::handle_refreshMallShelf(MessageRefreshMallShelf& reply) {
    GameMall& mall = *GameMall::getInstance();
    mall.addGameGoods(reply.goodsInfo);
    GameMallShelf* shelf = mall.getRandomShelf(reply.shelf.shelfId);
    if (!shelf) return emit(account, ev::MallShelfUpdated);
    // A known shelf is updated in place, so the pointer fetched above stays valid and shows the
    // new data.
    mall.addRandomShelfs({reply.shelf});
    if (const ShopTemplate* trader = shelf->getTrader()) pay(restockPrice(*trader, reply.shelf.refreshTimes));
    emit(account, ev::MallShelfUpdated, *shelf);
}

void AccountShops::handle_buyMallShelfGoods(MessageBuyMallShelfGoods& reply) {
    GameGoods* goods = GameMall::getInstance()->getGameGoodsByTmplId(reply.goodsId);
    if (goods && reply.shelfType == randomShelf) {
        goods->sold = true;
        pay(*goods, 1, reply.consumeItemsRemain);
    } else if (goods) {
        // The reply's count is the new total, so the purchases must be worked out before
        // setBuyTimes overwrites the old one: a total of 5 after 3 charges for 2.
        pay(*goods, uint32_t(left(reply.count, goods->buyTimes)), reply.consumeItemsRemain);
        setBuyTimes(*goods, reply.count);
    }
    account.dealRewardItem(reply.reward);
    if (goods) emit(account, ev::MallShellGoodsSold, *goods);
}

void AccountShops::addReplies(Replies& replies) {
    replies.on(&AccountShops::handle_getTraderInfo);
    replies.on(&AccountShops::handle_refreshTrader);
    replies.on(&AccountShops::handle_buyTrader);
    replies.on(&AccountShops::handle_traderTimeOver);
    replies.on(&AccountShops::handle_getMallShelfInfo);
    replies.on(&AccountShops::handle_refreshMallShelf);
    replies.on(&AccountShops::handle_buyMallShelfGoods);
}

}  // namespace qd
