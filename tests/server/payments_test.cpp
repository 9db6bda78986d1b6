// Buying gems, and the gifts for coming back and for paying.
#include "payments/payments.h"

#include "InTown.h"
#include "shops/shops.h"

namespace server {
namespace {

constexpr int signIn = 275, firstGift = 318, buyFund = 330, tellFund = 331, payOut = 332, tellPurchase = 10000,
              listOffers = 10001;
constexpr int pack = 2, harbourCard = 7;
constexpr const char* fund = R"({"investTmplId": 1})";

void joinFund(InTown& town) { town.ask(buyFund, fund); }
void payForOnce(InTown& town) {
    town.act([](Turn& turn) { sellForPlayMoney(turn, pack); });
}

INSTANTIATE_TEST_SUITE_P(
    Payments, Spoilt,
    testing::Values(Good{.op = firstGift, .before = payForOnce}, Good{buyFund, fund}, Good{tellFund, fund},
                    Good{.op = payOut, .keys = R"({"investTmplId": 1, "prizeTmplId": 2})", .before = joinFund}));

struct Payments : InTown {
    void buy(int goods) {
        act([goods](Turn& turn) { sellForPlayMoney(turn, goods); });
    }
    // With whatever balance there is now.
    bool hears(int64_t number) {
        const Json told = town->answer(me, request(me, tellPurchase, "{}"), number);
        EXPECT_EQ(told["superMoney"], money("superMoney"));
        return told["isNewRecharge"];
    }
    int64_t vipPoints() { return ask(202)["data"]["account"]["vipPoints"]; }
};

TEST_F(Payments, aPurchaseIsPaidOnceAndToldToOnePollAndItsResends) {
    const int64_t gems = money("superMoney"), points = vipPoints();
    EXPECT_FALSE(hears(1));
    buy(pack);
    passHours(5 * 24);                 // until the purse is full again
    EXPECT_THROW(buy(pack), Refused);  // a second tap, before the game knows of the first
    EXPECT_TRUE(hears(2));
    act([](Turn& turn) { turn.me.pay("superMoney", 30); });
    EXPECT_TRUE(hears(2));
    EXPECT_FALSE(hears(3));
    EXPECT_EQ(money("superMoney"), gems + 100 + 100 - 30);
    buy(pack);
    EXPECT_EQ(money("superMoney"), gems + 100 + 100 - 30 + 100 + 10);
    EXPECT_EQ(vipPoints(), points + 100);
    EXPECT_FALSE(hears(4));  // the login has told
}

TEST_F(Payments, payingRaisesTheVipLevelAndBringsTheFirstGiftOnce) {
    EXPECT_EQ(refusal(firstGift), Refused::notNow);
    const int level = ask(202)["data"]["account"]["vipLevel"];
    buy(pack);
    const Json account = ask(202)["data"]["account"];
    EXPECT_EQ(account["vipLevel"], level + 1);
    EXPECT_EQ(account["firstPayStatus"], 1);
    const int buttons = count(1002);
    EXPECT_EQ(refusal(firstGift), 0);
    EXPECT_EQ(refusal(firstGift), Refused::notNow);
    EXPECT_EQ(count(1002), buttons + 10);
}

TEST_F(Payments, aSecondMonthCardLengthensTheFirst) {
    buy(harbourCard);
    ask(202);
    passHours(5 * 24);
    buy(harbourCard);
    const int64_t end = ask(317)["monthCardTime"][0]["endTime"];
    EXPECT_EQ(end, now() + 55 * secondsADay);
}

TEST_F(Payments, thePurseHasABottomAndFillsByTheDay) {
    buy(pack);
    ask(202);
    EXPECT_THROW(buy(pack), Refused);
    const struct {
        double hours;
        int crowns;
    } later[] = {{19, 0}, {1, 10}, {40 * 24, 60}, {-40 * 24, 70}};  // 05:00, a long absence, a clock put right
    for (const auto& [hours, crowns] : later) {
        passHours(hours);
        EXPECT_EQ(ask(listOffers)["crowns"], crowns) << hours;
    }
}

TEST_F(Payments, aFundIsForPatronsAndPaysEachLevelOnce) {
    const std::tuple<int, const char*, int> cases[] = {
        {payOut, R"({"investTmplId": 1, "prizeTmplId": 1})", Refused::notNow},  // not bought
        {buyFund, fund, 0},
        {buyFund, fund, Refused::notNow},
        {payOut, R"({"investTmplId": 1, "prizeTmplId": 1})", 0},
        {payOut, R"({"investTmplId": 1, "prizeTmplId": 1})", Refused::notNow},
        {payOut, R"({"investTmplId": 1, "prizeTmplId": 8})", Refused::levelTooLow},
    };
    const int64_t gems = money("superMoney");
    act([](Turn& turn) { turn.me.account.vipLevel = 1; });
    EXPECT_EQ(refusal(buyFund, fund), forPatronsOnly);
    act([](Turn& turn) { turn.me.account.vipLevel = 2; });
    for (const auto& [op, keys, error] : cases) EXPECT_EQ(refusal(op, keys), error) << op << keys;
    EXPECT_EQ(money("superMoney"), gems - 500 + 60);
}

// The fourth day pays twice from VIP level 2 on.
TEST_F(Payments, theWatchBookIsSignedOnceADayAndWaitsForPatrons) {
    const auto sign = [this] { return ask(signIn)["dailySign"]; };
    act([](Turn& turn) { turn.me.account.vipLevel = 1; });
    for (int day = 1; day <= 3; ++day, passHours(24)) {
        EXPECT_EQ(sign()["status"], 2);
        EXPECT_EQ(refusal(signIn), Refused::notNow);
    }
    const int logs = count(5002);
    EXPECT_EQ(sign()["status"], 1);
    EXPECT_EQ(refusal(signIn), forPatronsOnly);
    act([](Turn& turn) { turn.me.account.vipLevel = 2; });
    EXPECT_EQ(sign()["status"], 2);
    EXPECT_EQ(refusal(signIn), Refused::notNow);
    EXPECT_EQ(count(5002), logs + 2);

    for (int day = 5; day <= 30; ++day) {
        passHours(24);
        EXPECT_EQ(sign()["count"], day);
    }
    EXPECT_EQ(ask(274)["dailySign"]["count"], 30);
    passHours(24);
    EXPECT_EQ(ask(274)["dailySign"]["count"], 0);
    EXPECT_EQ(sign()["count"], 1);
}

}  // namespace
}  // namespace server
