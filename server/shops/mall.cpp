// The mall. Its goods, and the shelves that they stand on, are in server/mall.json. Limits hold for a day.
#include <algorithm>

#include "Classes/Template/ItemTemplate.h"
#include "account/terms/trade.h"
#include "proto/shop_messages.h"
#include "schedules/schedules.h"
#include "shops/shops.h"

namespace server {

using namespace qd;

namespace {

// Shows the mall and sells from its two sorts of shelves. Normal shelves list goods from the
// catalogue, with a limit per day and a check on the season; random shelves hold a Stock per
// player, which is drawn, refreshed and sold out like a trader's. The operations read the
// catalogue, bring a random shelf up to date through stockOfShelf before using it, and keep what
// the player did in MallPurchases. Describing the goods also resets the counts from which later
// purchases go on.
struct MallGoods {
    uint32_t itemId = 0;
    int itemNum = 1;
    int moneyType = 0;
    int moneyValue = 0;
    int orginPrice = 0;
    int vipLevel = 0;
    int icon = 0;
    // Units a player may buy in a day from normal shelves; zero or less means no limit.
    int limitNum = -1;
    STORED(MallGoods, itemId, itemNum, moneyType, moneyValue, orginPrice, vipLevel, icon, limitNum)
};

// Goods are keyed by their id written as text, while the shelves list the ids as numbers, hence
// the to_string before a lookup.
struct Catalogue {
    std::map<std::string, MallGoods> goods;
    std::map<std::string, std::vector<uint32_t>> shelves;
    std::map<std::string, Json> randomShelves;  // their assortments
    STORED(Catalogue, goods, shelves, randomShelves)

