// What leads to the screens of buying gold and gems, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<uint16_t> enterVipPanelUI{"EnterVipPanelUI"};  // may tell the VIP level to look at

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> enterBuyGoldPage{"EnterBuyGoldPage"};
inline constexpr Ev<None> SuperMoneyNotEnough{"SuperMoneyNotEnough"};
inline constexpr Ev<None> eventVipPanelUI{"EventVipPanelUI"};

}  // namespace ev
