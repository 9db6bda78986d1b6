#pragma once

#include <map>

#include "account/AccountFeature.h"
#include "account/draws/events.h"
#include "proto/shop_messages.h"

namespace qd {

// The luck draws: how often each was drawn, and when it is free.
class AccountDraws : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void load(const MessageGameInit& snapshot) override;
    void beginDay() override;

    bool isFreeVendor() const;  // a draw costs nothing now
    int getVendorCostCount(uint32_t tmplId) const { return stateOf(tmplId).dayAccount; }
    int64_t getVendorCostDate(uint32_t tmplId) const;  // of the last free draw, in server seconds
    bool isFirstVendor(uint32_t tmplId) const { return stateOf(tmplId).firstVendPending; }
    bool isFirstTenVendor(uint32_t tmplId) const { return stateOf(tmplId).firstTenVendPending; }

    void handle_getVendorInfo(MessageVendorInfo& reply);
    void handle_getVendorBuy(MessageVendorBuy& reply);
    void handle_vendorFree(VendorFreeMessage&);

 private:
    VendorInfoData stateOf(uint32_t tmplId) const;

    std::map<uint32_t, VendorInfoData> vendors;
};

}  // namespace qd
