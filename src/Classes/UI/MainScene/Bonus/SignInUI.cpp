#include "Classes/UI/MainScene/Bonus/SignInUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/UI/MainScene/Bonus/events.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/bonuses/events.h"
#include "base/seek.h"
#include "guide/GuideBlock.h"
#include "guide/GuideEvent.h"
#include "proto/task_messages.h"

namespace {

enum Status { notToday, vipPartOpen, done };

const qd::SignInTemplate* calendar() {
    return qd::getTemplate<qd::SignInTemplate>(account().bonuses().getSignInTmplId());
}

const qd::SignInReward* stampOf(uint32_t day) {
    const auto* book = calendar();
    if (!book) return nullptr;
    return base::seek(book->rewardList, day);
}

// Which day's stamp is today's.
int dayOfBook() {
    const int count = int(account().bonuses().getSignInCount());
    return account().getSignInStatus() == notToday ? count + 1 : count;
}

}  // namespace

void SignInUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    book.closeBy(closeButton, backdrop);
    pages->setTouchEnabled(true);
    tap(rulesButton, [] {
        if (const auto* book = calendar()) raise(ev::enterDescriptionUI, std::string(book->description));
    });
    rows.before = moreAbove;
    rows.after = moreBelow;
    rows.fill = [this](SignInRow& row, int firstDay) {
        for (int i = 0; i < int(std::size(row.days)); ++i) showDay(*row.days[i], firstDay + i);
    };
    refreshOn(qd::ev::RefreashSignInRewardInfo);
    refreshOn(qd::ev::RefreashSignInInfo);
}

void SignInUI::setSignInData() {
    countText->setString(std::to_string(account().bonuses().getSignInCount()));
    const auto* book = calendar();
    if (!book) return;
    setStandardLabelString(nameShadow, nameText, book->name);
    std::vector<int> firstDays;
    for (int day = 1; day <= int(book->rewardList.size()); day += daysInRow) firstDays.push_back(day);
    rows.show(std::move(firstDays));
    turnToToday();
}

// Its row is rolled into sight, if it isn't there.
void SignInUI::turnToToday() {
    TableView* table = rows.view();
    const float window = table->getViewSize().height, top = window - table->getInnerContainerSize().height;
    const float above = float((dayOfBook() - 1) / daysInRow) * rowHeight;
    const float highest = top + std::max(0.0f, above + rowHeight - window);
    table->setContentOffset({0, std::clamp(table->getContentOffset().y, highest, std::max(highest, top + above))});
}

void SignInUI::showDay(SignInItemUI& widget, int day) {
    const qd::SignInReward* stamp = stampOf(day);
    widget.setVisible(stamp);
    if (!stamp) return;
    if (qd::getTemplate<qd::ItemTemplate>(stamp->itemId)) {
        widget.setItemData(stamp->itemId, stamp->itemCount);
    } else {
        widget.setMoneyData(stamp->financeType, stamp->financeCount);
        if (const auto* plain = qd::getTemplate<qd::QualityTemplate>(1)) widget.setFrameIcon(plain->itemFrame);
    }
    widget.setDouble(stamp->vipLevel);
    widget.setId(day);
    widget.setName(format("stamp%d", {day}));
    widget.tapped = [this](SignInItemUI& tapped) { sign(tapped.getId()); };

    const int today = dayOfBook(), status = account().getSignInStatus();
    if (day < today) return widget.setOrtherDay();
    if (day > today) return widget.setCantSignIn();
    if (status == notToday) return widget.setCanSignIn();
    status == vipPartOpen ? widget.setGetVipReward() : widget.setCompleteReward();
}

void SignInUI::sign(int day) {
    const qd::SignInReward* stamp = stampOf(day);
    if (account().getSignInStatus() == vipPartOpen && stamp && stamp->vipLevel > account().getVipLevel())
        return raise(ev::EnterSignInHintUI, int(stamp->vipLevel));
    net().getSignInRewardInfo();
}

// --- For the tutorial ---

SignInItemUI* SignInUI::getFirstSignInItem() const {
    const auto seen = rows.inSight();
    return seen.empty() ? nullptr : static_cast<SignInItemUI*>(seen.front()->days[0]);
}

void SignInUI::guideFirstSignInItem(GuideEvent* step) {
    if (account().bonuses().getSignInCount() > 0) return step->getOwnerBlock()->autoSkip();
    net().getSignInRewardInfo();
}

// --- What it has brought ---

void SignInRewardUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(okButton, [this] { close(); });
    showSkeleton(rays, feastLight, "stand", 0.5f);
}

void SignInRewardUI::Line::show(bool on) {
    name->setVisible(on);
    item->setVisible(on);
    amount->setVisible(on);
}

void SignInRewardUI::setRewardData(const qd::MessageSignInRewardInfo* reply) {
    const qd::SignInReward* stamp = stampOf(account().bonuses().getSignInCount());
    if (!stamp) return logError("sign-in: no day %u", account().bonuses().getSignInCount());
    std::string name;
    int64_t amount = 0;
    Fn<ItemButtonUI&> draw = [](ItemButtonUI&) {};
    if (!reply->items.empty()) {
        const auto& won = reply->items.front();
        if (const auto* item = qd::getTemplate<qd::ItemTemplate>(won.itemId)) name = item->name;
        amount = won.stack;
        draw = [id = won.itemId](ItemButtonUI& slot) { slot.setItem(id, -1); };
    } else if (!reply->finance.empty()) {
        const auto [type, value] = *reply->finance.begin();
        if (const auto* money = qd::getTemplate<qd::MoneyTemplate>(type)) name = money->name;
        amount = int64_t(value);
        draw = [id = type](ItemButtonUI& slot) {
            slot.setMoney(id, 0);
            slot.setIsShowAmount(false);
        };
    } else {
        return lines->setVisible(false);
    }

    const bool isDoubleDay = stamp->vipLevel >= 1;
    const bool isSecondPart = isDoubleDay && account().bonuses().isSignIn2();
    const bool hasBothParts = isDoubleDay && reply->status != vipPartOpen && !isSecondPart;
    doubleCaption->setVisible(isDoubleDay);
    vipCaption->setVisible(isDoubleDay);
    vipLevel->setVisible(isDoubleDay);
    vipLevel->setString(std::to_string(stamp->vipLevel));
    plainCaption->setVisible(!isSecondPart);
    patronCaption->setVisible(isSecondPart || hasBothParts);
    if (isSecondPart) patronCaption->setPosition(plainCaption->getPosition());
    second.show(hasBothParts);
    if (!hasBothParts) drawTogether();
    for (Line* line : {&first, &second}) {
        draw(*line->item);
        line->name->setString(name);
        line->amount->setString("X" + std::to_string(hasBothParts ? amount / 2 : amount));
        line->amount->setX(line->name->getX() + line->name->getContentSize().width + 20);
    }
}

// Round one line.
void SignInRewardUI::drawTogether() {
    constexpr float lineHeight = 80;
    sheet->setContentSize({sheet->getContentSize().width, sheet->getContentSize().height - lineHeight});
    for (const auto& part : getChildren()) {
        if (part == backdrop || part == sheet) continue;
        part->setY(part->getY() + (part == okButton ? lineHeight : -lineHeight) / 2);
    }
}

void SignInHintUI::initFields() {
    tap(okButton, [this] { close(); });
}
