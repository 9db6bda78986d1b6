#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The luck draws: how often each was drawn, and when it is free.
class AccountDraws : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    bool isFreeVendor() const { return false; }  // a draw costs nothing now
};

}  // namespace qd
