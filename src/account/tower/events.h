// What the account announces of the tower.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageClimbReceiveReward;
struct StageEndMsg;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<None> getClimbInfo{"getClimbInfo"};
inline constexpr Ev<StageEndMsg> climbStageEnd{"climbStageEnd"};
inline constexpr Ev<MessageClimbReceiveReward> climbReceiveReward{"climbReceiveReward"};

}  // namespace qd::ev
