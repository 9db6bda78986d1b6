#include "Classes/UI/MainScene/Shop/MallGoodsConfirmUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/player.h"
#include "account/events.h"
#include "account/names.h"

void MallGoodsConfirmUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tapStepwise(moreButton, [this] { setCount(count + 1); });
    tapStepwise(lessButton, [this] { setCount(count - 1); });
    tap(mostButton, [this] { setCount(mostToBuy()); });
    tap(buyButton, [this] { buy(); });
    tap(closeButton, [this] { close(); });
    tap(backdrop, 1, [this] { close(); });
    refreshOn(qd::ev::EventAccountFinanceChanged);
}

bool MallGoodsConfirmUI::initWithGameGoods(uint32_t goodsId, const qd::GameMallShelf& from) {
    const qd::GameGoods* offered = qd::GameMall::getInstance()->getGameGoodsByTmplId(goodsId);
    if (!offered || offered->sold || !dealOf(*offered)) return false;
    goods = *offered;
    shelf = &from.getTemplate();
    setCount(1);
    return true;
}

int MallGoodsConfirmUI::mostToBuy() const {
    return qd::isLimitBuy(goods) ? goods.limit - int(goods.buyTimes) : UINT16_MAX;
}

void MallGoodsConfirmUI::setCount(int wanted) {
    count = std::max(1, std::min(wanted, mostToBuy()));
    refresh();
}

void MallGoodsConfirmUI::refresh() {
    const auto deal = dealOf(goods, count);
    if (!deal) return;
    item->setItem(deal->item->tmplId, int(std::min<int64_t>(deal->count, INT32_MAX)));
    nameText->setString(deal->item->name);
    describeItem(*deal->item, description, descriptionBackground);

    counter->setVisible(shelf->shelfType == qd::normalShelf);
    const bool isLimited = counter->isVisible() && qd::isLimitBuy(goods);
    for (Node* part : std::initializer_list<Node*>{limitText, mostButton, separator, mostText})
        part->setVisible(isLimited);
    limitText->setString(format(getUIString("STR_MALL_TXT1"), {mostToBuy()}));
    mostText->setString(std::to_string(mostToBuy()));
    countText->setString(std::to_string(count));
    deal->showPrice(moneyIcon, priceText, {37, 37, 37, 255});
    paidWith->setVisible(deal->money && !deal->takesGems());
    deal->markWayOut(*closeButton);
    deal->showOwned(paidWith);
}

void MallGoodsConfirmUI::buy() {
    const auto deal = dealOf(goods, count);
    if (!deal || !deal->money || goods.sold) return close();
    const Pay answer = checkMoney(*deal->money, deal->price);
    if (answer == Pay::offered) return;
    if (answer == Pay::enough) {
        goods.sold = true;  // for a second tap
        net().buyMallShelfGoods(shelf->tmplId, shelf->shelfType, goods.goodsId, count);
    }
    close();
}
