// From the launch to the town, with a player's fingers and keys.
#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/NoticeUI.h"
#include "Classes/UI/Dialog/quit_dialog.h"
#include "Classes/UI/MainScene/Login/LoginUI.h"
#include "Launch.h"
#include "account/GameAccount.h"
#include "app/Surroundings.h"
#include "core/clock.h"
#include "net/SDKHelper.h"
#include "net/ServerManager.h"

using namespace testing;

namespace {

const std::string readNotice = "wait NoticeUI\npass 0.3\ntap NoticeUI/btnOK\ngone NoticeUI\n";
constexpr const char* platformLogins = "message: user=";
constexpr const char* gameLogins = "send op: \"login\"";

struct Login : Launch {
    void openLogin() {
        launchIntoUpdate();
        ASSERT_TRUE(play("wait AccountUI"));
    }

    // "\n" is the enter key, pressed with care.
    void type(std::initializer_list<const char*> keys) {
        for (const std::string typed : keys) {
            if (typed != "\n") Input::get().type(typed);
            if (typed == "\n") play("pass 0.7\npress enter\nlift enter\npass 0.2");
        }
    }

    void reachTheGate() {
        openLogin();
        type({"Wren", "\n", "tallow&wick", "\n"});
        ASSERT_TRUE(play(readNotice + "wait btnEnter"));
    }

    // Faster than any answer, and once more in each of the next frames.
    void hammer(std::string_view thing) {
        const Node* node = Tour::find(thing);
        ASSERT_TRUE(node) << thing;
        const Vec2 middle = node->toWorld({node->getContentSize().width / 2, node->getContentSize().height / 2});
        for (int tap = 0; tap < 6; ++tap) {
            Input::get().touch(TouchType::began, middle);
            Input::get().touch(TouchType::ended, middle);
            if (tap > 0) frames.frame();
        }
    }

    void pressBack() {
        Input::get().key(keyBack, true);
        Input::get().key(keyBack, false);
        frames.pass(0.5f);
    }

    bool isStoredInTheClear(const std::string& text) const {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (Files::get().readText(file.path()).find(text) != std::string::npos) return true;
        }
        return false;
    }

    // Besides the real one: servers 2 to 12, of which 5 is closed, and roles on some.
    static void tellOfMoreServers(const std::vector<int>& roles) {
        const auto reply = qd::MessagePlatformLogin::create(qd::MessageType::request);
        for (int id = 2; id <= 12; ++id) {
            reply->allList.push_back(id);
            reply->serverList.push_back({id, id, "Port " + std::to_string(id), id == 5 ? 3 : 1});
        }
        for (const int id : roles) reply->accountList.push_back({id, "Role " + std::to_string(id), id, 1});
        ServerManager* servers = ServerManager::getInstance();
        servers->getServerCountCallBack(reply);
        servers->getMyServerCallBack(reply);
        servers->getNewServerCallBack(reply);
    }
};

TEST_F(Login, AStrangerTypesANameAndAPasswordAndArrivesInTown) {
    const auto missedByOtherTests = Textures::get().missing();
    launch();
    ASSERT_TRUE(play("wait AccountUI"));
    EXPECT_FALSE(shows("btnEnter"));
    type({" Wren ", "\t", "tallow&wick"});
    ASSERT_TRUE(play("tap btnLogin\ntap NoticeUI/btnOK\nwait btnEnter"));
    EXPECT_EQ(textOf("lbUserName"), "Wren");
    EXPECT_EQ(textOf("btnChangeArea/lbName"), "Lanternport");
    ASSERT_TRUE(play("tap btnEnter\nwait town"));

    EXPECT_EQ(qd::getCurrentGameAccount()->name, "Wren");
    EXPECT_EQ(qd::GameWorld::getInstance()->serverName, "Lanternport");
    EXPECT_GT(qd::GameWorld::getInstance()->socketPort, 0);  // the one after the server's, or any that is free
    EXPECT_THAT(reported(), ElementsAre(1, 4, 5, 8, 9, 10, 11, 21, 23, 24, 25, 26));
    EXPECT_EQ(Textures::get().missing(), missedByOtherTests);
    EXPECT_EQ(logged("tallow"), 0);
    EXPECT_FALSE(isStoredInTheClear("tallow"));
    EXPECT_EQ(Settings::get().getString("spelling of corin"), "");
}

