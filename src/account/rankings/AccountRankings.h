#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The boards, as they were last asked for.
class AccountRankings : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
