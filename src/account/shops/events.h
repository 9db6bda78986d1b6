// What the account announces of traders and the mall.
#pragma once

#include "core/event.h"

namespace qd {
class GameMallShelf;
class GameShop;
struct GameGoods;
struct MessageBuyTrader;
struct MessageMallGetShelfInfo;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<GameShop> ShopGoodsRefreshed{"ShopGoodsRefreshed"};
inline constexpr Ev<MessageBuyTrader> GameGoodsSold{"GameGoodsSold"};
inline constexpr Ev<GameShop> ShopTimeOver{"ShopTimeOver"};  // just before the account drops it
inline constexpr Ev<MessageMallGetShelfInfo> MallShelfListUpdated{"MallShelfListUpdated"};
inline constexpr Ev<GameMallShelf> MallShelfUpdated{"MallShelfUpdated"};  // null for one that the mall lacks
inline constexpr Ev<GameGoods> MallShellGoodsSold{"MallShellGoodsSold"};

}  // namespace qd::ev
