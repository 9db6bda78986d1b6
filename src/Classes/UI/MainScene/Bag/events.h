// What leads to the screens of the bag, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<int> enterBagPage{"EventBagPage"};  // may tell the tab to open on
inline constexpr Ev<None> enterItemMedicineUsePage{"EventItemMedicineUsePage"};
inline constexpr Ev<None> showExpUseleseUI{"EventShowExpUseleseUI"};
inline constexpr Ev<None> showItemUsePanel{"EventShowItemUsePanel"};
inline constexpr Ev<None> showItemDetailsUI{"EventShowItemDetailsUI"};
inline constexpr Ev<None> enterAutoSellItemUI{"EventAutoSellItemUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> SwitchShowTypeChip{"SwitchShowTypeChip"};

}  // namespace ev
