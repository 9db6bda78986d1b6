#include "Classes/UI/MainScene/Draw/VendorMainUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/draws/AccountDraws.h"
#include "account/terms/prices.h"
#include "account/terms/trade.h"
#include "core/clock.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideEvent.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float frontY = 50, backY = 450;

Action slideCardTo(float y) { return moveTo(0.32f, {0, y}); }

// Whoever is here already sends badges instead.
std::string promised(unsigned itemId) {
    for (const auto& partner : account().getGamePartnerList()) {
        const qd::PartnerTemplate& kind = *partner->getTemplate();
        if (kind.itemId == itemId) return format(getUIString("UI_DRAW_BADGES"), {qd::piecesInsteadOf(kind), kind.name});
    }
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
    return item ? item->name : "";
}

void markFree(Node* button, bool isFree) {
    UITools::addNotice(button, 0.85f, 0.85f);
    if (Node* dot = button->getChildByName("noticeIcon")) dot->setVisible(isFree);
}

}  // namespace

void VendorMainUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    machines[0]->setX(machines[0]->getX() + 120);
    machines[1]->setX(machines[1]->getX() + 170);
    machines[0]->setTitleFrame("ui/vendingmachine/image-FanMaiJi-lv.png");
    machines[1]->setTitleFrame("ui/vendingmachine/image-FanMaiJi-cheng.png");
    machines[2]->setTitleFrame("ui/vendingmachine/image-FanMaiJi-zi.png");
    machines[1]->setMachine("ui/draw/lighthouse-machine.png");
    on(qd::ev::VendorBuySuccess, [] { net().getVendorInfo(); });
}

void VendorMainUI::setVendorData() {
    for (const auto& machine : machines) machine->setVisible(false);
    for (const int kind : {1, 2})
        if (const auto* row = qd::getTemplate<qd::VendorTemplate>(kind)) getVendorItemUI(kind)->setVendorItemData(*row);
}

// --- A machine ---

VendorItemUI::TurnLine::TurnLine(const Child<Node>& card, Str suffix)
    : freeCount(card, "txtFreeCountOrTime" + suffix),
      freeTime(card, "txtFreeTime" + suffix),
      cost(card, "txtCost" + suffix),
      money(card, suffix.empty() ? "gold1" : "gold2"),
      timeCaption(card, "txtFreeTimeLabel" + suffix),
      countCaption(card, "txtFreeCountLabel" + suffix) {}

void VendorItemUI::initFields() {
    window->setClipping(true);
    card->setY(frontY);
    tap(stepUpButton, [this] { card->runAction(slideCardTo(backY)); });
    tap(handle, [this] { card->runAction(slideCardTo(frontY)); });
    tap(oneButton, [this] { turn(false); });
    tap(tenButton, [this] { turn(true); });
    KeyMark::put(*tenButton, {KeyMark::arrowsOnly});
}

void VendorItemUI::setTitleFrame(Str picture) { showPicture(titleFrame, picture); }
void VendorItemUI::setMachine(Str picture) { showPicture(machine, picture); }

void VendorItemUI::guideViewButton(GuideEvent* event) {
    const auto complete = [lesson = Weak<GuideEvent>(event)] {
        if (lesson) lesson->onComplete();
    };
    card->runAction(sequence(slideCardTo(backY), call(complete)));
}

void VendorItemUI::turn(bool isTen) {
    if (vendor) net().getVendorBuy(vendor->tmplId, isTen);
}

void VendorItemUI::setVendorItemData(const qd::VendorTemplate& row) {
    vendor = &row;
    setVisible(account().getVipLevel() >= row.needVipLevel);
    if (!isVisible()) return;
    setStandardLabelString(nameShade, nameText, row.name);
    if (const auto* item = qd::getTemplate<qd::ItemTemplate>(row.vendItemId)) {
        showPicture(itemIcon, item->icon);
        showPicture(itemFrame, item->getFrame());
    }
    const qd::AccountDraws& draws = account().draws();
    tenPromise->setString(draws.isFirstTenVendor(row.tmplId)
                              ? format(row.firstTenVendDescription, {promised(row.firstTenVendItemId)})
                              : row.nofirstDescription);
    promise->setString(draws.isFirstVendor(row.tmplId)
                           ? format(row.firstVendDescription, {promised(row.firstVendItemId)})
                           : tenPromise->getString());
    tenCost->setString(std::to_string(qd::drawPrice(row, true)));
    if (const auto* money = qd::getTemplate<qd::MoneyTemplate>(row.consumeFinanceType))
        for (ImageView* icon : std::initializer_list<ImageView*>{tenMoney, lines[0].money, lines[1].money})
            showPicture(icon, money->smallIcon);
    showOneTurn();
    showPreview();
}

int64_t VendorItemUI::secondsToWait() const {
    return account().draws().getVendorCostDate(vendor->tmplId) + vendor->dayFreeResetInterval - qd::serverSeconds();
}

void VendorItemUI::showOneTurn() {
    const int used = account().draws().getVendorCostCount(vendor->tmplId);
    const int aDay = vendor->dayFreeResetCount;
    const bool isCounted = aDay != -1;
    const bool hasMore = vendor->dayFreeResetInterval != -1 && (!isCounted || used < aDay);
    const bool isCooling = hasMore && (isCounted || used != 0) && secondsToWait() > 0;
    const bool isFree = hasMore && !isCooling;
    const bool showsCount = vendor->dayFreeResetInterval != -1 && isCounted && !isCooling;
    for (TurnLine& line : lines) {
        line.freeCount->setString(showsCount ? std::to_string(std::max(0, aDay - used)) + "/" + std::to_string(aDay)
                                             : "");
        line.countCaption->setVisible(showsCount);
        line.countCaption->setString(format(getUIString("UI_DRAW_FREE_EVERY"), {vendor->dayFreeResetInterval / 60}));
        line.timeCaption->setVisible(isCooling);
        line.freeTime->setVisible(isCooling);
        line.cost->setString(isFree ? getUIString("STR_FREE") : std::to_string(vendor->consumeFinanceCount));
        line.cost->setAnchorPoint({isFree ? 0.5f : 0, 0.5f});
        line.money->setVisible(!isFree);
    }
    KeyMark::put(*oneButton, {'\r', isFree ? '\r' : KeyMark::arrowsOnly});
    KeyMark::putEnter(*stepUpButton, isFree);
    markFree(oneButton, isFree);
    markFree(stepUpButton, isFree);
    if (!isCooling) return unscheduleUpdate();
    scheduleUpdate();
    update(0);
}

void VendorItemUI::update(float) {
    const int64_t seconds = secondsToWait();
    if (seconds <= 0) return showOneTurn();
    for (TurnLine& line : lines) line.freeTime->setString(clockText(seconds));
}

void VendorItemUI::showPreview() {
    preview->removeAllChildren();
    float x = 0;
    for (const unsigned itemId : vendor->dropTmpIds) {
        auto* prize = newWidget<ItemButtonUI>();
        prize->setItem(itemId, -1);
        prize->setPosition(x, 0);
        preview->addChild(prize);
        x += prize->getContentSize().width * prize->getScale();
    }
}
