#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The daily activities and the competitions.
class AccountActivities : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
