// What the account announces of buying gold and gems.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> showPayGoodsUIEvent{"showPayGoodsUIEvent"};

}  // namespace qd::ev
