#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The trials of the elements.
class AccountTrials : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
