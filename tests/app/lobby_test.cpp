// The town with a seasoned player in it, and a game server that answers.
#include "Lobby.h"

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Collection/events.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Trial/events.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/Utils/cover.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "account/chat/events.h"
#include "account/events.h"
#include "account/names.h"
#include "account/tower/AccountTower.h"
#include "app/workshop/samples/sample_account.h"
#include "frame/Town.h"
#include "guild/guild.h"
#include "net/MessageConvert.h"
#include "net/ServerManager.h"
#include "net/socket_events.h"
#include "server/FullDisk.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

using namespace testing;

namespace {

// Takes what a route hands it.
struct ItemPage : Screen<ItemPage> {
    static inline std::vector<int> shownStacks;
    void setItem(qd::GameItem& item) { shownStacks.push_back(item.getStack()); }
};

// Who was too new for them at the login isn't stopped by them after a battle.
TEST_F(Lobby, theNewsAreReadAfterALogin) {
    arrive();
    const qd::SystemNoticeTmp market{.title = "The market is open again", .image = "ui/notice/market.png"};
    const auto showsNews = [&](int level) {
        account().setLevel(level);
        enterTown();
        return Tour::find("SystemNoticeUI") != nullptr;
    };
    account().addSystemNotice(market);
    EXPECT_FALSE(showsNews(5));
    EXPECT_FALSE(showsNews(6));
    account().addSystemNotice(market);
    EXPECT_TRUE(showsNews(6));
}

TEST_F(Lobby, whatIsTriedOutIsFoughtWithAndGivenBack) {
    arrive();
    const qd::Id own = account().getCurrentGameAvatar()->getId();
    const auto heroAndGun = [] {
        const qd::GameAvatar& hero = *account().getCurrentGameAvatar();
        return std::pair(hero.getTmplId(), hero.getCurrentWeapon()->getTmplId());
    };
    const auto before = heroAndGun();
    constexpr bool aHero = false, aGun = true;
    const char* win = "tap autoFight\nwait StageWin within 200\npass 4\ntap StageWin/btnReturn";
    const char* lose = "tap FailuretipsUI/goOn\ntap LostUI/btnReturn";
    const char* leave = "tap SystemFunctionUI/pause\ntap btnHome";
    const std::function<void()> fall = [] {
        account().getCurrentGameAvatar()->setHp(0, true);
        account().getCurrentGameAvatar()->setAvatarState(qd::AVATARSTATE_DEATH);
    };
    const std::function<void()> loseServer = [this] {
        EXPECT_EQ(errors(), errorsBeforeTown);
        server.reset();
    };
    const struct {
        bool isGun;
        const char* wayOut;
        std::function<void()> happens = {};
    } tries[] = {{aHero, win},   {aGun, win},   {aHero, lose, fall},       {aGun, lose, fall},
                 {aHero, leave}, {aGun, leave}, {aHero, leave, loseServer}};
    for (const auto& [isGun, wayOut, happens] : tries) {
        SCOPED_TRACE(std::string(isGun ? "a gun: " : "a hero: ") + wayOut);
        isGun ? raise(ev::TryoutWeapon, 7) : raise(ev::TryoutAvatar, 3);
        if (isGun) {
            ASSERT_TRUE(play("tap head0"));  // who is to carry it
        }
        ASSERT_TRUE(play("tap btnConfirm\nwait autoFight\npass 3"));
        EXPECT_NE(heroAndGun(), before);
        if (happens) happens();
        ASSERT_TRUE(play(std::string(wayOut) + "\nwait MainScene\npass 1"));
        EXPECT_EQ(account().getCurrentGameAvatar()->getId(), own);
        EXPECT_EQ(heroAndGun(), before);
        EXPECT_FALSE(account().findGameAvatar(3));
    }
}

// Its wounds show in the tower alone.
TEST_F(Lobby, AFloorThatIsLeftIsOver) {
    arrive();
    ASSERT_TRUE(play(R"(tap EventTimeClimbEntrancePage/door
tap ClimbMainUI/btnBattle
tap btnConfirm
wait autoFight
pass 3)"));
    EXPECT_TRUE(account().tower().inBattle());
    ASSERT_TRUE(
        play("tap SystemFunctionUI/pause\ntap btnHome\nwait ClimbMainUI\npass 1\npress back\nlift back\npass 1"));
    EXPECT_FALSE(account().tower().inBattle());
}

// The veteran has won the first chapter.
TEST_F(Lobby, TheTownThanksForWhatItsPlayerHasDone) {
    arrive();
    const std::function<bool(const Node&, Vec2)> hasFigureAt = [&](const Node& part, Vec2 place) {
        return part.getPosition() == place ||
               std::ranges::any_of(part.getChildren(), [&](const auto& child) { return hasFigureAt(*child, place); });
    };
    EXPECT_TRUE(hasFigureAt(lobby(), {3460, 238}));
    EXPECT_FALSE(hasFigureAt(lobby(), {3775, 285})) << "that is for the second";
}

}  // namespace

TEST_F(Lobby, EveryEntranceAndButtonOpensOneScreenEvenWhenTappedTwice) {
    arrive();
    const std::pair<const char*, const char*> ways[] = {
        {"EventChooseLevelPage/door", "StageChooseUI"},
        {"EventEquipEntrancePage/door", "WeaponLibraryUI"},
        {"EventTraderEntrancePage/door", "ShopWindowUI"},
        {"EventAllianceEntrancePage/door", "JoinGuildPanelUI"},
        {"btnMall", "MallMainUI"},
        {"btnActivity", "TaskPanelUI"},
        {"btnQuest", "TaskPanelUI"},
        {"btnStorehouse", "BagPageUI"},
        {"btnPartner", "PartnerBookUI"},
        {"btnAvatar", "PartnerBookUI"},
        {"btnCollect", "CollectUI"},
        {"btnChat", "ChatPanelUI"},
        {"dailyReward", "TaskPanelUI"},
        {"recharge", "VipPanelUI"},
        {"imgPhoto", "SettingInfoUI"},
    };
    for (const auto& [way, screen] : ways) {
        tapAtOnce(way, 2);
        frames.pass(0.3f);
        EXPECT_TRUE(screens.findNode(screen)) << way;
        EXPECT_EQ(screens.getRuningNodesCount(), 1) << way;
        EXPECT_EQ(shows("btnExpand"), screen == std::string("StageChooseUI")) << way;  // the map keeps it, folded
        raise(MsgName::clickReturnButton);
        frames.pass(0.1f);
        EXPECT_TRUE(shows("btnExpand"));
    }
    EXPECT_EQ(errors(), errorsBeforeTown);
}

TEST_F(Lobby, WhoReadsWhatWasSaidBeforeGoesOnReadingWhenSomebodySpeaks) {
    arrive();
    const auto hear = [this](const std::string& words) {
        account().chat().addChatMsg({.type = qd::ChatChannel::world,
                                     .sendTime = qd::GetCurrentServerTime(),
                                     .content = words,
                                     .sender = {.accountId = 99, .name = "Mara"}});
        raise(qd::ev::ChatGetMsgListFinished);
        frames.pass(0.1f);
    };
    const auto linesInSight = [] {
        std::map<std::string, int> heights;
        for (const Node* node : sight::shownNodes())
            if (const auto* text = dynamic_cast<const Text*>(node); text && text->getString().starts_with("line"))
                heights[text->getString()] = int(sight::middleOf(*text).y);
        return heights;
    };
    ASSERT_TRUE(play("tap btnChat"));
    for (int line = 10; line < 30; ++line) hear("line " + std::to_string(line));
    EXPECT_TRUE(linesInSight().contains("line 29"));
    ASSERT_TRUE(play("swipe 400,400 400,100"));
    const auto before = linesInSight();
    EXPECT_FALSE(before.empty() || before.contains("line 29"));
    hear("line 30");
    EXPECT_EQ(linesInSight(), before);
}

TEST_F(Lobby, ALockedFeatureSaysWhenItOpensAndANewOneIsAnnouncedAndGetsItsButton) {
    arrive("server/newcomer.json");
    ASSERT_TRUE(play("tap EventAllianceEntrancePage/door"));
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
    EXPECT_TRUE(shows("SystemMessageUI"));
    const char* buttons[] = {"btnActivity", "btnChip", "btnCollect", "signin"};
    for (const char* button : buttons) EXPECT_FALSE(shows(button)) << button;

    // Chips are announced; the others just appear.
    for (const char* name : {qd::FunctionName::chip, qd::FunctionName::collectSystem, qd::FunctionName::dailyTask,
                             qd::FunctionName::signIn}) {
        auto* feature = qd::getTemplate<qd::FunctionOpenTemplate>(qd::getFunctionTmplByTypeName(name)->tmplId);
        const qd::FunctionOpenTemplate asItWas = *feature;
        feature->accountLevel = feature->stageId = 0;
        account().checkFunctionOpen(true);
        *feature = asItWas;
    }
    raise(ev::checkFunctionOpen);
    ASSERT_TRUE(play("pass 0.3\ntap FunctionOpenPanelUI/bg\ngone FunctionOpenPanelUI"));
    for (const char* button : buttons) EXPECT_TRUE(shows(button)) << button;
    EXPECT_EQ(account().getNewFunctionTmplId(), 0u);
}

TEST_F(Lobby, WhyABattleCouldNotBeSettledIsToldOnceInTheTown) {
    arrive();
    const auto refused = qd::ServerMessage::create(2031);
    refused->errorCode = -36;
    MessageErrorHandler::report(*refused);
    EXPECT_FALSE(shows("SystemMessageUI"));
    enterTown();
    EXPECT_TRUE(play("expect SystemMessageUI has cannot be raised"));
    frames.pass(4);
    enterTown();
    EXPECT_FALSE(shows("SystemMessageUI"));
}

TEST_F(Lobby, TheFoldedMenuHasOneDotForAll) {
    arrive();
    ASSERT_TRUE(shows("btnPartner/noticeIcon"));
    EXPECT_FALSE(shows("btnExpand/noticeIcon"));

    const int asked = sent("taskIsFinished");
    tapAtOnce("btnExpand", 2);  // the second comes while it moves
    EXPECT_EQ(lobby().getExpandedState(), MainScene::folding);
    frames.pass(1);
    EXPECT_EQ(lobby().getExpandedState(), MainScene::folded);
    EXPECT_TRUE(shows("btnExpand/noticeIcon"));
    EXPECT_EQ(sent("taskIsFinished"), asked + 1);

    ASSERT_TRUE(play("tap btnExpand\npass 0.2"));
    EXPECT_EQ(lobby().getExpandedState(), MainScene::expanded);
    EXPECT_FALSE(shows("btnExpand/noticeIcon"));
    EXPECT_TRUE(shows("btnPartner/noticeIcon"));

    for (const uint8_t type : {1, 2}) {  // of tasks
        account().taskCanOperation = {{type, true}};
        raise(qd::ev::UpdateMainMenu);
        EXPECT_EQ(shows("btnQuest/noticeIcon"), type == 1);
        EXPECT_EQ(shows("btnActivity/noticeIcon"), type == 2);
    }
}

TEST_F(Lobby, WhoeverLosesTheServerOfTheirMatchHearsOfIt) {
    arrive();
    raise(qd::ev::SocketDisConnectPassiveEvent);
    frames.pass(0.5f);
    EXPECT_TRUE(shows("DisconnectUI"));
}

TEST_F(Lobby, OnlyTheWheelMovesTheMenu) {
    arrive();
    const auto goBack = [this] {
        raise(MsgName::clickReturnButton);
        frames.pass(0.1f);
        return lobby().getExpandedState();
    };
    ASSERT_TRUE(play("tap btnExpand\npass 1\ntap imgPhoto\nwait SettingInfoUI"));
    EXPECT_EQ(goBack(), MainScene::folded);
    ASSERT_TRUE(play("tap EventChooseLevelPage/door\nwait StageChooseUI\npass 1\ntap btnExpand\npass 1\ntap btnQuest"));
    ASSERT_EQ(screens.getRuningNodesCount(), 2);
    EXPECT_EQ(goBack(), MainScene::expanded) << "on the map";
    EXPECT_EQ(goBack(), MainScene::folded) << "in the town";
    enterTown();
    EXPECT_EQ(lobby().getExpandedState(), MainScene::folded) << "after a battle";
    EXPECT_TRUE(play("tap btnExpand\npass 1\nwait btnPartner"));
}

TEST_F(Lobby, EnergyComesBackWhileThePlayerStandsInTheTown) {
    arrive();
    EXPECT_EQ(sent("energy"), 1);
    const uint64_t energy = account().getEnergy();
    for (int minute = 0; minute < 6; ++minute) frames.pass(60);
    EXPECT_EQ(sent("energy"), 2);
    EXPECT_EQ(account().getEnergy(), energy + 1);
    EXPECT_GT(sent("getRevolingLantren"), 1);
    EXPECT_EQ(errors(), errorsBeforeTown);
}

// Polls, gifts and the day's turn.
TEST_F(Lobby, WhatComesByItselfLeavesThePageInUseWhereItIs) {
    arrive("server/patron.json");
    for (const char* door :
         {"EventTimeClimbEntrancePage", "EventHomeBaseEntrancePage", "EventTimeMachineEntrancePage",
          "EventTraderEntrancePage", "EventArenaEntrancePage", "EventCommonActivityEntrancePage",
          "EventCompetitionEntrancePage", "EventExploreModelPage", "EventAllianceEntrancePage",
          "EnterPartnerTaskMainUI", "EventRankingListEntrancePage", "EventEmailEntrancePage", "EventVipPanelUI"}) {
        for (const bool isCovered : {false, true}) {
            SCOPED_TRACE(std::string(door) + (isCovered ? " below the bag" : ""));
            Events::get().dispatch(door);
            frames.pass(1);
            if (isCovered) raise(MsgName::enterBagPage);
            frames.pass(1);
            const int open = screens.getRuningNodesCount();
            EXPECT_EQ(open, isCovered ? 2 : 1);
            ASSERT_TRUE(play("hours 24\npass 15"));
            EXPECT_EQ(screens.getRuningNodesCount(), open);
            if (isCovered) {
                EXPECT_TRUE(screens.findNode("BagPageUI")->isFocused());
            }
            screens.hideAll();
            frames.pass(0.5f);
        }
    }

    Events::get().dispatch("EventTimeClimbEntrancePage");
    frames.pass(1);
    raise(MsgName::enterBagPage);
    ASSERT_TRUE(play("pass 1\nhours 24\npass 2"));
    screens.hideFrom(screens.findNode("ClimbMainUI"));
    frames.pass(2);
    EXPECT_EQ(screens.getRuningNodesCount(), 0) << "it has asked while it closed";
}

TEST_F(Lobby, AfterABattleItsScreensAreBackAndWhatWasAskedForOpens) {
    arrive();
    raise(MsgName::enterCollectPage);
    raise(MsgName::enterBagPage);
    screens.addNeedEmitEvents(MsgName::enterCollectPage.name);
    enterTown();
    ASSERT_EQ(screens.getRuningNodesCount(), 2);
    EXPECT_TRUE(screens.findNode("BagPageUI")->isOnStage());
    EXPECT_TRUE(screens.findNode("CollectUI")->isFocused());
    EXPECT_EQ(sent("energy"), 2);

    ASSERT_TRUE(play("tap CollectUI/btnReturn\ntap BagPageUI/btnReturn\nwait btnExpand"));
    MainScene::loginOut();
    EXPECT_FALSE(qd::getCurrentGameAccount());
    ASSERT_TRUE(play("wait LoginUI"));
    EXPECT_FALSE(MainScene::getMainScene());
}

TEST_F(Lobby, ATapBetweenAnAnswerAndTheNextFrameAsksNoSecondTime) {
    arrive("server/newcomer.json");
    ASSERT_TRUE(play("tap imgPhoto\ntap btnChangeName"));
    for (int frame = 0; frame < 5; ++frame) {
        tapAtOnce("btnOk", 1);
        while (HttpClient::get().getOutstanding() > 0) runMainThreadQueue();
        Director::get().step(0.001f);  // within the same millisecond as the answer
    }
    EXPECT_EQ(sent("updateName"), 1);
}

TEST_F(Lobby, QuickTapsRaiseAStepEachAndLeadBackPageByPageButBuyAndClaimOnce) {
    arrive("server/quartermaster.json");
    ASSERT_TRUE(
        play("tap btnAvatar\ntap avatar1\ntap noAdjust_menu/Weapon\ntap avatarPrivate/btnUp\nwait WeaponUI\npass 1"));
    ASSERT_TRUE(play("late 0.3"));
    tapAtOnce("WeaponUI/btnUp", 10, 0.2f);
    frames.pass(3);
    EXPECT_EQ(sent("upgradeWeapon"), 10);
    tapAtOnce("WeaponUI/btnReturn", 3, 0.2f);
    frames.pass(1);
    EXPECT_FALSE(shows("PartnerBookUI"));

    ASSERT_TRUE(play("tap EventTraderEntrancePage/door\ntap Lamp oil\nwait PurchaseConfirmUI\npass 1"));
    tapAtOnce("btnConfirm", 8, 0.25f);
    frames.pass(1);
    EXPECT_EQ(sent("buyTrader"), 1);
    EXPECT_FALSE(shows("PurchaseConfirmUI")) << "of the crate behind";

    ASSERT_TRUE(play("tap ShopWindowUI/btnReturn\ntap btnQuest\nwait TaskPanelUI/btnFinish\npass 1"));
    tapAtOnce("TaskPanelUI/btnFinish", 8, 0.25f);
    frames.pass(1);
    EXPECT_EQ(sent("taskReward"), 1);
    EXPECT_FALSE(shows("StageChooseUI")) << "where the next task's \"Go\" leads";
}

constexpr const char* logInAgain = R"(tap LogInAgainPromptUI/OKbtn
tap txtName
type Marigold
tap txtPwd
type sample
tap btnLogin
tap btnEnter
wait MainScene
pass 1)";

