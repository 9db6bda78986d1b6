// What leads to the screens of the tower, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

inline constexpr Ev<None> EventTimeClimbEntrancePage{"EventTimeClimbEntrancePage"};

}  // namespace ev
