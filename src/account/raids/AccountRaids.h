#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The guild's raids.
class AccountRaids : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
