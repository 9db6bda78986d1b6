#pragma once

#include "guild/guild.h"

namespace server {

void endRaids(Turn& turn, const Guild& guild);

}  // namespace server
