#pragma once

#include "account/AccountFeature.h"
#include "proto/account_records.h"

namespace qd {

// The activities that last for a time.
class AccountSchedules : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;

    std::vector<LimitActivityScheduleStatus> getShowOpenServer() const { return {}; }
    std::vector<LimitActivityScheduleStatus> getShowLimitActivity() const { return {}; }
    bool canGetOpenServerReward() const { return false; }
    bool canGetLimitActivityReward() const { return false; }
};

}  // namespace qd
