// What leads to the screens of trials and try-outs, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

inline constexpr Ev<None> EventHomeBaseEntrancePage{"EventHomeBaseEntrancePage"};
inline constexpr Ev<None> hideTrial{"hideTrial"};
inline constexpr Ev<int> TryoutAvatar{"TryoutAvatar"};  // by template id
inline constexpr Ev<int> TryoutWeapon{"TryoutWeapon"};

}  // namespace ev
