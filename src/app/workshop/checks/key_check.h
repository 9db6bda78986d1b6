#pragma once

#include <string>

#include "app/workshop/ManualFrames.h"

// Opens the samples whose names begin so over the town. Enter, pressed three times, may begin and win whatever it
// likes, but takes nothing from the player except energy and vigour, and ends nothing. The back key must lead into the
// town, one thing at a time, and ask only there whether to leave. Prints what doesn't; true when all is well.
bool checkKeys(ManualFrames& frames, const std::string& prefix);
