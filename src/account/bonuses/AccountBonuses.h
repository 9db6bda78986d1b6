#pragma once

#include "account/AccountFeature.h"
#include "proto/account_records.h"

namespace qd {

// Rewards for coming back and for paying: sign-in, growth fund and first recharge.
class AccountBonuses : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    bool isVipSignIn() const { return false; }  // may sign in twice today
    const GameFund* getFundInfo(uint32_t /*fundId*/) const { return nullptr; }
};

}  // namespace qd
