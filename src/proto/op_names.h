#pragma once
#include <string>

namespace qd {

// What an operation is called in log lines.
std::string opCodeLogName(int op);

}  // namespace qd
