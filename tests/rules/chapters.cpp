// The sample game's three chapters, played by the command as a designer would.
#include <gmock/gmock.h>

#include <cstdio>
#include <string>

using testing::HasSubstr;
using testing::StartsWith;

namespace {

std::string battle(const std::string& arguments) {
    const std::string command = BUILD_DIR "/bin/battle --data " SOURCE_DIR "/content " + arguments + " 2>/dev/null";
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int c; (c = std::fgetc(pipe)) != EOF;) output += char(c);
    pclose(pipe);
    return output;
}

TEST(Chapters, AreWonByAFairAccountAndLostByAWeakOne) {
    struct Boss {
        int stage, level, star;
    };
    for (const Boss& boss : {Boss{108, 8, 2}, {208, 16, 3}, {308, 24, 4}}) {
        const std::string stage = "--stage " + std::to_string(boss.stage);
        const std::string fair =
            " --level " + std::to_string(boss.level) + " --star " + std::to_string(boss.star) + " --partners 1,2,3,4";
        EXPECT_THAT(battle(stage + fair), StartsWith("won")) << stage;
        EXPECT_THAT(battle(stage + " --level 1"), StartsWith("lost")) << stage;
    }
}

TEST(Chapters, HaveNoRunThatGetsStuck) {
    for (const char* stage : {"101", "206", "951"})
        EXPECT_THAT(battle(std::string("--level 12 --star 1 --runs 20 --stage ") + stage), HasSubstr(" 0 stuck"))
            << stage;
}

TEST(Chapters, RepeatForTheSameSeed) {
    const std::string run = "--stage 102 --seed 5 --partners 1,2 --log";
    const std::string first = battle(run);
    EXPECT_THAT(first, HasSubstr("InstanceFinished"));
    EXPECT_EQ(first, battle(run));
}

}  // namespace
