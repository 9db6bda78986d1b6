// What is announced of the matches against other players.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageStartSurvivalFight;
struct MessageSurvivalBeforeRequest;
struct MessageSurvivalLoginConn;
struct MessageSurvivalServerEnd;
struct MessageSurvivalStart;
struct MessageSurvivalSynchronous;
struct SurvivalEndData;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<MessageSurvivalBeforeRequest> SurvivalBeforeRequestEvent{"SurvivalBeforeRequestEvent"};
inline constexpr Ev<None> SurvivalSettleMentSeeEvent{"SurvivalSettleMentSeeEvent"};

// Finding an opponent.
inline constexpr Ev<MessageSurvivalLoginConn> survivalChallengeStartLinkEvent{"survivalChallengeStartLinkEvent"};
inline constexpr Ev<MessageSurvivalStart> survivalChallengeMatchingSuccessEvent{
    "survivalChallengeMatchingSuccessEvent"};
inline constexpr Ev<None> survivalCancelMatchEvent{"survivalCancelMatchEvent"};

// Loading, in per cent.
inline constexpr Ev<MessageStartSurvivalFight> survivalStartFightEvent{"survivalStartFightEvent"};
inline constexpr Ev<int> survivalLoadingOtherInfoEvent{"survivalLoadingOtherInfoEvent"};
inline constexpr Ev<None> survivalLoadingOverEvent{"survivalLoadingOverEvent"};

// The match. Its end is announced three times: to who still loads, to the battle (survivalGameInstanceEndEvent), and to
// who shows the result.
inline constexpr Ev<MessageSurvivalSynchronous> survivalSynchronousEvent{"survivalSynchronousEvent"};
inline constexpr Ev<SurvivalEndData> survivalEndBeforeEvent{"survivalEndBeforeEvent"};
inline constexpr Ev<SurvivalEndData> survivalEndEvent{"survivalEndEvent"};
inline constexpr Ev<MessageSurvivalServerEnd> SurvivalServerEndEvent{"SurvivalServerEndEvent"};

}  // namespace qd::ev
