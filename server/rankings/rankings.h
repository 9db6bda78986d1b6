#pragma once

#include "player/Player.h"

namespace server {

int towerRankOf(Player& player);  // by the best score ever; 0: none

}  // namespace server
