// What the account announces of the tower.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> getClimbInfo{"getClimbInfo"};

}  // namespace qd::ev
