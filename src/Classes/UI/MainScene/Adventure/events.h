// What leads to the screens of adventures, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterAdventurePageUI{"EventAdventurePage"};
inline constexpr Ev<uint32_t> enterAdventureDifficultyPageUI{"EventAdventureDifficultyPage"};  // the adventure
inline constexpr Ev<None> enterAdventureMonsterChoosePageUI{"EventAdventureMonsterChoosePageUI"};
inline constexpr Ev<None> enterAdventureBossPageUI{"EventAdventureBossPage"};
inline constexpr Ev<None> showAdventureSuccessUI{"EventShowAdventureSuccessUI"};

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> EventExploreModelPage{"EventExploreModelPage"};
inline constexpr Ev<None> RequestCloseAdventure{"RequestCloseAdventure"};
inline constexpr Ev<None> CancelRequestCloseAdventure{"CancelRequestCloseAdventure"};

}  // namespace ev
