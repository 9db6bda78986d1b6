// The guide for newcomers: its lessons, and whether its hand finds what it points at on the real screens.
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/KeyRing.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MsgName.h"
#include "Classes/UI/events.h"
#include "Classes/Utils/cover.h"
#include "Lobby.h"
#include "account/events.h"
#include "app/workshop/samples/samples.h"
#include "engine/system/touch_screen.h"
#include "guide/GuideBlock.h"
#include "guide/GuideSystemManager.h"
#include "guide/pieces/pieces.h"
#include "proto/MessageGameInit.h"
#include "world/avatar/GameAvatar.h"

namespace {

using engine::ValueList;
using engine::ValueMap;

struct Guide : Lobby {
    GuideSystemManager& guide = *GuideSystemManager::getInstance();
    Ref<GuideBlock> lesson;

    void TearDown() override {
        if (lesson) lesson->abandon();
        guide.clear();
        guide.isOff = false;
        Lobby::TearDown();
    }

    // A lesson with one step, of one content.
    void teach(int contentType, const ValueMap& content = {}, const ValueMap& found = {}) {
        if (lesson) lesson->abandon();
        const ValueMap step{{"_index", 1},
                            {"triggerLogicType", 1},
                            {"contentLogicType", contentType},
                            {"contentLogicParam", content},
                            {"completeLogicType", 7}};
        lesson = GuideBlock::create(
            99, ValueMap{{"_index", 1}, {"debug", 1}, {"blockCompleteLogic", 1}, {"contents", ValueList{step}}}, -1);
        for (const auto& [key, value] : found) lesson->setBloackParam(key, value);
        lesson->run();
    }

    static std::optional<Vec2> wantedTap() { return GuidePiece::findWantedTap(); }

    void tapWanted() {
        const Vec2 point = wantedTap().value_or(Vec2{});
        Input::get().touch(TouchType::began, point);
        frames.pass(0.05f);
        Input::get().touch(TouchType::ended, point);
        frames.pass(0.6f);
    }

    // As after a new start of the game.
    void logInAgain() {
        frames.pass(1);
        Listeners listeners;
        listeners.on<qd::MessageGameInit>(qd::ev::gameInit, [this](qd::MessageGameInit* snapshot) {
            guide.clear();
            for (const auto& [id, at] : snapshot->guide) guide.initProcess(at.tmplId, at.step, at.index, at.isComplete);
        });
        net().gameInit();
        frames.pass(1);
        guide.loadTemplate();
        guide.run();
    }

