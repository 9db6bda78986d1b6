#pragma once

#include "account/AccountFeature.h"
#include "core/attribute_map.h"

namespace qd {

// The chips: which lie in which group, and what a group gives.
class AccountChips : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    void getChipAttrVec(AttributeMap&) const {}
    std::vector<uint32_t> getChipGroupEffect(int /*kind*/, uint32_t /*tmplId*/) const { return {}; }
    bool isChipCanOperation() const { return false; }  // a new one waits in the bag
};

}  // namespace qd
