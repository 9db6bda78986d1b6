#include "Classes/UI/MainScene/Item/register_items.h"

#include "Classes/UI/KeyRing.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

void registerItemScreens() {
    registerScreen<GetExpReward>("GetExpReward", "csd/item/GetExpReward.csb");
    registerScreen<GetItemReward>("GetItemReward", "csd/item/GetItemReward.csb");
    registerScreen<GetMoneyReward>("GetMoneyReward", "csd/item/GetMoneyReward.csb");
    registerScreen<GetRewardUI>("GetRewardUI", "csd/item/GetRewardUI.csb");
    registerScreen<ItemButtonUI>("ItemButtonUI", "csd/item/ItemButton.csb");
    KeyRing::isPrize = [](const Widget& button) {
        const auto* slot = dynamic_cast<const ItemButtonUI*>(button.getParent());
        return slot && slot->isOnlyExplained();
    };
    KeyRing::explainPrize = [](Widget& button, bool on) {
        auto* slot = dynamic_cast<ItemButtonUI*>(button.getParent());
        if (slot && on) slot->showTipsUI();
        if (slot && !on) slot->hideTipsUI();
    };
}