    // The guide with lessons of the test's own.
    void load(const std::string& lessons) {
        put(overlay + "template/tpl_guide.json", lessons);
        Files::get().setSearchPaths({overlay, SOURCE_DIR "/build/content", SOURCE_DIR "/content"});
        guide.clear();
        guide.isOff = false;
    }
};

// --- Pointing ---

struct Pointing {
    int type;
    const char* sample;  // the screen that opens; "": the one before stays
    ValueMap content = {};
    ValueMap found = {};
    bool completes = true;  // with the tap; else what the tap brings does
};

TEST_F(Guide, ItsHandFindsTheWidgetOnEachScreen) {
    arrive();
    const Pointing all[] = {
        {35, "AvatarPanelUI"},
        {36, "AvatarPanelUI.weapons"},
        {37, "AvatarPanelUI"},
        {38, "AvatarPanelUI.talisman", {{"index", 1}}},
        {39, "AvatarPanelUI.talisman", {}, {}, false},
        {40, "AvatarPanelUI"},
        {41, "AvatarPanelUI.skills", {}, {{"SpellTmplId", 101}}, false},
        {50, "AvatarPanelUI", {}, {{"ClothesPos", 2}}},
        {56, "AvatarPanelUI.weapons"},
        {92, "AvatarPanelUI"},
        {94, "AvatarPanelUI"},
        {48, "WeaponUI"},
        {49, "WeaponUI.star"},
        {74, "WeaponUI.star"},
        {59, "AvatarUpgradeUI"},
        {90, "PartnerBookUI.heroes", {}, {{"AvatarTmplId", 1}}},
        {91, "PartnerBookUI", {}, {{"PartnerTmplId", 2}}},
        {75, "ItemDetailsUI", {}, {}, false},
        {93, "ItemUsePanel", {}, {{"ExpItemTmplId", 5001}}, false},
        {87, "ChipPanel", {}, {{"ChipPos", 2}}},
        {88, "EquipChangePageUI"},
        {8, "TaskPanelUI", {{"widgetName", "TaskPanelUI"}, {"childName", "btnClose"}}, {}, false},
        {95, "PromptUI", {}, {}, false},
        {96, "StageChooseUI", {{"widgetName", "StageChooseUI"}}},
        {45, "StageChooseUI"},
        {46, "StageChooseUI", {{"stageId", 103}}},
        {47, "StageMessageUI"},
        {42, "StageAvatarChooseUI"},
        {43, "", {{"tmplId", 4}}},
        {44, "StageAvatarChooseUI"},
        {34, "SignInUI"},
        {31, "VendorMainUI"},
        {32, "", {}, {}, false},
        {53, "AdventurePageUI", {{"index", 0}}},
        {54, "AdventureDifficultyPageUI", {}, {}, false},
        {55, "AdventureMonsterChoosePageUI"},
        {61, "DailyChooseUI"},
        {62, "DailyChooseUI"},
        {63, "ActivityCommonUI"},
        {65, "CompetitionChooseUI", {{"index", 0}}, {}, false},
        {66, "ActivityCompetitionUI"},
        {67, "ActivityCompetitionChooseUI"},
        {69, "ClimbMainUI"},
        {72, "TrialMainUI"},
        {81, "SettingInfoUI"},
        {101, "PartnerTaskInfoUI"},
        {102, "PartnerTaskInfoUI", {}, {}, false},
        {103, "PartnerTaskInfoUI"},
    };
    for (const Pointing& one : all) {
        SCOPED_TRACE(std::to_string(one.type) + " on " + one.sample);
        frames.pass(*one.sample ? showSample(one.sample) : 1);
        teach(one.type, one.content, one.found);
        frames.pass(0.2f);
        EXPECT_TRUE(wantedTap());
        tapWanted();
        EXPECT_EQ(GuidePiece::onStage().empty(), one.completes);
    }
    frames.pass(showSample("StageAvatarChooseUI"));  // this hero has the tiller already: a tap would send her away
    teach(43, {{"tmplId", 1}});
    EXPECT_FALSE(wantedTap());
    frames.pass(showSample("PartnerTaskMainUI"));  // the first errand is under way: there is nothing to teach
    teach(100);
    EXPECT_FALSE(wantedTap());
}

TEST_F(Guide, ItsHandFindsTheDoorsAndButtonsOfTheTown) {
    arrive();
    const Pointing all[] = {
        {7, "", {{"widgetName", "EventEmailEntrancePage"}, {"eventName", "EventEmailEntrancePage"}}},
        {10, "", {{"widgetName", "btnQuest"}, {"eventName", "EventTaskPage"}}},
        {12, "", {{"widgetName", "EventChooseLevelPage"}, {"stageTmpId", 103}}},
        {73, "", {{"stageTmplId", 103}}},
        {68, "", {{"percentX", 60}}, {}, false},
        {71, "beyond", {{"percentX", 100}}},
        {70, "", {}, {}, false},
        {30, "beyond"},
        {33, ""},
        {52, "beyond", {}, {}, false},
        {60, "beyond", {}, {}, false},
        {64, "beyond", {{"percentX", 0}}},
        {80, ""},
        {86, ""},
        {97, ""},
    };
    for (const Pointing& one : all) {
        SCOPED_TRACE(one.type);
        if (one.type != 97) {  // that lies in the menu which the one before has opened
            enterTown();
            lobby().jumpToPercentBothDirection(50, 0);
            screens.hideAll();
            frames.pass(0.5f);
        }
        teach(one.type, one.content);
        frames.pass(0.5f);
        if (*one.sample) {  // the window's edge: first an arrow leads there
            tapWanted();
            frames.pass(1);
            EXPECT_EQ(screens.getRuningNodesCount(), 0);
        }
        EXPECT_TRUE(wantedTap());
        tapWanted();
        EXPECT_EQ(GuidePiece::onStage().empty(), one.completes);
    }
}

TEST_F(Guide, ALessonGoesOnAfterWhateverComesBetweenItsSteps) {
    arrive("server/apprentice.json");
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "triggerLogicType": 33, "contentLogicType": 10, "completeLogicType": 7,
         "contentLogicParam": {"widgetName": "btnAvatar", "eventName": "EnterAvatarBookUI"}},
        {"_index": 2, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "PartnerBookUI"}, "contentLogicType": 90,
         "completeLogicType": 7},
        {"_index": 3, "keyEvent": true, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "AvatarPanelUI"},
         "contentLogicType": 35, "completeLogicType": 7}]}]}])");
    guide.loadTemplate();
    guide.run();
    const int port = server->getPort();
    const auto loseServer = [this] {
        server.reset();
        net().getEnergy();
    };
    const auto openFeature = [] {
        uint32_t feature = 1;
        raise(MsgName::enterFunctionOpenPanelUI, &feature);
    };
    const struct {
        std::function<void()> comes;
        const char* what;
        const char* goes;
    } all[] = {
        {[] { PromptUI::showMessage("A parcel!"); }, "PromptUI", "tap PromptUI/OKbtn"},
        {[] { raise(qd::ev::EventAccountLvlupUI, qd::LevelUp{}); }, "AccountLvlupUI",
         "tap 960,60\ngone AccountLvlupUI"},
        {openFeature, "FunctionOpenPanelUI", "tap 960,60\ngone FunctionOpenPanelUI"},
        {loseServer, "DisconnectUI", "tap btnConnect"},
    };
    for (const std::string screen : {"MainScene", "PartnerBookUI", "AvatarPanelUI"}) {
        ASSERT_TRUE(play("wait " + screen + "\npass 1")) << screen;
        for (const auto& [comes, what, goes] : all) {
            SCOPED_TRACE(screen + " under " + what);
            ASSERT_TRUE(wantedTap());
            comes();
            ASSERT_TRUE(play("wait " + std::string(what) + "\npass 1"));
            EXPECT_FALSE(wantedTap());
            if (!server) startServer(port);
            ASSERT_TRUE(play(std::string(goes) + "\npass 1"));
        }
        tapWanted();
    }
    EXPECT_TRUE(guide.isLearnt(1, 1));
}

