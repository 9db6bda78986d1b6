// Tasks, and the pace that the story's give.
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "InTown.h"

namespace server {
namespace {

INSTANTIATE_TEST_SUITE_P(Tasks, Spoilt,
                         testing::Values(Good{256, R"({"type": 2})"}, Good{257, R"({"taskLineId": 2})"}));

struct Tasks : InTown {
    static constexpr int story = 1, keyLine = 9, threeRounds = 10, noonSoup = 11, patrol = 15, harbourCard = 16,
                         hatsOff = 21;

    void becomeNewcomer() { me = town.emplace(folder).addPlayer("Pearl"); }
    int claim(int line) { return refusal(257, Json{{"taskLineId", line}}.dump()); }
    int level() { return ask(202)["data"]["account"]["level"]; }

    // "current/status" of the line's task; empty when it shows none.
    std::string shown(int line) {
        const Json snapshot = ask(202);
        for (const Json& task : snapshot["data"]["tasks"])
            if (task["taskLineId"] == line) return task["current"].dump() + "/" + task["status"].dump();
        return "";
    }
};

TEST_F(Tasks, theStoryGivesALevelAStageWithoutWaitingAndAllThatItsStagesShow) {
    becomeNewcomer();
    int won = 0;
    for (const auto* stage = qd::getTemplate<qd::StageTemplate>(101); stage;
         stage = qd::getTemplate<qd::StageTemplate>(stage->lockStageId)) {
        SCOPED_TRACE(stage->name);
        EXPECT_EQ(claim(story), Refused::notNow);
        ASSERT_EQ(win(stage->tmplId), 0);
        EXPECT_EQ(ask(254)["1"], true);
        EXPECT_EQ(claim(story), 0);
        EXPECT_GE(level(), ++won + 1);

        Drops fallen;
        for (int i = 0; i < 60; ++i) draw(stage->finishChestTmplId, fallen);
        for (const unsigned item : stage->dropItemTable) EXPECT_TRUE(fallen.contains(item)) << item;
    }
    EXPECT_EQ(won, 24);
    EXPECT_EQ(level(), 25);
    const size_t letters = ask(245)["mails"].size();
    win(308);
    EXPECT_EQ(ask(245)["mails"].size(), letters);  // nobody thanks for it twice

    // The first of each street are open at once, and each pays as soon as it is won.
    const std::map<int, int> lineOfChapter = {{11, story}, {12, 23}, {13, 24}};
    for (const int midnight : {1303, 1203, 1206, 1103, 1306, 1308, 1106, 1208, 1108}) {
        const int line = lineOfChapter.at(midnight / 100);
        EXPECT_EQ(shown(line), "0/0");
        ASSERT_EQ(win(midnight), 0);
        EXPECT_EQ(claim(line), 0) << midnight;
    }
    EXPECT_GE(level(), 30);
    for (const int line : {story, 23, 24}) EXPECT_EQ(shown(line), "");
}

TEST_F(Tasks, aDailyOneCountsTheDaysDeedsPaysOnceAndReturns) {
    for (int day = 1; day <= 2; ++day) {
        for (int i = 0; i < 2; ++i) win(101);
        win(1103);
        EXPECT_EQ(shown(threeRounds), "2/0");
        win(102);
        EXPECT_EQ(claim(threeRounds), 0);
        EXPECT_EQ(claim(threeRounds), Refused::notNow);
        EXPECT_EQ(shown(threeRounds), "");
        EXPECT_EQ(money("bundlingMoney"), 20 * day);
        passHours(24);
    }
}

TEST_F(Tasks, eachDailyOneCountsTheDeedThatItNames) {
    const auto fight = [this](int stage, int activity) {
        EXPECT_EQ(refusal(204, Json{{"stageId", stage}, {"actId", activity}}.dump()), 0);
        const Json won = {{"stageId", stage}, {"actId", activity}, {"isWin", true}, {"star", 3}};
        EXPECT_EQ(refusal(210, with(won, {{"partnerId", Json::array()}}).dump()), 0);
    };
    const auto winFloor = [this] {
        ask(259, R"({"avatarId": "$hero", "hp": 9000})");
        ask(260, R"({"avatarId": "$hero", "hp": 9000, "reviveCount": 0, "isWin": true})");
    };
    const auto winTrial = [this] {
        ask(271, R"({"stageGroupId": 1, "index": 0})");
        ask(272, R"({"isWin": true, "star": 3})");
    };
    const auto honour = [this] {
        const Json guild = ask(2005, R"({"guildList": ["Wick Trimmers"], "guildIdList": []})")["list"][0];
        ask(2010, Json{{"guildId", guild["gId"]}}.dump());
        const Json members = ask(2008)["list"];
        const auto above = [](const Json& mate) { return mate["level"] > 32; };
        const Json mate = *std::ranges::find_if(members, above);
        EXPECT_EQ(refusal(2018, Json{{"type", 1}, {"destId", mate["accountId"]}}.dump()), 0);
    };
    const struct {
        const char* task;
        int line, times;
        std::function<void()> deed;
    } tasks[] = {
        {"Raise a skill", 12, 2, [this] { EXPECT_EQ(refusal(226, R"({"dest": "$hero", "spellId": 101})"), 0); }},
        {"Buy something", 13, 1,
         [this] { EXPECT_EQ(refusal(252, R"({"traderId": 1, "goodsId": 1, "amount": 10, "index": 0})"), 0); }},
        {"Win in the cash office", 18, 1, [&] { fight(941, 24); }},
        {"or a competition", 14, 1, [&] { fight(904, 5); }},  // the office was the first of two
        {"Win a midnight stage", 17, 2, [this] { EXPECT_EQ(win(1103), 0); }},
        {"Win a floor", 19, 1, winFloor},
        {"Win a trial", 20, 1, winTrial},
        {"Honour a mate", 21, 1, honour},
    };
    act([](Turn& turn) {
        turn.me.earn("energy", 500);
        turn.me.currentHero().level = 9;
    });
    for (const auto& [task, line, times, deed] : tasks) {
        SCOPED_TRACE(task);
        for (int i = 0; i < times; ++i) {
            EXPECT_EQ(claim(line), Refused::notNow);
            deed();
        }
        EXPECT_EQ(claim(line), 0);
    }
}

TEST_F(Tasks, eachStoryTaskWaitsForWhatItNames) {
    becomeNewcomer();
    const auto levelOfPartners = [](int level) {
        return [level](Player& me) {
            for (auto& [id, partner] : me.team().partners) partner.level = level;
        };
    };
    const struct {
        const char* task;
        int line;
        std::function<void(Player&)> almost, enough;
    } tasks[] = {
        {"Reach account level 5", 2, [](Player& me) { me.account.level = 4; },
         [](Player& me) { me.account.level = 5; }},
        {"Have 3 partners", 3, [](Player&) {}, [](Player& me) { me.addPartner(3); }},
        {"Rope market with three stars", 4, [](Player& me) { me.stage(103) = {.star = 2, .totalTimes = 9}; },
         [](Player& me) { me.stage(103).star = 3; }},
        {"A talisman of rank 2", 5, [](Player&) {}, [](Player& me) { me.currentHero().geneRank = 2; }},
        {"Three partners of level 8", 5, levelOfPartners(7), levelOfPartners(8)},
        {"A garment of rank 2", 5, [](Player& me) { me.currentHero().clothes = {{11}, {12}}; },
         [](Player& me) { me.currentHero().clothes[1].rank = 2; }},
        {"Two heroes of level 15", 5, [](Player& me) { me.currentHero().level = 20; },
         [](Player& me) { me.addHero(2).level = 15; }},
    };
    for (const auto& [task, line, almost, enough] : tasks) {
        SCOPED_TRACE(task);
        act([&](Turn& turn) { almost(turn.me); });
        EXPECT_EQ(claim(line), Refused::notNow);
        act([&](Turn& turn) { enough(turn.me); });
        EXPECT_EQ(claim(line), 0);
    }
    passHours(24);
    for (const int line : {2, 3, 4, 5}) EXPECT_EQ(claim(line), Refused::notNow) << "no day brings them back";
}

TEST_F(Tasks, dailyRewardsGoByTheHourTheVipLevelAndTheCard) {
    EXPECT_EQ(claim(noonSoup), Refused::notNow);
    passHours(3);
    EXPECT_EQ(shown(noonSoup), "1/1");
    passHours(2);
    EXPECT_EQ(claim(noonSoup), Refused::notNow);

    EXPECT_EQ(claim(patrol), 0);
    const int passes = count(5020);
    passHours(24);
    act([](Turn& turn) { turn.me.account.vipLevel += 3; });
    EXPECT_EQ(claim(patrol), 0);
    EXPECT_GT(count(5020), 2 * passes);

    EXPECT_EQ(shown(harbourCard), "");
    act([](Turn& turn) { turn.me.account.monthCards[7] = now() + secondsAnHour; });
    EXPECT_EQ(claim(harbourCard), 0);
    passHours(24);
    EXPECT_EQ(claim(harbourCard), Refused::notNow);

    becomeNewcomer();
    EXPECT_EQ(claim(patrol), Refused::notNow);
    act([](Turn& turn) { turn.me.account.vipLevel = 1; });
    EXPECT_EQ(claim(patrol), 0);
}

TEST_F(Tasks, whoStandsHighestIsNotAskedToHonourSomebodyHigher) {
    const auto rise = [this](int level) { act([level](Turn& turn) { turn.me.account.level = level; }); };
    rise(35);
    EXPECT_EQ(shown(hatsOff), "0/0");
    rise(36);
    EXPECT_EQ(shown(hatsOff), "");
    act([](Turn& turn) { turn.did(Deed::mateHonoured); });
    EXPECT_EQ(claim(hatsOff), 0);
}

TEST_F(Tasks, theHarbourmastersKeyOpensEverything) {
    becomeNewcomer();
    EXPECT_EQ(claim(keyLine), Refused::notNow);
    EXPECT_EQ(refusal(2039, R"({"cdkey": "LOOKROUND"})"), 0);
    EXPECT_EQ(claim(keyLine), 0);
    EXPECT_EQ(level(), 25);
    act([](Turn& turn) {
        for (const auto& [id, function] : *qd::TemplateManager<qd::FunctionOpenTemplate>::getInstance())
            EXPECT_TRUE(turn.me.isOpen(function->typeName)) << function->typeName;
    });
}

}  // namespace
}  // namespace server
