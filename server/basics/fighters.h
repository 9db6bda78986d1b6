#pragma once

#include "frame/Turn.h"

namespace server {

// Chips that are fitted while no others are go into battle without being asked. Gives the formations, as the login
// tells them.
Json takeChipsAlong(Player& player, int groupId);

}  // namespace server
