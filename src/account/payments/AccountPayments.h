#pragma once

#include <cstdint>
#include <unordered_map>

#include "account/AccountFeature.h"

namespace qd {

// What can be bought with real money, and the month cards.
class AccountPayments : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    // When a card ends, in the server's seconds; 0 for one that was never bought.
    uint64_t getMonthCardTime(uint32_t cardId) const;
    // A day that has begun counts, but not for its first minute: the server's clock and this one never quite agree.
    int64_t getMonthCardDays(uint32_t cardId) const;
    void setMonthCardTime(uint32_t cardId, uint64_t time) { monthCardTime[cardId] = time; }

    bool isMonthCardPending = false;  // the payment on its way buys a card

    void load(const MessageGameInit& snapshot) override;

 private:
    std::unordered_map<uint32_t, uint64_t> monthCardTime;
};

}  // namespace qd
