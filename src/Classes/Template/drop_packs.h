#pragma once

#include <functional>

#include "Classes/Template/ItemTemplate.h"

namespace qd {

// A box inside gives what it holds in its own place, and an unknown item is passed over; or the box is given beside
// what it holds, and an unknown item ends the list.
enum class BoxInside { replaced, beside };

// A pack gives all that it lists, a box one entry by weight. `between` draws a number, both ends included.
void openPack(unsigned itemTmplId, int (*between)(int from, int to),
              const std::function<void(unsigned itemTmplId, int count)>& give, BoxInside = BoxInside::replaced);

}  // namespace qd
