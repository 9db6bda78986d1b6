// What leads to the screens of tasks, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterTaskPage{"EventTaskPage"};
inline constexpr Ev<None> enterActivityPage{"EventActivityPage"};
inline constexpr Ev<None> enterDailyReward{"EventDailyReward"};

}  // namespace MsgName
