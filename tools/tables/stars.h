#pragma once
#include <string>
#include <vector>

// Stars whose words name another figure, partner or weapon than their rule.
std::vector<std::string> whatStarsSayWrongly();

// Lamps of the map that ask for more than winning, though there is no second try.
std::vector<std::string> lampsWithStars();
