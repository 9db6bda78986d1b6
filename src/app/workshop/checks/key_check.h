#pragma once

#include <string>

#include "app/workshop/ManualFrames.h"

// Opens the samples whose names begin so over the town. Whoever hammers on Enter as they come up loses nothing but
// energy and vigour, and finds the keys' ring there. Pressed three times, Enter may pay, but ends nothing. The back key
// must lead into the town, one thing at a time, and ask only there whether to leave. Prints what doesn't; true when all
// is well.
bool checkKeys(ManualFrames& frames, const std::string& prefix);
