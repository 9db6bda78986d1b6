// What the account announces of adventures.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageBossAdventure;
struct MessageMonsterAdventure;
struct StageEndMsg;
}  // namespace qd

namespace qd::ev {

inline constexpr Ev<None> AdventureCountTold{"AdventureCountTold"};
inline constexpr Ev<None> GetAdventureInfoSuccess{"GetAdventureInfoSuccess"};
inline constexpr Ev<None> OpenAdventureSuccess{"OpenAdventureSuccess"};
inline constexpr Ev<None> CloseAdventureSuccess{"CloseAdventureSuccess"};
// Goes out after the start was tried, so it doesn't prove that a battle is running.
inline constexpr Ev<MessageMonsterAdventure> StartMonsterAdventure{"StartMonsterAdventure"};
inline constexpr Ev<MessageBossAdventure> StartBossAdventure{"StartBossAdventure"};
// Carries the standing from before the gain beside the reward; the account already holds the new
// values when a listener hears of it.
inline constexpr Ev<StageEndMsg> adventureEnd{"adventureEnd"};

}  // namespace qd::ev
