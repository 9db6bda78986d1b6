// The sample game's three chapters, played by the command as a designer would.
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdio>
#include <string>

using testing::HasSubstr;

namespace {

std::string battle(const std::string& arguments) {
    const std::string command =
        "'" BUILD_DIR "/bin/battle' --data '" SOURCE_DIR "/content' " + arguments + " 2>/dev/null";
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int c; (c = std::fgetc(pipe)) != EOF;) output += char(c);
    pclose(pipe);
    return output;
}

TEST(Chapters, HaveABossWithTwoPhases) {
    EXPECT_THAT(battle("--stage 8 --level 14 --partners 1,2"), HasSubstr("Old Barnacle begins its next phase"));
}

TEST(Chapters, HaveBossesThatCallForHelp) {
    for (const auto& [stage, helpers] :
         {std::pair{"108 --level 14", "wave: 3 Barnacle pup"}, {"1208 --level 34", "wave: 3 Drifter"}}) {
        const std::string told = battle(std::string("--partners 3,4 --stage ") + stage);
        EXPECT_THAT(told.substr(std::min(told.size(), told.find("section 2 is clear"))), HasSubstr(helpers));
    }
}

TEST(Chapters, HaveNoRunThatGetsStuck) {
    for (const char* stage : {"101", "206", "951"})
        EXPECT_THAT(battle(std::string("--level 12 --star 1 --runs 5 --stage ") + stage), HasSubstr(" 0 stuck"))
            << stage;
    EXPECT_THAT(battle("--stage 104 --seed 329 --level 14"),
                HasSubstr("\nwon after"));  // a monster waits behind an obstacle
}

TEST(Chapters, RepeatForTheSameSeed) {
    const std::string run = "--stage 102 --seed 5 --partners 1,2 --log";
    const std::string first = battle(run);
    EXPECT_THAT(first, HasSubstr("InstanceFinished"));
    EXPECT_EQ(first, battle(run));
}

TEST(Chapters, PlayASeedAmongManyAsTheyPlayItAlone) {
    const auto secondsOf = [](const char* seed) {
        const std::string told = battle(std::string("--stage 102 --level 12 --seed ") + seed);
        return std::stod(told.substr(told.find("won after ") + 10));
    };
    const auto [shorter, longer] = std::minmax({secondsOf("1"), secondsOf("2")});
    char spread[64];
    std::snprintf(spread, sizeof spread, "won after %.1f to %.1f s", shorter, longer);
    EXPECT_THAT(battle("--stage 102 --level 12 --runs 2"), HasSubstr(spread));
}

}  // namespace
