#include "Classes/UI/MainScene/Payment/VipPanelUI.h"

#include <algorithm>
#include <numeric>

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/payments/AccountPayments.h"
#include "account/payments/events.h"
#include "net/SDKHelper.h"

namespace {

bool isRecommended(const qd::PayGoodsServerData& offer) {
    if (offer.isFirstReward && offer.buyCount == 0) return true;
    const auto* row = qd::getTemplate<qd::PayGoodsTemplate>(offer.tmplId);
    return row && row->isRecommend;
}

// The lines of one VIP level.
Panel* makePage(const Size& size, const qd::VipTemplate* vip) {
    constexpr Size line{500, 30};
    Panel* page = make<Panel>();
    page->setContentSize(size);
    if (!vip) return page;
    float y = size.height - line.height / 2;
    for (const std::string& privilege : vip->privilegeDescList) {
        RichTextUI* text = RichTextUI::create(line, false);
        text->setContentData(privilege, {71, 71, 71}, 24);
        text->setPosition((size.width - line.width + text->getContentSize().width) / 2, y);
        page->addChild(text);
        y -= line.height;
    }
    return page;
}

}  // namespace

void VipPanelUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    if (qd::TemplateManager<qd::PayGoodsTemplate>::getInstance()->size() == 0) LoadAllPayGoodsTemplate();

    levelLabel = make<NumericLabel>(Align::left, &digits::vipChars, "", -1.0f);
    levelHolder->addChild(levelLabel);
    nextLabel = make<NumericLabel>(Align::left, &digits::vipChars, "", -1.0f);
    nextLabel->setAnchorPoint({0, 0.5f});
    nextLabel->setScale(0.8f);
    nextHolder->addChild(nextLabel);
    pointsLabel = make<NumericLabel>(Align::centre, &digits::avatarPanelProgressFont, "", -1.0f);
    pointsHolder->addChild(pointsLabel);

    body.closeBy(closeButton, backdrop);
    tap(modeButton, [this] { switchMode(); });
    tap(left.button, [this] { turnPage(-1); });
    tap(right.button, [this] { turnPage(1); });
    initPageView();

    playMoneyNote->setVisible(SDKHelper::getInstance()->takesPlayMoney());
    offers.addScrollBar(true);
    offers.fill = [this](RechargeRow& row, const std::vector<int>& indices) {
        for (size_t i = 0; i < std::size(row.cells); ++i) {
            RechargeCell& cell = *row.cells[i];
            cell.setVisible(i < indices.size());
            if (i >= indices.size()) continue;
            const qd::PayGoodsServerData& offer = goods[indices[i]];
            offer.monthCardId != 0 ? makeMonthCardInfo(cell, offer) : makeNormalCardInfo(cell, offer);
            cell.setReady(missingFor(offer) <= 0);
            cell.setCallbackTag(indices[i]);
            cell.setCallback([this](Node* card) { buy(card->getTag()); });
        }
    };
    const auto askForOffers = [this] { onceSeen([] { net().getPayGoodsList(); }); };
    on(qd::ev::PayGoodsSuccessEvent, askForOffers);
    on(qd::ev::NewDay, [this, askForOffers] { mode == recharge ? askForOffers() : goods.clear(); });
}

// --- The head ---

void VipPanelUI::refreashData() {
    const int level = account().getVipLevel();
    setVipLevel(level);
    const qd::VipTemplate* next = account().getVipTemplate(level + 1);
    const int64_t needed = next ? next->needRechargeAmount : 0;
    setVipExp(account().vipPoints, needed);
    setDesc(needed - account().vipPoints);
    showMode();
}

void VipPanelUI::setVipLevel(int level) {
    levelLabel->setString("x" + std::to_string(level));
    nextLabel->setString("x" + std::to_string(level + 1));
}

void VipPanelUI::setVipExp(int64_t points, int64_t needed) {
    pointsLabel->setString(std::to_string(points) + "/" + std::to_string(needed));
    pointsBar->setPercent(needed > 0 ? std::clamp(100.0f * float(points) / float(needed), 0.0f, 100.0f) : 100);
}

void VipPanelUI::setDesc(int64_t missing) {
    missingLine->setVisible(missing > 0);
    missingText->setString(std::to_string(missing));
    float x = missingText->getX() + missingText->getContentSize().width;
    for (const Child<Node>* part : {&currency, &nextText, &nextHolder}) {
        (*part)->setX(x);
        x += (*part)->getContentSize().width;
    }
}

void VipPanelUI::showMode() { mode == recharge ? handleRechargePanel() : refreashPageView(shownLevel - 1); }

