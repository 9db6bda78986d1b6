// What leads to the screens of chips, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterChipPanel{"EventChipPanel"};
inline constexpr Ev<None> enterEquipChangePage{"EventEquipChangePage"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EnterChipSmeltUI{"EnterChipSmeltUI"};

}  // namespace ev
