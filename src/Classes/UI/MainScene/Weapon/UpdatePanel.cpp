#include "Classes/UI/MainScene/Weapon/UpdatePanel.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "engine/widgets/key_mark.h"

void UpdatePanel::initFields() {
    for (ItemIconAmount* item : costItems) item->setShowGetItemUIEvent();
    tabs.tapped = [this](int tab) {
        if (tabChosen) tabChosen(Operation(tab + 1));
    };
    tap(upButton, [this] {
        if (operated) operated();
    });
}

void UpdatePanel::setOperationType(Operation kind) {
    tabs.open(int(kind) - 1);
    for (int tab = 0; Node * cost : costCaptions) cost->setVisible(tab++ == tabs.getOpen());
    for (int tab = 0; Node * verb : verbs) verb->setVisible(tab++ == tabs.getOpen());
}

void UpdatePanel::refreshRedDot(Reach level, Reach rank, Reach star) {
    for (int tab = 0; const Reach reach : {level, rank, star}) {
        const bool isOpen = tab == tabs.getOpen();
        KeyMark::putEnter(*tabs[tab], !isOpen && reach == possible && !upButton->isVisible());  // the next step
        if (isOpen) upDot->setVisible(reach == possible);
        if (isOpen) upButton->isStepwise = reach == possible && !costsGems;
        tabs.show(tab++, "RedDot1", !isOpen && reach != outOfReach);
    }
}

void UpdatePanel::showTray(bool canGrow) {
    maximumText->setVisible(!canGrow);
    for (Node* part : std::initializer_list<Node*>{upButton, currencyIcon, priceText, costCaptions[tabs.getOpen()]}) {
        part->setVisible(canGrow);
    }
    starCost->setVisible(canGrow && getOperation() == Operation::star);
}

void UpdatePanel::showMaximum() {
    constexpr const char* keys[] = {"STR_MAX_LEVEL", "STR_MAX_RANK", "STR_MAX_STAR"};
    showHeld(getUIString(keys[tabs.getOpen()]));
}

void UpdatePanel::showHeld(Str reason) {
    showTray(false);
    showCostItems(costItems, {});
    maximumText->setString(reason);
}

void UpdatePanel::showPrice(qd::Price price) {
    showTray(true);
    if (price.items.empty()) costCaptions[tabs.getOpen()]->setVisible(false);
    if (getOperation() == Operation::star) {
        for (const auto& [itemId, count] : std::exchange(price.items, {})) setUpStarItem(itemId, count);
    }
    showCostItems(costItems, price.items);
    costsGems = price.gems > 0;
    KeyMark::put(*upButton, {'\r', costsGems ? KeyMark::arrowsOnly : '\r'});
    const bool isShort = account().getGold() < uint64_t(price.gold) || account().getSuperMoney() < uint64_t(price.gems);
    showPicture(currencyIcon, costsGems ? "kit/gems.png" : "kit/gold.png");
    priceText->setString(std::to_string(price.gold + price.gems));
    priceText->setTextColor(isShort ? Color4{255, 0, 0, 255} : Color4{79, 79, 79, 255});
}

void UpdatePanel::setUpStarItem(unsigned itemId, uint16_t needed) {
    const int owned = account().getItemStack(itemId);
    if (const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId)) showPicture(starItemIcon, item->icon);
    starStack->setString(format("%d/%d", {owned, int(needed)}));
    starBar->setPercent(percentOf(owned, needed));
    tap(starItemButton, [itemId, needed] { showItemDetails(itemId, needed); });
}
