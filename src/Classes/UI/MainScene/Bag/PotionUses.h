#pragma once

#include <cstdint>

// Gives a fighter one potion of a stack. Where some of its experience would be lost, the player is asked first. False:
// he can learn no more.
bool usePotion(uint64_t itemId, uint64_t fighterId);
