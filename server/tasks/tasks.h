#pragma once

#include "frame/Turn.h"

namespace server {

// Opens the line that a task belongs to, for a task that nobody has by level.
void handOverTask(Player& player, uint32_t taskId);

}  // namespace server
