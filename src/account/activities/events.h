// What the account announces of daily activities and competitions.
#pragma once

#include <vector>

#include "core/event.h"

namespace qd {
// The payloads are only named here, so declarations are enough; whoever builds or reads one needs
// the header that defines it.
struct ActScoreRewardInfo;
struct ActZone;
struct MessageActCompetition;
struct MessageActExtraInfo;
struct MessageActMyInfo;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<std::vector<ActZone>> onShowActivityUI{"onShowActivityUI"};
inline constexpr Ev<MessageActExtraInfo> showActCommonUI{"showActCommonUI"};

inline constexpr Ev<MessageActCompetition> onShowCompetitionActivityUI{"onShowCompetitionActivityUI"};
inline constexpr Ev<MessageActMyInfo> showActCompetitionInfo{"showActCompetitionInfo"};
// Carries no data, so a listener has to fetch the rows it shows by itself.
inline constexpr Ev<None> onShowBoardUI{"onShowBoardUI"};
inline constexpr Ev<std::vector<ActScoreRewardInfo>> showActScoreReward{"showActScoreReward"};  // those collected
inline constexpr Ev<uint32_t> showGetActScoreRewardOK{"showGetActScoreRewardOK"};

}  // namespace qd::ev
