// The smallest stage, played without a screen.
#include <gmock/gmock.h>

#include "headless_director/HeadlessWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct SampleStage : testing::Test {
    HeadlessWorld headless{{SOURCE_DIR "/tests/sample"}, 7};
    base::Listeners listeners;
    std::vector<std::string> story;
    int shots = 0;

    SampleStage() {
        for (const char* name : {"SectionOnEnter", "MonsterCreated", "MonsterDie", "SectionFinished",
                                 "MileStoneFinished", "InstanceFinished"})
            listeners.add(name, [this, name](base::Event&) { story.push_back(name); }, -1);  // before the rules
        listeners.add("MakeBullet", [this](base::Event&) { ++shots; });
    }
};

TEST_F(SampleStage, IsWonByFiring) {
    ASSERT_TRUE(headless.recruit({}));
    ASSERT_TRUE(headless.start(1));
    headless.director->getInstance()->onStartShot();

    EXPECT_TRUE(headless.play(20));
    EXPECT_EQ(headless.director->getInstance()->getState(), INSTANCE_WON);
    EXPECT_THAT(story,
                ElementsAre("SectionOnEnter", "MonsterCreated", "MonsterCreated", "MonsterCreated", "MonsterDie",
                            "MonsterDie", "MonsterDie", "SectionFinished", "MileStoneFinished", "InstanceFinished"));
    EXPECT_GE(shots, 15);
    EXPECT_LE(shots, 24);
}

TEST_F(SampleStage, TellsTheSameStoryForTheSameSeed) {
    const auto play = [this] {
        headless.seed(7);
        story.clear();
        EXPECT_TRUE(headless.recruit({}));
        EXPECT_TRUE(headless.start(1));
        headless.fightAlone();
        EXPECT_TRUE(headless.play(60));
        return std::pair(headless.director->getInstance()->getPassTime(), shots);
    };
    const auto [time, first] = play();
    const auto [again, both] = play();
    EXPECT_EQ(time, again);
    EXPECT_EQ(both, 2 * first);
}

}  // namespace
