// The avatar left to itself.
#include "made_stage.h"

using namespace qd;

namespace {

struct AutoFight : MadeStage {
    AutoFight() {
        addMilestone("MoreThanParamMileStoneLogic", {{"param", 5}});
        sections[0].right = 1000;
    }

    void addSection(float left, float right, bool lock) {
        sections.push_back({.sectionId = uint16_t(sections.size() + 1), .lock = lock, .left = left, .right = right});
    }
    float xAfter(int ms) {
        ground.fightAlone();
        wait(ms);
        return ground.avatar()->getGamePosition().x;
    }
};

TEST_F(AutoFight, WalksOnTowardsTheNextWallAndWaitsBeforeIt) {
    addSection(1000, 2800, true);
    addSection(2800, 3000, true);
    ASSERT_TRUE(start());
    EXPECT_NEAR(xAfter(5000), 1000 - 900, 1);
    section(2).onUnlock();
    EXPECT_NEAR(xAfter(15000), 2800 - 900, 1);
}

TEST_F(AutoFight, FollowsAGoalThatChangesOnItsWay) {
    addSection(1000, 1500, true);
    addSection(1500, 3000, true);
    ASSERT_TRUE(start());
    EXPECT_NEAR(xAfter(5000), 1000 - 900, 1);
    section(2).onUnlock();
    EXPECT_NEAR(xAfter(15000), 1500 - 900, 1);
}

TEST_F(AutoFight, StaysWhereNoWallIsAhead) {
    addSection(1000, 3000, false);
    ASSERT_TRUE(start());
    wait(1000);  // it has walked in
    EXPECT_NEAR(xAfter(10000), 1000 - 900, 1);
}

TEST_F(AutoFight, OpensTheBoxTwoSecondsAfterTheWin) {
    hear({"OnOpenDropBox"});
    ASSERT_TRUE(start());
    xAfter(500);
    run().finish(INSTANCE_WON);
    wait(1900);
    EXPECT_TRUE(heard.empty());
    wait(2000);
    EXPECT_EQ(heard.size(), 1u);
}

}  // namespace
