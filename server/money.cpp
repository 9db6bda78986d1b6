// Energy, vigour and what premium money buys.
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "operations.h"

using namespace qd;

namespace {

Json energy(Player& player, const Json&) {
    return {{"energy", player.money("energy")}, {"next", player.nextRecovery("energy")}, {"sysTime", now()}};
}

Json vigour(Player& player, const Json&) {
    return {{"vigour", player.money("vigour")}, {"next", player.nextRecovery("vigour")}};
}

int priceOf(unsigned goodsId) {
    const auto* goods = getTemplate<GoodsTemplate>(goodsId);
    if (!goods) throw Refused{Refused::noSuchThing};
    return int(goods->moneyValue);
}

struct Offer {
    int64_t price = 0, amount = 0;
};

// The price rises with each purchase of the day.
Offer offerOf(const std::string& currency, int bought) {
    const auto& config = *ServerConfigTemplate::getInstance();
    const auto multiplied = [&](int dictId, int goodsId, int amount) {
        return Offer{getCommonDictValue(dictId, bought + 1) * priceOf(goodsId), amount};
    };
    if (currency == "energy")
        return multiplied(config.costEnergyDictId, config.costEnergyGoodsId, config.costBaseEnergy);
    if (currency == "vigour")
        return multiplied(config.costVigourDictId, config.costVigourGoodsId, config.costBaseVigour);
    if (currency == "gold")
        return {getCommonDictValue(config.costGoldPaySuperMoneyDict, bought + 1) * priceOf(config.costGoldGoodsId),
                getCommonDictValue(config.costGoldDict, 0)};
    throw Refused{Refused::noSuchThing};
}

Json buyMoney(Player& player, const Json& ask) {
    const unsigned type = ask["type"];
    const auto* money = getTemplate<MoneyTemplate>(type);
    if (!money) throw Refused{Refused::noSuchThing};
    Json* count = player.seek("cost", "costType", type);
    if (!count) {
        player.data["cost"].push_back({{"costType", type}, {"costCount", 0}, {"costDate", 0}});
        count = &player.data["cost"].back();
    }
    Json offers = Json::array();
    for (int left = ask.value("buyCount", 1); left > 0; --left) {
        const int bought = (*count)["costCount"];
        const Offer offer = offerOf(money->typeName, bought);
        if (offer.price <= 0) throw Refused{Refused::noSuchThing};  // enough for today
        player.pay("superMoney", offer.price);
        player.earn(money->typeName.c_str(), offer.amount);
        (*count)["costCount"] = bought + 1;
        offers.push_back({{"ratio", 1.0}, {"addMoney", offer.amount}});
    }
    (*count)["costDate"] = now();
    return {{"type", type},
            {"superMoney", player.money("superMoney")},
            {"currentNum", player.money(money->typeName.c_str())},
            {"costCount", (*count)["costCount"]},
            {"costDate", (*count)["costDate"]},
            {"buyList", offers}};
}

Json expandChipBag(Player& player, const Json&) {
    const int times = player.data["account"]["expandTimes"];
    const auto goods = getCommonDictValue(ServerConfigTemplate::getInstance()->expandConsumesDictId, times + 1);
    player.pay("superMoney", priceOf(unsigned(goods)));
    player.data["account"]["expandTimes"] = times + 1;
    return {{"expandTimes", times + 1}, {"superMoney", player.money("superMoney")}};
}

}  // namespace

Operations moneyOperations() {
    return {
        {240, buyMoney},
        {336, expandChipBag},
        {1009, vigour},
        {1010, energy},
    };
}