    static Catalogue read() { return readServerFile("mall.json").get<Catalogue>(); }
};

// Purchases from normal shelves go into bought and told; those from random shelves are marked on
// the ware itself, in shelves.
struct MallPurchases {
    static constexpr const char* kind = "mall";
    std::map<std::string, DailyCount> bought;  // by goods
    // The counts that the game was last told. It pays for the difference, also when a day has passed since.
    std::map<std::string, int64_t> told;
    std::map<uint32_t, Stock> shelves;
    STORED(MallPurchases, bought, told, shelves)
};

Json describeGoods(Player& player, const Catalogue& catalogue) {
    MallPurchases& purchases = player.state<MallPurchases>();
    // Rebuilt from the counts sent below. Goods without a purchase stay out and start from 0 when
    // first bought, which matches the 0 they are described with.
    purchases.told.clear();
    Json all = Json::object();
    for (const auto& [id, goods] : catalogue.goods) {
        const DailyCount* bought = seek(purchases.bought, id);
        if (bought) purchases.told[id] = bought->get();
        // The larger price is sent as orginPrice, so goods that leave it at 0 and cost 60 show 60.
        const Json more = {{"name", existing(getTemplate<ItemTemplate>(goods.itemId)).name},
                           {"orginPrice", std::max(goods.orginPrice, goods.moneyValue)},
                           {"priority", 0}};
        all[id] = {{"buyTimes", bought ? bought->get() : 0}, {"goodsInfo", with(goods, more)}};
    }
    return all;
}

// A random shelf has no times or restock prices of its own; it borrows those of the trader that
// its template names.
const ShopTemplate& traderOfShelf(uint32_t shelfId) {
    return existing(getTemplate<ShopTemplate>(existing(getTemplate<MallRandomShelfTemplate>(shelfId)).traderId));
}

const Json& assortmentOf(const Catalogue& catalogue, uint32_t shelfId) {
    return existing(seek(catalogue.randomShelves, std::to_string(shelfId)));
}

// The first visit creates an empty stock, which keepFresh then fills. The reference leads into the
// player's state, so changes to the wares last.
Stock& stockOfShelf(Player& player, const Catalogue& catalogue, uint32_t shelfId) {
    Stock& stock = player.state<MallPurchases>().shelves[shelfId];
    stock.keepFresh(traderOfShelf(shelfId), assortmentOf(catalogue, shelfId));
    return stock;
}

Json describeShelf(uint32_t shelfId, const Stock& stock) {
    Json wares = Json::array();
    for (const Stock::Ware& ware : stock.wares)
        wares.push_back({{"goodsId", ware.goodsId}, {"isBuy", ware.sold}, {"goodsNum", ware.amount}});
    return {{"shelfId", shelfId}, {"refreshTimes", stock.restocks.get()}, {"goodsList", wares}};
}

// What is only good for an event is sold while it runs.
bool isInSeason(Turn& turn, const MallGoods& goods) {
    const bool isForEvents = existing(getTemplate<ItemTemplate>(goods.itemId)).logicType == "ScoreExchange";
    return !isForEvents || isWanted(turn, goods.itemId);
}

Json getShelves(Turn& turn, Ask) {
    const Catalogue catalogue = Catalogue::read();
    Json normal = Json::object();
    // A normal shelf gets its entry with the first goods in season, so one that has none is left
    // out of the answer.
    for (const auto& [id, goodsIds] : catalogue.shelves)
        for (const uint32_t goodsId : goodsIds)
            if (isInSeason(turn, existing(seek(catalogue.goods, std::to_string(goodsId)))))
                normal[id]["goodsList"].push_back({{"goodsId", goodsId}});
    Json random = Json::object();
    for (const auto& [id, assortment] : catalogue.randomShelves)
        random[id] = describeShelf(std::stoi(id), stockOfShelf(turn.me, catalogue, std::stoi(id)));
    return {{"goodsInfo", describeGoods(turn.me, catalogue)},
            {"shelfInfo", {{"normalShelf", normal}, {"randomShelf", random}}}};
}

Json refreshShelf(Turn& turn, Ask ask) {
    const Catalogue catalogue = Catalogue::read();
    const uint32_t shelfId = ask.row<MallRandomShelfTemplate>("shelfId").tmplId;
    Stock& stock = stockOfShelf(turn.me, catalogue, shelfId);
    stock.sellRestock(turn.me, traderOfShelf(shelfId), assortmentOf(catalogue, shelfId));
    return {{"goodsInfo", describeGoods(turn.me, catalogue)}, {"shelfInfo", describeShelf(shelfId, stock)}};
}

Json buyFromShelf(Turn& turn, Ask ask) {
    const Catalogue catalogue = Catalogue::read();
    const uint32_t goodsId = ask.number("goodsId", 1, INT32_MAX);
    const uint32_t shelfId = ask.number("shelfId", 1, INT32_MAX);
    const uint32_t shelfType = ask.number("shelfType", normalShelf, randomShelf);
    // A ware on a random shelf is sold whole: the game must ask for 1, and the ware's own amount
    // takes its place below.
    int units = ask.number("goodsNum", 1, shelfType == randomShelf ? 1 : UINT16_MAX);
    const std::string key = std::to_string(goodsId);
    const MallGoods& goods = existing(seek(catalogue.goods, key));
    require(turn.me.account.vipLevel >= goods.vipLevel, forPatronsOnly);

    int64_t buyTimes = 1;
    if (shelfType == randomShelf) {
        auto& wares = stockOfShelf(turn.me, catalogue, shelfId).wares;
        const auto ware = std::ranges::find(wares, goodsId, &Stock::Ware::goodsId);
        // The mark is set only once the ware is found, and its old value tells whether it was sold
        // before.
        require(ware != wares.end() && !std::exchange(ware->sold, true), waresAreGone);
        units = ware->amount;
    } else {
        // The goods must lie on the very shelf that was named; being in the catalogue is not
        // enough.
        require(std::ranges::count(existing(seek(catalogue.shelves, std::to_string(shelfId))), goodsId), waresAreGone);
        require(isInSeason(turn, goods), waresAreGone);
        MallPurchases& purchases = turn.me.state<MallPurchases>();
        // Counted before the check, which therefore sees the new total: with a limit of 5 and 3
        // bought, 3 more make 6 and are refused.
        purchases.bought[key].add(units);
        require(goods.limitNum <= 0 || purchases.bought[key].get() <= goods.limitNum, Refused::enoughForToday);
        // Goes on from the told count, not the day's. If the game was told 2 yesterday and 3 units
        // are bought today, the answer is 5, though bought stands at 3.
        buyTimes = purchases.told[key] += units;
    }
    turn.me.pay(currencyName(goods.moneyType), totalPrice(goods.moneyValue, units));
    const Json items = handOver(turn.me, goods.itemId, totalPrice(goods.itemNum, units));
    turn.did(Deed::goodsBought);
    return {
        {"goodsId", goodsId}, {"buyTimes", buyTimes}, {"shelfId", shelfId}, {"shelfType", shelfType}, {"items", items}};
}

}  // namespace

Feature mallFeature() {
    return {.name = "mall",
            .operations = {answer<MessageMallGetShelfInfo>(getShelves), answer<MessageRefreshMallShelf>(refreshShelf),
                           answer<MessageBuyMallShelfGoods>(buyFromShelf)}};
}

}  // namespace server
