// Chat, whispers, the blacklist and comments on stages.
#include "InTown.h"
#include "guild/guild.h"

namespace server {
namespace {

// Sends chat, blacklist and stage comment requests as one player or another, and checks the
// replies and what is stored afterwards. Listening changes state: a line once heard isn't
// delivered again until request 202, so the order of the calls matters. Replies sort the lines by
// channel under string keys, which match the number a speaker gives as type: 1 for the world, 2
// for the guild, 3 for a whisper. The table hands good requests to the Spoilt suite, some with a
// step that must run before them.
constexpr int speak = 7001, listen = 7002, block = 7003, unblock = 7004;
constexpr int leaveComment = 301, readComments = 2027;
constexpr const char* rested = R"({"type": 1, "content": "See you at the lamp post"})";
constexpr const char* whispered = R"({"type": 3, "destAccountId": "$other", "content": "Are you there?"})";

void blockOther(InTown& town) { EXPECT_EQ(town.refusal(block, R"({"destAccountId": "$other"})"), 0); }
void winStage(InTown& town) { EXPECT_EQ(town.win(103), 0); }

// A comment is refused until its stage is won, and unblocking needs a name on the blacklist, so
// these two bring a step to run first.
INSTANTIATE_TEST_SUITE_P(
    Chat, Spoilt,
    testing::Values(Good{speak, rested}, Good{speak, whispered}, Good{block, R"({"destAccountId": "$other"})"},
                    Good{.op = unblock, .keys = R"({"destAccountId": "$other"})", .before = blockOther},
                    Good{.op = leaveComment, .keys = R"({"words": "Boom!", "color": 5})", .before = winStage},
                    Good{readComments, R"({"stageId": 10310})", {"stageId"}}));

// Keeps the order of the reply. The channel must be present, since nlohmann's json can't add a
// missing key to a const object; an empty channel gives an empty vector.
std::vector<std::string> textsIn(const Json& reply, const char* channel) {
    std::vector<std::string> texts;
    for (const Json& line : reply["messages"][channel]) texts.push_back(line["content"]);
    return texts;
}

TEST_F(InTown, aWhisperIsForTheTwoOfThemAndIsHeardOnce) {
    ask(speak, whispered);
    // The speaker gets her own line back as well; the count of two in the next test relies on it.
    EXPECT_THAT(textsIn(ask(listen), "3"), testing::ElementsAre("Are you there?"));
    const Json heard = askAs(other, listen);
    EXPECT_THAT(textsIn(heard, "3"), testing::ElementsAre("Are you there?"));
    EXPECT_EQ(heard["messages"]["3"][0]["sender"]["name"], "Mara");
    std::string third;
    town->transact([&](Store&) { third = town->addPlayer("Pearl"); });
    EXPECT_THAT(textsIn(askAs(third, listen), "3"), testing::IsEmpty());

    const std::string before = stored();
    // With nothing new to hear, listening must not write either: the store is compared before and
    // after.
    EXPECT_THAT(textsIn(ask(listen), "3"), testing::IsEmpty());
    EXPECT_EQ(stored(), before);
    ask(202);  // a game that begins has forgotten all
    EXPECT_THAT(textsIn(ask(listen), "3"), testing::SizeIs(1));
}

TEST_F(InTown, theMadeUpPeopleGossipAndAnswer) {
    EXPECT_THAT(textsIn(ask(listen), "1"), testing::SizeIs(5));
    passHours(0.1);
    // Six minutes later there are three lines, fewer than the first five, so the earlier gossip
    // isn't simply sent again.
    EXPECT_THAT(textsIn(ask(listen), "1"), testing::SizeIs(3));
    std::string townsperson;
    act([&](Turn& turn) { townsperson = turn.townsfolk().front(); });
    ask(speak, Json{{"type", 3}, {"destAccountId", townsperson}, {"content", "Hello!"}}.dump());
    // Her own "Hello!" and the answer to it.
    EXPECT_THAT(textsIn(ask(listen), "3"), testing::SizeIs(2));
}

TEST_F(InTown, whoIsBlockedIsNotKept) {
    blockOther(*this);
    EXPECT_EQ(refusal(block, R"({"destAccountId": "$other"})"), Refused::noSuchThing);
    // The blocked player is told of success, so the reply doesn't give away that the line was
    // dropped.
    EXPECT_EQ(askAs(other, speak, whispered)["err"], 0);
    EXPECT_THAT(textsIn(ask(listen), "3"), testing::IsEmpty());
    EXPECT_EQ(ask(202)["data"]["blacklist"][0]["name"], "Corin");
}

TEST_F(InTown, theGuildsLinesAreForItsMembersFromTheDayTheyCome) {
    constexpr const char* said = R"({"type": 2, "content": "Raid at eight"})";
    EXPECT_EQ(refusal(speak, said), Refused::inNoGuild);
    std::string guild;
    act([&](Turn& turn) {
        guild = makeGuild(turn, "Dry Socks", 1).gId;
        join(turn.me, turn.doc<Guild>(guild), Role::leader);
    });
    EXPECT_EQ(refusal(speak, said), 0);
    // The other player is in no guild yet, and the channel is there but empty.
    EXPECT_THAT(textsIn(askAs(other, listen), "2"), testing::IsEmpty());
    town->act(other, [&](Turn& turn) { join(turn.me, turn.doc<Guild>(guild)); });
    // The line spoken before the joining stays hidden; only the one said afterwards arrives.
    EXPECT_THAT(textsIn(askAs(other, listen), "2"), testing::IsEmpty());
    EXPECT_EQ(refusal(speak, said), 0);
    const Json heard = askAs(other, listen);
    EXPECT_THAT(textsIn(heard, "2"), testing::ElementsAre("Raid at eight"));
    EXPECT_EQ(heard["messages"]["2"][0]["sender"]["guildAuthority"], 1);
}

TEST_F(InTown, talkingToTheWorldTakesABreathAndThenGems) {
    const int64_t gems = money("superMoney");
    // Each round speaks once, is refused at once, and lets 36 seconds go by. Ten rounds use up the
    // free lines, so the eleventh, after the loop, costs gems.
    for (int line = 0; line < 10; ++line) {
        EXPECT_EQ(refusal(speak, rested), 0);
        EXPECT_EQ(refusal(speak, rested), Refused::notNow);
        passHours(0.01);
    }
    EXPECT_EQ(money("superMoney"), gems);
    // Ten, not twenty: the refused attempts aren't counted.
    EXPECT_EQ(ask(listen)["messages"]["sysCount"], 10);
    EXPECT_EQ(refusal(speak, rested), 0);
    EXPECT_LT(money("superMoney"), gems);
}

TEST_F(InTown, aWonStageTakesOneComment) {
    constexpr const char* comment = R"({"words": "Boom!", "color": 5})";
    constexpr const char* page = R"({"stageId": 10310})";
    EXPECT_EQ(refusal(leaveComment, comment), Refused::notNow);
    // The page may hold comments already, so the test counts from here instead of from zero.
    const size_t before = ask(readComments, page)["barrage"]["word"].size();
    winStage(*this);
    // The request names no stage; the win before it is what puts the comment on the page asked
    // for.
    EXPECT_EQ(refusal(leaveComment, comment), 0);
    EXPECT_EQ(refusal(leaveComment, comment), Refused::notNow);
    const Json words = askAs(other, readComments, page)["barrage"]["word"];
    EXPECT_EQ(words.size(), before + 1);
    EXPECT_EQ(words.back(), Json({{"color", 5}, {"word", "Boom!"}}));
}

}  // namespace
}  // namespace server
