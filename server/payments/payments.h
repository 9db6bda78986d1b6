#pragma once

#include "frame/Turn.h"

namespace server {

// A purchase in the store, paid from the player's purse. It is handed over at once, and told when the game next asks.
void sellForPlayMoney(Turn& turn, int goodsId);

}  // namespace server
