// What leads to the screens of weapons, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterWeaponInfoPage{"msg_show_weapon_info_page"};
inline constexpr Ev<None> enterWeaponRankPage{"msg_show_weapon_rank_page"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventEquipEntrancePage{"EventEquipEntrancePage"};
inline constexpr Ev<None> partnerWeaponOperation{"partnerWeaponOperation"};

}  // namespace ev
