#include "Classes/UI/MainScene/Shop/ShopWindowUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Shop/events.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/shops/AccountShops.h"
#include "core/clock.h"
#include "core/random.h"

namespace {

constexpr int lampSkeleton = 109720;
constexpr size_t cratesInSight = 6;

bool hasLeft(const qd::GameShop& shop) {
    return shop.type == qd::timedShop && shop.getEndTime() <= qd::serverSeconds();
}

}  // namespace

void ShopWindowUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    showSkeleton(lamp, lampSkeleton, "stand", 0.5f);
    bubbleText->setOutline({88, 95, 175, 255}, 1);
    list->onScroll = [this](ScrollView*) { checkTouch(); };
    press(keeper, [this] { sayWord(); });
    tap(restockButton, [this] { restock(); });
    tapStepwise(leftButton, [this] { step(-1); });
    tapStepwise(rightButton, [this] { step(1); });
    on(qd::ev::NewDay, [this] { askForGoods(); });
    on(qd::ev::ShopTimeOver, [this](qd::GameShop& shop) { timeOver(shop); });
}

void ShopWindowUI::show() {
    KLWidget::show();
    std::vector<uint64_t> forSale;
    uint32_t count = 0;
    for (const auto& item : account().getGameItemList()) {
        if (!item->getTemplate()->isAutoSold) continue;
        forSale.push_back(item->getId());
        count += item->getStack();
    }
    // Whoever has said no is asked again when there is more.
    if (count > std::exchange(account().shops().offeredForSale, count)) raise(MsgName::enterAutoSellItemUI, forSale);
}

void ShopWindowUI::onExit() {
    unschedule("RefreshDuration");
    unschedule("RefreshShopGoods");
    KLWidget::onExit();
    showCurrencies({});
}

void ShopWindowUI::setVisible(bool on) {
    if (on == isVisible()) return;
    KLWidget::setVisible(on);
    if (isOnStage()) showPurse();
}

// The bar belongs to the page in sight.
void ShopWindowUI::showPurse() {
    const int money = shown && isVisible() ? shown->getTemplate().moneyTmplId : 0;
    showCurrencies(money != 0 ? std::vector{uint32_t(money)} : std::vector<uint32_t>());
}

void ShopWindowUI::showShopByTmplId(uint32_t tmplId, bool greet) {
    qd::GameShop* shop = account().shops().getGameShop(tmplId);
    shops = account().shops().getGameShops();
    std::erase_if(shops, [shop](const auto& other) {
        return other.get() != shop && other->getTemplate().level > account().getLevel();
    });
    if (!shop) return;
    shown = qd::Ref<qd::GameShop>(shop);
    if (greet) sayWord(shop->getTemplate().welcome);
    refreshShopInfo();
}

void ShopWindowUI::askForGoods() {
    if (shown) onceSeen([this] { net().getTraderInfo(shown->getTemplate().tmplId); });
}

// The stall changes when the reply comes.
void ShopWindowUI::step(int direction) {
    const auto count = std::ssize(shops);
    const auto here =
        std::ranges::find(shops, shown.get(), [](const auto& shop) { return shop.get(); }) - shops.begin();
    for (int steps = 1; steps < count; ++steps) {
        const qd::GameShop& next = *shops[(here + count + steps * direction) % count];
        if (!hasLeft(next)) return net().getTraderInfo(next.getTemplate().tmplId);
    }
}

void ShopWindowUI::refreshShopInfo() {
    const qd::ShopTemplate& trader = shown->getTemplate();
    leftButton->setVisible(shops.size() > 1);
    rightButton->setVisible(shops.size() > 1);
    showPicture(keeper, trader.pic);
    showPicture(title, trader.title);
    showPurse();

    unschedule("RefreshDuration");
    unschedule("RefreshShopGoods");
    const bool isTimed = shown->type == qd::timedShop;
    restockCaption->setVisible(isTimed || shown->isAutoRefresh());
    restockTime->setVisible(restockCaption->isVisible());
    if (isTimed) {
        restockCaption->setString(format(getUIString("SHOP_REFRESH_TXT4"), {trader.name}));
        restockTime->setString(clockText(std::max<int64_t>(0, shown->getEndTime() - qd::serverSeconds())));
        schedule("RefreshDuration", [this](float) { showTimeLeft(); }, {.interval = 1});
    } else if (shown->isAutoRefresh()) {
        showNextRestock();
    }
    showGoods();
}

void ShopWindowUI::showNextRestock() {
    const NextTime next = nextTimeOfDay(shown->getTemplate().refreshTimes);
    restockCaption->setString(getUIString("SHOP_REFRESH_TXT"));
    restockTime->setString(format(getUIString(next.isTomorrow ? "STR_TIME_TXT2" : "STR_TIME_TXT"),
                                  {clockText(next.secondOfDay).substr(0, 5)}));
    scheduleOnce(this, "RefreshShopGoods", float(next.delay), [this] { askForGoods(); });
}

