#pragma once
#include <string>
#include <vector>

// Items without a source or a use, goods that nobody sells, drops that never fall.
std::vector<std::string> whatNobodyGetsOrNeeds();
