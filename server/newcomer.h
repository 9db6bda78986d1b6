#pragma once

#include "json.h"

// A new player, who begins with what a file of the game's data lists.
Json makeNewcomer(const std::string& name, int accountNumber, const std::string& giftsFile);

// New heroes and companions, as the snapshot tells them.
class Player;
void addAvatar(Player& player, uint32_t tmplId);
void addPartner(Player& player, uint32_t tmplId);
