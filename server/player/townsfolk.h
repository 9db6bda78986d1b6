#pragma once

#include "frame/Turn.h"

namespace server {

// Makes the town's other people, the same in every store, and gives their accounts from the lowest level up. Nobody can
// log in as one of them.
std::vector<std::string> makeTownsfolk(Turn& turn);

void noteDoing(Player& person, int64_t time = now());  // one of them was seen then, for others' lists

}  // namespace server
