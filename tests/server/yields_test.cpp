// What a deed brings, and what the next one like it does.
#include "Classes/Template/FunctionOpenTemplate.h"
#include "InTown.h"
#include "frame/dice.h"

namespace server {
namespace {

TEST_F(InTown, WhatADeedBringsDependsOnHowOftenItIsDone) {
    const auto asking = [this](int op, const char* keys) { return [=, this] { EXPECT_EQ(refusal(op, keys), 0); }; };
    const auto winning = [this](int stage) {
        return [=, this] {
            act([](Turn& turn) { turn.me.earn("energy", 9); });
            EXPECT_EQ(win(stage), 0);
        };
    };
    const auto purse = [this](const char* currency) { return [=, this] { return money(currency); }; };
    const auto bag = [this](uint32_t item) { return [=, this] { return count(item); }; };
    const auto beatingBarnacle = [this](const char* inTime) {
        return [=, this] {
            act([](Turn& turn) { turn.me.earn("energy", 20); });
            ask(204, R"({"stageId": 1108})");
            const Json won = {{"stageId", 1108}, {"isWin", true}, {"star", 3}, {"limit", Json::parse(inTime)}};
            EXPECT_EQ(refusal(210, won.dump()), 0);
        };
    };
    const auto meetingAThief = [this](const char* caught) {
        return [=, this] {
            EXPECT_FALSE(ask(204, R"({"stageId": 102})")["monsterList"].empty());
            const Json won = {{"stageId", 102}, {"isWin", true}, {"star", 3}, {"monsterList", Json::parse(caught)}};
            EXPECT_EQ(refusal(210, won.dump()), 0);
        };
    };
    const auto openingTheTowersFirstChest = [this] {
        passHours(24);
        ask(259, R"({"avatarId": "$hero", "hp": 10000})");
        ask(260, R"({"avatarId": "$hero", "hp": 9000, "reviveCount": 0, "isWin": true})");
        EXPECT_EQ(refusal(262), 0);
    };
    constexpr int button = 1011, spring = 2002, oil = 2004, glass = 2008, purseOfGold = 5017, fishersBox = 6001;
    const std::vector<int64_t> rareOnes = {1, 0, 0, 0, 0, 0, 0, 0, 0, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3, 0};
    const struct {
        const char* deed;
        std::function<void()> act;
        std::function<int64_t()> owned;
        std::vector<int64_t> gains;  // of the first time, the second …
    } deeds[] = {
        {"an hour passes", [this] { passHours(1); }, purse("energy"), {12, 12, 12}},
        {"a day passes", [this] { passHours(24); }, purse("energy"), {121, 0}},
        {"buying gold, which luck doubles for a patron",
         asking(240, R"({"type": 1})"),
         purse("gold"),
         {2 * 7000, 2 * 7280, 2 * 7560}},
        {"winning a new stage", winning(201), bag(oil), {13, 0, 0}},
        {"winning an old one, three times won", winning(101), bag(glass), {0, 0, 0, 0, 0, 0, 1, 0}},
        {"a turn of the lottery", asking(305, R"({"tmplId": 1, "isTen": false})"), bag(button), rareOnes},
        {"beating Old Barnacle in time", beatingBarnacle("[2]"), bag(fishersBox), {1, 1}},
        {"beating him too late", beatingBarnacle("[]"), bag(fishersBox), {0}},
        {"catching a thief", meetingAThief("[0]"), bag(purseOfGold), {1, 1}},
        {"letting him go", meetingAThief("[]"), bag(purseOfGold), {0}},
        {"a midnight stage, which pays double", winning(1103), purse("gold"), {2 * 812}},
        {"opening the tower's first chest", openingTheTowersFirstChest, bag(spring), {16, 8, 8}},
    };
    act([](Turn& turn) {
        turn.me.pay("energy", 80);
        turn.me.stage(1106).totalTimes = 1;
    });
    loadDice(true);
    for (const auto& [deed, act, owned, gains] : deeds) {
        std::vector<int64_t> gained;
        while (gained.size() < gains.size()) {
            const int64_t before = owned();
            act();
            gained.push_back(owned() - before);
        }
        EXPECT_EQ(gained, gains) << deed;
    }
    loadDice(false);
}

// Each chip is a sixth of the chance.
TEST_F(InTown, SixMeltedChipsAlwaysBringANewOne) {
    constexpr uint32_t badge = 3006;
    seedDice(1);
    const auto chipsFrom = [&](int melted) {
        Json chips;
        act([&](Turn& turn) {
            for (const Json& chip : turn.me.giveItems({{badge, melted}})) chips.push_back(chip["gId"]);
        });
        return ask(319, Json{{"chipList", chips}}.dump())["newChipList"][0]["item"].size();
    };
    size_t ofSix = 0, ofOne = 0;
    for (int time = 0; time < 30; ++time) ofSix += chipsFrom(6), ofOne += chipsFrom(1);
    EXPECT_EQ(ofSix, 30u);
    EXPECT_THAT(ofOne, testing::AllOf(testing::Gt(0u), testing::Lt(15u)));
}

TEST_F(InTown, AFeatureWaitsForItsLevelAndItsStage) {
    auto& lottery = *qd::getTemplate<qd::FunctionOpenTemplate>(30);
    const auto kept = lottery;
    const auto isOpen = [this] { return refusal(305, R"({"tmplId": 1, "isTen": false})") == 0; };
    lottery.accountLevel = 33;
    EXPECT_FALSE(isOpen());
    lottery.accountLevel = 32;
    EXPECT_TRUE(isOpen());
    lottery.stageId = 201;
    EXPECT_FALSE(isOpen());
    win(201);
    EXPECT_TRUE(isOpen());
    lottery = kept;
}

}  // namespace
}  // namespace server
