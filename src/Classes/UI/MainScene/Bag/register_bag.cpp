#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Route.h"

void registerBagScreens() {}

void routeBag(Router on) {
    on(MsgName::enterItemMedicineUsePage).open("ItemMedicineUsePageUI");
    on(MsgName::enterBagPage).open("BagPageUI");
    on(MsgName::showExpUseleseUI).open("ExpUselessUI");
    on(MsgName::showItemUsePanel).atOnce().open("ItemUsePanel");
    on(MsgName::showItemDetailsUI).atOnce().open("ItemDetailsUI");
    on(MsgName::enterAutoSellItemUI).atOnce().open("AutoSellItemsUI");
}
