#include "Classes/UI/MainScene/Schedule/ExchangeItemsUI.h"

#include <algorithm>
#include <cstdlib>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/schedules/AccountSchedules.h"
#include "net/events.h"
#include "proto/item_messages.h"

void ExchangeItemsUI::initFields() {
    body.closeBy(closeButton, shade);
    rows.rowPosition = {60, 2};
    rows.fill = [](GetItemReward& row, const Stack& stack) { row.setData(stack.kind, stack.count); };
    confirmButton->setTouchListener([this, shrink = tapHandler([] {})](Widget* button, TouchType type) {
        shrink(button, type);
        if (type == TouchType::began) confirm();
    });
    on(qd::ev::updateItemUsePageUI, [this](qd::MessageUseItem& used) { onUsed(used); });
    on(qd::ev::MessageError, [this](qd::ServerMessage&) { inFlight = 0; });  // a lost answer may still come
}

bool ExchangeItemsUI::setSchedule(uint32_t scheduleId) {
    const qd::LimitActivityScheduleStatus* schedule = account().schedules().getScheduleStatusById(scheduleId);
    const qd::LimitActivityTemplate* activity = schedule ? schedule->getActTmpl() : nullptr;
    const auto* ranks = activity ? qd::getTemplate<qd::ScoreRankTemplate>(activity->scoreRankId) : nullptr;
    if (ranks && ranks->baseParams.contains("dictId")) collect(std::atoi(ranks->baseParams.at("dictId").c_str()));
    return schedule != nullptr;
}

void ExchangeItemsUI::collect(int dictionary) {
    const auto* worth = qd::getTemplate<qd::CommonDictTemplate>(dictionary);
    if (!worth) return;
    left.clear();
    int64_t points = 0;
    worth->dict.forEach([&](const qd::AnyValue& kind, const qd::AnyValue& each) {
        const auto itemId = static_cast<uint32_t>(kind.getIntValue());
        for (const auto& item : account().findGameItem(itemId)) {
            left.push_back({item->getId(), itemId, static_cast<uint16_t>(item->getStack())});
            points += item->getStack() * each.getLongValue();
        }
        return false;
    });
    pointsText->setString(std::to_string(points));
    rows.show(left);
    emptyNote->setVisible(left.empty());
    confirmButton->setVisible(!left.empty());
}

void ExchangeItemsUI::confirm() {
    if (inFlight == 0) exchangeNext();
}

void ExchangeItemsUI::exchangeNext() {
    if (left.empty()) return body.close();
    inFlight = left.front().item;
    net().useItem(account().getId(), inFlight, left.front().count);
}

void ExchangeItemsUI::onUsed(const qd::MessageUseItem& used) {
    if (inFlight == 0 || used.itemId != inFlight) return;  // something else was used meanwhile
    std::erase_if(left, [this](const Stack& stack) { return stack.item == inFlight; });
    inFlight = 0;
    exchangeNext();
}
