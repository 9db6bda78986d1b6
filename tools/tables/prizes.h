#pragma once
#include <string>
#include <vector>

// Prizes that turn the ladder round, and promises that nobody keeps.
std::vector<std::string> whatPrizesPromise();
