#pragma once

#include "player/Player.h"

namespace server {

// What the collection adds to the power of each fighter, as replies tell it in "collectPower"; 0 until it opens.
int collectPower(Player& player);
Json withCollectPower(Player& player, const Json& keys);  // for a reply that has changed it

}  // namespace server
