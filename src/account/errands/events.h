// What the account announces of the partners' errands.
#pragma once

#include "core/event.h"

namespace qd {
class GamePartnerTask;
}

namespace qd::ev {

inline constexpr Ev<None> PartnerTaskListUpdate{"PartnerTaskListUpdate"};
inline constexpr Ev<GamePartnerTask> PartnerTaskUpdated{"PartnerTaskUpdated"};
inline constexpr Ev<GamePartnerTask> PartnerTaskRewarded{"PartnerTaskRewarded"};  // it still names its partners
// It is time to ask the server about this chapter.
inline constexpr Ev<uint32_t> PartnerTaskTimeOver{"PartnerTaskTimeOver"};
inline constexpr Ev<uint32_t> PartnerTaskExpried{"PartnerTaskExpried"};

}  // namespace qd::ev
