// What the account announces of activities that last for a time.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> GetLimitActivityGetRankFinished{"GetLimitActivityGetRankFinished"};
inline constexpr Ev<None> GetCrossServersRankFinished{"GetCrossServersRankFinished"};

}  // namespace qd::ev