// Each points at the tasks, or speaks on the page of "other".
std::string hint(int tmplId, const std::string& page) {
    return format(R"({"tmplId": %d, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "triggerLogicType": 39, "triggerLogicParam": {"idle": true, "widgetName": "%s"},
         "contentLogicType": 10, "contentLogicParam": {"widgetName": "btnQuest", "eventName": "EventTaskPage",
         "free": true, "seconds": 4}, "completeLogicType": 6, "completeLogicParam": {"widgetName": "%s"}},
        {"_index": 2, "keyEvent": true, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "%s"},
         "contentLogicType": 96, "contentLogicParam": {"widgetName": "%s", "free": true, "seconds": 4},
         "completeLogicType": 7}]}]})",
                  {tmplId, page, page, page, page});
}

TEST_F(Guide, WhoeverReadsAHintAndPressesSomethingElseIsLeftAloneUntilTheNextArrival) {
    arrive();
    load("[" + hint(2, "TaskPanelUI") + "," + hint(1, "PartnerBookUI") + "," + hint(3, "MailBoxUI") + "]");
    guide.loadTemplate();
    guide.run();
    const auto isShown = [this](float afterSeconds) {
        frames.pass(afterSeconds);
        return wantedTap().has_value();
    };
    const std::string pressElsewhere = "tap 960,700\npass 0.5";
    enterTown();
    EXPECT_FALSE(isShown(3));
    EXPECT_TRUE(isShown(2));
    ASSERT_TRUE(play("tap btnPartner\nwait PartnerBookUI\npass 0.5"));
    EXPECT_TRUE(wantedTap());  // the first makes way for the one of this page
    ASSERT_TRUE(play("tap btnReturn\ngone PartnerBookUI"));
    EXPECT_TRUE(guide.isLearnt(1, 1));

    EXPECT_TRUE(isShown(5));
    ASSERT_TRUE(play(pressElsewhere));
    EXPECT_TRUE(isShown(20));  // nobody reads so fast
    ASSERT_TRUE(play(pressElsewhere));
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
    EXPECT_FALSE(isShown(20));
    enterTown();
    EXPECT_TRUE(isShown(20));  // the next one
    ASSERT_TRUE(play(pressElsewhere));
    logInAgain();
    EXPECT_FALSE(isShown(7));
    ASSERT_TRUE(play("tap btnQuest\nwait TaskPanelUI\npass 0.5"));
    EXPECT_TRUE(guide.isOccupy(GuideSystemManager::mainScreen));  // but on its page
}

