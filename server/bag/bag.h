#pragma once

#include "player/Player.h"

namespace server {

// Refuses when the chips among these don't fit into the cabinet; the game then offers to melt some, or more room.
void requireRoomForChips(Player& player, const Drops& items);

}  // namespace server
