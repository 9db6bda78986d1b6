#pragma once

#include <string>
#include <vector>

// Reads the game's log from now on, for the names of the requests it sends. Its errors wait for takeErrors().
void watchRequests();
std::vector<std::string> takeRequests();  // those since the last call, in their order
