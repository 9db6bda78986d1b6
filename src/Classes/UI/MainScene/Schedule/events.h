// What leads to the screens of activities that last for a time, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterExchangeItemsUI{"EventExchangeItemsUI"};
inline constexpr Ev<None> enterScoreActivityRankUI{"EventScoreActivityRankUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> enterOpenServerUI{"EnterOpenServerUI"};
inline constexpr Ev<None> enterLimitActivityUI{"EnterLimitActivityUI"};

}  // namespace ev
