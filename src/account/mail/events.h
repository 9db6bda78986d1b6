// What the account announces of mail.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<None> noticeMailEvent{"noticeMailEvent"};  // the poll has brought some, new or known
inline constexpr Ev<None> readMailOver{"readMailOver"};
inline constexpr Ev<None> getAttachmentOver{"getAttachmentOver"};  // the mail is gone

}  // namespace qd::ev
