// Guilds: who may do what, and that an application, a place and a name are given once.
#include "guild/guild.h"

#include "InTown.h"

namespace server {
namespace {

// Plays two accounts, and the guilds the town already has, through founding, applying, answering,
// ranks, leaving and ending. The helpers build on each other: foundOne makes a guild for `me`,
// letOtherApply adds an application, letOtherIn accepts it. The town's own guild in joinTheirs
// takes her in at once, without an answer. Ids are made at run time, so helpers fetch them from
// replies and pass them on as further keys. Roles are numbers: 1 leads, 2 is an officer, 3 a plain
// member.
constexpr int found = 2003, suggest = 2004, search = 2005, change = 2006, myInfo = 2007, members = 2008, readLog = 2009,
              applyTo = 2010, withdrawFrom = 2011, answerOne = 2012, setRole = 2013, expel = 2014, quit = 2015,
              dismiss = 2016, keep = 2017, offer = 2018, collect = 2019, applicants = 2020, writeAll = 2021;

// Somebody without a guild still gets data, but with no gId in it; the tests use this to see who
// has left.
Json guildOfAsker(InTown& town, const std::string& accountId) { return town.askAs(accountId, myInfo)["data"]; }

std::string about(const char* key, const std::string& id, const Json& more = {}) {
    return with(Json{{key, id}}, more).dump();
}

// A failed ASSERT leaves only this helper, not the test that called it, so later failures may
// follow from this one.
void foundOne(InTown& town) { ASSERT_EQ(town.refusal(found, R"({"name": "Tide Turners", "badgeId": 3})"), 0); }

// `other` has applied to the guild of `me`.
void letOtherApply(InTown& town) {
    foundOne(town);
    const std::string guild = guildOfAsker(town, town.me)["gId"];
    // Type 2 means that the application waits for an answer; type 1, as in joinTheirs, means that
    // the applicant is in.
    ASSERT_EQ(town.askAs(town.other, applyTo, about("guildId", guild))["type"], 2);
}

void letOtherIn(InTown& town) {
    letOtherApply(town);
    ASSERT_EQ(town.refusal(answerOne, R"({"accountId": "$other", "agree": true})"), 0);
}

// Any guild will do, so the first suggestion is taken.
Json anyGuild(InTown& town) { return {{"guildId", town.ask(suggest)["list"][0]["gId"]}}; }

// Joins the one of the town's guilds whose leader stands above everybody.
void joinTheirs(InTown& town) {
    const Json theirs = town.ask(search, R"({"guildList": ["Wick Trimmers"], "guildIdList": []})")["list"];
    ASSERT_EQ(town.ask(applyTo, about("guildId", theirs[0]["gId"]))["type"], 1);
}

Json guildOfOther(InTown& town) { return {{"guildId", guildOfAsker(town, town.other)["gId"]}}; }
// The parts are swapped here: the other player founds and `me` applies, because the request to
// withdraw is sent by `me`.
void applyToOther(InTown& town) {
    town.askAs(town.other, found, R"({"name": "Tide Turners", "badgeId": 3})");
    ASSERT_EQ(town.refusal(applyTo, guildOfOther(town).dump()), 0);
}

// Keeping a guild makes sense only while its dismissal is pending.
void foundAndDismiss(InTown& town) { foundOne(town), town.ask(dismiss); }

void earnOfferings(InTown& town) { joinTheirs(town), town.ask(myInfo); }

Json leader(InTown& town) {
    // Held in a variable because the loop refers into it; looping over a part of the temporary
    // reply could leave the loop with a dangling reference.
    const Json list = town.ask(members)["list"];
    for (const Json& member : list)
        if (member["authority"] == 1) return {{"destId", member["accountId"]}};
    // Without a leader in the list the result is a null Json, so no destId reaches the request.
    return {};
}

// Answering needs an open application, while rank and expulsion need a member. The offering gets
// its destId from leader, which can only look after joinTheirs has run.
INSTANTIATE_TEST_SUITE_P(
    Guild, Spoilt,
    testing::Values(
        Good{found, R"({"name": "Tide Turners", "badgeId": 3})"}, Good{.op = suggest},
        Good{search, R"({"guildList": ["Old Ropes"], "guildIdList": []})", {"guildList", "guildIdList"}},
        Good{change,
             R"({"data": {"name": "Mast", "notice": "", "badgeId": 2, "applyType": 3, "applyMinLevel": 9}})",
             {"name", "badgeId", "applyType", "applyMinLevel"},
             foundOne},
        Good{.op = myInfo}, Good{.op = members, .before = foundOne}, Good{.op = readLog, .before = foundOne},
        Good{.op = applyTo, .moreKeys = anyGuild},
        Good{.op = withdrawFrom, .before = applyToOther, .moreKeys = guildOfOther},
        Good{answerOne, R"({"accountId": "$other", "agree": true})", {"agree"}, letOtherApply},
        Good{setRole, R"({"accountId": "$other", "authority": 2})", {}, letOtherIn},
        Good{expel, R"({"accountId": "$other"})", {}, letOtherIn}, Good{.op = quit, .before = joinTheirs},
        Good{.op = dismiss, .before = foundOne}, Good{.op = keep, .before = foundAndDismiss},
        Good{.op = collect, .before = earnOfferings}, Good{offer, R"({"type": 1})", {}, joinTheirs, leader},
        Good{.op = applicants, .before = foundOne},
        Good{writeAll, R"({"tplId": 9001, "title": "Tonight", "content": "Bring a lamp."})", {"tplId"}, foundOne}));

TEST_F(InTown, rightsFollowFromTheRoleInThisGuild) {
    letOtherIn(*this);
    const std::string mine = about("accountId", me), theirs = about("accountId", other);
    const auto refusalOfOther = [&](int op, const std::string& keys) {
        // Replies carry a refusal as a negative err, so -210 becomes 210 and can be compared with
        // the table, as refusal does for `me`.
        return -askAs(other, op, keys)["err"].get<int>();
    };
    struct Right {
        int op;
        std::string keys;
        // The refusals expected at each rank, with 0 for success.
        int asMember, asOfficer;
    };
    // `mine` is the leader's account here, so even an officer gets 210 for trying to expel it. The
    // first pass is refused throughout and leaves the guild as it was for the second.
    const Right rights[] = {
        {change, R"({"data": {"notice": "Ours now"}})", 210, 0},
        {applicants, "{}", 210, 0},
        {expel, mine, 210, 210},
        {setRole, about("accountId", me, {{"authority", 3}}), 215, 215},
        {dismiss, "{}", 215, 215},
        {writeAll, R"({"tplId": 9001, "title": "A", "content": "B"})", 215, 215},
    };
    for (const Right& right : rights) EXPECT_EQ(refusalOfOther(right.op, right.keys), right.asMember) << right.op;
    EXPECT_EQ(refusal(setRole, about("accountId", other, {{"authority", 2}})), 0);
    for (const Right& right : rights) EXPECT_EQ(refusalOfOther(right.op, right.keys), right.asOfficer) << right.op;

    EXPECT_EQ(refusal(quit), Refused::leaderMustStay);
    EXPECT_EQ(refusal(setRole, about("accountId", other, {{"authority", 1}})), 0);  // they change places
    EXPECT_EQ(refusal(dismiss), Refused::onlyForLeader);
    // The request that was refused twice succeeds now, because the two have changed places.
    EXPECT_EQ(refusalOfOther(expel, mine), 0);
    for (const int op : {members, readLog, applicants}) EXPECT_EQ(refusal(op), Refused::inNoGuild);
    EXPECT_FALSE(guildOfAsker(*this, me).contains("gId"));
}

TEST_F(InTown, membersSeeWhoIsStillPlaying) {
    letOtherIn(*this);
    passHours(3);  // since the login
    askAs(other, myInfo);
    passHours(2);
    const Json list = ask(members)["list"];
    // The other asked something three hours after the login and then rested for two. The answer is
    // 2 hours, not 5, so a request counts as being there and not only the login.
    for (const Json& member : list)
        EXPECT_EQ(now() - member["lastLoginTime"].get<int64_t>(), member["accountId"] == me ? 0 : 2 * secondsAnHour);
}

TEST_F(InTown, AGuildHasANameOfItsOwn) {
    foundOne(*this);
    // The town has a Soup Watch, so "soup watch" shows that capitals don't make a name different,
    // and "  " that blanks don't make one.
    const std::pair<const char*, int> names[] = {
        {"", Refused::noName}, {"  ", Refused::noName}, {"soup watch", Refused::nameTaken}, {"Soup Lovers", 0}};
    for (const auto& [name, error] : names) {
        EXPECT_EQ(askAs(other, found, Json{{"name", name}, {"badgeId", 1}}.dump())["err"], -error) << name;
        // The order matters for "Soup Lovers": the other player has just founded it, so the same
        // name that was free a line earlier is taken for the change.
        EXPECT_EQ(refusal(change, Json{{"data", {{"name", name}}}}.dump()), error ? error : Refused::nameTaken) << name;
    }
}

TEST_F(InTown, aGuildIsFoundByAPartOfItsName) {
    // Inside this test the lambda hides the request number of the same name. It gives the first
    // match, or an empty string when there is none.
    const auto found = [this](const char* typed) {
        const Json list = ask(search, Json{{"guildList", {typed}}, {"guildIdList", Json::array()}}.dump())["list"];
        return list.empty() ? "" : list[0]["name"].get<std::string>();
    };
    EXPECT_EQ(found("soup"), "Soup Watch");
    EXPECT_EQ(found("Gull Patrol"), "Gull Patrol");
    EXPECT_EQ(found("Sandwich"), "");
}

TEST_F(InTown, anApplicationIsAnsweredOnceAndByALetterToo) {
    constexpr int readMail = 245;
    letOtherApply(*this);
    const std::string yes = about("accountId", other, {{"agree", true}});
    EXPECT_EQ(refusal(answerOne, yes), 0);
    EXPECT_EQ(refusal(answerOne, yes), Refused::answeredAlready);
    // A yes can't be turned into a no afterwards.
    EXPECT_EQ(refusal(answerOne, about("accountId", other, {{"agree", false}})), Refused::answeredAlready);
    EXPECT_EQ(askAs(other, readMail)["mails"].back()["title"], "Tide Turners has let you in.");
    EXPECT_EQ(ask(members)["list"].size(), 2u);
    // The letter isn't the only proof: being a member now keeps the other from founding a guild.
    EXPECT_EQ(askAs(other, found, R"({"name": "Mast", "badgeId": 1})")["err"], -Refused::inGuildAlready);
}

TEST_F(InTown, aGuildEndsAfterItsTimeToThinkAndItsNameIsFree) {
    constexpr int readMail = 245;
    letOtherIn(*this);
    EXPECT_EQ(refusal(dismiss), 0);
    EXPECT_EQ(refusal(keep), 0);
    passHours(25);
    // Keep has called off the dismissal, so a day and an hour later the guild is still there.
    EXPECT_TRUE(guildOfAsker(*this, other).contains("gId"));
    EXPECT_EQ(refusal(dismiss), 0);
    passHours(25);
    EXPECT_EQ(askAs(other, members)["err"], -Refused::inNoGuild);
    EXPECT_FALSE(guildOfAsker(*this, other).contains("gId"));
    // This asks for the same name again, and succeeds only if the ended guild no longer holds it.
    foundOne(*this);
    EXPECT_EQ(askAs(other, readMail)["mails"].back()["title"], "The guild has ended");
}

TEST_F(InTown, thoseWhoAreAloneFindCompany) {
    EXPECT_EQ(refusal(quit), Refused::inNoGuild);
    joinTheirs(*this);
    // Twelve were there before her.
    EXPECT_EQ(ask(members)["list"].size(), 13u);
    const int64_t gold = money("gold");
    // The amount is read before collecting, since the income must match what was shown.
    const int64_t offered = ask(myInfo)["data"]["worshipRewardGold"];
    EXPECT_EQ(ask(collect)["income"], offered);
    EXPECT_EQ(money("gold"), gold + offered);
    EXPECT_EQ(refusal(collect), Refused::notNow);

    const int64_t energy = money("energy");
    EXPECT_EQ(refusal(offer, with(leader(*this), {{"type", 1}}).dump()), 0);
    EXPECT_EQ(money("energy"), energy + 5);
    // The first offering brought 5 energy; a second one on the same day is refused.
    EXPECT_EQ(refusal(offer, with(leader(*this), {{"type", 1}}).dump()), Refused::enoughForToday);
    EXPECT_EQ(refusal(quit), 0);
    EXPECT_EQ(ask(myInfo)["data"]["freeTime"], now() + 2 * secondsAnHour);
    // Whoever quits must wait until freeTime, two hours on. The 24 hours below are well past it.
    EXPECT_EQ(refusal(found, R"({"name": "Tide Turners", "badgeId": 3})"), Refused::leftLately);
    passHours(24);
    foundOne(*this);
    EXPECT_EQ(ask(myInfo)["data"]["active"], 1000);  // the price of the first raid
    win(101);
    EXPECT_EQ(ask(myInfo)["data"]["active"], 1006) << "as much as the energy spent";
    EXPECT_EQ(ask(applicants)["applyList"].size(), 1u);
    passHours(0.25);
    // One applicant is there at once and three more come within a quarter of an hour.
    EXPECT_EQ(ask(applicants)["applyList"].size(), 4u);
    passHours(200'000);  // as after a day with a wrong clock: all come who can, at once
    // The number stops at 12 however much time has gone by, so a huge leap can't flood the list.
    EXPECT_EQ(ask(applicants)["applyList"].size(), 12u);
}

}  // namespace
}  // namespace server
