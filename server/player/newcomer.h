#pragma once

#include "frame/Turn.h"

namespace server {

std::string newAccountId(Store& store);

// Opens the account under a name, or, when that is taken, under the name with a number.
void christen(Player& player, const std::string& name);

// A new player, who begins with what a file such as server/newcomer.json lists.
void makeNewcomer(Player& player, const std::string& name, const Json& gifts);

}  // namespace server
