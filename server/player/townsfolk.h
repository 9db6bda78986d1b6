#pragma once

#include "frame/Turn.h"

namespace server {

// Makes the town's other people, the same in every store, and gives their accounts from the lowest level up. Nobody can
// log in as one of them.
std::vector<std::string> makeTownsfolk(Turn& turn);

}  // namespace server
