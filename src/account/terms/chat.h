#pragma once

namespace qd {

inline constexpr int longestChatMessage = 100;  // letters

}  // namespace qd
