// Chips and errands.
#include "InTown.h"
#include "frame/dice.h"

namespace server {
namespace {

// Tries requests on chips and on the errands that partners are sent on, and checks what is
// refused, what it costs and what it pays. The helpers bring the town into the state a request
// needs, such as a badge fitted before it can be taken off. For errands the path is to list the
// offers, start one with a party, let its period pass and collect; partyFor does the listing
// itself and builds the party from the recommended partners.
void fitBadge(InTown& town) { town.ask(205, R"({"equipGid": "$3001", "groupId": 0})"); }
void rewriteBadge(InTown& town) { town.ask(228, R"({"chipId": "$3001"})"); }
void listErrands(InTown& town) { town.ask(320); }

// The recommended partners of a chapter's errand.
Json partyFor(InTown& town, int chapter = 1) {
    const Json errands = town.ask(320)["list"];
    Json party = Json::array();
    for (const auto& [id, unused] : errands[chapter - 1]["recommendPartnerList"].items())
        party.push_back(std::stoi(id));
    return {{"chapterId", chapter}, {"partnerList", party}};
}

// Eight hours have to cover the errand's period, or collecting would be refused.
void waitOutErrand(InTown& town) {
    town.ask(322, partyFor(town).dump());
    town.passHours(8);
}

// The party for 322 depends on what the town offers, so it is worked out at run time, after
// listErrands, instead of standing in the table.
INSTANTIATE_TEST_SUITE_P(Chips, Spoilt,
                         testing::Values(Good{205, R"({"equipGid": "$3001", "groupId": 2})"},
                                         Good{206, R"({"equipGid": "$3001", "groupId": 0})", {}, fitBadge},
                                         Good{307, R"({"avatarId": "$hero", "groupId": 1})"},
                                         Good{227, R"({"chipIdList": ["$3001"]})"}, Good{228, R"({"chipId": "$3001"})"},
                                         Good{229, R"({"chipId": "$3001"})", {}, rewriteBadge},
                                         Good{319, R"({"chipList": ["$3001", "$3002"]})"}, Good{337}, Good{320},
                                         Good{321, R"({"chapterId": 1})", {}, listErrands},
                                         Good{322, "{}", {}, listErrands, [](InTown& town) { return partyFor(town); }},
                                         Good{323, R"({"chapterId": 1})", {}, waitOutErrand},
                                         Good{324, R"({"chapterId": 1})", {}, listErrands},
                                         Good{325, R"({"chapterId": 1})", {}, listErrands}));

TEST_F(InTown, whatCannotBeDoneWithAChipLeavesItAsItWas) {
    fitBadge(*this);
    act([](Turn& turn) {
        // Level 8 is too low for group 1 but leaves group 0 open, so the other cases fail for
        // their own reasons. The badge is fitted before this.
        turn.me.account.level = 8;
        // Pays away the whole balance, so that rewriting $3002 fails for want of money.
        turn.me.pay("code", turn.me.money("code"));
    });
    const std::string before = stored();
    // $3001 is fitted and $3002 is not. That is why 476 answers the lists that contain $3001, and
    // why $3002 can't be taken off. Naming $3002 twice must not count as two chips.
    const std::tuple<int, const char*, int> cases[] = {
        {205, R"({"equipGid": "$3021", "groupId": 0})", 478},
        {205, R"({"equipGid": "$3001", "groupId": 1})", Refused::levelTooLow},
        {205, R"({"equipGid": "$2001", "groupId": 0})", Refused::noSuchThing},
        {206, R"({"equipGid": "$3002", "groupId": 0})", Refused::notNow},
        {319, R"({"chipList": ["$3002", "$3001"]})", 476},
        {319, R"({"chipList": ["$3002", "$3002"]})", Refused::noSuchThing},
        {227, R"({"chipIdList": ["$3001"]})", 476},
        {228, R"({"chipId": "$3002"})", Refused::notEnoughMoney},
        {229, R"({"chipId": "$3002"})", Refused::notNow},
    };
    for (const auto& [op, keys, error] : cases) EXPECT_EQ(refusal(op, keys), error) << op << keys;
    // One comparison after the loop covers the nine refusals together.
    EXPECT_EQ(stored(), before);
}

TEST_F(InTown, anErrandNeedsFreePartnersAndItsTimeAndPaysOnce) {
    const std::string first = R"({"chapterId": 1})";
    const Json party = partyFor(*this);
    EXPECT_EQ(refusal(322, R"({"chapterId": 1, "partnerList": []})"), 481);
    EXPECT_EQ(refusal(322, R"({"chapterId": 4, "partnerList": [1]})"), Refused::noSuchThing);
    const Json errand = ask(322, party.dump())["partnerTask"];
    // The first partner is already out on chapter 1, so chapter 2 can't have the same one.
    EXPECT_EQ(refusal(322, Json{{"chapterId", 2}, {"partnerList", {party["partnerList"][0]}}}.dump()), 480);
    EXPECT_EQ(refusal(321, first), Refused::notNow);

    // The period is in seconds and passHours takes hours. Stopping 0.01 hours short leaves 36
    // seconds, which tests the limit from both sides.
    passHours(errand["period"].get<double>() / 3600 - 0.01);
    EXPECT_EQ(refusal(323, first), Refused::notNow);
    passHours(0.01);
    const int64_t gold = money("gold");
    EXPECT_EQ(refusal(323, first), 0);
    // The pay must be the sum promised when the errand began.
    EXPECT_EQ(money("gold") - gold, errand["gold"]);
    EXPECT_EQ(refusal(323, first), Refused::notNow);
}

TEST_F(InTown, AnErrandBringsAPlainChestAndRichOnesForStrongPartners) {
    constexpr int spring = 2001, oil = 2004;  // what lies on top in a fisher's box, and in a merchant's
    // The dice stay loaded from the offer to the collecting, and are set free before the checks.
    loadDice(true);
    ask(322, partyFor(*this).dump());
    passHours(1);
    std::map<int, int> found;
    const Json items = ask(323, R"({"chapterId": 1})")["items"];
    loadDice(false);
    // One item may come in several entries, so the stacks are added up; a new key starts at zero.
    for (const Json& item : items) found[item["itemId"]] += item["stack"].get<int>();
    EXPECT_THAT(found, testing::ElementsAre(testing::Pair(spring, 2), testing::Pair(oil, 2)));
}

TEST_F(InTown, otherErrandsGetDearerUntilTheOfferRunsOut) {
    listErrands(*this);
    const auto priceOfAnother = [this] {
        const int64_t before = money("superMoney");
        ask(321, R"({"chapterId": 1})");
        return before - money("superMoney");
    };
    // The price doubles from 10 to 40 and then stays there.
    for (const int price : {10, 20, 40, 40}) EXPECT_EQ(priceOfAnother(), price);
    EXPECT_EQ(ask(324, R"({"chapterId": 1})")["partnerTask"]["refreshTimes"], 4);
    passHours(8);
    // After eight hours the offer is asked for again, and the next price is back at 10.
    ask(324, R"({"chapterId": 1})");
    EXPECT_EQ(priceOfAnother(), 10);
}

}  // namespace
}  // namespace server
