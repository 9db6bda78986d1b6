// What the account announces of adventures.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> GetAdventureInfoSuccess{"GetAdventureInfoSuccess"};
inline constexpr Ev<None> OpenAdventureSuccess{"OpenAdventureSuccess"};

}  // namespace qd::ev
