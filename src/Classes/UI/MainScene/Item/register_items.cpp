#include "Classes/UI/MainScene/Item/register_items.h"

#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

void registerItemScreens() {
    registerScreen<GetExpReward>("GetExpReward", "csd/item/GetExpReward.csb");
    registerScreen<GetItemReward>("GetItemReward", "csd/item/GetItemReward.csb");
    registerScreen<GetMoneyReward>("GetMoneyReward", "csd/item/GetMoneyReward.csb");
    registerScreen<GetRewardUI>("GetRewardUI", "csd/item/GetRewardUI.csb");
    registerScreen<ItemButtonUI>("ItemButtonUI", "csd/item/ItemButton.csb");
}
