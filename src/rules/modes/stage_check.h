// Looks through a stage's files before it is played.
#pragma once
#include <string>
#include <vector>

namespace qd {

class GameInstance;
struct InstanceTemplate;
struct StageTemplate;

// A line each; for a stage whose scenes are loaded.
std::vector<std::string> flawsOf(const StageTemplate& stage, const InstanceTemplate& run);

// A stage with flaws gets one log line that names the file and the record of the first one.
// False when the flaws leave no way to win it.
bool checkStage(const GameInstance& instance);

}  // namespace qd
