#include "Arena.h"
#include "core/clock.h"

namespace qd {
namespace {

using World = Arena;

TEST_F(World, KeepsTheServerClockAtSixtyFramesASecond) {
    SetServerTime(0);
    for (int frame = 0; frame < 60 * 60; ++frame) world->update(1 / 60.f);
    EXPECT_NEAR(GetCurrentServerTime(), 60'000, 2);
}

TEST_F(World, GoesOnWhereItWasWhenTheComputerHasSlept) {
    bool isDue = false;
    world->callLater(1000, [&] { isDue = true; });
    pass(500);
    const int64_t before = GetBattleTime();
    clock.ns += 3'600'000'000'000;
    pass(10);
    EXPECT_FALSE(isDue);
    EXPECT_NEAR(GetBattleTime(), before, 20);
    pass(600);
    EXPECT_TRUE(isDue);
}

}  // namespace
}  // namespace qd