TEST_F(Login, TheNextStartLogsInByItselfUntilThePlayerLogsOut) {
    reachTheGate();
    quit();
    openLogin();
    ASSERT_TRUE(play(readNotice + "tap btnLogout\ntap Log out\ntap Forget it\npass 0.5"));
    EXPECT_EQ(logged(platformLogins), 2);
    EXPECT_FALSE(shows("btnEnter"));

    quit();
    openLogin();
    frames.pass(1);
    EXPECT_EQ(textOf("txtName"), "");
    type({"Wren"});
    EXPECT_EQ(textOf("txtPwd"), "");
    EXPECT_EQ(logged(platformLogins), 2);
}

TEST_F(Login, TheNewcomersLetterComesUntilThePlayerHasBeenInTown) {
    reachTheGate();
    quit();
    openLogin();
    ASSERT_TRUE(play(readNotice + "tap btnEnter\nwait town"));
    quit();
    openLogin();
    ASSERT_TRUE(play("wait btnEnter\npass 1"));
    EXPECT_FALSE(shows("NoticeUI"));
}

TEST_F(Login, APasswordIsKeptUntilItsOwnNameForgetsIt) {
    reachTheGate();
    ASSERT_TRUE(play("tap btnLogout\ntap Cancel\ntap btnLogout\ntap Log out\ntap Keep it\npass 0.5"));
    type({"Corin", "\n", "lantern", "\n"});
    ASSERT_TRUE(play(readNotice + "tap btnLogout\ntap Log out\ntap Forget it\npass 0.5"));
    type({"wren"});
    EXPECT_EQ(textOf("txtPwd"), "tallow&wick");
    type({"\t", "a typing error", "\n"});
    ASSERT_TRUE(play("wait Your name or password is not right."));

    quit();
    openLogin();
    type({"Corin"});
    EXPECT_EQ(textOf("txtPwd"), "");
    type({"\b", "\b", "\b", "\b", "\b", "Wren", "\n"});
    ASSERT_TRUE(play("wait NoticeUI"));
    type({"\n", "\n"});  // the news, and the way in
    EXPECT_TRUE(play("wait town"));
    EXPECT_EQ(qd::getCurrentGameAccount()->name, "Wren");
    EXPECT_FALSE(isStoredInTheClear("tallow"));
}

TEST_F(Login, AnEmptyFieldSendsNothing) {
    openLogin();
    type({"\n", "\n", "Wren", "\n", "  ", "\n"});
    ASSERT_TRUE(play("tap btnLogin"));
    EXPECT_EQ(textOf("txtName"), "Wren");
    EXPECT_EQ(logged(platformLogins), 0);
}

TEST_F(Login, AWrongPasswordIsToldAndCanBeCorrected) {
    reachTheGate();
    ASSERT_TRUE(play("tap btnLogout\ntap Log out\ntap Forget it\npass 0.5"));
    type({"Wren", "\n", "tallow&wicks", "\n"});
    ASSERT_TRUE(play("wait Your name or password is not right."));
    EXPECT_THAT(textOf("txtAdvice"), StartsWith("Forgotten?"));
    type({"\b", "\n"});
    EXPECT_TRUE(play(readNotice + "tap btnEnter\nwait town"));
}

TEST_F(Login, WithoutAServerThePlayerIsToldAndTriesAgain) {
    server.reset();
    openLogin();
    type({"Wren", "\n", "tallow", "\n"});
    ASSERT_TRUE(play("tap DisconnectUI/btnConnect\nwait DisconnectUI"));
    startServer(app.localPort);
    EXPECT_TRUE(play("tap DisconnectUI/btnConnect\ntap NoticeUI/btnOK\ntap btnEnter\nwait town"));
}

