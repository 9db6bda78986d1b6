#pragma once

#include <vector>

#include "account/AccountFeature.h"
#include "account/schedules/LimitActivityScheduleStatus.h"

namespace qd {

struct MessageGetCrossServersRankReward;
struct MessageLimitActivityGetInfo;
struct MessageLimitActivityGetRankReward;
struct MessageLimitActivityGetReward;
struct RewardData;

// The activities that last for a time: those counted from the server's first day, and those between two dates.
class AccountSchedules : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    using Schedules = std::vector<LimitActivityScheduleStatus>;

    const Schedules& getShowOpenServer();  // running ones first
    const Schedules& getShowLimitActivity();
    bool canGetOpenServerReward() const;
    bool canGetLimitActivityReward() const;
    const LimitActivityScheduleStatus* getScheduleStatusById(uint32_t scheduleId) const;  // null once it is gone
    // The row that tells of the doubling; null while nothing of that type is doubled.
    const LimitActivityContent* getActContentTmplByStageId(DoubleRewardType type) const;

    void handle_getLimitActivityInfo(MessageLimitActivityGetInfo& reply);
    void handle_getLimitActivityReward(MessageLimitActivityGetReward& reply);
    void handle_getLimitActivityGetRankReward(MessageLimitActivityGetRankReward& reply);
    void handle_getCrossServersRankReward(MessageGetCrossServersRankReward& reply);

 private:
    void take(RewardData& reward);

    Schedules openServer;
    Schedules limited;
};

}  // namespace qd
