// Energy, vigour and what gems buy.
#include <cmath>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "account/names.h"
#include "frame/Feature.h"
#include "frame/dice.h"
#include "proto/counter_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int mostPurchasesAtOnce = 100;

// How often gems have bought a currency.
struct Purchase {
    DailyCount count;
    int64_t time = 0;  // of the last
    STORED(Purchase, count, time)
};

struct Purchases {
    static constexpr const char* kind = "purchases";
    std::map<unsigned, Purchase> byCurrency;
    STORED(Purchases, byCurrency)
};

Json tellRecovering(Player& player, const char* currency) {
    return {{currency, player.money(currency)}, {"next", player.nextRecovery(currency)}, {"dest", toTheWorld}};
}

Json tellEnergy(Turn& turn, Ask) { return with(tellRecovering(turn.me, FinanceName::energy), {{"sysTime", now()}}); }
Json tellVigour(Turn& turn, Ask) { return tellRecovering(turn.me, FinanceName::vigour); }

Offer offerOf(const std::string& currency, int bought, int vipLevel) {
    if (currency == FinanceName::energy) return energyOffer(bought);
    if (currency == FinanceName::vigour) return vigourOffer(bought);
    require(currency == FinanceName::gold, Refused::noSuchThing);
    return goldOffer(bought, vipLevel);
}

// Now and then gold comes double: on average by the VIP level's ratio.
int goldRatio(const VipTemplate& vip) {
    return randomBetween(1, 100) <= std::lround((vip.buyGoldCritRatio - 1) * 100) ? 2 : 1;
}

// The price rises with each purchase of the day, and the VIP level says how many there may be.
Json buyMoney(Turn& turn, Ask ask) {
    const MoneyTemplate& money = ask.row<MoneyTemplate>("type");
    Purchase& purchase = turn.me.state<Purchases>().byCurrency[money.tmplId];
    const auto& vip = existing(getTemplate<VipTemplate>(turn.me.account.vipLevel));
    Json bought = Json::array();
    int64_t spent = 0;
    for (int left = ask.numberOr("buyCount", 1, mostPurchasesAtOnce, 1); left > 0; --left) {
        const Offer offer = offerOf(money.typeName, int(purchase.count.get()), turn.me.account.vipLevel);
        require(offer.gems > 0 && purchase.count.get() < purchasesADay(vip, money.typeName), Refused::enoughForToday);
        const int ratio = money.typeName == FinanceName::gold ? goldRatio(vip) : 1;
        turn.me.pay(FinanceName::superMoney, offer.gems);
        spent += offer.gems;
        turn.me.earn(money.typeName, offer.amount * ratio);
        purchase.count.add();
        bought.push_back({{"ratio", double(ratio)}, {"addMoney", offer.amount * ratio}});
        if (money.typeName == FinanceName::gold) turn.did(Deed::goldBought);
        if (money.typeName == FinanceName::energy) turn.did(Deed::energyBought);
    }
    purchase.time = now();
    return {{"dest", toTheWorld},
            {"type", money.tmplId},
            {"superMoney", turn.me.money(FinanceName::superMoney)},
            {"currentNum", turn.me.money(money.typeName)},
            {"costCount", purchase.count.get()},
            {"costDate", purchase.time},
            {"costSuperMoney", spent},
            {"buyList", bought}};
}

void tellPurchases(Player& player, Json& data) {
    Json& told = data["cost"] = Json::array();
    for (const auto& [type, purchase] : player.state<Purchases>().byCurrency)
        told.push_back({{"costType", type}, {"costCount", purchase.count.get()}, {"costDate", purchase.time}});
}

Json expandChipBag(Turn& turn, Ask) {
    int& times = turn.me.account.expandTimes;
    const int price = chipCabinetPrice(times);
    require(price > 0, Refused::atItsLimit);
    turn.me.pay(FinanceName::superMoney, price);
    return {{"expandTimes", ++times}, {"superMoney", turn.me.money(FinanceName::superMoney)}};
}

}  // namespace

Feature moneyFeature() {
    return {.name = "money",
            .operations =
                {
                    answer<MessageCostFinace>(buyMoney),
                    answer<MessageChipBagExpand>(expandChipBag),
                    tell<MessageVigour>(tellVigour),
                    tell<MessageEnergy>(tellEnergy),
                },
            .snapshot = tellPurchases};
}

}  // namespace server
