#pragma once

#include "frame/Town.h"

namespace server {

// Earlier versions kept each player as NAME.json. Those of the folder move into the store, and their files get the
// ending ".taken-over". False when one could not be read: that gets the ending ".damaged", and its name is free again.
bool takeOverOldFiles(Town& town, const std::string& folder);

}  // namespace server