TEST_F(Guide, AHintLeadsAllTheWayToItsGoalButNeverOutOfThePageThatWasOpened) {
    arrive();
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "keyEvent": true, "triggerLogicType": 39, "triggerLogicParam": {"idle": true, "onMap": true},
         "contentLogicType": 10, "contentLogicParam": {"widgetName": "btnPartner", "eventName": "EnterPartnerBookUI",
         "free": true, "seconds": 4}, "completeLogicType": 6, "completeLogicParam": {"widgetName": "PartnerBookUI"}}]}]},
        {"tmplId": 2, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "triggerLogicType": 39, "triggerLogicParam": {"idle": true}, "contentLogicType": 68,
         "contentLogicParam": {"free": true, "seconds": 4}, "completeLogicType": 7}]}]}])");
    guide.loadTemplate();
    guide.run();
    enterTown();
    raise(MsgName::enterChooseLevelPage, StageChoice{.stageId = 103});
    ASSERT_TRUE(play("wait StageChooseUI"));
    for (const char* stop : {"btnExpand", "btnPartner"}) {
        SCOPED_TRACE(stop);
        frames.pass(15);
        EXPECT_LT((wantedTap().value_or(Vec2{}) - sight::middleOf(*Tour::find(stop))).length(), 1);
        tapWanted();
    }
    ASSERT_TRUE(play("wait PartnerBookUI\ntap btnReturn\ntap StageChooseUI/btnReturn\npass 6"));
    EXPECT_TRUE(wantedTap());
    raise(MsgName::enterChooseLevelPage, StageChoice{.stageId = 103});
    ASSERT_TRUE(play("wait StageChooseUI\npass 9"));
    EXPECT_FALSE(wantedTap());
    ASSERT_TRUE(play("tap StageChooseUI/btnReturn\npass 0.5"));
    EXPECT_TRUE(wantedTap());
}

