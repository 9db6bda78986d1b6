// What leads to the screens of activities that last for a time, and what they tell each other.
#pragma once

#include <cstdint>

#include "Classes/UI/MsgName.h"
#include "engine/node.h"

// An activity that was chosen in the list, and the node that its page goes into.
struct LimitActivityShowInfo {
    uint32_t scheduleId = 0;
    engine::Weak<engine::Node> container;
};

namespace MsgName {

inline constexpr Ev<uint32_t> enterExchangeItemsUI{"EventExchangeItemsUI"};  // of a schedule
inline constexpr Ev<uint32_t> enterScoreActivityRankUI{"EventScoreActivityRankUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> enterOpenServerUI{"EnterOpenServerUI"};
inline constexpr Ev<None> enterLimitActivityUI{"EnterLimitActivityUI"};
// These are named by the tables, as an activity's "showType".
inline constexpr Ev<LimitActivityShowInfo> EnterScoreLimitActivity{"EnterScoreLimitActivity"};
inline constexpr Ev<LimitActivityShowInfo> EnterLimitActivityDoubleReward{"EnterLimitActivityDoubleReward"};

}  // namespace ev