// What is on offer comes with the answer, which opens that mode.
void VipPanelUI::switchMode() {
    if (mode == privileges && goods.empty()) return net().getPayGoodsList();
    mode = mode == recharge ? privileges : recharge;
    showMode();
}

// --- What the levels allow ---

void VipPanelUI::initPageView() {
    pages->setTouchEnabled(false);
    for (int level = 1; level <= qd::GameAccount::getVipLevelMax(); ++level)
        pages->insertPage(makePage(pages->getContentSize(), qd::getTemplate<qd::VipTemplate>(level)));
}

void VipPanelUI::refreashPageView(int page) {
    const int levels = qd::GameAccount::getVipLevelMax();
    vipPanel->setVisible(true);
    salePanel->setVisible(false);
    saleCaption->setVisible(true);
    vipCaption->setVisible(false);
    if (page < 0 || page >= levels) return;
    left.caption->setString("VIP" + std::to_string(page));
    right.caption->setString("VIP" + std::to_string(page + 2));
    shownCaption->setString("VIP" + std::to_string(page + 1));
    left.holder->setVisible(page > 0);
    right.holder->setVisible(page + 1 < levels);
    pages->scrollToPage(page);
}

void VipPanelUI::turnPage(int by) {
    shownLevel = std::clamp(shownLevel + by, 1, std::max(1, qd::GameAccount::getVipLevelMax()));
    refreashPageView(shownLevel - 1);
}

// --- What can be bought ---

void VipPanelUI::explainMSG(const qd::MessageGetPayGoodsList* reply) {
    goods = reply->goods;
    std::erase_if(goods, [](const auto& offer) { return !SDKHelper::getInstance()->isVisiableGoods(offer.iosTmplId); });
    std::ranges::stable_sort(goods, sortPayGoodsServerData);
    crowns = reply->crowns;
    crownsADay = reply->crownsADay;
    playMoneyNote->setString(format(getUIString("UI_PAY_PLAY_MONEY"), {crowns, crownsADay}));
}

void VipPanelUI::handleRechargePanel() {
    vipPanel->setVisible(false);
    salePanel->setVisible(true);
    saleCaption->setVisible(false);
    vipCaption->setVisible(true);
    std::vector<int> indices(goods.size());
    std::iota(indices.begin(), indices.end(), 0);
    offers.show(inRowsOf(2, indices));
}

void VipPanelUI::makeNormalCardInfo(RechargeCell& cell, const qd::PayGoodsServerData& offer) {
    std::string gift;
    if (offer.isFirstReward && offer.buyCount == 0)
        gift = format(getUIString("STR_RECHARGE_LIMIT_BUY_DESC"), {offer.firstReward, 1});
    else if (offer.normalReward != 0)
        gift = format(getUIString("STR_RECHARGE_BUY_DESC"), {offer.normalReward});
    cell.setPriceString(int(offer.price));
    cell.setInfoName(format(getUIString("STR_RECHARGE_BUY_NAME"), {offer.base}));
    cell.isRecommend(isRecommended(offer));
    cell.setDesc(gift);
    cell.setIcon(offer.icon);
}

void VipPanelUI::makeMonthCardInfo(RechargeCell& cell, const qd::PayGoodsServerData& offer) {
    const auto* card = qd::getTemplate<qd::MonthCardTemplate>(offer.tmplId);
    if (!card) return;
    const int64_t days = account().payments().getMonthCardDays(card->tmplId);
    cell.setDesc(days > 0 ? format(getUIString("STR_VIP_MONTH_CARD_TIME"), {days}) : card->desc);
    cell.isRecommend(isRecommended(offer));
    cell.setInfoName(offer.name);
    cell.setPriceString(int(offer.price));
    cell.setIcon(card->icon);
}

void VipPanelUI::buy(size_t index) {
    if (!salePanel->isVisible() || index >= goods.size()) return;
    const qd::PayGoodsServerData& offer = goods[index];
    if (const int missing = missingFor(offer); missing > 0)
        return SystemMessageUI::showText(format(getUIString("UI_PAY_TOO_DEAR"), {missing, crownsADay}));
    const auto pay = [offer] {
        account().payments().isMonthCardPending = offer.monthCardId != 0;
        SDKHelper::getInstance()->pay(offer);
    };
    if (!SDKHelper::getInstance()->takesPlayMoney()) return pay();  // a real store asks by itself
    PromptUI::showWithCallback(format(getUIString("UI_PAY_SURE"), {offer.name, int(offer.price)}), pay);
}
