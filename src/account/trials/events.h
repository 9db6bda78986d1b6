// What the account announces of trials and try-outs.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> getElement{"getElement"};

}  // namespace qd::ev
