// What leads to the screens of daily activities and competitions, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace qd {
class GameActivity;
}

namespace MsgName {

inline constexpr Ev<None> enterCommonActivityPage{"EventCommonActivityEntrancePage"};
inline constexpr Ev<None> enterCompetitionActivityPage{"EventCompetitionEntrancePage"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<qd::GameActivity> EventCompetitionRankEntrancePage{"EventCompetitionRankEntrancePage"};
inline constexpr Ev<qd::GameActivity> EventCompetitionRankRewardUIPage{"EventCompetitionRankRewardUIPage"};

}  // namespace ev
