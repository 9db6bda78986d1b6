// What the account announces of the bag's room.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageChipBagExpand;
}

namespace qd::ev {

inline constexpr Ev<MessageChipBagExpand> ChipBagExpandFinished{"ChipBagExpandFinished"};

}  // namespace qd::ev
