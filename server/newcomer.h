#pragma once

#include "json.h"

// What a new player begins with, from "server/newcomer.json" of the game's data.
Json makeNewcomer(const std::string& name, int accountNumber);

// New heroes and companions, as the snapshot tells them.
class Player;
void addAvatar(Player& player, uint32_t tmplId);
void addPartner(Player& player, uint32_t tmplId);
