#include "Classes/UI/MainScene/Shop/GoldBuyUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/prices.h"
#include "proto/counter_messages.h"

namespace {

int goldPurchases() { return account().getFinanceCostCount(qd::FinanceName::gold); }
int goldPurchaseLimit() { return account().getFinanceCostCountLimit(qd::FinanceName::gold); }
qd::Offer nextGoldOffer(int skipped = 0) { return qd::goldOffer(goldPurchases() + skipped, account().getVipLevel()); }

// If not, the player is told.
bool mayBuyGold() {
    if (canBuyGoldToday()) return true;
    tellSoldOut("STR_GOLD", goldPurchases());
    return false;
}

void buyGold(int count, int64_t price) {
    if (std::cmp_less(account().getSuperMoney(), price)) return raise(ev::SuperMoneyNotEnough);
    net().reqCostFinace(uint8_t(qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold)), count);
}

}  // namespace

void offerGold() {
    if (mayBuyGold()) showScreen("GoldBuyUI");
}

void GoldBuyUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tap(closeButton, [this] { close(); });
    tap(onceButton, [this] { onOneBuy(); });
    tap(batchButton, [this] { onManyBuy(); });
    on(qd::ev::costFinaceFinished, [this](qd::MessageCostFinace& bought) { refreashData(&bought); });
}

void GoldBuyUI::refreashData(const qd::MessageCostFinace* bought) {
    const int limit = goldPurchaseLimit();
    timesText->setString(std::to_string(std::max(0, limit - goldPurchases())) + "/" + std::to_string(limit));
    priceText->setString(std::to_string(nextGoldOffer().gems));
    goldText->setString(std::to_string(nextGoldOffer().amount));
    for (Widget* button : std::initializer_list<Widget*>{onceButton, batchButton}) showReady(button, canBuyGoldToday());
    results->setVisible(bought);
    if (!bought) return;

    constexpr int rowsInSight = 3;
    constexpr float rowHeight = 35;
    const int rows = int(bought->buyList.size());
    resultList->getInnerContainer()->removeAllChildren();
    float y = 10 + std::max(0, rowsInSight - rows) * rowHeight;
    for (int i = rows - 1; i >= 0; --i, y += rowHeight) {
        auto* row = newWidget<GetGoldItemUI>();
        row->setRatio(format("%s", {bought->buyList[i].ratio}));
        row->setGold(std::to_string(bought->buyList[i].addMoney));
        row->setSuperMoney(std::to_string(bought->costSuperMoney / rows));
        row->setPosition(0, y);
        resultList->addChild(row);
    }
    resultList->setInnerContainerSize({resultList->getInnerContainerSize().width, y});
    resultList->jumpToPercent(0, rows > rowsInSight ? 100 : 0);
}

void GoldBuyUI::onOneBuy() {
    if (mayBuyGold()) buyGold(1, nextGoldOffer().gems);
}

void GoldBuyUI::onManyBuy() {
    if (mayBuyGold()) openScreen<ContinueBuyGoldUI>([](auto& question) { question.show(); }, false);
}

void GetGoldItemUI::initFields() {
    ratio = make<NumericLabel>(Align::right, &digits::criticalFont, "0");
    ratio->setAnchorPoint({0, 0});
    ratioHolder->addChild(ratio);
}

void GetGoldItemUI::setRatio(Str text) {
    for (Node* part : std::initializer_list<Node*>{lucky, times, ratio}) part->setVisible(text != "1");
    ratio->setString(text);
}

void ContinueBuyGoldUI::initFields() {
    constexpr int largestBatch = 10;
    const qd::Offer offer = nextGoldOffer();
    const int most = std::min(goldPurchaseLimit() - goldPurchases(), largestBatch);
    while (count < most && nextGoldOffer(count).gems == offer.gems) ++count;
    total = offer.gems * count;
    countText->setString(std::to_string(count));
    priceText->setString(std::to_string(total));
    goldText->setString(std::to_string(offer.amount * count));
    tap(cancelButton, [this] { close(); });
    tap(okButton, [this] { buy(); });
}

void ContinueBuyGoldUI::buy() {
    if (total == 0) return;
    const int purchases = count;
    const int64_t price = std::exchange(total, 0);
    close();
    buyGold(purchases, price);
}
