// What leads to the screens of the collection, and what they tell each other.
#pragma once

#include "Classes/UI/MsgName.h"

namespace MsgName {

inline constexpr Ev<None> enterCollectPage{"EventCollectPage"};

}  // namespace MsgName
