// What the account announces of daily activities and competitions.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> showActCompetitionInfo{"showActCompetitionInfo"};

}  // namespace qd::ev
