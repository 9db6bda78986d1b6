#pragma once

#include "app/ManualFrames.h"

// Brings up the game's data and logs in at the local server, without a screen. False when that fails.
bool logInSampleAccount(ManualFrames& frames, int port);
