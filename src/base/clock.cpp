#include "base/clock.h"

#include <atomic>
#include <chrono>
#include <mutex>

namespace base {
namespace {

std::atomic<Clock*> current{nullptr};

}  // namespace

// When the computer's clock is set back, this one goes on: all timers go by it.
int64_t Clock::wallMs() const {
    using namespace std::chrono;
    constexpr int64_t farBack = 1000;  // less only puts it right
    static std::mutex oneByOne;        // a thread held up after it has read would look like a clock set back
    static int64_t latest = 0, lost = 0;
    const std::lock_guard alone{oneByOne};
    const int64_t now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    if (latest - now > farBack) lost += latest - now;
    latest = now;
    return now + lost;
}

int64_t Clock::steadyNs() const {
    using namespace std::chrono;
    return duration_cast<nanoseconds>(steady_clock::now().time_since_epoch()).count();
}

Clock& Clock::get() {
    static auto* system = new Clock;
    Clock* set = current.load(std::memory_order_acquire);
    return set ? *set : *system;
}

void Clock::set(Clock* clock) { current.store(clock, std::memory_order_release); }

Random& Random::get() {
    static auto* game = new Random;
    return *game;
}

void Random::seed(uint32_t seed) { state = (uint64_t{seed} << 16) + 0x330E; }

uint32_t Random::next() {
    state = (state * 0x5DEECE66D + 0xB) & 0xFFFF'FFFF'FFFF;
    return static_cast<uint32_t>(state >> 17);
}

float Random::unit() { return static_cast<float>(next() >> 7) * 0x1p-24f; }

float Random::both() { return static_cast<float>(next() * (2.0 / 0x7FFFFFFF) - 1.0); }

}  // namespace base
