#include "Classes/UI/MainScene/Shop/MallMainUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Shop/MallGoodsConfirmUI.h"
#include "Classes/UI/MainScene/Shop/events.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/shops/events.h"
#include "account/terms/trade.h"

void MallMainUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    columns.before = moreLeft;
    columns.after = moreRight;
    columns.addScrollBar(true);
    columns.fill = [this](ShelfColumn& column, const std::vector<uint32_t>& ids) { column.setGoods(ids, shown); };
    tap(restockButton, [this] { restock(); });
    tabs.tapped = [this](int tab) { raise(ev::MallShelfSelected, *shelves[tab]); };
    on(ev::MallShelfSelected, [this](qd::GameMallShelf& shelf) { showShelf(shelf); });
    on(qd::ev::MallShelfUpdated, [this](qd::GameMallShelf& shelf) {
        if (&shelf == shown.get()) showShelf(shelf);
    });
}

void MallMainUI::onEnter() {
    KLWidget::onEnter();
    showPurses();
}

void MallMainUI::onExit() {
    unschedule("RefreshMallRandomShelf");
    unschedule("RefreshMallShelfs");
    shown = {};
    KLWidget::onExit();
    showCurrencies({});
}

void MallMainUI::setVisible(bool on) {
    if (on == isVisible()) return;
    KLWidget::setVisible(on);
    if (isOnStage()) showPurses();
}

void MallMainUI::refreshShelfs() {
    shelves = qd::GameMall::getInstance()->getAllShelfs();
    std::ranges::stable_sort(shelves, {}, [](const auto& shelf) {
        return std::pair(shelf->isRandom(), -int64_t{shelf->getTemplate().showPosition});
    });
    shelves.resize(std::min(shelves.size(), std::size(signs)));
    for (size_t i = 0; i < std::size(signs); ++i) {
        signs[i]->setVisible(i < shelves.size());
        if (i < shelves.size()) signs[i]->initWithGameShelf(*shelves[i]);
    }
    if (!shelves.empty()) showShelf(std::ranges::count(shelves, shown) ? *shown : *shelves.front());
    const int resetHour = qd::ServerConfigTemplate::getInstance()->resetGameTimeHourByDay;
    askAgainAfter("RefreshMallShelfs", nextTimeOfDay({clockText(resetHour * 3600)}).delay);
}

void MallMainUI::askAgainAfter(Str key, int seconds) {
    scheduleOnce(this, key, float(seconds), [this] { onceSeen([] { net().getMallShelfInfo(); }); });
}

void MallMainUI::showShelf(qd::GameMallShelf& shelf) {
    unschedule("RefreshMallRandomShelf");
    if (shown != &shelf) columns.show({});
    shown = qd::Ref<qd::GameMallShelf>(&shelf);
    tabs.open(int(std::ranges::find(shelves, shown) - shelves.begin()));
    const qd::ShopTemplate* trader = shelf.getTrader();
    restockButton->setVisible(trader);
    slate->setVisible(trader && !trader->refreshTimes.empty());
    if (slate->isVisible()) {
        const NextTime next = nextTimeOfDay(trader->refreshTimes);
        restockCaption->setString(getUIString("SHOP_REFRESH_TXT"));
        restockTime->setString(
            format(getUIString(next.isTomorrow ? "STR_TIME_TXT4" : "STR_TIME_TXT3"), {next.secondOfDay / 3600}));
        askAgainAfter("RefreshMallRandomShelf", next.delay);
    }
    columns.show(inRowsOf(2, shelf.getGoodsIds()));
    if (isOnStage()) showPurses();
}

// Gems, and what else most of the shelf is paid with: vouchers, unless it is gold.
void MallMainUI::showPurses() {
    if (!isVisible()) return showCurrencies({});
    const uint32_t gold = qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold);
    const uint32_t vouchers = qd::getMoneyTmplIdByTypeName(qd::FinanceName::bundlingMoney);
    int forGold = 0;
    for (const uint32_t id : shown ? shown->getGoodsIds() : std::vector<uint32_t>())
        if (const auto* goods = qd::getTemplate<qd::GoodsTemplate>(id))
            forGold += (uint32_t(goods->moneyType) == gold) - (uint32_t(goods->moneyType) == vouchers);
    showCurrencies({forGold > 0 ? gold : vouchers, qd::getMoneyTmplIdByTypeName(qd::FinanceName::superMoney)});
}

