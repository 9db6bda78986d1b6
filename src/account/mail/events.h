// What the account announces of mail.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> noticeMailEvent{"noticeMailEvent"};

}  // namespace qd::ev
