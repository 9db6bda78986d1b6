#pragma once

#include <string>

namespace base {

// The same for names that nobody can tell apart: in capitals or not, with blanks at the ends, with letters composed of
// several characters, and with characters that nobody sees.
std::string foldName(const std::string& name);

}  // namespace base
