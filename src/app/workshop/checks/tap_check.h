#pragma once

#include <string>

#include "app/workshop/ManualFrames.h"

// Opens the samples whose names begin so over the town and taps each of their buttons five times in a second.
// Each request must be sent once or five times. Prints what isn't so; true when all is well.
bool checkQuickTaps(ManualFrames& frames, const std::string& prefix);
