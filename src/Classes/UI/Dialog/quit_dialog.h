#pragma once

#include "engine/engine.h"

class PromptUI;

// Asks whether to leave the game; asked a second time, it takes the question back. A battle pauses meanwhile, and its
// question stays until it is answered.
void askToQuit(bool inBattle);
// For a player whom the server no longer knows: to log in anew, or to leave. One at a time.
void askToLogInAgain(const std::string& reason, engine::Fn<> logIn);
// Of a dialog whose "Cancel" ends the game or loses something: the back key doesn't say so for the player, and Enter
// says OK.
void keepFromQuitting(PromptUI&);
