/*
 * Shows the shop, mall and purchase screens with stock that is put together here. The stall
 * samples add shops to the account, the mall samples fill the one GameMall instance, and the
 * purchase popups need no more than a single crate from crateOf(). In each case the goods are in
 * place before the screen is asked to display them. The function at the end ties these steps to
 * the names of the samples.
 */
#include "Classes/UI/MainScene/Shop/GoldBuyUI.h"
#include "Classes/UI/MainScene/Shop/MallGoodsConfirmUI.h"
#include "Classes/UI/MainScene/Shop/MallMainUI.h"
#include "Classes/UI/MainScene/Shop/PurchaseConfirmUI.h"
#include "Classes/UI/MainScene/Shop/ShopWindowUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/shops/AccountShops.h"
#include "app/workshop/samples/samples.h"
#include "proto/counter_messages.h"

namespace {

qd::GameGoods crateOf(uint32_t goodsId, uint32_t amount, bool sold = false) {
    return {.sold = sold, .type = qd::goodsForMoney, .goodsId = goodsId, .amount = amount};
}

// The goods go straight into the shop that addShop() returns, and the window then finds them by
// the same trader id. The crate with goods 3 is marked as sold, so a sold place stands among the
// open ones.
void showStall(uint32_t traderId) {
    account().shops().addShop(3);
    account().shops().addShop(traderId)->goods = {crateOf(1, 10), crateOf(2, 10),  crateOf(3, 5, true), crateOf(38, 5),
                                                  crateOf(5, 5),  crateOf(22, 10), crateOf(7, 3)};
    showFilled<ShopWindowUI>([traderId](auto& stall) { stall.showShopByTmplId(traderId, true); });
}

// Goods come first, then the shelves, which refer to them by the ids 1001 to 1005. Shelf 1 is
// added empty and then once more with all five goods. The result is the first shelf the mall
// lists, and the confirm sample passes it on along with goods 1001.
qd::Ref<qd::GameMallShelf> stockMall() {
    qd::GameMall& mall = *qd::GameMall::getInstance();
    mall.addGameGoods({{1001, "", 5003, 2, 3, 0, 5, 90, 180, 5, 2},
                       {1002, "", 6003, 2, 1, 3, 0, 250, 250, -1, 0},
                       {1003, "", 5020, 13, 10, 0, 0, 40, 40, 1, 1},
                       {1004, "", 2103, 2, 1, 0, 6, 40, 40, -1, 0},
                       {1005, "", 5015, 2, 1, 0, 0, 30, 30, -1, 0}});
    mall.addNormalShelfs({{1, 0, {}}, {2, 0, {}}, {3, 0, {{1001}, {1002}, {1003}, {1004}, {1005}}}});
    mall.addNormalShelfs({{1, 0, {{1001}, {1002}, {1003}, {1004}, {1005}}}});
    mall.addRandomShelfs({{11, 0, {}}});
    return mall.getAllShelfs().front();
}

void showGoldBought() {
    openScreen<GoldBuyUI>([](GoldBuyUI& screen) {
        // The message is a local that the screen gets by address, so the address is good only
        // until this lambda returns. The cost of 30 is set by hand and not worked out from the
        // list.
        qd::MessageCostFinace bought;
        bought.buyList = {{1, 5000}, {2, 10400}, {1, 5400}};
        bought.costSuperMoney = 30;
        screen.show();
        screen.refreashData(&bought);
    });
}

}  // namespace

// Where two calls are joined by a comma, the left one finishes first, so the mall is stocked
// before its screen is made. The shelf that stockMall() returns is dropped there.
Samples shopSamples() {
    return {
        {"ShopWindowUI", [] { showStall(1); }, 1},
        {"ShopWindowUI.timed", [] { showStall(2); }, 1},
        {"RandomShopNoticeUI", [] { showFilled<RandomShopNoticeUI>([](auto& notice) { notice.setData(2); }); }},
        {"PurchaseConfirmUI",
         [] { showFilled<PurchaseConfirmUI>([](auto& ask) { ask.initWithGoods(crateOf(1, 10)); }); }},
        {"PurchaseConfirmUI.chip",
         [] { showFilled<PurchaseConfirmUI>([](auto& ask) { ask.initWithGoods(crateOf(39, 1)); }); }},
        {"MallMainUI", [] { stockMall(), showFilled<MallMainUI>([](auto& mall) { mall.refreshShelfs(); }); }},
        {"MallGoodsConfirmUI",
         [] { showFilled<MallGoodsConfirmUI>([](auto& ask) { ask.initWithGameGoods(1001, *stockMall()); }); }},
        {"GoldBuyUI", showGoldBought},
    };
}
