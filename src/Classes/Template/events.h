// Asks of the world to whoever keeps the files of single instances and scenes.
#pragma once

#include "core/event.h"

namespace qd::ev {

inline constexpr Ev<unsigned> loadingInstanceTemplate{"loadingInstanceTemplate"};
inline constexpr Ev<unsigned> loadingSceneTemplate{"loadingSceneTemplate"};
inline constexpr Ev<unsigned> clearInstanceTemplate{"clearInstanceTemplate"};
inline constexpr Ev<unsigned> clearSceneTemplate{"clearSceneTemplate"};

}  // namespace qd::ev