TEST_F(Login, OnceTheHomeCanBeWrittenTheFirstTryOpensTheHarbour) {
    server.reset();
    put(home + "players", "a file in the folder's place: nothing can be written");
    const Surroundings surroundings({.home = home, .log = true}, Surroundings::Guest::newcomer);
    openLogin();
    type({"Wren", "\n", "tallow", "\n"});
    ASSERT_TRUE(play("wait The harbour is closed\npass 0.5"));
    std::filesystem::remove(home + "players");
    EXPECT_TRUE(play("tap DisconnectUI/btnConnect\n" + readNotice + "wait btnEnter"));
}

TEST_F(Login, AFailedSnapshotGivesTheButtonsBack) {
    reachTheGate();
    Listeners listeners;
    listeners.add("login", [](Event&) { qd::GameWorld::getInstance()->sid = "stale"; }, 0);
    ASSERT_TRUE(play("tap btnEnter\nwait SystemMessageUI"));
    listeners.clear();
    EXPECT_TRUE(play("tap btnEnter\nwait town"));
}

TEST_F(Login, AFullDiskOnlyForgetsThePassword) {
    openLogin();
    std::filesystem::remove_all(home);
    put(folder + "home", "a file in the folder's place: nothing can be written");
    type({"Wren", "\n", "tallow", "\n"});
    EXPECT_TRUE(play("error written\n" + readNotice + "tap btnEnter\nwait town"));
    std::filesystem::remove(folder + "home");
}

TEST_F(Login, ManyTapsActOnce) {
    openLogin();
    type({"Wren", "\n", "tallow"});
    hammer("btnLogin");
    EXPECT_EQ(logged(platformLogins), 1);
    frames.pass(0.5f);
    hammer("NoticeUI/btnOK");
    frames.pass(0.5f);
    hammer("btnChangeArea");
    hammer("btnClose");
    EXPECT_FALSE(shows("ServerUI"));
    hammer("btnEnter");
    ASSERT_TRUE(play("wait town"));
    EXPECT_EQ(logged(gameLogins), 1);
    EXPECT_EQ(logged("enters the lobby"), 1);
}

TEST_F(Login, AMissingLayoutIsToldWithAWayOn) {
    put(overlay + "csd/login/login.lay", "nothing node 0,0");
    launchIntoUpdate();
    ASSERT_TRUE(play("wait Quit\npass 0.5"));
    std::filesystem::remove(overlay + "csd/login/login.lay");
    put(overlay + "csd/login/server.lay", "nothing node 0,0");
    ASSERT_TRUE(play("tap Try again\nwait AccountUI"));
    type({"Wren", "\n", "tallow", "\n"});
    EXPECT_TRUE(play(readNotice + "tap btnChangeArea\nwait SystemMessageUI\ntap btnEnter\nwait town"));
}

TEST_F(Login, MissingLayoutsAreToldAlsoWhenTheDialogIsAmongThem) {
    for (const char* layout : {"csd/login/login.lay", "csd/partner/ConfirmInfo.lay"})
        put(overlay + layout, "nothing node 0,0");
    launchIntoUpdate();
    frames.pass(0.5f);
    EXPECT_TRUE(shows("Some of the game's files are missing. Please install it again."));
}

TEST_F(Login, TheListOfServersShowsRolesPagesAndRecommendations) {
    reachTheGate();
    tellOfMoreServers({2, 3, 5});
    ASSERT_TRUE(play("tap btnChangeArea"));
    EXPECT_FALSE(shows("btnEnter"));
    EXPECT_EQ(textOf("ServerUI/lbTitle"), "Yours");
    ASSERT_TRUE(shows("Role 2") && shows("Role 5") && shows("Lv.3"));
    EXPECT_GT(Tour::find("11 to 20")->toWorld({}).y, Tour::find("1 to 10")->toWorld({}).y);

    ASSERT_TRUE(play("tap 1 to 10"));
    EXPECT_EQ(logged("&from=1&to=10"), 1);
    EXPECT_FALSE(shows("Role 2"));
    ASSERT_TRUE(play("tap nodeRecommend"));
    EXPECT_TRUE(shows("Port 10"));
    EXPECT_FALSE(shows("Port 11"));  // the eleventh
    ASSERT_TRUE(play("tap imgList/1 to 10\ntap nodeRecommend"));
    EXPECT_EQ(logged("&from=1&to=10"), 1);

    ASSERT_TRUE(play("tap Port 5"));  // closed
    ASSERT_TRUE(play("tap Port 4\ngone ServerUI"));
    EXPECT_EQ(textOf("btnChangeArea/lbServer"), "Harbour 4");

    ASSERT_TRUE(play("tap btnChangeArea\nswipe 10,540 10,540\ngone ServerUI"));  // beside the list
    EXPECT_EQ(ServerManager::getInstance()->chosenServer, 4u);
}