void ShopWindowUI::showTimeLeft() {
    if (hasLeft(*shown)) return timeOver(*shown);
    restockTime->setString(clockText(shown->getEndTime() - qd::serverSeconds()));
}

void ShopWindowUI::showGoods() {
    list->removeAllItems();
    Widget* column = nullptr;
    size_t count = 0;
    for (const qd::GameGoods& goods : shown->goods) {
        const bool isUpper = count++ % 2 == 0;
        if (isUpper) {
            column = make<Widget>();
            column->setContentSize({230, 345});
            column->setAnchorPoint({0, 0});
            list->insertItem(column);
        }
        auto* crate = newWidget<ShopItem>();
        crate->initWithGoods(goods, this);
        crate->setName(isUpper ? "goods1" : "goods2");
        crate->setPosition(112, isUpper ? 252 : 77);
        column->addChild(crate);
    }
    const bool scrolls = count > cratesInSight;
    list->setPosition(frame->getX() - (scrolls ? 356 : 343), frame->getY() + 168);
    list->setBounce(scrolls);
    list->jumpToPercent(0, 0);
    moreLeft->setVisible(false);
    moreRight->setVisible(scrolls);
}

void ShopWindowUI::checkTouch() {
    const float x = list->getContentOffset().x;
    moreLeft->setVisible(x < 0);
    moreRight->setVisible(x + list->getInnerContainerSize().width > list->getContentSize().width);
}

void ShopWindowUI::sayWord(Str text) {
    bubbleText->setString(text);
    const float width = bubbleText->getContentSize().width;
    bubble->setContentSize({width < 55 ? 70 : width + 40, bubble->getContentSize().height});
    bubble->setVisible(true);
    bubble->stopAllActions();
    bubble->runAction(sequence(fadeIn(0.1f), delay(1.8f), fadeOut(0.6f), vanish()));
}

void ShopWindowUI::sayWord() {
    if (!shown) return;
    const auto& words = shown->getTemplate().words;
    if (!words.empty()) sayWord(words[qd::random_between(0, int(words.size()) - 1)]);
}

void ShopWindowUI::restock() {
    if (!shown) return;
    const qd::ShopTemplate& trader = shown->getTemplate();
    offerRestock(trader, shown->getRefreshTimes(), [id = trader.tmplId] { net().refreshTrader(id); });
}

void ShopWindowUI::timeOver(const qd::GameShop& shop) {
    std::erase_if(shops, [&](const auto& other) { return other.get() == &shop; });
    if (&shop != shown.get()) return;
    unschedule("RefreshDuration");
    isShown() ? endAtNextPress() : close();  // nobody misses it below another page
}

// --- A crate ---

void ShopItem::initFields() {
    item->getButton()->setTouchListener(nullptr);
    pressCell(this, crate, [this] {
        if (!goods.sold) return raise(MsgName::enterPurchaseConfirmUI, goods);
        if (window) window->sayWord();
    });
    on(qd::ev::GameGoodsSold, [this](qd::MessageBuyTrader& sale) {
        if (sale.goodsId == goods.goodsId && sale.index == goods.index) setGoodsOver();
    });
    refreshOn(qd::ev::EventAccountFinanceChanged);
}

void ShopItem::initWithGoods(const qd::GameGoods& offered, ShopWindowUI* stall) {
    goods = offered;
    window = Weak<ShopWindowUI>(stall);
    refresh();
}

void ShopItem::setGoodsOver() {
    goods.sold = true;
    soldStamp->setVisible(true);
}

void ShopItem::refresh() {
    soldStamp->setVisible(goods.sold);
    const auto deal = dealOf(goods);
    if (!deal) return;
    item->setItem(deal->item->tmplId, -1);
    nameText->setString(deal->item->name);
    countText->setString("x" + std::to_string(deal->count));
    deal->showPrice(moneyIcon, priceText);
    const float width = nameText->getContentSize().width + 3 + countText->getContentSize().width;
    nameText->setX(-width / 2);
    countText->setX(width / 2);
}

// --- The notice ---

void RandomShopNoticeUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tap(backdrop, 1, [this] {
        net().getTraderInfo(traderId);
        close();
    });
    tap(closeButton, [this] { close(); });
    on(qd::ev::ShopTimeOver, [this](qd::GameShop& shop) {
        if (shop.getTemplate().tmplId == traderId) endAtNextPress();
    });
}

// From behind the patrol's report, where a finger may go on to the next patrol.
void RandomShopNoticeUI::onGainFocus() {
    KLWidget::onGainFocus();
    coverUntilHandsRest(this);
}

void RandomShopNoticeUI::setData(uint32_t tmplId) {
    traderId = tmplId;
    const auto* trader = qd::getTemplate<qd::ShopTemplate>(tmplId);
    if (!trader) return;
    showPicture(keeper, trader->pic);
    nameText->setString(trader->name);
}
