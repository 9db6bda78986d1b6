#pragma once

#include "frame/Turn.h"

namespace server {

// A line in that guild's own channel.
void sayInGuild(Player& speaker, const std::string& guildId, const std::string& text);

}  // namespace server
