#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The tasks that partners are sent away on.
class AccountErrands : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    int getPartnerTaskFinishedNum() const { return 0; }
};

}  // namespace qd
