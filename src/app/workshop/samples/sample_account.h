#pragma once

#include "app/workshop/ManualFrames.h"

// A short cut after the launch: loads the game's data and logs in at the local server without a screen. False when the
// server doesn't let it in.
bool logInSampleAccount(ManualFrames& frames);

void inSampleGuild(base::Fn<> show);  // a busy one, as an officer
