// What leads to the screens of sign-in, growth fund and first recharge, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace ev {

inline constexpr Ev<int> EnterSignInHintUI{"EnterSignInHintUI"};  // the VIP level that is needed
inline constexpr Ev<None> enterFirstRechargeUI{"EnterFirstRechargeUI"};

}  // namespace ev
