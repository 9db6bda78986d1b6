#pragma once

#include <map>

#include "account/AccountFeature.h"
#include "account/shops/GameShop.h"
#include "account/shops/events.h"

namespace qd {

// The traders and the shelves of the mall.
class AccountShops : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void load(const MessageGameInit& snapshot) override;
    void onClean() override;

    bool hasShop(uint32_t tmplId) const { return shops.contains(tmplId); }
    GameShop* getGameShop(uint32_t tmplId) const;     // null when the account has none
    std::vector<Ref<GameShop>> getGameShops() const;  // by id
    GameShop* addShop(uint32_t tmplId);               // a timed one that is new stays from now; null if unknown

    uint32_t offeredForSale = 0;  // so many things of no use a trader has last asked for

    void pay(const GoodsTemplate* price, int64_t count = 1);  // for whatever the server has sold; null: nothing

    void handle_getTraderInfo(MessageGetTraderInfo& reply);
    void handle_refreshTrader(MessageRefreshTrader& reply);
    void handle_buyTrader(MessageBuyTrader& reply);
    void handle_traderTimeOver(MessageTraderTimeOver& message);

    void handle_getMallShelfInfo(MessageMallGetShelfInfo& reply);
    void handle_refreshMallShelf(MessageRefreshMallShelf& reply);
    void handle_buyMallShelfGoods(MessageBuyMallShelfGoods& reply);

 private:
    GameShop* openShop(uint32_t tmplId);
    GameShop* takeTrader(const TraderTmp& trader);
    void pay(const GameGoods& goods, uint32_t purchases, const std::vector<ConsumeItemsRemain>& remains);

    std::map<uint32_t, Ref<GameShop>> shops;
};

}  // namespace qd
