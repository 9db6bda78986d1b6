// Portraits, announcements, offers and funds, as far as no screen is needed.
#include <gmock/gmock.h>

#include "account/GameNoticeContainer.h"
#include "core/clock.h"
#include "proto/bonus_messages.h"
#include "proto/payment_messages.h"
#include "proto/profile_messages.h"

using testing::ElementsAre;
using testing::FieldsAre;

// Ids are read leniently: the text "12" becomes 12, while "none" gives 0 and does not drop the
// entry. A missing choose reads as false.
TEST(Portraits, TheirIdsComeAsNumbersOrAsTexts) {
    const auto reply = qd::MessageAccountIconList::createFormJson(
        R"({"list":[{"faceId":"12","choose":1},{"faceId":3,"choose":0},{"faceId":"none"}]})");
    EXPECT_THAT(reply->list, ElementsAre(FieldsAre(12, true), FieldsAre(3, false), FieldsAre(0, false)));
}

// Here a value of the wrong type is not converted: 1.5 leaves price at 0, and the number 1 leaves
// isFirstReward false. The rest of the entry is still read.
TEST(Offers, WhatIsMistypedStaysAsItWas) {
    const auto list = qd::MessageGetPayGoodsList::createFormJson(
        R"({"goodsList":[{"tmplId":3,"price":1.5,"isFirstReward":1},{"price":600,"isFirstReward":true}]})");
    ASSERT_EQ(list->goods.size(), 2u);
    EXPECT_EQ(list->goods[0].price, 0u);
    EXPECT_FALSE(list->goods[0].isFirstReward);
    EXPECT_EQ(list->goods[1].tmplId, 0);
    EXPECT_EQ(list->goods[1].price, 600u);

    // The text "9" counts as not told. The -1 of vipLevel marks a missing value, which keeps it
    // apart from a real 0 such as vipPoints.
    const auto paid = qd::MessageQueryPayGoodsInfo::createFormJson(R"({"superMoney":"9","vipPoints":0})");
    EXPECT_FALSE(paid->superMoney.isTold);
    EXPECT_EQ(paid->vipLevel, -1);
    EXPECT_EQ(paid->vipPoints, 0);
}

// The id follows the order of the list, so 2 wins over 3. Prizes 5 and 7 count once each; 6 stays
// out, as its fund has 1 and not true for isOpen.
TEST(Funds, TheLastNamesThemAllAndTheirPayoutsComeTogether) {
    const auto reply = qd::MessageFundRewardInfo::createFormJson(
        R"({"investInfo":[{"investTmplId":1,"isOpen":true,"prizeInfo":[{"prizeTmplId":5,"isWin":true}]},)"
        R"({"investTmplId":3,"isOpen":1,"prizeInfo":[{"prizeTmplId":6}]},)"
        R"({"investTmplId":2,"isOpen":true,"prizeInfo":[{"prizeTmplId":7},{"prizeTmplId":5}]}]})");
    EXPECT_EQ(reply->fund.investTmplId, 2u);
    EXPECT_EQ(reply->fund.prizes.size(), 2u);
    EXPECT_EQ(reply->fund.getPrizeAbleNum(), 1);
}

TEST(Announcements, EachComesAtItsTimes) {
    // The two ended notices have level 0, so they would come before the others if their end were
    // ignored.
    qd::GameNoticeContainer notices;
    // begin, end, times, interval, level
    notices.addRevolvingLanternList({{0, 99, -1, 0, 0, "over"},
                                     {0, 50, -1, 0, 0, "long over"},
                                     {90, 200, -1, 60, 2, "again and again"},
                                     {95, 900, 2, 10, 1, "twice"},
                                     {80, 900, 1, 0, 1, "once"},
                                     {300, 900, 1, 0, 0, "later"}});
    // At 100 the lower level goes first, and within level 1 the earlier begin, 80 before 95.
    // Showing "twice" at 100 with interval 10 makes it due again at 110, and "again and again"
    // waits until 160.
    const std::pair<int, const char*> asked[] = {
        {100, "once"}, {100, "twice"},           {100, "again and again"}, {109, ""}, {110, "twice"},
        {159, ""},     {160, "again and again"}, {300, "later"},           {300, ""},
    };
    // One container serves all rows and remembers what it has shown, so their order matters. The
    // clock takes milliseconds, the notices seconds.
    for (const auto& [second, text] : asked) {
        qd::SetServerTime(second * 1000);
        EXPECT_EQ(notices.getRevolvingLantern(), text) << second;
    }
}
