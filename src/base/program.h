#pragma once

#include <string>

namespace base {

// The nearest folder, from the running program's own upwards, that holds this relative path. Ends in "/"; "" when there
// is none. So a program finds its data from wherever it is started.
std::string findFolderAboveProgram(const std::string& holding);

}  // namespace base
