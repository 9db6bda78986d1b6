// What the account announces of rankings.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<int> GetRankInfo{"GetRankInfo"};  // the operation of the board that stands now

}  // namespace qd::ev
