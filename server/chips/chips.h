#pragma once

#include "player/Player.h"

namespace server {

bool isFitted(Player& player, const std::string& chipId);  // in any group: it must not leave the bag

}  // namespace server
