#include "Classes/UI/MainScene/Bag/ItemSellUI.h"

#include <algorithm>
#include <climits>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

void ItemSellUI::initFields() {
    background->setTouchEnabled(true);
    tapStepwise(fewer, [this] { choose(sellCount - 1); });
    tapStepwise(more, [this] { choose(sellCount + 1); });
    tap(all, [this] { choose(INT_MAX); });
    tap(sell, [this] {
        if (sellCallback) sellCallback(sellCount);
    });
}

void ItemSellUI::refreashData(uint64_t itemId) {
    gameItemId = itemId;
    sellCount = 1;
    const qd::GameItem* item = account().getGameItem(itemId);
    if (!item) return;
    icon->refreshData(itemId);
    icon->setIsShowAmount(false);
    showItemName(name, item->getName(), item->getQuality());
    owned->setString(std::to_string(item->getStack()));
    placeBehind(unit, owned, 18);
    price->setString(std::to_string(item->getTemplate()->price));
    total->setString(std::to_string(item->getStack()));
    choose(1);
}

void ItemSellUI::choose(int count) {
    const qd::GameItem* item = account().getGameItem(gameItemId);
    if (!item) return;
    sellCount = std::max(1, std::min(count, item->getStack()));
    chosen->setString(std::to_string(sellCount));
    totalGold->setString(std::to_string(int64_t(sellCount) * item->getTemplate()->price));
}
