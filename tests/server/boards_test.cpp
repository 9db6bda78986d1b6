// Rankings, and the activities that last for a time.
#include "InTown.h"
#include "shops/shops.h"

namespace server {
namespace {

constexpr int schedules = 311, collectStep = 312, ranking = 313, collectRank = 314, crossRanking = 2048,
              collectCrossRank = 326;
constexpr int climbRank = 2026, climbToday = 2028, stars = 2040, power = 2041, gold = 2042, level = 2044;
constexpr int regatta = 1, festival = 4;  // schedules of the store's first day; the regatta lasts until the next
constexpr const char* firstStep = R"({"scheduleId": 1, "actId": 2, "contentId": 1})";
constexpr const char* ofRegatta = R"({"scheduleId": 1})";

Json scheduleOf(InTown& town, int id) {
    const Json told = town.ask(schedules);
    for (const char* list : {"openList", "limitList"})
        for (const Json& schedule : told[list])
            if (schedule["scheduleId"] == id) return schedule;
    return {};
}

void winBattles(InTown& town, int count) {
    town.act([count](Turn& turn) {
        for (int i = 0; i < count; ++i) turn.did(Deed::stageWon, 1, 101);
    });
}

void comeFirst(InTown& town) {
    winBattles(town, 30);
    town.passHours(24);
}

INSTANTIATE_TEST_SUITE_P(
    Boards, Spoilt,
    testing::Values(Good{.op = collectStep, .keys = firstStep, .before = [](InTown& town) { winBattles(town, 2); }},
                    Good{ranking, ofRegatta}, Good{crossRanking, R"({"scheduleId": 4})"},
                    Good{.op = collectRank, .keys = ofRegatta, .before = comeFirst},
                    Good{.op = collectCrossRank, .keys = ofRegatta, .before = comeFirst}));

TEST_F(InTown, everyBoardRanksTheWholeTownWithoutGaps) {
    for (const int op : {climbRank, climbToday, stars, power, gold, 2043, level}) {
        const Json told = ask(op);
        const Json& rows = told[op == climbRank || op == climbToday ? "climbTowerRank" : "rank"];
        ASSERT_GT(rows.size(), 5u) << op;
        for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i]["rank"], i + 1) << op;
        EXPECT_EQ(told.contains("self"), op == stars || op == power || op == level) << op;
    }
}

TEST_F(InTown, whoGrowsPassesOthersOnTheBoard) {
    const Json before = ask(level)["self"];
    EXPECT_EQ(before["change"], 0);
    act([](Turn& turn) { turn.me.addAccountExp(1'000'000); });
    const Json after = ask(level)["self"];
    EXPECT_EQ(after["rank"], 1);
    EXPECT_EQ(after["change"], before["rank"].get<int>() - 1);
    passHours(1);
    EXPECT_EQ(ask(level)["self"]["change"], 0);
}

TEST_F(InTown, theTowersBoardsKeepTheBestScoreAndTheDays) {
    const auto score = [this](int64_t points) {
        act([points](Turn& turn) { turn.did(Deed::towerScored, points); });
        return std::pair(ask(climbRank)["self"]["maxScore"], ask(climbToday)["self"]["maxScore"]);
    };
    EXPECT_EQ(score(700), std::pair(Json(700), Json(700)));
    EXPECT_EQ(score(300), std::pair(Json(700), Json(700)));
    passHours(24);
    EXPECT_FALSE(ask(climbToday).contains("self"));
    EXPECT_EQ(score(300), std::pair(Json(700), Json(300)));
}

TEST_F(InTown, aStepIsPaidOnceItIsReachedAndOnlyOnce) {
    EXPECT_EQ(refusal(collectStep, firstStep), Refused::notNow);
    winBattles(*this, 2);
    EXPECT_EQ(scheduleOf(*this, regatta)["score"], 2);
    const int64_t before = money("gold");
    EXPECT_EQ(refusal(collectStep, firstStep), 0);
    EXPECT_EQ(refusal(collectStep, firstStep), Refused::notNow);
    EXPECT_EQ(money("gold"), before + 1000);
}

