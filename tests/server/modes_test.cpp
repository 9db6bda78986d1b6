// Patrols, the tower, the trials and the pier.
#include "InTown.h"
#include "pier/stakes.h"

namespace server {
namespace {

constexpr int patrol = 255, startFloor = 259, endFloor = 260, openBox = 262, startAnew = 263;
constexpr int startTrial = 271, endTrial = 272, patrolTrial = 273;
constexpr int visitPier = 5008, seeResult = 5009;

constexpr const char* climber = R"({"avatarId": "$hero", "hp": 10000})";
constexpr const char* floorWon = R"({"avatarId": "$hero", "hp": 3750, "reviveCount": 1, "isWin": true})";
constexpr const char* floorLost = R"({"avatarId": "$hero", "hp": 0, "reviveCount": 0, "isWin": false})";
constexpr const char* fireTrial = R"({"stageGroupId": 1, "index": 0})";
constexpr const char* trialWon = R"({"isWin": true, "star": 3})";
constexpr const char* twoTrialPatrols = R"({"stageGroupId": 1, "index": 0, "count": 2, "isCost": true})";

void beginFloor(InTown& town) { town.ask(startFloor, climber); }
void beginTrial(InTown& town) { town.ask(startTrial, fireTrial); }
void winFloor(InTown& town) { beginFloor(town), town.ask(endFloor, floorWon); }
void fallAsPatron(InTown& town) {
    town.act([](Turn& turn) { turn.me.account.vipLevel = 8; });
    beginFloor(town), town.ask(endFloor, floorLost);
}
void winTrial(InTown& town) { beginTrial(town), town.ask(endTrial, trialWon); }

INSTANTIATE_TEST_SUITE_P(Modes, Spoilt,
                         testing::Values(Good{patrol, R"({"stageId": 101, "type": 1, "isCost": true})"},
                                         Good{startFloor, climber, {"hp"}}, Good{endFloor, floorWon, {}, beginFloor},
                                         Good{.op = openBox, .before = winFloor},
                                         Good{.op = startAnew, .before = fallAsPatron}, Good{startTrial, fireTrial},
                                         Good{endTrial, trialWon, {}, beginTrial},
                                         Good{patrolTrial, twoTrialPatrols, {}, winTrial}, Good{visitPier},
                                         Good{seeResult, R"({"matchId": 0})"}));

TEST_F(InTown, eachStepOfAModeComesInItsTurn) {
    const struct {
        const char* what;
        int op;
        const char* keys;
        int error = 0;
        double hoursBefore = 0;
    } steps[] = {
        {"no patrol with two stars", patrol, R"({"stageId": 104, "type": 1, "isCost": true})", Refused::stageClosed},
        {"no box before its floor", openBox, "{}", Refused::notNow},
        {"no end without a start", endFloor, floorWon, Refused::stageClosed},
        {"the first floor", startFloor, climber},
        {"is won", endFloor, floorWon},
        {"its box bars the stairs", startFloor, climber, Refused::notNow},
        {"and opens", openBox, "{}"},
        {"once", openBox, "{}", Refused::notNow},
        {"the second floor", startFloor, climber},
        {"is lost", endFloor, floorLost},
        {"the fallen stay down", startFloor, climber, Refused::notNow},
        {"a fresh start is for patrons", startAnew, "{}", Refused::enoughForToday},
        {"no patrol of a trial never won", patrolTrial, twoTrialPatrols, Refused::stageClosed},
        {"lightning rests on Wednesdays", startTrial, R"({"stageGroupId": 3, "index": 0})", Refused::stageClosed},
        {"a trial", startTrial, fireTrial},
        {"is won", endTrial, trialWon},
        {"two patrols take the other tries", patrolTrial, twoTrialPatrols},
        {"none is left", startTrial, fireTrial, Refused::enoughForToday},
        {"the next day has new tries", startTrial, fireTrial, 0, 24},
        {"and a new tower", startFloor, climber},
    };
    for (const auto& step : steps) {
        passHours(step.hoursBefore);
        EXPECT_EQ(refusal(step.op, step.keys), step.error) << step.what;
    }
}

TEST_F(InTown, beginningAgainDrawsNothingNew) {
    ask(232, R"({"adventureId": 1, "difficultyId": 1})");
    const Json canals = ask(224)["list"][0]["monsterStageList"];
    const auto canal = [&](int place) {
        return Json{{"adventureId", 1}, {"stageId", canals[place]["stageId"]}}.dump();
    };
    const struct {
        int begin;
        std::string battle, another;
        int end;
        const char* lost;
    } battles[] = {
        {204, R"({"stageId": 101})", R"({"stageId": 102})", 210, R"({"stageId": 101, "isWin": false, "star": 0})"},
        {startTrial, fireTrial, R"({"stageGroupId": 2, "index": 0})", endTrial, R"({"isWin": false, "star": 0})"},
        {230, canal(0), canal(1), 0, ""},  // losses aren't told
    };
    for (const auto& [begin, battle, another, end, lost] : battles) {
        Json first = ask(begin, battle);
        for (int again = 0; again < 20; ++again) {
            EXPECT_EQ(refusal(begin, another), 0) << begin;
            EXPECT_EQ(ask(begin, battle), first) << begin;
            EXPECT_TRUE(end == 0 || refusal(end, lost) == 0) << end;
        }
    }
}

TEST_F(InTown, aFreshTowerIsNotBegunAnew) {
    act([](Turn& turn) { turn.me.account.vipLevel = 8; });
    EXPECT_EQ(refusal(startAnew), Refused::hasItAlready);
    winFloor(*this);
    EXPECT_EQ(refusal(startAnew), 0);
}

TEST_F(InTown, aChestLeftInTheTowerComesByLetter) {
    constexpr int towerInfo = 261, getMail = 245;
    const size_t letters = ask(getMail)["mails"].size();
    beginFloor(*this);
    passHours(24);  // the floor is won when its day is over
    ask(endFloor, floorWon);
    for (int visit = 0; visit < 2; ++visit) {  // nobody has to open the tower for it
        const Json mails = ask(getMail)["mails"];
        ASSERT_EQ(mails.size(), letters + 1);
        EXPECT_FALSE(mails.back()["items"].empty());
        EXPECT_EQ(ask(towerInfo)["climbTower"]["isCross"], 0);
    }
}

// The first answer got lost, and "Try again" was pressed on the next morning only.
TEST_F(InTown, aFloorThatIsAskedForOnceMoreAfterTheNightCounts) {
    constexpr int towerInfo = 261, number = 1;
    const Json start = request(me, startFloor, climber);
    town->answer(me, start, number);
    passHours(24);
    ask(towerInfo);
    town->answer(me, start, number);
    EXPECT_EQ(refusal(endFloor, floorWon), 0);
}

TEST_F(InTown, aFloorIsScoredByItsOwnClock) {
    for (const auto& [told, scored] : {std::pair{31'500, 32}, {INT32_MAX, 120}}) {
        beginFloor(*this);
        passHours(1);  // in the pause page, say
        Json won = Json::parse(floorWon);
        won["fightTime"] = told;
        EXPECT_EQ(ask(endFloor, won.dump())["scoreProcess"]["time"], scored);
        ask(openBox);
    }
}

TEST_F(InTown, TheTowersBestScoreStaysUntilItIsBeaten) {
    const auto bestAfter = [this](int seconds) {
        passHours(24);
        beginFloor(*this);
        passHours(seconds / 3600.0);
        return ask(endFloor, floorWon)["climbTower"]["maxScore"].get<int>();
    };
    const int best = bestAfter(30);
    EXPECT_GT(best, 0);
    EXPECT_EQ(bestAfter(90), best);
    EXPECT_GT(bestAfter(10), best);
}

TEST_F(InTown, ThePierPaysAThousandPointsADayAtMost) {
    const auto winAllDay = [this] {
        act([](Turn& turn) {
            const Json aChest = {
                {"costTplId", 4}, {"avatarTmplId", 1}, {"partnerOneTmplId", 0}, {"partnerTwoTmplId", 0}};
            for (int match = 1; match <= 30; ++match) {
                turn.me.earn("vigour", 5);
                turn.me.earn("superMoney", 200);
                takeStake(turn, Ask(aChest));
                settleMatch(turn.me, match, true);
            }
        });
        return money("survivalScore");
    };
    EXPECT_EQ(winAllDay(), 1000);
    passHours(24);
    EXPECT_EQ(winAllDay(), 2000);
}

// Several battles may have been begun with the same energy.
TEST_F(InTown, aWinIsPaidFor) {
    const struct {
        int begin;
        const char* battle;
        int end;
        const char* won;
    } battles[] = {
        {204, R"({"stageId": 101})", 210, R"({"stageId": 101, "isWin": true, "star": 3})"},
        {startTrial, fireTrial, endTrial, trialWon},
        {230, R"({"adventureId": 1, "stageId": 0})", 234, R"({"adventureId": 1})"},
    };
    ask(232, R"({"adventureId": 1, "difficultyId": 1})");
    const Json canal = {{"stageId", ask(224)["list"][0]["monsterStageList"][0]["stageId"]}};
    for (const auto& [begin, battle, end, won] : battles) {
        act([](Turn& turn) { turn.me.earn("energy", 50); });
        const Json keys = Json::parse(battle);
        EXPECT_EQ(refusal(begin, (keys.contains("adventureId") ? with(keys, canal) : keys).dump()), 0) << begin;
        act([](Turn& turn) { turn.me.pay("energy", turn.me.money("energy")); });
        EXPECT_EQ(refusal(end, won), Refused::notEnoughEnergy) << end;
        act([](Turn& turn) { turn.me.earn("energy", 50); });
        EXPECT_EQ(refusal(end, won), 0) << end;
    }
}

}  // namespace
}  // namespace server
