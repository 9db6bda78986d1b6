#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The adventure that the player is on.
class AccountAdventure : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
