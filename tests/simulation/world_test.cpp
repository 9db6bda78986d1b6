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

}  // namespace
}  // namespace qd
