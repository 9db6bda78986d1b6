// What leads to the screens of traders and the mall, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace qd {
class GameMallShelf;
struct GameGoods;
}  // namespace qd

namespace MsgName {

inline constexpr Ev<uint32_t> appearRandomShop{"EventAppearRandomShop"};  // the trader
inline constexpr Ev<qd::GameGoods> enterPurchaseConfirmUI{"EventPurchaseConfirmUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventTraderEntrancePage{"EventTraderEntrancePage"};
inline constexpr Ev<None> EventRandomTraderEntrancePage{"EventRandomTraderEntrancePage"};
inline constexpr Ev<qd::GameMallShelf> MallShelfSelected{"MallShelfSelected"};

}  // namespace ev
