// What the account announces of the partners' errands.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> PartnerTaskListUpdate{"PartnerTaskListUpdate"};
inline constexpr Ev<None> PartnerTaskUpdated{"PartnerTaskUpdated"};

}  // namespace qd::ev