TEST_F(Guide, AHintAboutAHeroWaitsWhileThePageIsAPartners) {
    arrive("server/apprentice.json");
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "triggerLogicType": 39, "triggerLogicParam": {"chance": 33, "idle": true,
         "widgetName": "AvatarPanelUI"}, "contentLogicType": 10, "contentLogicParam": {"widgetName": "btnAvatar",
         "eventName": "EnterAvatarBookUI", "free": true, "seconds": 4},
         "completeLogicType": 6, "completeLogicParam": {"widgetName": "PartnerBookUI"}},
        {"_index": 2, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "PartnerBookUI"}, "contentLogicType": 90,
         "contentLogicParam": {"free": true, "seconds": 4},
         "completeLogicType": 6, "completeLogicParam": {"widgetName": "AvatarPanelUI"}},
        {"_index": 3, "keyEvent": true, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "AvatarPanelUI"},
         "contentLogicType": 40, "contentLogicParam": {"free": true, "seconds": 4}, "completeLogicType": 7}]}]}])");
    guide.loadTemplate();
    guide.run();
    enterTown();
    const std::string partner = "tap btnPartner\nwait PartnerBookUI\npass 1\ntap partner1\nwait AvatarPanelUI\npass 1";
    const std::string back = "\ntap AvatarPanelUI/btnReturn\npass 1\ntap PartnerBookUI/btnReturn\npass 1";
    ASSERT_TRUE(play(partner));
    EXPECT_FALSE(wantedTap());
    ASSERT_TRUE(play(back + "\npass 6"));
    EXPECT_TRUE(wantedTap());  // it begins in the town
    ASSERT_TRUE(play(partner));
    EXPECT_FALSE(wantedTap());
    ASSERT_TRUE(play(back + "\ntap btnAvatar\nwait PartnerBookUI\npass 1\ntap avatar1\nwait AvatarPanelUI\npass 1"));
    EXPECT_TRUE(wantedTap());
}

TEST_F(Guide, TheTownMovesOnlyWhenThePlayerPressesTheArrow) {
    arrive();
    const auto tower = [] { return sight::middleOf(*Tour::find("EventTimeClimbEntrancePage/door")).x; };
    lobby().jumpToPercentBothDirection(0, 0);
    teach(68, {{"free", true}, {"seconds", 4}});
    const float outOfSight = tower();
    frames.pass(5);
    EXPECT_EQ(tower(), outOfSight);
    tapWanted();
    frames.pass(1);
    const float inSight = tower();
    EXPECT_NEAR(inSight, 960, 100);
    EXPECT_NEAR(wantedTap().value_or(Vec2{}).x, inSight, 1);
    lesson->abandon();
    frames.pass(5);
    EXPECT_EQ(tower(), inSight);

    lobby().jumpToPercentBothDirection(0, 0);
    teach(68);  // holds the hand: Enter presses the arrow, too
    ASSERT_TRUE(play("press E\nlift E\npass 1\npress enter\nlift enter\npass 1"));
    EXPECT_NEAR(tower(), inSight, 1);
}

TEST_F(Guide, AHintNeverMovesTheKeysRing) {
    arrive();
    const auto press = [this](const std::string& key) {
        ASSERT_TRUE(play(format("press %s\nlift %s\npass 1", {key, key})));
    };
    const auto isInSight = [] {
        return KeyRing::shownOn && sight::openPlaceOf(*KeyRing::shownOn, sight::shownNodes());
    };
    const auto pointAt = [&](int content, const char* widget) {
        if (lesson) lesson->abandon();
        frames.pass(3);
        EXPECT_TRUE(isInSight());
        teach(content, {{"widgetName", widget}, {"free", true}});
        frames.pass(4);
        EXPECT_TRUE(wantedTap());
    };
    press("E");  // it shows itself
    const Widget* chosen = KeyRing::shownOn;
    pointAt(10, "btnQuest");
    EXPECT_EQ(KeyRing::shownOn, chosen);
    pointAt(7, "EventArenaEntrancePage");  // out of sight
    EXPECT_EQ(KeyRing::shownOn, chosen);
    for (int house = 0; house < 4; ++house) {  // none of them is the arrow that leads there
        press("right");
        ASSERT_TRUE(KeyRing::shownOn);
        EXPECT_EQ(KeyRing::shownOn->getName(), "door");
    }
    const Widget* beside = KeyRing::shownOn;
    EXPECT_NE(beside, chosen);
    pointAt(10, "btnQuest");
    EXPECT_EQ(KeyRing::shownOn, beside);
}

