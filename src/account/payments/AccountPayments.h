#pragma once

#include "account/AccountFeature.h"

namespace qd {

// What can be bought with real money, and the month cards.
class AccountPayments : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
