// What leads to the screens of traders and the mall, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> appearRandomShop{"EventAppearRandomShop"};
inline constexpr Ev<None> enterPurchaseConfirmUI{"EventPurchaseConfirmUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventTraderEntrancePage{"EventTraderEntrancePage"};
inline constexpr Ev<None> EventRandomTraderEntrancePage{"EventRandomTraderEntrancePage"};

}  // namespace ev
