#pragma once

#include "account/schedules/LimitActivityScheduleStatus.h"
#include "player/Player.h"

namespace server {

// Whether an activity that runs now doubles the gold of such battles.
bool isDoubled(qd::DoubleRewardType type);
// Scores for things that are handed in to an activity. Refused while none wants them.
void handIn(Player& player, uint32_t itemId, int count);
bool isWanted(Turn& turn, uint32_t itemId);  // whether one does

}  // namespace server
