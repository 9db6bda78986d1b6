// What the account announces of traders and the mall.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> ShopGoodsRefreshed{"ShopGoodsRefreshed"};
inline constexpr Ev<None> MallShelfListUpdated{"MallShelfListUpdated"};

}  // namespace qd::ev
