// The new day, and a clock that was wrong.
#include "InTown.h"
#include "mail/mail.h"

namespace server {
namespace {

// Uses up things that are limited in time while the clock is 40 days ahead, then turns it back and
// expects each to work at once. One table of requests serves both halves. A letter and an errand
// begun in the wrong time must come through as well.
TEST_F(InTown, whoPlayedWhileTheClockWasAheadIsNotShutOut) {
    const struct {
        const char* what;
        int op;
        std::string keys = "{}";
    } limited[] = {
        {"signing in", 275},
        {"the day's patrol passes", 257, R"({"taskLineId": 15})"},
        {"talking to all", 7001, R"({"type": 1, "content": "Is it Friday?"})"},
        {"renaming", 242, R"({"newName": "Marigold"})"},
        {"this weekday's competition", 204, R"({"stageId": 904, "actId": 5})"},
        {"the tower's first floor", 259, R"({"avatarId": "$hero"})"},
        {"and its loss", 260, R"({"avatarId": "$hero", "hp": 0, "reviveCount": 0, "isWin": false})"},
        {"an adventure", 232, R"({"adventureId": 1, "difficultyId": 1})"},
        {"giving it up", 233, R"({"adventureId": 1})"},
        {"the trader's oil", 252, R"({"traderId": 1, "goodsId": 1, "amount": 10, "index": 0})"},
    };
    constexpr double wrong = 24 * 40;
    constexpr int getMail = 245;
    const Json letters = ask(getMail)["mails"];
    passHours(wrong);
    // Four rounds are meant to run into the limits, so the replies aren't checked here.
    for (int times = 0; times < 4; ++times)
        for (const auto& [what, op, keys] : limited) ask(op, keys);
    act([](Turn& turn) { sendMail(turn.me, {.title = "From a day that hasn't been"}); });
    Json party = Json::array();
    // A copy, since the reply it comes from is gone at the end of this line.
    const Json errand = ask(320)["list"][0];
    for (const auto& [partner, unused] : errand["recommendPartnerList"].items()) party.push_back(std::stoi(partner));
    EXPECT_EQ(refusal(322, Json{{"chapterId", 1}, {"partnerList", party}}.dump()), 0);

    // Negative hours turn the clock back.
    passHours(-wrong);
    for (const auto& [what, op, keys] : limited) EXPECT_EQ(refusal(op, keys), 0) << what;
    // The older letters must have outlived the 40 days, and the one sent ahead of time is the
    // extra one.
    EXPECT_EQ(ask(getMail)["mails"].size(), letters.size() + 1) << "with their gifts";
    // By the right clock this errand would end some 40 days from now, yet it can be collected at
    // once.
    EXPECT_EQ(refusal(323, R"({"chapterId": 1})"), 0) << "the partners are back";
}

}  // namespace
}  // namespace server
