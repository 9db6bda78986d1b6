#include "Classes/UI/MainScene/Shop/PurchaseConfirmUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"

void PurchaseConfirmUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    item->setIsShowAmount(false);
    tap(buyButton, [this] { buy(); });
    tap(closeButton, [this] { close(); });
    tap(backdrop, 1, [this] { close(); });
    refreshOn(qd::ev::EventAccountFinanceChanged);
}

bool PurchaseConfirmUI::initWithGoods(const qd::GameGoods& offered) {
    if (offered.sold || !dealOf(offered)) return false;
    goods = offered;
    refresh();
    return true;
}

void PurchaseConfirmUI::refresh() {
    const auto deal = dealOf(goods);
    if (!deal) return;
    item->setItem(deal->item->tmplId, -1);
    nameText->setString(deal->item->name);
    ownedText->setString(std::to_string(account().getItemStack(deal->item->tmplId)));
    describeItem(*deal->item, description, descriptionBackground);
    countText->setString(std::to_string(goods.amount));
    deal->showPrice(moneyIcon, priceText);
    paidWith->setVisible(deal->paidItem);
    deal->showOwned(paidWith);
    deal->markWayOut(*closeButton);
}

void PurchaseConfirmUI::buy() {
    const auto deal = dealOf(goods);
    if (!deal || goods.sold) return close();
    if (deal->paidItem && deal->isShort())
        return showItemDetails(deal->paidItem->tmplId, int(deal->price));  // tells where to find more
    const Pay answer = deal->money ? checkMoney(*deal->money, deal->price) : Pay::enough;
    if (answer == Pay::offered) return;
    if (answer == Pay::enough) {
        goods.sold = true;
        net().buyTrader(goods.traderId, goods.goodsId, goods.amount, goods.index);
    }
    close();
}
