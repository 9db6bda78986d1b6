// What the account announces of the guild's raids.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> PrepareGuildStage{"PrepareGuildStage"};

}  // namespace qd::ev