TEST_F(Guide, AHintStandsByThePowerThatIsFarBelowTheAdvisedOne) {
    arrive("server/newcomer.json");
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [{"_index": 1,
        "triggerLogicType": 38, "contentLogicType": 8, "completeLogicType": 7,
        "contentLogicParam": {"widgetName": "StageMessageUI", "childName": "lbOwnPower", "free": true}}]}]}])");
    guide.loadTemplate();
    guide.run();
    for (const int stageId : {101, 108}) {
        SCOPED_TRACE(stageId);
        openScreen<StageMessageUI>([stageId](StageMessageUI& notice) {
            notice.setChapterAndStage(1, stageId, false);
            notice.show();
        });
        frames.pass(1);
        EXPECT_EQ(wantedTap().has_value(), stageId == 108);
        screens.hideAll();
        frames.pass(0.5f);
    }
}

TEST_F(Guide, TheSecondTapBesideTheTargetOffersToSkip) {
    arrive();
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [{"_index": 1,
        "triggerLogicType": 1, "contentLogicType": 10, "completeLogicType": 7,
        "contentLogicParam": {"widgetName": "btnQuest", "eventName": "EventTaskPage"}}]}]}])");
    guide.loadTemplate();
    guide.run();
    frames.pass(0.2f);
    const std::string strayTaps = "tap 300,700\nabsent PromptUI\ntap 300,700\nwait PromptUI\n";
    ASSERT_TRUE(play(strayTaps + "tap PromptUI/canclebtn\npass 0.3\n" + strayTaps + "tap PromptUI/OKbtn\npass 0.3"));
    EXPECT_TRUE(guide.isLearnt(1, 1));
    EXPECT_FALSE(wantedTap());
    EXPECT_EQ(sent("saveGuideStep"), 1);
}

TEST_F(Guide, WhatIsOnlyDraggedOntoTheTargetOrOffItPressesNothing) {
    arrive();
    teach(10, {{"widgetName", "btnQuest"}, {"eventName", "EventTaskPage"}});
    frames.pass(0.5f);
    ASSERT_TRUE(wantedTap());
    const Vec2 target = *wantedTap(), beside{300, 700};
    for (const auto& [from, to] : {std::pair{beside, target}, std::pair{target, beside}}) {
        Input::get().touch(TouchType::began, from);
        Input::get().touch(TouchType::moved, to);
        Input::get().touch(TouchType::ended, to);
        frames.pass(0.6f);
        EXPECT_EQ(wantedTap(), target);
    }
    tapWanted();
    EXPECT_TRUE(shows("TaskPanelUI"));
}

TEST_F(Guide, AFightThatALessonHasHeldUpGoesOnAfterIt) {
    arrive();
    teach(1, {{"stageId", 101}});
    ASSERT_TRUE(play("wait BattleUILayer within 60\npass 3"));
    const auto isHeldUp = [] { return BattleFieldScene::getRuningInstance()->standstill().isEverythingHeld(); };
    teach(19, {{"widgetName", "fireAndSwitch"}, {"pause", true}});
    frames.pass(0.2f);
    EXPECT_TRUE(isHeldUp());
    lesson->abandon();
    EXPECT_FALSE(isHeldUp());
}

// --- Lessons ---

constexpr const char* threeLessons = R"([{"tmplId": 5, "contents": [
    {"_index": 3, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "triggerLogicType": 2, "triggerLogicParam": {"eventName": "later", "cutSceneId": 1},
         "contentLogicType": 6, "completeLogicType": 1}]},
    {"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 2, "keyEvent": true, "triggerLogicType": 1, "contentLogicType": 6, "completeLogicType": 13,
         "completeLogicParam": {"eventName": "second"}},
        {"_index": 1, "triggerLogicType": 2, "triggerLogicParam": {"eventName": "first", "cutSceneId": 7},
         "contentLogicType": 6, "completeLogicType": 1},
        {"_index": 3, "triggerLogicType": 1, "contentLogicType": 6, "completeLogicType": 13,
         "completeLogicParam": {"eventName": "third"}}]},
    {"_index": 2, "blockCompleteLogic": 2, "blockCompleteLogicParam": {"stageTmplId": 101}, "contents": [
        {"_index": 1, "triggerLogicType": 1, "contentLogicType": 6, "completeLogicType": 7}]}]}])";