void MallMainUI::restock() {
    if (!shown || !shown->getTrader()) return;
    offerRestock(*shown->getTrader(), shown->getRefreshTimes(),
                 [id = shown->getTemplate().tmplId] { net().refreshMallShelf(id); });
}

// --- Tabs ---

void MallShelfItem::initWithGameShelf(const qd::GameMallShelf& shelf) {
    showPicture(chosenLook, shelf.getTemplate().picSelect);
    showPicture(plainLook, shelf.getTemplate().picUnselect);
    for (Text* name : names) name->setString(shelf.getTemplate().name);
}

// --- Crates ---

void ShelfColumn::setGoods(const std::vector<uint32_t>& goodsIds, const qd::Ref<qd::GameMallShelf>& shelf) {
    for (size_t i = 0; i < std::size(crates); ++i) {
        crates[i]->setVisible(i < goodsIds.size());
        if (i < goodsIds.size()) crates[i]->initWithGoods(goodsIds[i], shelf);
    }
}

void ShelfGoodsItem::initFields() {
    item->getButton()->setTouchListener(nullptr);
    vipLevel = make<NumericLabel>(Align::left, &digits::vipFont, "", -3.0f);
    vipLevel->setAnchorPoint({0, 0});
    vipHolder->addChild(vipLevel);
    pressCell(this, crate, [this] { choose(); });
    refreshOn(qd::ev::MallShellGoodsSold, qd::ev::EventAccountFinanceChanged);
}

void ShelfGoodsItem::initWithGoods(uint32_t id, const qd::Ref<qd::GameMallShelf>& itsShelf) {
    goodsId = id;
    shelf = itsShelf;
    refresh();
}

void ShelfGoodsItem::refresh() {
    const qd::GameGoods* goods = qd::GameMall::getInstance()->getGameGoodsByTmplId(goodsId);
    const auto deal = goods && shelf ? dealOf(*goods) : std::nullopt;
    if (!deal) return;
    const auto& row = *qd::getTemplate<qd::GoodsTemplate>(goodsId);
    item->setItem(row.itemId, -1);
    countText->setString("x" + std::to_string(deal->count));
    nameText->setString(deal->item->name);
    deal->showPrice(moneyIcon, priceText);
    oldPrice->setString(std::to_string(qd::totalPrice(row.orginPrice, goods->amount)));
    oldPrice->setVisible(row.orginPrice > row.moneyValue);
    strike->setVisible(oldPrice->isVisible());

    const std::string tag = ResourceName::getGoodsTagIcon(uint16_t(row.icon));
    flag->setVisible(!tag.empty());
    if (!tag.empty()) showPicture(flagWords, tag);

    limitText->setVisible(!shelf->isRandom() && qd::isLimitBuy(*goods));
    limitText->setString(
        format(getUIString("STR_MALL_TXT3"), {std::max(0, goods->limit - int(goods->buyTimes)), goods->limit}));

    vipHolder->setVisible(row.vipLevel != 0);
    vipText->setVisible(row.vipLevel != 0);
    vipLevel->setString("vip" + std::to_string(row.vipLevel));
    vipText->setX(vipHolder->getX() + vipLevel->getContentSize().width * vipHolder->getScale() + 3);

    crate->setTouchEnabled(!goods->sold);
    soldStamp->setVisible(goods->sold);
}

void ShelfGoodsItem::choose() {
    const auto* row = qd::getTemplate<qd::GoodsTemplate>(goodsId);
    if (!row || !shelf) return;
    if (account().getVipLevel() < row->vipLevel) {
        return PromptUI::showWithEventName(format(getUIString("STR_MALL_TXT4"), {int(row->vipLevel)}),
                                           getUIString("STR_RECHARGE"), getUIString("CANCEL"),
                                           MsgName::enterVipPanelUI.name, "");
    }
    openScreen<MallGoodsConfirmUI>([id = goodsId, from = shelf](MallGoodsConfirmUI& question) {
        if (question.initWithGameGoods(id, *from)) question.show();
    });
}