TEST_F(Login, AClosedServerCantBeEntered) {
    reachTheGate();
    tellOfMoreServers({5});
    ASSERT_TRUE(play("tap btnChangeArea\ntap Role 5\ntap btnEnter"));
    EXPECT_EQ(textOf("btnChangeArea/lbState"), "closed");
    EXPECT_EQ(logged(gameLogins), 0);
}

TEST_F(Login, NoticesComeOneAfterTheOther) {
    openLogin();
    NoticeUI::show({{"First", std::string(2000, 'a')}, {"Second", "<font color='#ff0000'>red</font>"}});
    frames.pass(0.5f);
    const auto* scroll = static_cast<ScrollView*>(Tour::find("scrollNotice"));
    EXPECT_GT(scroll->getInnerContainerSize().height, scroll->getContentSize().height);
    EXPECT_TRUE(play("wait First\ntap btnOK\nwait Second\nwait red\ntap btnOK\ngone NoticeUI"));
}

TEST_F(Login, ALostMatchEndsAlsoUnderANewerDialog) {
    openLogin();
    int ended = 0;
    Listeners listeners;
    listeners.add("SocketDisConnectPassiveHandlerEvent", [&](Event&) { ++ended; });
    DisconnectUI::showUI(DisConnectType::socketClosed);
    DisconnectUI::showUI(DisConnectType::timeOut);
    ASSERT_TRUE(play("tap btnConnect\ntap btnConnect\ngone DisconnectUI"));
    EXPECT_EQ(ended, 1);
}

TEST_F(Login, TheBackKeyAsksWhetherToLeaveAndTakesTheQuestionBack) {
    openLogin();
    ASSERT_TRUE(play("tap txtName\ntype Wren"));
    pressBack();
    EXPECT_TRUE(shows("ExitGamePromptUI"));
    ASSERT_TRUE(play("type !\npress enter\nlift enter\npass 0.5"));
    EXPECT_FALSE(shows("ExitGamePromptUI")) << "Enter gives the harmless answer";
    ASSERT_TRUE(play("type flower"));
    EXPECT_EQ(textOf("txtName"), "Wrenflower") << "nobody types below a question, and whoever typed goes on";
    pressBack();
    pressBack();
    EXPECT_FALSE(shows("ExitGamePromptUI"));

    std::vector<std::string> heard;
    Listeners listeners;
    for (const char* name : {"Pause", "Resume"})
        listeners.add(name, [&](Event& event) { heard.push_back(event.getName()); });
    askToQuit(true);
    askToQuit(true);
    ASSERT_TRUE(play("pass 1\ntap ExitGamePromptUI/Cancel"));
    EXPECT_THAT(heard, ElementsAre("Pause", "Resume"));
}

TEST_F(Login, TheTimeAwayIsNotedAndAPlayerInTownAsksForTheEnergy) {
    const auto leaveFor = [this](float seconds) {
        app.onBackground();
        frames.pass(seconds);
        app.onForeground();
    };
    reachTheGate();
    leaveFor(2);
    EXPECT_NEAR(qd::GetRecordTime(), 2000, 20);
    EXPECT_EQ(logged("\"op\":1010"), 0);

    ASSERT_TRUE(play("tap btnEnter\nwait town"));
    leaveFor(0);
    EXPECT_EQ(logged("\"op\":1010"), 1);
}

TEST_F(Login, OldSystemsGetPlainTextures) {
    for (const auto& [version, plain] : {std::pair{"4.1.2", true}, {"4.0.4", true}, {"4.4.2", false}, {"", false}}) {
        SDKHelper::getInstance()->systemVersion = version;
        launch();
        EXPECT_EQ(Director::get().options["forceNoETC"].asBool(), plain) << version;
    }
}

}  // namespace
