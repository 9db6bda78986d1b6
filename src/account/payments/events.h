// What the account announces of buying gold and gems.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageGetPayGoodsList;
}

namespace qd::ev {

inline constexpr Ev<MessageGetPayGoodsList> showPayGoodsUIEvent{"showPayGoodsUIEvent"};
inline constexpr Ev<None> PayGoodsSuccessEvent{"PayGoodsSuccessEvent"};  // a payment has arrived
inline constexpr Ev<None> QueryMonthInfoEvent{"QueryMonthInfoEvent"};    // it bought a month card: until when?

}  // namespace qd::ev
