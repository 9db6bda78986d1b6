// What leads to the screens of chips, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

struct ChipPlace {
    int position = 1;  // 1 to 6
    int group = 0;     // 0 to 2
};

namespace MsgName {

inline constexpr Ev<None> enterChipPanel{"EventChipPanel"};
inline constexpr Ev<ChipPlace> enterEquipChangePage{"EventEquipChangePage"};
inline constexpr Ev<uint64_t> enterAvatarChooseUI{"EventAvatarChooseUI"};  // the hero who is chosen now

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EnterChipSmeltUI{"EnterChipSmeltUI"};
inline constexpr Ev<uint64_t> ChangeAvatarComplete{"ChangeAvatarComplete"};

// Within the smelter.
inline constexpr Ev<None> ChooseChipChange{"ChooseChipChange"};
inline constexpr Ev<uint64_t> ShowChipInfo{"ShowChipInfo"};

}  // namespace ev
