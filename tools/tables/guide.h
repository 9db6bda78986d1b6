#pragma once

#include <string>
#include <vector>

// Events, widgets, stages and other things that the guide's rows name and that don't exist.
std::vector<std::string> whatGuideMisses(const std::string& root);
