#pragma once

#include "player/Player.h"

namespace server {

// A chest that was left on the stairs when its day ended comes by letter.
void sendLeftChest(Player& player);

}  // namespace server
