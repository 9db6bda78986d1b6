// What leads to the screens of heroes and partners as fighters, and what they tell each other.
#pragma once

#include <string>

#include "Classes/UI/MsgName.h"

struct ContentTips {
    std::string title;
    std::string body;
};

// A place of a hero's or partner's outfit.
struct EquipSlot {
    uint64_t owner = 0;
    int position = 1;  // 1 to 6
};

namespace MsgName {

inline constexpr Ev<uint64_t> enterAvatarWeaponPage{"EventAvatarWeaponPage"};  // a hero or a partner
inline constexpr Ev<ContentTips> enterContentTipsUI{"EventContentTipsUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<EquipSlot> ShowEquipDetailPropPanel{"ShowEquipDetailPropPanel"};
inline constexpr Ev<uint64_t> AvatarPanelChangeAvatar{"AvatarPanelChangeAvatar"};
inline constexpr Ev<None> RequestUpgradeStar{"RequestUpgradeStar"};

// The tutorial turns the pages of a fighter's panel.
inline constexpr Ev<None> OnBtnInfoClick{"OnBtnInfoClick"};
inline constexpr Ev<None> OnBtnSpellClick{"OnBtnSpellClick"};
inline constexpr Ev<None> OnBtnGeneClick{"OnBtnGeneClick"};
inline constexpr Ev<None> OnBtnWeaponClick{"OnBtnWeaponClick"};

}  // namespace ev
