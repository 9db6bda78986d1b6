#include "Classes/UI/MainScene/Bag/AutoSellItemsUI.h"

#include <algorithm>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

void AutoSellItemsUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    middle = top->getY();
    tap(confirmButton, 0.8f, [this] { sellAll(); });
    tap(closeButton, [this] {
        items.clear();
        close();
    });
}

void AutoSellItemsUI::initWithItems(const std::vector<uint64_t>& itemIds) {
    items = itemIds;
    for (Row& row : rows) row.node->setVisible(false);
    size_t shown = 0;
    uint64_t gold = 0;
    for (const uint64_t id : items) {
        const qd::GameItem* item = account().getGameItem(id);
        if (!item) continue;
        gold += uint64_t(item->getTemplate()->price) * item->getStack();
        if (shown == std::size(rows)) continue;
        Row& row = rows[shown++];
        row.node->setVisible(true);
        row.icon->setItem(item->getItemTemplateId(), -1);
        row.name->setString(item->getTemplate()->name);
        row.count->setString("x" + std::to_string(item->getStack()));
        placeBehind(row.count, row.name, 3);
    }
    total->setString(std::to_string(gold));
    fitTo(shown);
}

void AutoSellItemsUI::fitTo(size_t rowsShown) {
    const float more = 55.f * ((std::max<size_t>(rowsShown, 1) - 1) / 2);
    background->setContentSize({487, 255 + more});
    well->setContentSize({455, 80 + more});
    for (Node* part : std::initializer_list<Node*>{totalLabel, totalIcon, total}) part->setY(-150 - more);
    confirmButton->setY(-200 - more);
    top->setY(middle + getUISize().height / 2);
}

void AutoSellItemsUI::sellAll() {
    std::vector<std::pair<uint64_t, uint16_t>> stacks;
    for (const uint64_t id : std::exchange(items, {})) {
        if (const qd::GameItem* item = account().getGameItem(id)) stacks.emplace_back(id, item->getStack());
    }
    if (!stacks.empty()) net().sellItem(stacks);
    close();
}
