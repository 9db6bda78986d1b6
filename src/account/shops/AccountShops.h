#pragma once

#include "account/AccountFeature.h"

namespace qd {

// The traders and the shelves of the mall.
class AccountShops : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    bool hasShop(uint32_t /*tmplId*/) const { return false; }
};

}  // namespace qd
