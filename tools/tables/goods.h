#pragma once
#include <string>
#include <vector>

// Items without a source or a use, goods that nobody sells, drops that never fall, stages that nothing leads to;
// partners and effects without a picture of their own.
std::vector<std::string> whatNobodyGetsOrNeeds();
