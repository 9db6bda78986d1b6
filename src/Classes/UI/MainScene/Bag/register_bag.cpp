#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Bag/AutoSellItemsUI.h"
#include "Classes/UI/MainScene/Bag/BagPageUI.h"
#include "Classes/UI/MainScene/Bag/ItemDetailsUI.h"
#include "Classes/UI/MainScene/Bag/ItemMedicineUsePageUI.h"
#include "Classes/UI/MainScene/Bag/ItemSellUI.h"
#include "Classes/UI/MainScene/Bag/ItemUsePanel.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Router.h"

namespace {

void openBag(const int* tab) {
    const auto turnToTab = [tab = tab ? *tab : 0](KLWidget& bag) {
        if (tab != 0) static_cast<BagPageUI&>(bag).refreashData(tab);
        return true;
    };
    routing::open(className<BagPageUI>, routing::Opening::reuse, turnToTab);
}

bool explainItem(ItemDetailsUI& details, const ItemDetailsRequest& request) {
    const bool isKnown = qd::getTemplate<qd::ItemTemplate>(request.itemId);
    isKnown ? details.refreashData(request.itemId, request.count, request.slot)
            : SystemMessageUI::showText(getErrorString(ErrorRow::noSuchThing));
    return isKnown;
}

}  // namespace

void registerBagScreens() {
    registerScreen<AutoSellItemsUI>("AutoSellItemsUI", "csd/shop/autoSell.csb");
    registerScreen<BagExpand>("BagExpand", "csd/item/BagExpand.csb", "BagExpandUI");
    registerScreen<BagPageUI>("BagPageUI", "csd/item/Bag.csb");
    registerScreen<ExpBarRowUI>("ExpBarRowUI", "csd/item/ExpBarRow.csb");
    registerScreen<ExpBarUI>("ExpBarUI", "csd/item/ExpBar.csb");
    registerScreen<ExpUselessUI>("ExpUselessUI", "csd/item/ExpUseless.csb");
    registerScreen<GetItemUI>("GetItemUI", "csd/item/GetItem.csb");
    registerScreen<ItemDetailsUI>("ItemDetailsUI", "csd/item/ItemDetails.csb");
    registerScreen<ItemInfoUI>("ItemInfoUI", "csd/item/ItemInfo.csb");
    registerScreen<ItemMedicineUsePageUI>("ItemMedicineUsePageUI", "csd/item/ItemMedicineUse.csb");
    registerScreen<ItemSellUI>("ItemSellUI", "csd/item/ItemSell.csb");
    registerScreen<ItemUsePanel>("ItemUsePanel", "csd/partner/ItemUsePanel.csb");
    registerScreen<StageInformationUI>("StageInformationUI", "csd/editorcommon/Stageinformation.csb");
}

void routeBag(Router on) {
    on(MsgName::enterBagPage).run(openBag);
    on(MsgName::enterItemMedicineUsePage).open(&ItemMedicineUsePageUI::refreashData);
    on(MsgName::showExpUseleseUI).open("ExpUselessUI");
    on(MsgName::showItemUsePanel).atOnce().open(&ItemUsePanel::setTargetId);
    on(MsgName::showItemDetailsUI).atOnce().open<ItemDetailsUI>(explainItem);
    on(MsgName::enterAutoSellItemUI).atOnce().open(&AutoSellItemsUI::initWithItems);
}