TEST_F(Lobby, AServerThatGoesIsToldOnceAndOneThatHasForgottenThePlayerLeadsToTheLogin) {
    arrive();
    const int port = server->getPort();
    server.reset();
    for (int poll = 0; poll < 3; ++poll) NetHandler::getInstance()->getEnergy();
    ASSERT_TRUE(play("wait DisconnectUI\npass 1"));

    startServer(port);
    ASSERT_TRUE(play("tap btnConnect"));
    EXPECT_FALSE(shows("DisconnectUI"));

    ASSERT_TRUE(play("tap btnChip\ntap SubFunctionPanel/btnChip\npass 1\ntap equip0/panel\nwait EquipChangePageUI"));
    qd::GameWorld::getInstance()->sid = "forgotten";
    NetHandler::getInstance()->getEnergy();
    ASSERT_TRUE(play(logInAgain));
    EXPECT_FALSE(shows("PromptUI"));
    EXPECT_EQ(account().name, "Marigold");
}

TEST_F(Lobby, WhatALostLoginLeftUnansweredIsNotAskedInTheNext) {
    arrive();
    const int port = server->getPort();
    server.reset();
    NetHandler::getInstance()->getEnergy();
    ASSERT_TRUE(play("wait DisconnectUI\npass 1"));
    startServer(port);
    qd::GameWorld::getInstance()->sid = "forgotten";
    NetHandler::getInstance()->getMail(false);
    ASSERT_TRUE(play(logInAgain));
    EXPECT_FALSE(shows("PromptUI"));
    server.reset();
    NetHandler::getInstance()->getEnergy();
    ASSERT_TRUE(play("wait DisconnectUI\npass 1"));
    startServer(port);
    ASSERT_TRUE(play("tap btnConnect\npass 2"));
    EXPECT_FALSE(shows("DisconnectUI"));
    EXPECT_FALSE(shows("LogInAgainPromptUI"));
}