void tell(const char* event, int number = 0) { Events::get().dispatch(event, &number); }

TEST_F(Guide, LessonsFollowEachOtherAndAreRememberedByTheServer) {
    arrive();
    load(threeLessons);
    guide.loadTemplate();
    guide.run();
    const auto index = [this] { return guide.getCurrentGuideBlockData(5)["_index"].asInt(); };

    tell("second");  // not yet its turn
    tell("first", 6);
    tell("first", 7);
    EXPECT_EQ(sent("saveGuideStep"), 0);
    tell("second");  // the key event: from here on the lesson is learnt
    EXPECT_EQ(sent("saveGuideStep"), 1);
    EXPECT_EQ(index(), 1);
    tell("third");  // its end says nothing more; the second one's goal is met
    EXPECT_EQ(sent("saveGuideStep"), 2);
    EXPECT_EQ(index(), 3);

    logInAgain();
    EXPECT_EQ(index(), 3);
    tell("later", 1);
    EXPECT_TRUE(guide.isLearnt(5, 3));
}

TEST_F(Guide, KilledBeforeItsKeyEventALessonBeginsAgain) {
    arrive();
    load(threeLessons);
    guide.loadTemplate();
    guide.run();
    const auto isLearning = [this](int index) { return guide.getCurrentGuideBlockData(5)["_index"].asInt() == index; };

    tell("first", 7);
    logInAgain();
    tell("second");  // it waits for the first again
    EXPECT_EQ(sent("saveGuideStep"), 0);
    tell("first", 7);
    tell("second");
    logInAgain();  // learnt, though it had a third step
    EXPECT_FALSE(isLearning(1));
}

TEST_F(Guide, ALessonWithNothingToShowBeginsAgainAndThenEnds) {
    arrive();
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "triggerLogicType": 8, "triggerLogicParam": {"gold": 0}, "contentLogicType": 10,
         "contentLogicParam": {"widgetName": "btnQuest", "eventName": "Nothing"}, "completeLogicType": 7},
        {"_index": 2, "triggerLogicType": 2, "triggerLogicParam": {"eventName": "never", "cutSceneId": 1},
         "contentLogicType": 6, "completeLogicType": 7}]}]}])");
    guide.loadTemplate();
    guide.run();
    for (int times = 0; times < 4; ++times) {
        frames.pass(1);
        ASSERT_TRUE(wantedTap()) << times;
        tapWanted();
        EXPECT_FALSE(wantedTap());
        EXPECT_TRUE(guide.isOccupy(GuideSystemManager::mainScreen));
        frames.pass(7);
    }
    EXPECT_TRUE(guide.isLearnt(1, 1));
    EXPECT_FALSE(guide.isOccupy(GuideSystemManager::mainScreen));
}

TEST_F(Guide, WhoeverHasClosedAPageIsNotSentOutOfIt) {
    arrive();
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [
        {"_index": 1, "keyEvent": true, "triggerLogicType": 14, "triggerLogicParam": {"duration": 0.6},
         "contentLogicType": 8, "contentLogicParam": {"widgetName": "TaskPanelUI", "childName": "btnClose"},
         "completeLogicType": 14, "completeLogicParam": {"widgetName": "TaskPanelUI"}}]}]}])");
    guide.loadTemplate();
    guide.run();
    EXPECT_TRUE(play("pass 1"));
    EXPECT_TRUE(guide.isLearnt(1, 1));
}

