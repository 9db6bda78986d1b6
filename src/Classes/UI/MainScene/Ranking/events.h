// What leads to the screens of rankings, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

inline constexpr Ev<None> EventRankingListEntrancePage{"EventRankingListEntrancePage"};

}  // namespace ev
