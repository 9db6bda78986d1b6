#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The player's mail.
class AccountMail : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    bool isGameMailCanOperation(int /*type*/) const { return false; }  // -1: of any type
};

}  // namespace qd
