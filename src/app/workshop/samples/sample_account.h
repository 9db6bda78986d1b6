#pragma once

#include <string>

#include "app/workshop/ManualFrames.h"

// A short cut after the launch: loads the game's data and logs in at the local server without a screen. False when the
// server doesn't let it in. Each name has an account of its own.
bool logInSampleAccount(ManualFrames& frames, const std::string& name = "Marigold");

void inSampleGuild(base::Fn<> show);  // a busy one, as an officer
