// What leads to the screens of daily activities and competitions, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterCommonActivityPage{"EventCommonActivityEntrancePage"};
inline constexpr Ev<None> enterCompetitionActivityPage{"EventCompetitionEntrancePage"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventCompetitionRankEntrancePage{"EventCompetitionRankEntrancePage"};
inline constexpr Ev<None> EventCompetitionRankRewardUIPage{"EventCompetitionRankRewardUIPage"};

}  // namespace ev
