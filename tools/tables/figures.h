#pragma once

#include <string>
#include <vector>

// Holds the loaded heroes, partners and monsters against their figures, which lie in `built`: one line for each spell
// without its handler row, and for each animation, cue or bone that is asked for and isn't there.
std::vector<std::string> whatFiguresLack(const std::string& built);
