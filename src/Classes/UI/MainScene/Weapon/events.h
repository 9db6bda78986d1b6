// What leads to the screens of weapons, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

struct HeroesWeapon {
    uint64_t weapon = 0;
    uint64_t hero = 0;  // in whose hands it is judged
};

namespace MsgName {

inline constexpr Ev<HeroesWeapon> enterWeaponInfoPage{"msg_show_weapon_info_page"};
inline constexpr Ev<None> enterWeaponRankPage{"msg_show_weapon_rank_page"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<uint64_t> EventEquipEntrancePage{"EventEquipEntrancePage"};  // may tell a hero to be armed
inline constexpr Ev<uint64_t> partnerWeaponOperation{"partnerWeaponOperation"};  // the partner who carries it

}  // namespace ev
