#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The player's guild, and others that could be joined.
class AccountGuild : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