TEST_F(InTown, anActivityEndsPaysItsPlacesOnceAndGoes) {
    winBattles(*this, 50);
    EXPECT_EQ(ask(ranking, ofRegatta)["info"], Json({{"rank", 1}, {"score", 50}, {"canReceived", false}}));
    EXPECT_EQ(refusal(collectRank, ofRegatta), Refused::notNow);

    constexpr int getMail = 245;
    const size_t letters = ask(getMail)["mails"].size();
    passHours(24);
    winBattles(*this, 1);
    for (int time = 0; time < 2; ++time) EXPECT_EQ(scheduleOf(*this, regatta)["status"], 2);
    EXPECT_EQ(ask(getMail)["mails"].size(), letters + 1) << "what nobody claimed comes by letter, once";
    EXPECT_EQ(refusal(collectStep, firstStep), Refused::notNow);
    EXPECT_EQ(ask(ranking, ofRegatta)["info"], Json({{"rank", 1}, {"score", 50}, {"canReceived", true}}));
    EXPECT_EQ(refusal(collectRank, ofRegatta), 0);
    EXPECT_EQ(refusal(collectRank, ofRegatta), Refused::notNow);

    passHours(24);
    EXPECT_TRUE(scheduleOf(*this, regatta).is_null());
    EXPECT_THAT(ask(schedules)["deleteList"], testing::Contains(regatta));
    EXPECT_EQ(refusal(ranking, ofRegatta), Refused::notNow);
}

TEST_F(InTown, aPlacesPrizeThatNobodyFetchesComesByLetter) {
    constexpr int getMail = 245;
    comeFirst(*this);
    ask(schedules);
    const size_t letters = ask(getMail)["mails"].size();
    passHours(24);
    for (int time = 0; time < 2; ++time) ask(schedules);
    const Json mails = ask(getMail)["mails"];
    ASSERT_EQ(mails.size(), letters + 1);
    EXPECT_FALSE(mails.back()["items"].empty());
}

// The store's first day stands, whatever the clock says at a login; one that it was given by a clock ahead doesn't keep
// the town waiting.
TEST_F(InTown, aClockThatWasWrongEndsNoActivity) {
    const auto isRunning = [this](int schedule) { return scheduleOf(*this, schedule)["status"] == 0; };
    passHours(1);
    for (const double wrong : {24.0 * 40, 24.0 * 365 * 50}) {
        passHours(-wrong);
        town->found();  // as each login does
        EXPECT_TRUE(isRunning(regatta));
        passHours(wrong);
        town->found();
        EXPECT_TRUE(isRunning(regatta) && isRunning(festival)) << wrong;
    }
    passHours(-24 * 40);
    town->found();
    passHours(25);
    town->found();
    EXPECT_FALSE(isRunning(regatta));
    EXPECT_TRUE(isRunning(festival));
}

TEST_F(InTown, lanternsAreSoldAndHandedInWhileTheFestivalLasts) {
    const Json use = {{"targetId", me}, {"item_gId", "$5031"}, {"count", 3}};
    EXPECT_EQ(refusal(209, use.dump()), 0);
    EXPECT_EQ(count(5031), 4);
    const Json told = scheduleOf(*this, festival);
    EXPECT_EQ(told["score"], 3);
    EXPECT_GE(told["totalScore"], 3);
    const std::string fromTheMarket = R"({"goodsId": 1024, "goodsNum": 1, "shelfType": 0, "shelfId": 2})";
    EXPECT_EQ(refusal(329, fromTheMarket), 0);
    passHours(31 * 24);
    EXPECT_EQ(refusal(329, fromTheMarket), waresAreGone);
    EXPECT_EQ(refusal(209, use.dump()), Refused::notNow);
}

}  // namespace
}  // namespace server
