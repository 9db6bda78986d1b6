#pragma once

#include <map>
#include <string>

// All that the player owns, as the game believes it, by name: "gold", "level", "item 2001", "partner 2 power".
using Belongings = std::map<std::string, double>;
Belongings countBelongings();
// And how strong that makes everybody, who goes where, and what has been done today: "hero 1 armor".
Belongings countEverything();

// A line for each thing that the server has otherwise. What comes back with time may be more there.
std::string describeDifferences(const Belongings& believed, const Belongings& told);