TEST_F(Guide, AnUpgradeThatCannotBePaidWaitsUntilItCanOrIsMade) {
    arrive("server/apprentice.json");
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 5,
        "blockCompleteLogicParam": {"spellLevel": 2}, "contents": [
        {"_index": 1, "triggerLogicType": 33, "contentLogicType": 10, "completeLogicType": 7,
         "contentLogicParam": {"widgetName": "btnAvatar", "eventName": "EnterAvatarBookUI"}},
        {"_index": 2, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "PartnerBookUI"}, "contentLogicType": 90,
         "completeLogicType": 7},
        {"_index": 3, "triggerLogicType": 5, "triggerLogicParam": {"widgetName": "AvatarPanelUI"}, "contentLogicType": 40,
         "completeLogicType": 7},
        {"_index": 4, "triggerLogicType": 14, "triggerLogicParam": {"duration": 0.3}, "contentLogicType": 41,
         "completeLogicType": 17}]}]}])");
    guide.loadTemplate();
    guide.run();
    for (int step = 1; step < 4; ++step) {
        frames.pass(1);
        ASSERT_TRUE(wantedTap()) << step;
        tapWanted();
    }
    frames.pass(1);
    ASSERT_TRUE(wantedTap());
    account().setGold(0);
    tapWanted();
    ASSERT_TRUE(
        play("tap PromptUI/canclebtn\ntap btnReturn\npass 1\ntap btnReturn\npass 9\ntap btnQuest\nwait TaskPanelUI"));
    EXPECT_FALSE(guide.isOccupy(GuideSystemManager::mainScreen));  // it waits until there is gold again
    EXPECT_FALSE(guide.isLearnt(1, 1));

    ASSERT_TRUE(play("tap TaskPanelUI/btnClose\ngone TaskPanelUI"));
    account().setGold(100000);
    for (const auto& hero : account().getGameAvatarList()) hero->getGameSpellByIndex(1)->setSpellLevel(2);
    frames.pass(3);
    EXPECT_FALSE(wantedTap());
    EXPECT_TRUE(guide.isLearnt(1, 1));  // by doing it
}

TEST_F(Guide, TheNextPlayerLearnsForThemself) {
    arrive();
    load(R"([{"tmplId": 1, "contents": [
        {"_index": 1, "blockCompleteLogic": 1, "contents": [{"_index": 1, "keyEvent": true, "triggerLogicType": 1,
         "contentLogicType": 6, "completeLogicType": 1}]},
        {"_index": 2, "blockCompleteLogic": 1, "contents": [{"_index": 1, "triggerLogicType": 8,
         "triggerLogicParam": {"gold": 0}, "contentLogicType": 10, "completeLogicType": 7,
         "contentLogicParam": {"widgetName": "btnQuest", "eventName": "EventTaskPage"}}]}]}])");
    guide.loadTemplate();
    guide.run();
    frames.pass(0.5f);
    ASSERT_TRUE(wantedTap());
    qd::GameWorld::getInstance()->sid = "forgotten";
    net().getEnergy();
    ASSERT_TRUE(play(R"(tap LogInAgainPromptUI/OKbtn
wait AccountUI)"));
    EXPECT_FALSE(wantedTap());
    const int reports = sent("saveGuideStep");
    ASSERT_TRUE(play(R"(tap txtName
type Wren
tap txtPwd
type tallow
tap btnLogin
tap NoticeUI/btnOK
tap btnEnter
wait MainScene
pass 1)"));
    EXPECT_EQ(sent("saveGuideStep"), reports + 1);  // the first lesson anew
    EXPECT_TRUE(wantedTap());
}

TEST_F(Guide, ABrokenFileOnlyCostsItsLessons) {
    arrive();
    for (const char* broken : {"[", R"([{"tmplId": "x"}])", R"([{"tmplId": 1}])",
                               R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 99}]}])"}) {
        load(broken);
        guide.loadTemplate();
        guide.run();
        EXPECT_TRUE(guide.getRunningBlocks().empty()) << broken;
    }
    // A step of unknown kinds is passed over.
    load(R"([{"tmplId": 1, "contents": [{"_index": 1, "blockCompleteLogic": 1, "contents": [{"_index": 1,
        "triggerLogicType": 99, "contentLogicType": 999, "completeLogicType": 99}]}]}])");
    guide.loadTemplate();
    guide.run();
    EXPECT_TRUE(guide.isLearnt(1, 1));
}

}  // namespace
