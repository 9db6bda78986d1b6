// What the studio makes of a drawing and its moves, as the game then plays it.
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/skeletons/skeleton.h"
#include "skeleton_fixture.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

class Studio : public testing::Test {
 protected:
    void SetUp() override {
        std::string pattern = testing::TempDir() + "studio-XXXXXX";
        folder = mkdtemp(pattern.data());
        fs::create_directories(folder / "content/spine");
        std::ofstream(folder / "content/spine/doll.svg") << R"svg(<svg viewBox="0 0 99 99"><g id="upper">
            <g id="lower" transform="translate(30 0) rotate(10)"><g id="box" transform="translate(40 0)">
            <rect width="9" height="9"/></g></g></g></svg>)svg";
    }
    void TearDown() override { fs::remove_all(folder); }

    // Returns what the studio says.
    std::string make(const std::string& moves) {
        std::ofstream(folder / "content/spine/doll.moves") << moves;
        const std::string command = "cd " + folder.string() + " && '" BUILD_DIR "/bin/studio' content made >said 2>&1";
        succeeded = std::system(command.c_str()) == 0;
        return textOf("said");
    }

    std::string textOf(const char* file) const {
        std::ifstream in(folder / file);
        return {std::istreambuf_iterator<char>(in), {}};
    }

    fs::path folder;
    bool succeeded = false;
};

constexpr const char* kSwing = "swing 30\n 0\n 30 upper 90 0,-20; lower =0\n cue 15 onAttack 3\n";

TEST_F(Studio, PosesEndWhereTheyAreWrittenWhateverWasPlayedBefore) {
    make(std::string(kSwing) + R"(
        rest 6
        reach 6
          0 box @-19.39,-6.95
        turned 6
          0 root <>; lower =0
        half = swing cut 0..15 speed 2 as onThrow
        undone = swing back)");
    const auto def = readSkeleton(textOf("made/spine/doll.json"));
    ASSERT_TRUE(def);
    struct Case {
        const char* animation;
        float seconds;
        Vec2 hand;
    };
    const Case cases[] = {
        {"swing", 1, {40, -10}},   {"rest", 0.2, {69.4, -6.9}},   {"reach", 0.2, {50, 0}},
        {"turned", 0.2, {-70, 0}}, {"half", 0.25, {61.1, -14.7}}, {"undone", 1, {69.4, -6.9}},
    };
    for (const Case& each : cases) {
        Skeleton doll(*def);
        def->findAnimation("swing")->apply(doll, 0, 0.9f, false, nullptr);
        const Animation* animation = def->findAnimation(each.animation);
        animation->apply(doll, 0, animation->duration, false, nullptr);
        doll.updateWorldTransform();
        EXPECT_NEAR(animation->duration, each.seconds, 0.001) << each.animation;
        EXPECT_NEAR(doll.findBone("box")->worldX, each.hand.x, 0.1) << each.animation;
        EXPECT_NEAR(doll.findBone("box")->worldY, each.hand.y, 0.1) << each.animation;
    }

    Skeleton doll(*def);
    Fired cues;
    def->findAnimation("half")->apply(doll, 0.24f, 0.26f, false, &cues);
    ASSERT_EQ(cues.size(), 1u);
    EXPECT_EQ(cues[0].name, "onThrow");
    EXPECT_EQ(cues[0].i, 3);
}

TEST_F(Studio, NamesWhatIsMistyped) {
    const std::pair<const char*, const char*> cases[] = {
        {"a 9\n 0 uper 10", "doll.moves: 0 uper 10: the figure has no part uper"},
        {"a 9\n 0 box :open", "box has no picture open"},
        {"a 9\n 0 crouch", "there is no pose crouch"},
        {"a 9\n cue 10 onAttack", "lies outside its animation"},
        {"a = b", "there is no animation b"},
        {"like nobody", "there is no nobody.moves"},
    };
    for (const auto& [moves, fault] : cases) {
        EXPECT_THAT(make(moves), HasSubstr(fault));
        EXPECT_FALSE(succeeded) << moves;
    }
    make("optional tail\na 9\n 0 tail 10");
    EXPECT_TRUE(succeeded);
}

TEST_F(Studio, MakesOnlyWhatHasChanged) {
    make(kSwing);
    EXPECT_EQ(make(std::string(kSwing) + "# a remark"), "");
    EXPECT_EQ(make(std::string(kSwing) + "rest 6"), "1 files made\n");
}

}  // namespace
}  // namespace engine
