// What leads to the screens of mail, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

inline constexpr Ev<None> EventEmailEntrancePage{"EventEmailEntrancePage"};

}  // namespace ev
