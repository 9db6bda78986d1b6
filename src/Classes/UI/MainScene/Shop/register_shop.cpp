#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Shop/GoldBuyUI.h"
#include "Classes/UI/MainScene/Shop/MallGoodsConfirmUI.h"
#include "Classes/UI/MainScene/Shop/MallMainUI.h"
#include "Classes/UI/MainScene/Shop/PurchaseConfirmUI.h"
#include "Classes/UI/MainScene/Shop/ShopWindowUI.h"
#include "Classes/UI/MainScene/Shop/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/shops/events.h"

namespace {

void enterShop(uint32_t tmplId) {
    const auto* trader = qd::getTemplate<qd::ShopTemplate>(tmplId);
    if (!trader) return SystemMessageUI::showText(getUIString("STR_ADVENTURE_LOCK"));
    if (account().getLevel() < trader->level)
        return SystemMessageUI::showText(format(getUIString("SHOP_LEVEL_LIMIT"), {int(trader->level)}));
    net().getTraderInfo(tmplId);
}

}  // namespace

void registerShopScreens() {
    registerScreen<ContinueBuyGoldUI>("ContinueBuyGoldUI", "csd/guidesystem/GoldBuyHint.csb");
    registerScreen<GetGoldItemUI>("GetGoldItemUI", "csd/guidesystem/GoldBuyPanel.csb");
    registerScreen<GoldBuyUI>("GoldBuyUI", "csd/guidesystem/GoldBuy.csb");
    registerScreen<MallGoodsConfirmUI>("MallGoodsConfirmUI", "csd/mall/ConfirmPurchase.csb");
    registerScreen<MallMainUI>("MallMainUI", "csd/mall/MallMain.csb");
    registerScreen<MallShelfItem>("MallShelfItem", "csd/mall/ShopCenter.csb");
    registerScreen<PurchaseConfirmUI>("PurchaseConfirmUI", "csd/shop/purchaseConfirm.csb");
    registerScreen<RandomShopNoticeUI>("RandomShopNoticeUI", "csd/shop/randomShopNotice.csb");
    registerScreen<ShelfColumn>("ShelfColumn", "csd/mall/ShelfColumn.csb");
    registerScreen<ShelfGoodsItem>("ShelfGoodsItem", "csd/mall/GoodsPanel.csb");
    registerScreen<ShopItem>("ShopItem", "csd/shop/goodsPanel.csb");
    registerScreen<ShopWindowUI>("ShopWindowUI", "csd/shop/shopWindow.csb");
}

void routeShop(Router on) {
    using Rules = qd::ServerConfigTemplate;
    on(ev::EventTraderEntrancePage).run([] { enterShop(Rules::getInstance()->normalShopId); });
    on(ev::EventRandomTraderEntrancePage).run([] { enterShop(Rules::getInstance()->randomShopId); });
    on(qd::ev::ShopGoodsRefreshed).inPlace().open<ShopWindowUI>([](auto& stall, qd::GameShop& shop) {
        stall.showShop(shop, true);
    });
    on(MsgName::appearRandomShop).open(&RandomShopNoticeUI::setData);
    on(MsgName::enterPurchaseConfirmUI).open<PurchaseConfirmUI>(&PurchaseConfirmUI::initWithGoods);
    on(qd::ev::MallShelfListUpdated).inPlace().open<MallMainUI>([](auto& mall, auto&) { mall.refreshShelfs(); });
    on(ev::enterBuyGoldPage).run(offerGold);
}
