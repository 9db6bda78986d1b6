#pragma once

#include "account/AccountFeature.h"

namespace qd {

// Chat lines, the blacklist and the comments on stages.
class AccountChat : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
