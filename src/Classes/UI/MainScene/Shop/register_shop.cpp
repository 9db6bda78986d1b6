#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Shop/events.h"
#include "account/shops/events.h"

void registerShopScreens() {}

void routeShop(Router on) {
    on(ev::EventTraderEntrancePage).skipTo(qd::ev::ShopGoodsRefreshed);
    on(ev::EventRandomTraderEntrancePage).skipTo(qd::ev::ShopGoodsRefreshed);
    on(qd::ev::ShopGoodsRefreshed).open("ShopWindowUI");
    on(MsgName::appearRandomShop).open("RandomShopNoticeUI");
    on(MsgName::enterPurchaseConfirmUI).open("PurchaseConfirmUI");
    on(qd::ev::MallShelfListUpdated).open("MallMainUI");
}
