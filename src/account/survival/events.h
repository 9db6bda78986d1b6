// What the account announces of the survival mode.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> SurvivalBeforeRequestEvent{"SurvivalBeforeRequestEvent"};

}  // namespace qd::ev
