#pragma once

#include <cstdlib>

// So many; but one where the tests only ask whether a figure can still be taken.
inline int rounds(int wanted) { return std::getenv("BENCH_ONCE") ? 1 : wanted; }
