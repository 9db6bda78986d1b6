#include "Classes/UI/MainScene/Bonus/GrowthFundUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/UI/MainScene/Item/reward_slots.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/bonuses/events.h"
#include "engine/widgets/key_mark.h"

namespace {

const qd::GoodsTemplate* priceOf(const qd::InvestConfigTemplate* fund) {
    const auto* goods = fund ? qd::getTemplate<qd::GoodsTemplate>(fund->goodsId) : nullptr;
    return goods && qd::getTemplate<qd::MoneyTemplate>(goods->moneyType) ? goods : nullptr;
}

}  // namespace

void GrowthFundUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    ratio = addNumber(ratioHolder, digits::partnerTaskMFRatioFont, {0.5f, 0.5f}, -3);
    ratio->setScale(0.8f);
    price = addNumber(priceHolder, digits::vipFont);
    sum = addNumber(returnHolder, digits::vipFont);
    vipLevel = addNumber(vipHolder, digits::vipFont, {1, 0.5f}, -5);

    body.closeBy(closeButton, backdrop);
    tap(buyButton, [this] { buy(); });
    prizes.after = moreBelow;
    prizes.fill = [this](GrowthFundRewardItem& row, uint32_t prizeId) {
        qd::GameFund* fund = account().bonuses().getFundInfo(fundId);
        row.initWithFundPrize(fund ? fund->getPrizeInfo(prizeId) : nullptr);
    };
    const auto update = [this](qd::GameFund& changed) {
        if (changed.investTmplId == fundId) updateBoughtStatus();
    };
    on(qd::ev::FundBoughtStateEx, update);
    on(qd::ev::FundRewardInfoEx, update);
}

void GrowthFundUI::initWithFund(const qd::GameFund* fund) {
    const auto* terms = fund ? qd::getTemplate<qd::InvestConfigTemplate>(fund->investTmplId) : nullptr;
    const auto* goods = priceOf(terms);
    if (!goods) return logError("fund %u has no price", fund ? fund->investTmplId : 0);
    fundId = fund->investTmplId;
    showPicture(moneyIcon, qd::getTemplate<qd::MoneyTemplate>(goods->moneyType)->smallIcon);
    priceText->setString(std::to_string(goods->moneyValue));
    price->setString(std::to_string(goods->moneyValue));
    ratio->setString(std::to_string(terms->income) + "%");
    sum->setString(std::to_string(terms->restitution));
    vipLevel->setString("vip" + std::to_string(terms->limitVipLevel));
    updateBoughtStatus();
    prizes.show({terms->prizeList.begin(), terms->prizeList.end()});
}

void GrowthFundUI::updateBoughtStatus() {
    const qd::GameFund* fund = account().bonuses().getFundInfo(fundId);
    const bool isBought = fund && fund->isOpen;
    buyButton->setEnabled(!isBought);
    boughtCaption->setVisible(isBought);
    buyCaption->setVisible(!isBought);
    moneyIcon->setVisible(!isBought);
    priceText->setVisible(!isBought);
    KeyMark::put(*closeButton, isBought ? std::vector<int>{keyBack} : std::vector<int>{keyBack, '\r'});
}

void GrowthFundUI::buy() {
    const qd::GameFund* fund = account().bonuses().getFundInfo(fundId);
    const auto* terms = qd::getTemplate<qd::InvestConfigTemplate>(fundId);
    const auto* goods = priceOf(terms);
    if (!fund || fund->isOpen || !goods || !isPatronOrHearsOfIt(terms->limitVipLevel)) return;
    if (checkMoney(*qd::getTemplate<qd::MoneyTemplate>(goods->moneyType), goods->moneyValue) == Pay::enough)
        net().buyFund(fundId);
}

// --- Payouts ---

void GrowthFundRewardItem::initFields() {
    tap(button, [this] { collect(); });
    const auto update = [this](qd::GameFund& changed) {
        if (changed.investTmplId == fundId) initWithFundPrize(changed.getPrizeInfo(prizeId));
    };
    on(qd::ev::FundBoughtStateEx, update);
    on(qd::ev::FundRewardInfoEx, update);
    on(qd::ev::FundRewardGot, [this](qd::GameFundPrize& taken) {
        if (taken.investTmplId == fundId && taken.prizeTmplId == prizeId) initWithFundPrize(&taken);
    });
}

const qd::GameFundPrize* GrowthFundRewardItem::prize() const {
    qd::GameFund* fund = account().bonuses().getFundInfo(fundId);
    return fund ? fund->getPrizeInfo(prizeId) : nullptr;
}

void GrowthFundRewardItem::initWithFundPrize(const qd::GameFundPrize* shown) {
    const auto* row = shown ? qd::getTemplate<qd::InvestPrizeTemplate>(shown->prizeTmplId) : nullptr;
    item->setVisible(row && !row->financeList.empty());
    if (!row) return;
    fundId = shown->investTmplId;
    prizeId = shown->prizeTmplId;
    updateRewardStatus();
    levelText->setString(std::to_string(row->level));
    RewardPieces pieces;
    for (const auto& [itemId, count] : row->itemList) pieces.push_back({itemId, int(count)});
    fillSlots(things, pieces);
    if (row->financeList.empty()) return;
    const auto [type, count] = row->financeList.front();
    item->setMoney(type, -1);
    item->setIsShowAmount(false);
    moneyText->setString("×" + std::to_string(count));
}

void GrowthFundRewardItem::updateRewardStatus() {
    const qd::GameFundPrize* state = prize();
    if (!state) return;
    const bool isWaiting = state->isWin && !state->isReward;
    collectCaption->setVisible(!state->isReward);
    collectedCaption->setVisible(state->isReward);
    button->setEnabled(isWaiting);
}

void GrowthFundRewardItem::collect() {
    const auto* row = qd::getTemplate<qd::InvestPrizeTemplate>(prizeId);
    if (row && account().getLevel() >= row->level) net().getFundReward(fundId, prizeId);
}
