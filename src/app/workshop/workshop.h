#pragma once

#include <optional>

#include "app/command_line.h"

// All that the program does besides being the game: tours, checks, pictures, stages by themselves. Answers whether it
// went well, or nothing when the game itself is asked for.
std::optional<bool> runWorkshop(const CommandLine&);
