// What the account announces of sign-in, growth fund and first recharge.
#pragma once

#include "core/event.h"

namespace qd {
struct GameFund;
struct GameFundPrize;
struct MessageSignInRewardInfo;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<None> RefreashSignInInfo{"RefreashSignInInfo"};
inline constexpr Ev<MessageSignInRewardInfo> RefreashSignInRewardInfo{"RefreashSignInRewardInfo"};
inline constexpr Ev<GameFund> FundRewardInfoEx{"FundRewardInfoEx"};
inline constexpr Ev<GameFund> FundBoughtStateEx{"FundBoughtStateEx"};
inline constexpr Ev<GameFundPrize> FundRewardGot{"FundRewardGot"};

}  // namespace qd::ev
