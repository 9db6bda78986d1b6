// What leads to the screens of the luck draw, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

inline constexpr Ev<None> EventTimeMachineEntrancePage{"EventTimeMachineEntrancePage"};
inline constexpr Ev<None> GetVendorReward{"GetVendorReward"};  // the card of a prize has been closed

}  // namespace ev
