#pragma once

#include "account/AccountFeature.h"

namespace qd {

// How far the player has climbed the tower.
class AccountTower : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
};

}  // namespace qd
