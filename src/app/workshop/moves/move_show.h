// What `game --moves` does.
#pragma once

#include "app/command_line.h"
#include "app/workshop/ManualFrames.h"
#include "app/workshop/moves/TestStreet.h"

// Prints a line a move. False when one doesn't end, leaves something behind, or none has that name.
bool showMoves(ManualFrames&, const CommandLine&);

std::vector<TestStreet::Move> everyMove();  // each once, with the first who has it
