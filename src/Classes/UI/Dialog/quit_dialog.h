#pragma once

#include "engine/engine.h"

// Asks whether to leave the game; asked a second time, it takes the question back. A battle pauses meanwhile, and its
// question stays until it is answered.
void askToQuit(bool inBattle);
// For a player whom the server no longer knows: to log in anew, or to leave. One at a time.
void askToLogInAgain(const std::string& reason, engine::Fn<> logIn);
