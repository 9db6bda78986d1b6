#pragma once

#include <cstdint>

#include "base/object.h"

namespace base {

// The one clock of the program. A test or a replay sets its own.
struct Clock : Interface {
    virtual int64_t wallMs() const;    // since 1970
    virtual int64_t steadyNs() const;  // never jumps

    static Clock& get();
    static void set(Clock* clock);  // null: the system's again
};

// A clock that moves only by hand.
struct ManualClock : Clock {
    int64_t ns = 0;
    int64_t startMs = 0;

    explicit ManualClock(int64_t startMs = 0) : startMs(startMs) {}
    int64_t wallMs() const override { return startMs + ns / 1'000'000; }
    int64_t steadyNs() const override { return ns; }
    void advance(double seconds) { ns += static_cast<int64_t>(seconds * 1e9); }
};

// The same seed gives the same numbers on every machine.
class Random {
 public:
    explicit Random(uint32_t seed = 1) { this->seed(seed); }
    static Random& get();  // the game's; what only decorates has an instance of its own

    void seed(uint32_t seed);
    uint32_t next();  // 31 bits
    float unit();     // 0 … below 1
    float both();     // -1 … 1

 private:
    uint64_t state;
};

}  // namespace base
