#pragma once

#include <string>
#include <vector>

// One line for each rule and handler that records name and no code has, for each picture that nobody has drawn (those
// that the build made lie in `built`), and for each spell that a boss knows and never casts.
std::vector<std::string> whatNobodyKnows(const std::string& built);
