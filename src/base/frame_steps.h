#pragma once

#include <atomic>
#include <cstdint>

namespace base {

// Where much happens within a moment, a long frame is moved on in several steps, and the clock with it: a slow computer
// plays the same game.
struct FrameSteps {
    static inline float usual = 0;                    // seconds; 0: each frame is one step
    static inline std::atomic<int64_t> behindMs = 0;  // what the present step still lacks to its frame's end
};

}  // namespace base
