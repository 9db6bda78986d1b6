#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The matches against other players.
class AccountSurvival : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
