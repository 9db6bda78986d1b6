// What leads to the screens of the survival mode, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterArenaEntrancePage{"EventArenaEntrancePage"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> showSurvivalChallengeMatchUI{"showSurvivalChallengeMatchUI"};
inline constexpr Ev<None> SocketConnectFailHandlerEvent{"SocketConnectFailHandlerEvent"};  // the player has read it

}  // namespace ev
