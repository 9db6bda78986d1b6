#pragma once
#include <string>
#include <vector>

// Stars whose words name another figure, partner or weapon than their rule.
std::vector<std::string> whatStarsSayWrongly();
