#pragma once

#include <string>

#include "app/workshop/ManualFrames.h"

// Opens the samples whose names begin so over the town and taps each of their buttons twice in quick succession, half
// of them while the game is busy with the first tap. That must be one tap: each request is sent once, and what the
// first one brought up or uncovered doesn't hear the second. Prints what isn't so; true when all is well.
bool checkDoubleTaps(ManualFrames& frames, const std::string& prefix);
