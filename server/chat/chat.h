#pragma once

#include "frame/Turn.h"

namespace server {

struct Guild;

// The guild's own channel. A member hears what is said from then on; its made-up people greet whoever comes.
void welcomeToTalk(Player& newcomer, const Guild& guild);
void endTalk(Turn& turn, const Guild& guild);

}  // namespace server
