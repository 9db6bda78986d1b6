// Stages, money, fighters and the profile.
#include "FullDisk.h"
#include "InTown.h"

namespace server {
namespace {

void gainALevel(InTown& town) {
    town.act([](Turn& turn) { turn.me.currentHero().level = turn.me.fightingPartners().front()->level = 2; });
}

void beginFirstStage(InTown& town) { town.ask(204, R"({"stageId": 101})"); }

void useUpBattles(InTown& town) {
    town.act([](Turn& turn) { turn.me.stage(1103).todayTimes.set(3); });
}

INSTANTIATE_TEST_SUITE_P(
    Basics, Spoilt,
    testing::Values(
        Good{204, R"({"stageId": 101, "actId": 0})", {"actId"}},
        Good{210, R"({"stageId": 101, "isWin": true, "star": 3, "limit": [1]})", {"limit"}, beginFirstStage},
        Good{248, R"({"stageId": 1103})", {}, useUpBattles}, Good{240, R"({"type": 3, "buyCount": 2})", {"buyCount"}},
        Good{223,
             R"({"avatarId": "$hero", "partners": [{"partnerId": "$partner", "position": 2}], "chipGroupId": 1})",
             {"avatarId", "chipGroupId"}},
        Good{266, R"({"avatarId": "$hero", "partnerId": ["$partner"], "number": 3, "chipGroupId": -1})"},
        Good{235, R"({"avatarId": "$hero", "position": 1})", {}, gainALevel},
        Good{236, R"({"partnerId": "$partner", "position": 1})", {}, gainALevel},
        Good{242, R"({"newName": "Marigold"})"}, Good{300, R"({"isOpen": true})"}, Good{316, R"({"faceId": 1})"},
        Good{2039, R"({"cdkey": "lantern"})"},
        Good{243, R"({"tmplId": 1, "step": 2, "index": 3, "isComplete": false, "type": 0})"}));

TEST_F(InTown, whatIsNotAllowedIsRefusedAndNothingOfItKept) {
    act([](Turn& turn) {
        turn.me.pay("energy", turn.me.money("energy") - 5);
        turn.me.pay("superMoney", turn.me.money("superMoney") - 15);
        turn.me.currentHero().level = 1;
        turn.me.account.vipLevel = 0;
    });
    const std::string before = stored();
    struct Case {
        int op;
        const char* keys;
        int error;
    };
    const Case cases[] = {
        {204, R"({"stageId": 101})", Refused::notEnoughEnergy},
        {204, R"({"stageId": 202})", Refused::stageClosed},
        {204, R"({"stageId": 1203})", Refused::stageClosed},
        {210, R"({"stageId": 101, "isWin": true, "star": 3})", Refused::stageClosed},  // it was never begun
        {240, R"({"type": 3, "buyCount": 9})", Refused::notEnoughGems},                // enough for the first
        {240, R"({"type": 2, "buyCount": 1})", Refused::noSuchThing},
        {248, R"({"stageId": 1203})", Refused::stageClosed},
        {248, R"({"stageId": 1103})", Refused::enoughForToday},  // it is for patrons
        {235, R"({"avatarId": "$hero", "position": 6})", Refused::levelTooLow},
        {266, R"({"avatarId": "", "partnerId": ["$partner", "$partner"], "number": 1, "chipGroupId": 0})",
         Refused::nonsense},
        {242, R"({"newName": "corin"})", Refused::nameTaken},
        {242, R"({"newName": "Co\u2028rin"})", Refused::nameTaken},  // a letter that nobody sees
        {242, R"({"newName": "\u3164"})", Refused::noName},
        {9999, "{}", Refused::unknown},
    };
    for (const auto& [op, keys, error] : cases) EXPECT_EQ(refusal(op, keys), error) << op << keys;
    EXPECT_TRUE(stored() == before);
}

// The game adds up its collection anew only when a reply tells its power.
TEST_F(InTown, aNewPlaceCountsInTheCollection) {
    gainALevel(*this);
    EXPECT_GT(ask(235, R"({"avatarId": "$hero", "position": 1})").value("collectPower", 0), 0);
    EXPECT_GT(ask(236, R"({"partnerId": "$partner", "position": 1})").value("collectPower", 0), 0);
}

// The game asks for it between two taps, and again whenever a tap has overtaken the answer.
TEST_F(InTown, aNewPlaceIsToldHoweverOftenItsAnswerIsOvertaken) {
    gainALevel(*this);
    const Json open = request(me, 235, R"({"avatarId": "$hero", "position": 1})");
    {
        const FullDisk fullDisk;
        EXPECT_EQ(town->answer(me, open, 1)["err"], -Refused::cannotSave);
    }
    for (int64_t tap = 2; tap <= 40; ++tap) {
        EXPECT_EQ(town->answer(me, open, 1)["err"], 0) << tap;
        town->answer(me, request(me, 204, Json{{"stageId", 101 + tap % 2}}.dump()), tap);
    }
}

TEST_F(InTown, theBattlesOfADayAreCounted) {
    constexpr int eliteStage = 1103;
    act([](Turn& turn) { turn.me.earn("energy", 500); });
    const auto battlesLeft = [&] {
        int left = 0;
        while (left < 9 && win(eliteStage) == 0) ++left;
        return left;
    };
    EXPECT_EQ(refusal(248, R"({"stageId": 1103})"), Refused::hasItAlready);
    EXPECT_EQ(battlesLeft(), 3);
    const int64_t gems = money("superMoney");
    EXPECT_EQ(refusal(248, R"({"stageId": 1103})"), 0);
    EXPECT_LT(money("superMoney"), gems);
    EXPECT_EQ(battlesLeft(), 3);
    passHours(19);  // past midnight, but not the reset hour
    EXPECT_EQ(battlesLeft(), 0);
    passHours(2);
    EXPECT_EQ(battlesLeft(), 3);
    act([](Turn& turn) { turn.me.earn("superMoney", 9999); });
    EXPECT_EQ(refusal(240, R"({"type": 3, "buyCount": 7})"), Refused::enoughForToday);
    EXPECT_EQ(refusal(240, R"({"type": 3, "buyCount": 6})"), 0);
}

TEST_F(InTown, theConditionsOfTheBestWinAreRemembered) {
    constexpr int repeatable = 103, won = 1, first = 2, second = 4;
    act([](Turn& turn) {
        turn.me.earn("energy", 500);
        turn.me.stage(repeatable) = {.star = 2, .totalTimes = 1};  // from before anybody noted them
    });
    const struct {
        int star, marks, remembered;
    } wins[] = {{1, won, 0}, {2, won | first, won | first}, {2, won | second, won | first}, {3, 7, 7}, {1, won, 7}};
    for (const auto& [star, marks, remembered] : wins) {
        ask(204, Json{{"stageId", repeatable}}.dump());
        const Json end = {{"stageId", repeatable}, {"isWin", true}, {"star", star}, {"starMarks", marks}};
        EXPECT_EQ(ask(210, end.dump())["starMarks"], remembered) << star << marks;
    }
}

TEST_F(InTown, ALessonThatArrivesLateTakesNothingBack) {
    for (const int step : {3, 2})
        ask(243, Json{{"tmplId", 1}, {"step", step}, {"index", 0}, {"isComplete", false}, {"type", 0}}.dump());
    EXPECT_EQ(ask(202)["data"]["guide"][0]["step"], 3);
}

TEST_F(InTown, aRewardBringsChipsSinglyAndAFighterOnlyOnce) {
    static constexpr uint32_t chip = 3006, finch = 15006, finchsBadge = 1016;
    act([](Turn& turn) {
        const Json entries = turn.me.giveItems({{chip, 2}, {finch, 2}});
        ASSERT_EQ(entries.size(), 4u);
        EXPECT_NE(entries[0]["gId"], entries[1]["gId"]);
        EXPECT_EQ(entries[2]["data"]["gId"], turn.me.partnerOfKind(6)->gId);
        EXPECT_EQ(entries[3]["itemId"], uint32_t(finchsBadge));
        EXPECT_GT(entries[3]["stack"], 0);
        EXPECT_THROW(turn.me.pay(qd::Price{.items = {{chip, -1}}}), Refused);
        EXPECT_EQ(turn.me.pay(qd::Price{.items = {{chip, 1}}})["consumeItemsRemain"]["3006"]["items"].size(), 1u);
    });
}

}  // namespace
}  // namespace server
