// What the account announces of sign-in, growth fund and first recharge.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> RefreashSignInInfo{"RefreashSignInInfo"};
inline constexpr Ev<None> RefreashSignInRewardInfo{"RefreashSignInRewardInfo"};
inline constexpr Ev<None> FundRewardInfoEx{"FundRewardInfoEx"};

}  // namespace qd::ev
