// Dailies, competitions and adventures.
#include "activities/activities.h"

#include "InTown.h"
#include "frame/dice.h"

namespace server {
namespace {

constexpr int startStage = 204, endStage = 210, claimPoints = 213, board = 2001, standing = 2002, contests = 310;
constexpr int monsterFight = 230, bossFight = 231, openRun = 232, giveUp = 233, endRun = 234, runInfo = 224,
              openings = 306, statistics = 302;

// On Wednesdays the guard runs from Old Barnacle and collects lanterns.
constexpr const char* cashOffice = R"({"stageId": 941, "actId": 24})";
constexpr const char* escape = R"({"stageId": 904, "actId": 5})";
constexpr const char* escapeWon =
    R"({"stageId": 904, "isWin": true, "star": 3, "partnerId": ["$partner"], "actId": 5, "score": 90000})";
constexpr const char* firstPrize = R"({"actId": 5, "rewardId": 86})";
constexpr const char* canal = R"({"adventureId": 1, "difficultyId": 1})";
constexpr const char* onTheCanal = R"({"adventureId": 1})";

void winEscape(InTown& town) { town.ask(startStage, escape), town.ask(endStage, escapeWon); }
void setOut(InTown& town) { town.ask(openRun, canal); }

Json anyStage(InTown& town) { return {{"stageId", town.ask(runInfo)["list"][0]["monsterStageList"][0]["stageId"]}}; }
void fightAStage(InTown& town) { town.ask(monsterFight, with(Json::parse(onTheCanal), anyStage(town)).dump()); }
void setOutAndFight(InTown& town) { setOut(town), fightAStage(town); }
void clearTheWay(InTown& town) {
    setOut(town);
    const Json stages = town.ask(runInfo)["list"][0]["monsterStageList"];
    for (const Json& stage : stages) {
        town.ask(monsterFight, Json{{"adventureId", 1}, {"stageId", stage["stageId"]}}.dump());
        town.ask(endRun, onTheCanal);
    }
}

INSTANTIATE_TEST_SUITE_P(Activities, Spoilt,
                         testing::Values(Good{startStage, cashOffice}, Good{claimPoints, firstPrize, {}, winEscape},
                                         Good{board, R"({"actId": 5, "min": 1, "max": 10})"},
                                         Good{standing, R"({"actId": 5})"}, Good{openRun, canal},
                                         Good{monsterFight, onTheCanal, {}, setOut, anyStage},
                                         Good{bossFight, onTheCanal, {}, clearTheWay}, Good{openings, R"({"type": 1})"},
                                         Good{giveUp, onTheCanal, {}, setOut},
                                         Good{endRun, onTheCanal, {}, setOutAndFight}));

TEST_F(InTown, activitiesArePlayedOnTheirDay) {
    const auto won = [](int stage) {
        return Json{{"stageId", stage}, {"isWin", true}, {"star", 3}, {"partnerId", {}}};
    };
    const struct {
        const char* what;
        int op;
        std::string keys;
        int error = 0;
        double hoursBefore = 0;
    } steps[] = {
        {"the cash office opens", startStage, cashOffice},
        {"and is won", endStage, won(941).dump()},
        {"a win is told once", endStage, won(941).dump(), Refused::stageClosed},
        {"and no patrol repeats it", 255, R"({"stageId": 941, "type": 1, "isCost": true})", Refused::stageClosed},
        {"again", startStage, cashOffice},
        {"a lost battle", endStage, R"({"stageId": 941, "isWin": false, "star": 0})"},
        {"doesn't count", startStage, cashOffice},
        {"so this is the second", endStage, won(941).dump()},
        {"and last", startStage, cashOffice, Refused::enoughForToday},
        {"Thursday's isn't open yet", startStage, R"({"stageId": 941, "actId": 25})", activityIsOver},
        {"its stages are no way around that", startStage, R"({"stageId": 941})", Refused::stageClosed},
        {"no prize before its points", claimPoints, firstPrize, Refused::notNow},
        {"a competition", startStage, escape},
        {"is won", endStage, escapeWon},
        {"a prize", claimPoints, firstPrize},
        {"is paid once", claimPoints, firstPrize, Refused::notNow},
        {"before midnight", startStage, escape, 0, 12},
        {"and the reset hour", endStage, escapeWon, 0, 9},
        {"it has ended", startStage, escape, activityIsOver},
        {"with all its prizes", claimPoints, firstPrize, activityIsOver},
        {"Thursday's office", startStage, R"({"stageId": 941, "actId": 25})"},
    };
    const auto stagesWon = [this] { return ask(statistics)["info"][2]["historyAccount"]; };
    const Json onTheMap = stagesWon();
    for (const auto& step : steps) {
        passHours(step.hoursBefore);
        EXPECT_EQ(refusal(step.op, step.keys), step.error) << step.what;
    }
    EXPECT_EQ(stagesWon(), onTheMap) << "none of these is a stage";
}

// What was begun in time counts until the judges have.
TEST_F(InTown, aCompetitionsLastFightMayOutlastIt) {
    ask(startStage, escape), askAs(other, startStage, escape);
    passHours(24);
    EXPECT_GT(ask(endStage, escapeWon)["score"], 0);
    EXPECT_THAT(ask(245)["mails"].back()["title"], testing::HasSubstr("place"));
    EXPECT_EQ(askAs(other, endStage, escapeWon)["score"], 0);
}

TEST_F(InTown, aCompetitionIsSettledWhenItEnds) {
    constexpr int getMail = 245;
    winEscape(*this);
    const Json reached = ask(standing, R"({"actId": 5})");
    EXPECT_GE(reached["score"], 150);
    EXPECT_LT(reached["score"], 500) << "whatever the game may say";
    const int rank = reached["ranking"];
    const Json row = ask(board, Json{{"actId", 5}, {"min", rank}, {"max", rank}}.dump())["data"][0];
    EXPECT_EQ(row["name"], "Mara");
    EXPECT_EQ(row["score"], reached["score"]);
    EXPECT_EQ(ask(board, R"({"actId": 5, "min": 900, "max": 909})")["data"], Json::array());

    const size_t letters = ask(getMail)["mails"].size();
    EXPECT_EQ(askAs(other, getMail)["mails"].size(), letters);
    passHours(24);
    const Json mails = ask(getMail)["mails"];
    ASSERT_EQ(mails.size(), letters + 1);
    EXPECT_EQ(mails.back()["title"], "Run!: place " + std::to_string(rank));
    EXPECT_FALSE(mails.back()["finance"].empty());
    EXPECT_THAT(mails.back()["items"].dump(), testing::HasSubstr("5002")) << "nobody has claimed what 150 points bring";
    EXPECT_EQ(askAs(other, getMail)["mails"].size(), letters) << "who didn't play has won nothing";
    EXPECT_EQ(ask(getMail)["mails"].size(), letters + 1);
    EXPECT_EQ(ask(contests)["list"].size(), 2u);
}

TEST_F(InTown, whatPointsHaveEarnedComesAlsoToAPlaceThatWinsNothing) {
    auto& placePrizes = qd::getTemplate<qd::ActivityTemplate>(5)->boardList;
    const auto kept = std::exchange(placePrizes, {});
    winEscape(*this);
    passHours(24);
    EXPECT_THAT(ask(245)["mails"].back()["items"].dump(), testing::HasSubstr("5002"));
    placePrizes = kept;
}

// Pauses don't cost the points for being quick.
TEST_F(InTown, aQuickFightBringsMorePoints) {
    const struct {
        int seconds;     // from its start to its end
        Json fightTime;  // ms, if the game tells them
        int points;
    } fights[] = {{75, {}, 150}, {80, {}, 100}, {600, 74900, 150}, {600, 75100, 100}, {80, 900'000, 100}};
    for (const auto& [seconds, fightTime, points] : fights) {
        passHours(1);  // until there is vigour again
        ask(startStage, escape);
        passHours(seconds / 3600.0);
        Json won = {{"stageId", 904}, {"actId", 5}, {"isWin", true}, {"star", 3}, {"partnerId", Json::array()}};
        if (!fightTime.is_null()) won["fightTime"] = fightTime;
        EXPECT_EQ(ask(endStage, won.dump())["score"], points) << seconds << " " << fightTime;
    }
}

TEST_F(InTown, TheDaysPartnerBringsAFifthMorePoints) {
    const int favoured = ask(standing, R"({"actId": 5})")["partnerId"], anybody = 1;
    for (const auto& [partner, points] : {std::pair(anybody, 100), {favoured, 120}}) {
        Json won = {{"stageId", 904}, {"actId", 5}, {"isWin", true}, {"star", 3}};
        act([&](Turn& turn) { won["partnerId"] = {turn.me.partnerOfKind(partner)->gId}; });
        ask(startStage, escape);
        passHours(0.03);
        const int64_t gold = money("gold");
        EXPECT_EQ(ask(endStage, won.dump())["score"], points);
        EXPECT_EQ(money("gold"), gold + 5 * points);
    }
}

TEST_F(InTown, AnAdventureWaitsForTheLevelOfItsDifficulty) {
    for (const int level : {17, 18}) {
        act([level](Turn& turn) { turn.me.account.level = level; });
        EXPECT_EQ(refusal(openRun, R"({"adventureId": 1, "difficultyId": 2})"), level == 18 ? 0 : Refused::levelTooLow);
    }
}

TEST_F(InTown, anAdventureGoesOnWhenItsDifficultyIsGone) {
    setOut(*this);
    town->transact([this](Store& store) {
        std::string run = store.read("adventures", me);
        const std::string known = R"("difficulty":1)";
        run.replace(run.find(known), known.size(), R"("difficulty":99)");
        store.write("adventures", me, run);
    });
    EXPECT_EQ(ask(runInfo)["list"][0]["difficultyId"], 1);
    fightAStage(*this);
    EXPECT_EQ(refusal(endRun, onTheCanal), 0);
}

TEST_F(InTown, anAdventureLeadsToItsBoss) {
    constexpr int guestsBox = 6001, pearl = 1012;
    const int boxes = count(guestsBox), pearls = count(pearl);
    loadDice(true);  // somebody waits at each stage
    setOut(*this);
    EXPECT_EQ(refusal(openRun, canal), Refused::notNow) << "one at a time";
    EXPECT_EQ(refusal(bossFight, onTheCanal), Refused::notNow);
    const Json stages = ask(runInfo)["list"][0]["monsterStageList"];
    ASSERT_EQ(stages.size(), 3u);
    for (const Json& stage : stages) {
        const std::string keys = Json{{"adventureId", 1}, {"stageId", stage["stageId"]}}.dump();
        EXPECT_EQ(refusal(monsterFight, keys), 0);
        EXPECT_EQ(ask(endRun, onTheCanal)["exp"], 60);
        EXPECT_EQ(refusal(endRun, onTheCanal), Refused::stageClosed) << "a win is told once";
        EXPECT_EQ(refusal(monsterFight, keys), Refused::notNow) << "it is cleared";
    }
    const int64_t gold = money("gold");
    EXPECT_EQ(refusal(bossFight, onTheCanal), 0);
    EXPECT_EQ(ask(endRun, onTheCanal)["exp"], 200);
    loadDice(false);
    EXPECT_EQ(money("gold"), gold + 1200);
    EXPECT_EQ(std::pair(count(guestsBox), count(pearl)), std::pair(boxes + 3, pearls + 2));
    EXPECT_EQ(ask(runInfo)["list"], Json::array());

    for (int left = 2; left > 0; --left) setOut(*this), ask(giveUp, onTheCanal);
    EXPECT_EQ(refusal(openRun, canal), Refused::enoughForToday);
    passHours(24);
    EXPECT_EQ(refusal(openRun, canal), 0);
}

}  // namespace
}  // namespace server
