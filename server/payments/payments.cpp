// Gems and month cards. What is on offer stands in tpl_pay_goods.json.
#include "payments/payments.h"

#include "Classes/Template/PayTemplate.h"
#include "account/names.h"
#include "base/files.h"
#include "frame/Feature.h"
#include "proto/payment_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int lastPurchaseIsUntold = 496;
constexpr int crownsADay = 10, daysThatWait = 5;

struct Till {
    static constexpr const char* kind = "till";
    std::map<unsigned, int> bought;  // by offer
    bool isUntold = false;           // the game doesn't know of the last purchase
    int64_t toldTo = 0;              // the request that was told of it, if that had a number
    int64_t crowns = 0;              // in the player's purse
    int64_t filledOn = 0;            // the day when some last came
    STORED(Till, bought, isUntold, toldTo, crowns, filledOn)
};

// Crowns come by the day, also to whoever is away, but then no more than a newcomer begins with.
int64_t& purseOf(Player& player) {
    Till& till = player.state<Till>();
    if (isPast(till.filledOn)) {
        till.crowns += crownsADay * std::clamp<int64_t>(today() - till.filledOn, 1, daysThatWait);
        till.filledOn = today();
    }
    return till.crowns;
}

const TemplateManager<PayGoodsTemplate>& offers() {
    auto& table = *TemplateManager<PayGoodsTemplate>::getInstance();
    if (table.size() == 0) LoadAllPayGoodsTemplate();
    return table;
}

void handOverCard(Player& me, const MonthCardTemplate& card) {
    int64_t& end = me.account.monthCards[card.tmplId];
    require(end <= now() || card.isRepeatSale, Refused::notNow);
    end = (card.isAdd ? std::max(end, now()) : now()) + card.time;
}

// The rows of the table as they stand there.
Json listOffers(Turn& turn, Ask) {
    auto bought = turn.me.state<Till>().bought;
    Json list = Json::parse(base::Files::get().readText("template/tpl_pay_goods.json"));
    for (Json& offer : list) offer["buyCount"] = bought[offer["tmplId"]];
    return {{"goodsList", list}, {"crowns", purseOf(turn.me)}, {"crownsADay", crownsADay}, {"dest", toTheWorld}};
}

// Each purchase is told to one request and its resends, each time with the balance as it is then.
Json tellPurchase(Turn& turn, Ask) {
    Till& till = turn.me.state<Till>();
    const bool isNews = std::exchange(till.isUntold, false);
    if (isNews) till.toldTo = turn.requestNumber;
    return {{"isNewRecharge", isNews || (till.toldTo != 0 && till.toldTo == turn.requestNumber)},
            {"superMoney", turn.me.money(FinanceName::superMoney)},
            {"vipLevel", turn.me.account.vipLevel},
            {"vipPoints", turn.me.account.vipPoints},
            {"dest", toTheWorld}};
}

Json listCards(Player& player) {
    Json cards = Json::array();
    for (const auto& [card, end] : player.account.monthCards) cards.push_back({{"tmplId", card}, {"endTime", end}});
    return cards;
}

Json tellCards(Turn& turn, Ask) { return {{"monthCardTime", listCards(turn.me)}, {"dest", toTheWorld}}; }

// Whoever logs in knows of all purchases.
void tellAll(Player& player, Json& data) {
    data["monthCardTime"] = listCards(player);
    Till& till = player.state<Till>();
    till.isUntold = false;
    till.toldTo = 0;
    purseOf(player);  // fills for whoever plays, whether he looks or not
}

}  // namespace

void sellForPlayMoney(Turn& turn, int goodsId) {
    const auto& offer = existing(offers().getTemplate(goodsId));
    Till& till = turn.me.state<Till>();
    require(!std::exchange(till.isUntold, true), lastPurchaseIsUntold);
    int64_t& purse = purseOf(turn.me);
    require(purse >= offer.price, Refused::notEnoughMoney);
    purse -= offer.price;
    const bool isFirst = till.bought[offer.tmplId]++ == 0;
    if (offer.monthCardId) handOverCard(turn.me, existing(getTemplate<MonthCardTemplate>(offer.tmplId)));
    const int gift = isFirst && offer.isFirstReward ? offer.firstReward : offer.normalReward;
    turn.me.earn(FinanceName::superMoney, offer.base + gift);
    turn.me.addVipPoints(offer.price);
    turn.did(Deed::gemsBought, offer.price, offer.tmplId);
}

Feature paymentsFeature() {
    return {.name = "payments",
            .operations = {tell<MessageGetPayGoodsList>(listOffers), tell<MessageQueryPayGoodsInfo>(tellPurchase),
                           tell<MessageQueryMonthInfo>(tellCards)},
            .snapshot = tellAll};
}

}  // namespace server
