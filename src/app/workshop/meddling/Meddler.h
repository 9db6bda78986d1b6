#pragma once

#include "app/command_line.h"
#include "app/workshop/ManualFrames.h"

// Lets two to four things happen at once in a fight, waits, and asks whether all is still well: a player's questions,
// and whether the fight comes to its end. Each round has a seed of its own, which repeats it. Prints what isn't well;
// true when all is.
bool meddle(ManualFrames&, const CommandLine&);
