// What leads to the screens of heroes and partners as fighters, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterAvatarWeaponPage{"EventAvatarWeaponPage"};
inline constexpr Ev<None> enterContentTipsUI{"EventContentTipsUI"};
inline constexpr Ev<None> enterAvatarChooseUI{"EventAvatarChooseUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> ShowEquipDetailPropPanel{"ShowEquipDetailPropPanel"};

}  // namespace ev
