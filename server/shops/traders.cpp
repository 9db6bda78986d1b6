// The traders. What each may have stands in server/traders.json: so many "places", filled from its "wares".
#include <algorithm>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/terms/trade.h"
#include "bag/bag.h"
#include "core/clock.h"
#include "frame/dice.h"
#include "proto/shop_messages.h"
#include "shops/shops.h"

namespace server {

using namespace qd;

namespace {

// Runs the traders' counters and holds the Stock methods that the mall's random shelves use too.
// Permanent traders are restocked by the clock whenever visit finds that one of their times has
// passed; a timed trader gets his wares from callTimedTrader on arrival and keeps them until he
// leaves. Requests pass through visit, which checks level, VIP level and presence before it hands
// out the stored stock. A purchase marks the ware as sold, takes the price and passes the goods to
// handOver.
struct Traders {
    static constexpr const char* kind = "traders";
    std::map<uint32_t, Stock> stocks;
    std::map<uint32_t, int64_t> arrivals;  // of the timed ones
    STORED(Traders, stocks, arrivals)
};

// A trader missing from the file gets an empty assortment, from which restock makes an empty
// counter.
Json assortmentOf(const ShopTemplate& trader) {
    return readServerFile("traders.json").value(std::to_string(trader.tmplId), Json::object());
}

// When the trader last put out new wares, by the town's clocks; 0 for one who never does.
int64_t lastRestockTime(const ShopTemplate& trader) {
    const int64_t moment = townTime(now());
    const int64_t midnight = moment - moment % secondsADay;
    int64_t last = 0;
    for (const std::string& timeOfDay : trader.refreshTimes) {
        const int64_t time = midnight + TimeFormatToSecond(timeOfDay);
        // A time still to come today last struck yesterday. With 06:00 and 18:00, the latest is
        // today's 06:00 at 10:00, but yesterday's 18:00 at 05:00.
        last = std::max(last, time <= moment ? time : time - secondsADay);
    }
    return last;
}

int64_t arrivalOf(Player& player, const ShopTemplate& trader) {
    const int64_t* arrival = seek(player.state<Traders>().arrivals, trader.tmplId);
    return arrival ? pastMoment(*arrival) : 0;
}

// A duration of 0 marks a permanent trader. One who has not come yet has arrival 0, so his stay
// counts as long over.
bool isInTown(Player& player, const ShopTemplate& trader) {
    return trader.duration == 0 || now() < arrivalOf(player, trader) + trader.duration;
}

// A timed trader's wares stay as long as he does.
Stock& visit(Player& player, const ShopTemplate& trader) {
    require(player.account.level >= trader.level, Refused::levelTooLow);
    require(player.account.vipLevel >= trader.vip, forPatronsOnly);
    require(isInTown(player, trader), Refused::notNow);
    Stock& stock = player.state<Traders>().stocks[trader.tmplId];
    if (trader.duration == 0) stock.keepFresh(trader, assortmentOf(trader));
    return stock;
}

Json describeTrader(Player& player, const ShopTemplate& trader, const Stock& stock) {
    Json wares = Json::array();
    // The index is the ware's place, by which buyFromTrader finds it again. Sold wares stay in the
    // list, so the places of the others do not shift.
    for (const Stock::Ware& ware : stock.wares) wares.push_back(with(ware, {{"index", wares.size()}}));
    return {{"traderId", trader.tmplId},
            {"type", uint32_t(trader.duration == 0 ? permanentShop : timedShop)},
            {"startTime", arrivalOf(player, trader)},
            {"refreshTimes", stock.restocks.get()},
            {"refreshTime", stock.restockedAt},
            {"goodsList", wares}};
}

Json getTraderInfo(Turn& turn, Ask ask) {
    const auto& trader = ask.row<ShopTemplate>("traderId");
    return {{"data", describeTrader(turn.me, trader, visit(turn.me, trader))}};
}

Json refreshTrader(Turn& turn, Ask ask) {
    const auto& trader = ask.row<ShopTemplate>("traderId");
    Stock& stock = visit(turn.me, trader);
    stock.sellRestock(turn.me, trader, assortmentOf(trader));
    return describeTrader(turn.me, trader, stock);
}

Json sellForMoney(Player& player, const Stock::Ware& ware) {
    const auto& goods = existing(getTemplate<GoodsTemplate>(ware.goodsId));
    player.pay(currencyName(goods.moneyType), totalPrice(goods.moneyValue, ware.amount));
    return {{"items", handOver(player, goods.itemId, ware.amount)}};
}

// Just the first entry of each list counts. If a recipe turns 5 of one item into 2 of another, a
// ware with amount 3 costs 15 and gives 6.
Json sellForItems(Player& player, const Stock::Ware& ware) {
    const auto& recipe = existing(getTemplate<RecipeTemplate>(ware.goodsId));
    require(!recipe.recipeItemList.empty() && !recipe.targetItemList.empty(), Refused::noSuchThing);
    const auto [paidId, paidCount] = *recipe.recipeItemList.begin();
    const auto [itemId, count] = *recipe.targetItemList.begin();
    const Json paid = player.pay(Price{.items = {{paidId, paidCount * ware.amount}}});
    return with(paid, {{"items", handOver(player, itemId, totalPrice(count, ware.amount))}});
}

Json buyFromTrader(Turn& turn, Ask ask) {
    const auto& trader = ask.row<ShopTemplate>("traderId");
    Stock& stock = visit(turn.me, trader);
    const int index = ask.number("index", 0, INT16_MAX);
    const uint32_t goodsId = ask.number("goodsId", 1, INT32_MAX);
    const int amount = ask.number("amount", 1, INT32_MAX);
    require(index < std::ssize(stock.wares), waresAreGone);
    Stock::Ware& ware = stock.wares[index];
    // The id and amount must match what the game showed, since a restock may have put another ware
    // in this place. The sold mark is set only if both do.
    require(ware.goodsId == goodsId && ware.amount == amount && !std::exchange(ware.sold, true), waresAreGone);
    const Json sold = ware.type == goodsForItems ? sellForItems(turn.me, ware) : sellForMoney(turn.me, ware);
    turn.did(Deed::goodsBought);
    return with(sold, {{"traderId", trader.tmplId}, {"goodsId", goodsId}, {"index", index}});
}

// Those whom the player can page through. The game asks for their wares when it shows them.
void tellTraders(Player& player, Json& data) {
    Json& told = data["traders"] = Json::array();
    const Json assortments = readServerFile("traders.json");
    for (const auto& [id, assortment] : assortments.items()) {
        const auto* trader = getTemplate<ShopTemplate>(std::stoi(id));
        // Level and VIP level are left to visit, so a trader may be told of before he will deal.
        // He is described with an empty stock here.
        if (trader && assortment.value("listed", true) && isInTown(player, *trader))
            told.push_back(describeTrader(player, *trader, {}));
    }
}

}  // namespace

// The first test fills a new stock even for a trader without times, whose lastRestockTime is 0;
// after that, such a trader is restocked only by other calls.
void Stock::keepFresh(const ShopTemplate& trader, const Json& assortment) {
    if (pastMoment(stockedAt) == 0 || townTime(stockedAt) < lastRestockTime(trader)) restock(assortment);
}

// The wares keep the order of the assortment. What was there makes room first.
void Stock::restock(const Json& assortment) {
    const std::vector<Ware> before = std::move(wares);
    // Starts from the whole assortment and takes wares away until the places suffice, which is how
    // the order is kept.
    wares = assortment.value("wares", std::vector<Ware>());
    const size_t places = assortment.value("places", wares.size());
    // So many wares at the head of the assortment are exempt from removal, even if they outnumber
    // the places.
    const int always = assortment.value("always", 0);
    const auto wasThere = [&before](const Ware& ware) {
        return std::ranges::any_of(
            before, [&](const Ware& old) { return old.goodsId == ware.goodsId && old.type == ware.type; });
    };
    // With five wares, 3 places, 1 always there and the first three on the counter before, the
    // second and third go, and the first, fourth and fifth remain. Once no old ware is left to
    // remove, chance picks among the new. The list of leaving places is made anew each round
    // because an erase shifts them.
    while (wares.size() > places && std::ssize(wares) > always) {
        std::vector<int> leaving;
        for (int place = always; place < std::ssize(wares); ++place)
            if (wasThere(wares[place])) leaving.push_back(place);
        const int last = int(wares.size()) - 1;
        const int gone =
            leaving.empty() ? randomBetween(always, last) : leaving[randomBetween(0, int(leaving.size()) - 1)];
        wares.erase(wares.begin() + gone);
    }
    stockedAt = now();
}

void Stock::sellRestock(Player& player, const ShopTemplate& trader, const Json& assortment) {
    // If the counter holds as many wares as the assortment, a restock could bring nothing new, so
    // one of them must have been sold.
    const bool isFull = wares.size() >= assortment.value("wares", Json::array()).size();
    require(!isFull || std::ranges::any_of(wares, &Ware::sold), allWaresAreThere);
    // Counted before the price is looked up, so the day's first paid restock asks for price 1.
    // Where there is no price for the number, the day's restocks are used up.
    restocks.add();
    restockedAt = now();
    const GoodsTemplate* price = restockPrice(trader, int(restocks.get()));
    require(price, Refused::enoughForToday);
    player.pay(currencyName(price->moneyType), price->moneyValue);
    restock(assortment);
}

Json handOver(Player& player, uint32_t itemId, int64_t count) {
    // The upper bound also keeps the casts to int below within range.
    require(count > 0 && count <= UINT16_MAX, cannotCarryMore);
    requireRoomForChips(player, {{itemId, int(count)}});
    const Json entries = player.giveItems({{itemId, int(count)}});
    // What was really given is added up from the entries, because a partial delivery must end in a
    // refusal.
    int64_t given = 0;
    for (const Json& entry : entries) given += entry.at("stack").get<int>();
    require(given >= count, cannotCarryMore);
    return entries;
}

uint32_t callTimedTrader(Player& player) {
    const auto* trader = getTemplate<ShopTemplate>(ServerConfigTemplate::getInstance()->randomShopId);
    if (!trader || player.account.level < trader->level || isInTown(player, *trader)) return 0;
    // He comes at most once a day: if he arrived today and has already left, he waits for the next
    // day.
    if (!isPast(dayOf(arrivalOf(player, *trader)))) return 0;
    Traders& traders = player.state<Traders>();
    traders.arrivals[trader->tmplId] = now();
    // Restocked whatever the clock says, since visit does not refresh a timed trader's wares.
    traders.stocks[trader->tmplId].restock(assortmentOf(*trader));
    return trader->tmplId;
}

Feature tradersFeature() {
    return {.name = "traders",
            .operations = {answer<MessageGetTraderInfo>(getTraderInfo), answer<MessageBuyTrader>(buyFromTrader),
                           answer<MessageRefreshTrader>(refreshTrader)},
            .snapshot = tellTraders};
}

}  // namespace server
