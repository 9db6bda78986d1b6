// What the account announces of activities that last for a time. That they open, change and close is told in
// account/events.h.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageGetCrossServersRank;
struct MessageGetCrossServersRankReward;
struct MessageLimitActivityGetRank;
struct MessageLimitActivityGetRankReward;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<None> MessageLimitActivityGetReward{"MessageLimitActivityGetReward"};
inline constexpr Ev<MessageLimitActivityGetRank> GetLimitActivityGetRankFinished{"GetLimitActivityGetRankFinished"};
inline constexpr Ev<MessageGetCrossServersRank> GetCrossServersRankFinished{"GetCrossServersRankFinished"};
inline constexpr Ev<MessageLimitActivityGetRankReward> GetLimitActivityGetRankRewardFinished{
    "GetLimitActivityGetRankRewardFinished"};
inline constexpr Ev<MessageGetCrossServersRankReward> GetCrossServersRankRewardFinished{
    "GetCrossServersRankRewardFinished"};

}  // namespace qd::ev
