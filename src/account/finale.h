// The last pictures of a won battle. The server hears of the win at once; what it brings is told after them.
#pragma once

#include <functional>

namespace qd {

void beginFinale();
void afterFinale(std::function<void()> tell);  // at once where none is shown
void endFinale();

}  // namespace qd
