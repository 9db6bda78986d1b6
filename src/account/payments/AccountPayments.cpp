/*
 * Tracks when month cards end and applies the server's answers about payments. A new payment
 * updates VIP standing and money first and is then announced. For a card the announcement is
 * QueryMonthInfoEvent, and PayGoodsSuccessEvent follows only once the reply with the end times has
 * been stored.
 */
#include "account/payments/AccountPayments.h"

#include <algorithm>
#include <utility>

#include "account/AccountPolls.h"
#include "account/GameAccount.h"
#include "account/payments/events.h"
#include "account/reply_times.h"
#include "core/clock.h"
#include "proto/MessageGameInit.h"
#include "proto/payment_messages.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

uint64_t AccountPayments::getMonthCardTime(uint32_t cardId) const {
    const auto card = monthCardTime.find(cardId);
    return card == monthCardTime.end() ? 0 : card->second;
}

int64_t AccountPayments::getMonthCardDays(uint32_t cardId) const {
    constexpr int64_t aMinute = 60, aDay = 86400;
    const int64_t left = int64_t(getMonthCardTime(cardId)) - serverSeconds();
    // With 86459 seconds left the division gives 1, with 86460 it gives 2. With 30 left it gives
    // 0, which the lower bound lifts to 1.
    return left <= 0 ? 0 : std::max<int64_t>(1, (left + aDay - aMinute) / aDay);
}

void AccountPayments::load(const MessageGameInit& snapshot) { monthCardTime = snapshot.monthCardTime; }

// --- Replies ---

static void handle_queryPayGoodsInfo(GameAccount& account, MessageQueryPayGoodsInfo& reply) {
    if (!reply.isNewRecharge) return account.updateRecharge(false);
    account.setFirstPayStatus(GameAccount::firstPayWaiting);
    // -1 means that the reply does not tell the value, so the old one stays.
    if (reply.vipLevel != -1) account.setVipLevel(reply.vipLevel);
    if (reply.vipPoints != -1) account.vipPoints = reply.vipPoints;
    if (reply.superMoney.isTold) account.setSuperMoney(uint64_t(std::max<int64_t>(0, reply.superMoney.amount)));
    // Reads and clears the mark in one step, so the next payment is not taken for a card.
    const bool isCard = std::exchange(account.payments().isMonthCardPending, false);
    emit(account, isCard ? ev::QueryMonthInfoEvent : ev::PayGoodsSuccessEvent);
    // Asked after the event, so that a poll started by a listener is seen and not cancelled.
    const bool isNextUnderWay = account.getPolls().recharge.isPending();
    if (!isNextUnderWay) account.cancelUpdateRecharge();
}

static void handle_queryMonthInfo(GameAccount& account, MessageQueryMonthInfo& reply) {
    // Cards that the reply does not name keep their end times.
    for (const MonthCardTimeInfo& card : reply.monthCardTime)
        account.payments().setMonthCardTime(card.tmplId, uint64_t(calendarSeconds(card.endTime)));
    emit(account, ev::PayGoodsSuccessEvent);
}

void AccountPayments::addReplies(Replies& replies) {
    replies.on(handle_queryPayGoodsInfo);
    replies.on(handle_queryMonthInfo);
    replies.say<MessageGetPayGoodsList>(ev::showPayGoodsUIEvent);
}

}  // namespace qd
