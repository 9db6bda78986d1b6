#include "base/clock.h"

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <time.h>
#include <unistd.h>

#include <atomic>

namespace {

std::atomic<time_t> secondsSetOn = 0;

}  // namespace

// The computer's clock, which the tests of this room may set.
extern "C" int clock_gettime(clockid_t id, timespec* time) noexcept {
    const long result = syscall(SYS_clock_gettime, id, time);
    if (id == CLOCK_REALTIME) time->tv_sec += secondsSetOn;
    return static_cast<int>(result);
}

TEST(Clock, GoesOnWhenTheComputersIsSetBack) {
    const base::Clock clock;
    const int64_t before = clock.wallMs();
    secondsSetOn = 3600;
    EXPECT_GE(clock.wallMs(), before + 3'600'000);
    secondsSetOn = -86'400;
    const int64_t after = clock.wallMs();
    EXPECT_GE(after, before + 3'600'000);
    EXPECT_LT(after, before + 3'660'000);
    secondsSetOn = 0;
}
