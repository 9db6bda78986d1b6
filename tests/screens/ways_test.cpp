// The ways into a battle, while they are open and while they aren't, and the way out of one.
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/UI/MainScene/Activity/ActivityChooseUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCommonUI.h"
#include "Classes/UI/MainScene/Adventure/AdventurePageUI.h"
#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/MainScene/Stage/StageChooseUI.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/Stage/SweepSuccessUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeLoadingUI.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeMainUI.h"
#include "Classes/UI/MainScene/Task/task_places.h"
#include "Classes/UI/MainScene/Tower/ClimbMainUI.h"
#include "Classes/UI/MainScene/Trial/TrialDifficultUI.h"
#include "Pages.h"
#include "account/StageEndMsg.h"
#include "account/activities/AccountActivities.h"
#include "account/adventure/AccountAdventure.h"
#include "account/survival/events.h"
#include "account/tower/AccountTower.h"
#include "account/trials/AccountTrials.h"
#include "proto/stage_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

namespace {

struct Ways : Pages {
    static qd::GameWorld& world() { return *qd::GameWorld::getInstance(); }
    static void setWins(uint32_t stage, int wins) { account().getGameStageByTmplId(stage)->totalTimes = wins; }

    // Closes whatever is open; true if that was among it.
    bool takeScreen(Str name) {
        const bool wasOpen = screens.findNode(name);
        screens.hideAll();
        pass();
        return wasOpen;
    }
};

TEST_F(Ways, AreClosedBelowTheirLevelAndOnceTheDaysTriesAreUsedUp) {
    static constexpr uint32_t daily = 31, trial = 1, midnightStage = 1103;
    const struct {
        const char* what;
        Fn<int> tryWith;  // so many left
        const char* next;
        bool hasLevel = true;  // that it opens from
    } all[] = {
        {"daily",
         [this](int left) {
             qd::GameActivity& activity = *account().activities().createActivity(daily);
             activity.setTimes(activity.getTemplate()->count - left, qd::serverSeconds());
             touch(open<ActivityCommonUI>([](auto& page) { page.setActivityTemplate(daily); }), "GameStartBtn");
         },
         "StageAvatarChooseUI"},
        {"trial",
         [this](int left) {
             const auto reply = qd::MessageGetElementInstance::create(qd::MessageType::reply);
             reply->elementExercise = {{trial, {trial, left}}};
             account().trials().handle_getElementInstance(*reply);
             Node* easiest = open<TrialDifficultUI>([](auto& page) { page.setData(trial); })->getGuideNode();
             touch(easiest->getParent(), easiest->getName());
         },
         "StageMessageUI"},
        {"midnight",
         [this](int left) {
             account().unlockStage(midnightStage)->setCurCanBattleCount(left);
             touch(open<StageMessageUI>([](auto& page) { page.setChapterAndStage(1, midnightStage, true); }),
                   "btnBattle");
         },
         "StageAvatarChooseUI", false},
    };
    const int level = account().getLevel();
    for (const auto& [what, tryWith, next, hasLevel] : all) {
        SCOPED_TRACE(what);
        tryWith(0);
        EXPECT_FALSE(takeScreen(next));
        tryWith(1);
        EXPECT_TRUE(takeScreen(next));
        if (!hasLevel) continue;
        account().setLevel(1);
        tryWith(1);
        EXPECT_FALSE(takeScreen(next));
        account().setLevel(level);
    }
}

TEST_F(Ways, AStagesNoticeTellsThePowerOfWhoeverSailsThere) {
    constexpr uint32_t fire = 8, ice = 9;
    const auto heroes = account().getGameAvatarList();
    ASSERT_GE(heroes.size(), 2u);
    const auto &story = heroes[0], &other = heroes[1];
    ASSERT_NE(story->getPower(), other->getPower());
    account().setBattleFormation(qd::storyFormation, {.avatarId = story->getId()});
    account().setBattleFormation(fire, {.avatarId = other->getId()});
    const auto told = [&](uint32_t mode) {
        screens.hideAll();
        const auto* notice = open<StageMessageUI>([=](auto& page) {
            mode == qd::storyFormation ? page.setChapterAndStage(1, 101, false)
                                       : page.setElementStage({.stageId = 101, .formationKind = mode});
        });
        return std::stoi(notice->getChild<Text>("enemySheet/lbOwnPower")->getString());
    };
    for (const auto& current : {story, other}) {  // whose team was looked at last
        account().setCurrentGameAvatar(current->getId());
        EXPECT_EQ(told(qd::storyFormation), story->getPower());
        EXPECT_EQ(told(fire), other->getPower());
        EXPECT_EQ(told(ice), story->getPower()) << "nobody has been chosen there";
    }
}

TEST_F(Ways, TheTowerBeginsAnewOnlyOnceItsChestIsTaken) {
    const auto askAnew = [this](int chestWaits) {
        const auto reply = qd::MessageGetClimbInfo::create(qd::MessageType::reply);
        reply->tower = {.stageTmplId = 1, .curLevel = 2, .isCross = chestWaits};
        account().tower().handle_getClimbInfo(*reply);
        touch(open<ClimbMainUI>(), "btnReset");
    };
    askAnew(1);
    EXPECT_EQ(takeMessage(), "Take this floor's chest first");
    EXPECT_EQ(asked(), "");
    askAnew(0);
    EXPECT_THAT(asked(), StartsWith("Begin again at the first floor"));
}

TEST_F(Ways, AMidnightStageOpensWithItsEveningOneWhoseFirstWinIsSpecial) {
    static constexpr int evening = 203, midnight = 1203;
    account().unlockStage(midnight);
    for (const int wins : {0, 1}) {
        setWins(evening, wins);
        auto* map = open<StageChooseUI>([](auto& page) { page.setChoice({midnight}); });
        tapOn(map->getStageNodeByTmplId(midnight));
        EXPECT_EQ(takeMessage(), wins ? "" : "Win it in the evening first");
        EXPECT_EQ(takeScreen("StageMessageUI"), wins > 0);

        Node* notice = open<StageMessageUI>([](auto& page) { page.setChapterAndStage(2, evening, false); });
        EXPECT_EQ(isShown(notice, "firstWin"), wins == 0);
        screens.hideAll();
    }
}

TEST_F(Ways, ThePierIsOpenWithinItsHoursToWhoeverHasTheStake) {
    auto& rules = *qd::getTemplate<qd::SurvivalChallengeTemplate>(1);
    const auto asShipped = std::exchange(rules.timePhaseVec, {{12, 14}});
    const struct {
        int hour, minute, second;
        bool isOpen;
    } cases[] = {{11, 59, 59, false}, {12, 0, 1, false},   {12, 0, 2, true},
                 {13, 59, 58, true},  {13, 59, 59, false}, {14, 0, 2, false}};
    auto* pier = open<SurvivalChallengeMainUI>([](auto& page) { page.setData(1); });
    const time_t start = qd::serverSeconds();
    int days = 0;  // later: each on its own
    for (const auto& [hour, minute, second, isOpen] : cases) {
        tm time{};
        localtime_r(&start, &time);
        time.tm_mday += ++days;
        time.tm_hour = hour;
        time.tm_min = minute;
        time.tm_sec = second;
        time.tm_isdst = -1;
        later(double(mktime(&time) - qd::serverSeconds()));
        touch(pier, "GameStartBtn");
        EXPECT_EQ(screens.findNode("StageAvatarChooseUI") != nullptr, isOpen) << hour << ":" << minute;
        screens.closeNodeByName("StageAvatarChooseUI");
        EXPECT_EQ(takeMessage(), isOpen ? "" : "The pier is closed at this hour");
    }
    rules.timePhaseVec = asShipped;
    later(3600);
    account().setGold(0);
    touch(pier, "GameStartBtn");
    EXPECT_EQ(takeMessage(), "Not enough gold");
}

TEST_F(Ways, AMatchThatBreaksOffLeavesNothingOfItsFight) {
    open<SurvivalChallengeLoadingUI>([](auto& versus) { versus.setData("Dusky Gull", 34, 3, 1, 901); });
    raise(qd::ev::survivalStartFightEvent);
    ASSERT_TRUE(world().getRunningInstance());
    raise(ev::SocketDisConnectPassiveHandlerEvent);
    EXPECT_FALSE(world().getRunningInstance());
    EXPECT_THAT(qd::GameObjectManager::getInstance()->getGameObjectsByType(qd::ObjectKind::Scene), testing::IsEmpty());
}

TEST_F(Ways, OnceMoreAsksForItsEnergyFirst) {
    world().setBattleEntranceData({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 108});
    hear({"Replay"});
    for (const int energy : {7, 100}) {
        account().setEnergy(energy);
        Node* hud = onScene(make<Node>());
        hud->setScale(2);
        showLoss(*hud);
        pass(3);
        touch(hud->getChild("LostUI"), "btnReplay");
        EXPECT_EQ(heard.size(), energy == 100) << energy;
        hud->removeFromParent();
    }
}

TEST_F(Ways, TheBoardHangsOutWhatRunsAndWhatIsOnToday) {
    constexpr uint32_t purseHunt = 1, bigGun = 3, cashOffice = 21, trainingYard = 31;
    const time_t now = qd::serverSeconds();
    tm local{};
    localtime_r(&now, &local);
    auto* board = open<ActivityChooseUI>([&](auto& page) {
        page.setData({{purseHunt, 1, now + 60},
                      {bigGun, 3, now},
                      {cashOffice + local.tm_wday, 2, 0},
                      {trainingYard + (local.tm_wday + 1) % 7, 4, 0}});
    });
    const auto posters = textsIn(board);
    for (const char* hangs : {"Purse hunt", "The cash office"}) EXPECT_THAT(posters, Contains(hangs));
    for (const char* isGone : {"The big gun", "The training yard"}) EXPECT_THAT(posters, Not(Contains(isGone)));
}

TEST_F(Ways, PatrolsThatBringALevelAnnounceIt) {
    for (const int levels : {0, 1}) {
        const auto patrols = qd::MessageSweepStage::create(qd::MessageType::reply);
        patrols->rewards = {{6, 240, false, {{2001, 2}}}};
        patrols->accountLevelBefore = account().getLevel() - levels;
        open<SweepSuccessUI>([&](auto& report) { report.setData(*patrols); });
        pass(3);
        EXPECT_EQ(takeScreen("AccountLvlupUI"), levels > 0);
    }
}

TEST_F(Ways, ATaskLeadsToWhereItIsDone) {
    constexpr int ordinaryWins = 3, midnightWins = 4, tower = 36;
    std::vector<std::string> places;
    listeners.on<StageChoice>(MsgName::enterChooseLevelPage, [&](StageChoice* map) {
        places.push_back(account().getStageInfoByTmplId(map->stageId).isElite ? "midnight" : "evening");
    });
    for (const int kind : {ordinaryWins, midnightWins, tower})
        goToPlaceOf({.logicType = "StatisticExceed", .params = {{"statisticType", kind}}});
    for (const int kind : {1, 2}) goToPlaceOf({.logicType = "StageFinishCount", .params = {{"type", kind}}});
    EXPECT_THAT(places, ElementsAre("evening", "midnight", "evening", "midnight"));
    goToPlaceOf({.logicType = "StageFinish", .params = {{"stageId", 1208}}});  // not reached yet
    EXPECT_EQ(places.size(), 4u);
    pass();
    EXPECT_TRUE(screens.findNode("ClimbMainUI"));
}

TEST_F(Ways, PatrolsTakeAllStarsAndAPassEach) {
    constexpr int pass = 5020;
    account().getGameStageByTmplId(101)->star = 2;
    Node* notice = open<StageMessageUI>([](auto& page) { page.setChapterAndStage(1, 101, false); });
    EXPECT_FALSE(isShown(notice, "starSheet/SweepNode"));
    screens.hideAll();
    account().getGameStageByTmplId(101)->star = 3;
    notice = open<StageMessageUI>([](auto& page) { page.setChapterAndStage(1, 101, false); });
    const int passes = account().getItemStack(pass);
    const uint64_t gems = account().getSuperMoney();
    touch(notice, "starSheet/SweepNode/ButtonSweepOne");
    EXPECT_TRUE(screens.findNode("SweepSuccessUI"));
    EXPECT_EQ(account().getItemStack(pass), passes - 1);
    EXPECT_EQ(account().getSuperMoney(), gems);
}

TEST_F(Ways, WhoeverTakesNobodyAlongIsAskedAndWhoeverIsChosenComes) {
    account().getBattleFormation(qd::storyFormation).partnerIds.clear();
    account().switchBattleFormation(qd::storyFormation);
    auto* team = open<StageAvatarChooseUI>(
        [](auto& page) { page.setBattleEntranceData({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 101}); });
    touch(team, "btnConfirm");
    EXPECT_EQ(asked(), "Nobody comes along. Sail alone?");
    screens.closeNodeByName("PromptUI");

    touch(team, "panelRole/btnPartner");
    touch(team->getHeadButtonByTmplId(2), "button");
    touch(team, "btnConfirm");
    EXPECT_EQ(account().getSelectedPartner(1), account().findGamePartner(2));
}

TEST_F(Ways, AnAdventureWaitsForItsLevel) {
    const auto& adventure = *qd::getTemplate<qd::AdventureTemplate>(1);
    for (const int level : {1, 38}) {
        account().setLevel(level);
        touch(open<AdventureDifficultyPageUI>([&](auto& page) { page.refreashData(&adventure); }), "Button_1");
        EXPECT_EQ(account().adventure().isOpenAdventure(), level == 38);
    }
}

TEST_F(Ways, AWinBeginsWithTheHerosNewLevelAndTellsWhatDidntFit) {
    world().setBattleEntranceData({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 108});
    qd::StageEndMsg end{.won = true, .avatarLevelUp = true, .avatarLevel = 37};
    end.reward = {.stageId = 108, .star = 2};
    end.reward.items = {{1011, 2}, {2001, 0}};
    Node* hud = onScene(make<Node>());
    hud->setScale(2);
    showStageResult(*hud, end);
    pass(3);
    ASSERT_TRUE(hud->getChild("StageLvlupUI"));
    EXPECT_FALSE(hud->getChild("StageWin"));
    touch(hud->getChild("StageLvlupUI"), "background");
    pass(3);
    Node* win = hud->getChild("StageWin");
    ASSERT_TRUE(win);
    EXPECT_TRUE(isShown(win, "panel5/txt"));
    const auto height = [win](Str star) { return win->getChild("panel1/" + star)->getY(); };
    EXPECT_GT(height("xingxing3"), height("xingxing2") + 100) << "two have fallen into their places";
}

}  // namespace