TEST_F(Lobby, WhoIsLetIntoAGuildCanReadItsTalkWithTheDot) {
    arrive();
    const std::string leader = server->getTown().addPlayer("Corin");
    server->getTown().act(leader, [](server::Turn& turn) {
        server::Guild& guild = server::makeGuild(turn, "Tide Turners", 1);
        server::join(turn.me, guild, server::Role::leader);
        server::join(turn.player(account().getStringId()), guild);
    });
    constexpr int speak = 7001;
    const Json line = {{"op", speak}, {"type", qd::ChatChannel::guild}, {"content", "Bring a lamp."}};
    ASSERT_EQ(server->getTown().answer(leader, line, 1)["err"], 0);
    EXPECT_TRUE(play(R"(wait btnChat/remind
tap btnChat
tap ChatPanelUI/btnGuild
wait Bring a lamp.)"));
}

TEST_F(Lobby, AChangeThatCannotBeSavedIsMadeOnceThereIsRoom) {
    arrive("server/newcomer.json");
    ASSERT_TRUE(play("tap imgPhoto\ntap btnChangeName"));
    for (int letter = 0; letter < 20; ++letter) Input::get().type("\b");  // of the name that is proposed
    {
        const FullDisk fullDisk;
        ASSERT_TRUE(play("type Pip\npass 0.5"));
        tapAtOnce("btnOk", 1);
        EXPECT_TRUE(
            play("error the store\nerror written\nwait Not saved yet\ntap btnConnect\npass 0.2\nwait Not saved yet"));
        EXPECT_EQ(account().name, "Marigold");
    }
    EXPECT_TRUE(play("tap btnConnect\ngone DisconnectUI\npass 0.2"));
    EXPECT_EQ(account().name, "Pip");
}

TEST_F(Lobby, WhoMeltsChipsIsToldOfTheFinest) {
    arrive("server/market.json");
    auto& pin = const_cast<qd::ItemTemplate&>(*qd::getTemplate<qd::ItemTemplate>(3001));
    const int usual = std::exchange(pin.quality, 6);
    raise(ev::EnterChipSmeltUI);
    EXPECT_TRUE(play("tap ChipSmeltUI/btnSmelt\nexpect PromptUI has " + pin.name));
    pin.quality = usual;
}

TEST_F(Lobby, ARewardListsWhatIsNotZeroAndANewPartnerGetsACard) {
    arrive();
    qd::RewardData reward;
    reward.finances = {{1, 0}};
    reward.rewardItems = {{.partner = qd::RewardPartnerTmp{}}};
    raise(qd::ev::GetRewardUnityMessage, &reward);
    EXPECT_FALSE(shows("GetRewardUI"));
    EXPECT_TRUE(screens.findNode("NewPartnerUI"));
    const int open = screens.getRuningNodesCount();
    qd::IdInt joined{account().getGamePartnerList().front()->getId(), 0};
    raise(qd::ev::CreatePartnerOrAvatar, &joined);
    frames.pass(0.1f);
    EXPECT_EQ(screens.getRuningNodesCount(), open + 1) << "the next newcomer has a card of their own";

    reward.rewardItems = {{.item = {.itemId = 1001, .stack = 3}}};
    raise(qd::ev::GetRewardUnityMessage, &reward);
    EXPECT_THAT(textOf("GetItemReward/lbCount"), EndsWith("X3"));
    EXPECT_FALSE(shows("GetMoneyReward"));
}

TEST_F(Lobby, ASecondLevelUpTakesThePlaceOfTheFirst) {
    arrive();
    qd::LevelUp rise{30, 10, 20};
    raise(qd::ev::EventAccountLvlupUI, &rise);
    frames.pass(0.5f);
    rise = {31, 20, 30};
    raise(qd::ev::EventAccountLvlupUI, &rise);
    frames.pass(0.5f);
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_EQ(textOf("AccountLvlupUI/enegry/next"), "30");
}

TEST_F(Lobby, AScreenThatLoadsSlowlyOpensOnceAndNotForAnObjectThatHasGone) {
    arrive();
    put(overlay + "csd/ItemPage.lay", "sheet ui/fight/fight.plist\npage ItemPage 0,0 960x540\n");
    registerScreen<ItemPage>("ItemPage", "csd/ItemPage.csb");
    constexpr qd::Ev<qd::GameItem> lookAtItem{"LookAtItem"};
    KLWidget* owner = make<KLWidget>();
    Router{*owner}(lookAtItem).open(&ItemPage::setItem);
    lobby().addChild(owner);

    qd::GameItem* used = account().findGameItem(1001).front().get();
    raise(lookAtItem, used);
    account().removeFromWorld(used->getId());
    frames.pass(0.2f);
    EXPECT_EQ(screens.getRuningNodesCount(), 0);

    for (const uint32_t item : {1011, 1013}) raise(lookAtItem, account().findGameItem(item).front().get());
    frames.pass(0.2f);
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_THAT(ItemPage::shownStacks, ElementsAre(7, 31));
    classToResourcePath.erase("ItemPage");
}
