#pragma once

#include "engine/engine.h"

// Asks whether to leave the game; asked a second time, it takes the question back. A battle pauses meanwhile, and its
// question stays until it is answered.
void askToQuit(bool inBattle);
// For a player whom the server no longer knows: to log in anew, or to leave. One at a time.
void askToLogInAgain(const std::string& reason, engine::Fn<> logIn);

// While the node is on the stage, Space and Enter go on where the screen says "Tap anywhere to go on"; Enter also
// presses the next step, the only yellow button that lies open. Space doesn't while it fires.
void goOnByKeys(engine::Node*, std::function<bool()> isFiring = {});

// While the node is on the stage, the back key asks the platform to leave the game.
void quitOnBackKey(engine::Node*);
