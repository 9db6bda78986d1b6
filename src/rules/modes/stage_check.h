// Looks through a stage's files before it is played.
#pragma once

namespace qd {

class GameInstance;

// A stage with flaws gets one log line that names the file and the record of the first one.
// False when the flaws leave no way to win it.
bool checkStage(const GameInstance& instance);

}  // namespace qd
