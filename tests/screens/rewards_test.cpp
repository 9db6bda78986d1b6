// What is to be had for coming back, for patience and for errands: once, and only in its time.
#include "Classes/UI/MainScene/Bonus/GrowthFundUI.h"
#include "Classes/UI/MainScene/Bonus/SignInUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskInfoUI.h"
#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "Classes/UI/MainScene/Mail/MailInfoUI.h"
#include "Classes/UI/MainScene/Schedule/ScoreActivityUI.h"
#include "Classes/Utils/UITools.h"
#include "Pages.h"
#include "account/errands/AccountErrands.h"
#include "account/mail/AccountMail.h"
#include "account/schedules/AccountSchedules.h"
#include "proto/schedule_messages.h"

using testing::ElementsAre;

namespace {

struct Rewards : Pages {};

TEST_F(Rewards, EachStampOfTheWatchBookHasItsOwnDay) {
    const auto todays = [this] {
        Node* book = screens.findNode("SignInUI");
        std::vector<int> days;
        for (SignInItemUI* stamp : nodesOf<SignInItemUI>(book))
            if (isShown(stamp, "bg2")) days.push_back(stamp->getId());
        return days;
    };
    const auto openBook = [this] {
        net().getSignInInfo();
        pass();
    };
    openBook();
    EXPECT_THAT(todays(), ElementsAre(1));
    touch(KLUIHelper::seekNodeByName(screens.findNode("SignInUI"), "stamp1"), "area");
    EXPECT_TRUE(screens.findNode("SignInRewardUI"));
    EXPECT_THAT(todays(), ElementsAre(1));
    screens.hideAll();
    clock.advance(86'400);
    logIn();
    openBook();
    EXPECT_THAT(todays(), ElementsAre(2));
}

TEST_F(Rewards, APayoutOfTheFundIsCollectedOnce) {
    net().buyFund(1);
    pass();
    net().getFundRewardInfo(1);
    pass();
    GrowthFundRewardItem* payout = nodesOf<GrowthFundRewardItem>(screens.findNode("GrowthFundUI")).at(0);
    const auto* button = payout->getChild<Button>("btnReward");
    EXPECT_TRUE(button->isEnabled());
    const uint64_t gems = account().getSuperMoney();
    touch(payout, "btnReward");
    EXPECT_EQ(account().getSuperMoney() - gems, numberIn(textOf(payout, "txtMoney")));
    EXPECT_FALSE(button->isEnabled());
}

TEST_F(Rewards, AnActivityThatIsOverPaysNoMore) {
    using Schedule = qd::LimitActivityScheduleStatus;
    constexpr uint32_t regatta = 1;
    auto* page = add<ScoreActivityUI>();
    const auto payingSteps = [page](auto status) {
        const auto reply = qd::MessageLimitActivityGetInfo::create(qd::MessageType::reply);
        reply->openList = {{Schedule::openServer, regatta, status, 14, 0, 6, {{1, {1, 1}}, {2, {1, 0}}, {3, {0, 0}}}}};
        account().schedules().handle_getLimitActivityInfo(*reply);
        page->setLimitActivityScheduleStatus(account().schedules().getScheduleStatusById(regatta));
        return std::ranges::count(nodesOf<Button>(page), "btnGetReward", &Button::getName);
    };
    EXPECT_EQ(payingSteps(Schedule::running), 1);  // the second: reached, and not collected yet
    EXPECT_EQ(payingSteps(Schedule::over), 0);
}

TEST_F(Rewards, WhoeverIsOnAnErrandCantBeSentOnAnother) {
    constexpr uint32_t market = 1, quay = 2, bolt = 1, wick = 2;
    qd::AccountErrands& errands = account().errands();
    const int64_t now = qd::serverSeconds();
    for (const auto& [chapter, status] : {std::pair(market, qd::errandRunning), {quay, qd::errandOffered}})
        errands.getPartnerTaskByTmplId(chapter)->setTaskData({.chapterId = chapter,
                                                              .quality = 1,
                                                              .status = status,
                                                              .resetTime = now,
                                                              .finishTime = now + 5000,
                                                              .period = 3600,
                                                              .recommendPartnerList = {3, 4}});
    errands.setPartnerTaskId(bolt, market);
    auto* offer = open<PartnerTaskInfoUI>([&](auto& page) { page.initWithTask(errands.getPartnerTaskByTmplId(quay)); });
    for (const int partner : {bolt, wick}) touch(offer->getPartnerItem(partner), "panel-click");
    const auto inPlace = [offer](Str place) { return offer->getChild<HeadButton>(place)->getTmplId(); };
    EXPECT_THAT((std::vector{inPlace("partner1"), inPlace("partner2")}), ElementsAre(wick, 0));
}

TEST_F(Rewards, AGiftThatTheBagHasNoRoomForIsntTakenUnasked) {
    net().getMail(true);
    pass();
    qd::AccountMail& box = account().mail();
    uint64_t tooMuch = 0;
    for (const int tab : {1, 2, 3})
        for (const uint64_t id : box.getGameMailList(tab))
            if (!box.getGameMail(id)->surplusFor(account()).empty()) tooMuch = id;
    ASSERT_TRUE(tooMuch);
    touch(open<MailInfoUI>([=](auto& letter) { letter.setData(tooMuch); }), "Button_get");
    EXPECT_TRUE(screens.findNode("WarningOverflowUI"));
    EXPECT_TRUE(box.getGameMail(tooMuch)->hasAttachments());
}

}  // namespace
