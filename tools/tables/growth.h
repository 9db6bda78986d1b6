#pragma once
#include <string>
#include <vector>

// What a player may raise or buy, but the tables know no price for, or nothing to gain by.
std::vector<std::string> whatCannotBeRaised();
