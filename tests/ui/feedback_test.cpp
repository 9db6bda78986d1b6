#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/UI/Dialog/NetWaitingUI.h"
#include "Classes/UI/Dialog/NoticeUI.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/hands_at_rest.h"
#include "net/events.h"
#include "screens.h"

namespace {

struct Feedback : ScreenStage {
    int answers = 0;

    PromptUI* ask(Str text) {
        PromptUI* dialog = PromptUI::showWithCallback(text, "", "", [this] { ++answers; }, [this] { answers += 100; });
        for (int i = 0; i < 20; ++i) frame();
        return dialog;
    }
};

}  // namespace

TEST_F(Feedback, AQuestionIsAnsweredOnce) {
    const Ref<PromptUI> dialog = ask("Leave?");
    const Vec2 ok = middle(dialog->getOkButton());
    const Vec2 cancel = middle(dialog->getChild<Button>("backimage/canclebtn"));
    tap(ok);
    tap(cancel);
    tap(ok);
    frame();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
    EXPECT_FALSE(dialog->getParent());
}

TEST_F(Feedback, WhatFollowsAFightWaitsForHandsThatHammerOrHold) {
    bool isThere = false;
    onceHandsRest(onScene(make<Node>()), 1, [&isThere] { isThere = true; });
    const auto press = [this](int key, float seconds) {
        Input::get().key(key, true);
        frames(int(seconds * 20), 0.05f);
        Input::get().key(key, false);
        frames(8, 0.05f);
    };
    press(keyLeft, 0.4f);
    press(keyFire, 1.4f);
    press(keyLeft, 0.1f);
    EXPECT_FALSE(isThere);
    frames(8, 0.05f);
    EXPECT_TRUE(isThere);
}

TEST_F(Feedback, AnotherScreenOverAQuestionTakesItBack) {
    ask("Leave?");
    ask("Really?");
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_EQ(answers, 0);
}

TEST_F(Feedback, AQuestionGrowsWithItsTextAndScrollsWhereTheWindowEnds) {
    const auto height = [](PromptUI* dialog) { return dialog->getChild("backimage")->getContentSize().height; };
    const auto hiddenText = [](PromptUI* dialog) {
        const auto* view = static_cast<ScrollView*>(dialog->getChild("backimage3")->getChildren()[0].get());
        return view->getInnerContainerSize().height - view->getContentSize().height;
    };
    const auto story = [](int lines) {
        std::string text;
        for (int i = 0; i < lines; ++i) text += "and on it goes\n";
        return text;
    };
    const float normal = height(ask("Leave?"));
    PromptUI* grown = ask(story(10));
    EXPECT_GT(height(grown), normal + 100);
    EXPECT_EQ(hiddenText(grown), 0);

    PromptUI* endless = ask(story(100));
    EXPECT_GT(hiddenText(endless), 0);
    EXPECT_GT(middle(endless->getOkButton()).y, 0);
    tap(middle(endless->getOkButton()));
    EXPECT_EQ(answers, 1);
}

TEST_F(Feedback, MessagesThatCrowdAreDropped) {
    SystemMessageUI::showText("first");
    SystemMessageUI::showText("second");
    clock.advance(1);
    SystemMessageUI::showText("third");
    EXPECT_EQ(shown<SystemMessageUI>().size(), 1u);
    clock.advance(1);
    SystemMessageUI::showText("fourth");
    EXPECT_EQ(shown<SystemMessageUI>().size(), 2u);
    for (int i = 0; i < 40; ++i) frame(0.1f);
    EXPECT_TRUE(shown<SystemMessageUI>().empty());
}

TEST_F(Feedback, AMessageStaysInTheWindowForAsLongAsItCanBeRead) {
    SystemMessageUI::showText("You are too tired for another watch. Vigour comes back with time, or with ginger tea.");
    const Node* panel = shown<SystemMessageUI>().front()->getChild("imgBg");
    for (int i = 0; i < 29; ++i) {
        frame(0.1f);
        ASSERT_LE(panel->toWorld({0, panel->getContentSize().height}).y, Director::get().getVisibleSize().height + 1);
    }
}

TEST_F(Feedback, WaitingBlocksAtOnceAndShowsLater) {
    int taps = 0;
    Widget* button = onScene(make<Widget>(), 100, 100);
    button->setContentSize({50, 50});
    button->setClickListener([&](Widget*) { ++taps; });
    scene->addChild(make<NetUI>());
    frame();

    raise(qd::ev::ShowNetWait);
    raise(qd::ev::ShowNetWait);
    tap({100, 100});
    EXPECT_EQ(taps, 0);
    ASSERT_EQ(shown<NetWaitingUI>().size(), 1u);
    const Ref<Node> text = NetWaitingUI::getInstance()->getChildren()[1];
    frame(0.4f);
    EXPECT_FALSE(text->isVisible());
    for (int i = 0; i < 12; ++i) frame(0.05f);
    EXPECT_TRUE(text->isVisible());

    raise(qd::ev::HideNetWait);
    tap({100, 100});
    EXPECT_EQ(taps, 1);
}

TEST_F(Feedback, LostConnectionsAndNoticesOpenTheirDialogs) {
    scene->addChild(make<NetUI>());
    qd::ev::LoginNotices notices;
    raise(qd::ev::ShowLoginNotice, &notices);
    EXPECT_TRUE(shown<NoticeUI>().empty());
    notices.push_back({"Fog", "The quay is closed."});
    raise(qd::ev::ShowLoginNotice, &notices);
    EXPECT_EQ(shown<NoticeUI>().size(), 1u);
    raise(qd::ev::ShowTimeOut);
    EXPECT_EQ(shown<DisconnectUI>().size(), 1u);
}

TEST_F(Feedback, AQuestionWithoutItsLayoutBlocksNothingAndSaysSo) {
    scene->addChild(make<NetUI>());
    clock.advance(1000);
    Files::get().setSearchPaths({folder});  // not even the message has one
    ask("Leave?");
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
    EXPECT_THAT(textsIn(scene), testing::ElementsAre(getUIString("UI_SCREEN_BROKEN")));
}
