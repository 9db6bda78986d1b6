#include "account/payments/AccountPayments.h"

#include "proto/GameInitMessage.h"

namespace qd {

uint64_t AccountPayments::getMonthCardTime(uint32_t cardId) const {
    const auto card = monthCardTime.find(cardId);
    return card == monthCardTime.end() ? 0 : card->second;
}

void AccountPayments::load(const MessageGameInit& snapshot) { monthCardTime = snapshot.monthCardTime; }

void addPaymentsReplies(Replies&) {}

}  // namespace qd
