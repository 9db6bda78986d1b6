#pragma once

#include "Classes/Scene/LoadingSence.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Launch.h"
#include "account/GameAccount.h"
#include "app/workshop/samples/sample_account.h"
#include "net/ServerManager.h"

// The real town with a player in it, a seasoned one unless told otherwise.
struct Lobby : Launch {
    MainSceneUIManager& screens = *MainSceneUIManager::getInstance();
    int errorsBeforeTown = 0;

    void TearDown() override {
        screens.hideAll();
        MainScene::menusFolded = {false, true};
        Launch::TearDown();
    }

    void arrive(const char* gifts = "server/veteran.json") {
        server.emplace(GameServer::Options{.port = 0, .players = folder + "players", .gifts = gifts});
        server->start();
        app.localPort = server->getPort();
        std::filesystem::remove_all(overlay + "scene");  // the real town
        ServerManager::destroyInstance();
        launch();
        NextScene::lobby = MainScene::createScene;
        ASSERT_TRUE(logInSampleAccount(frames));
        account().clearSystemNotice();
        errorsBeforeTown = errors();
        enterTown();
    }

    void enterTown() {
        LoadingSence::enterMainScene(account().getId());
        ASSERT_TRUE(play("wait LoadingSence\nwait MainScene\npass 0.3"));
    }

    static qd::GameAccount& account() { return *qd::getCurrentGameAccount(); }
    static MainScene& lobby() { return *MainScene::getMainScene()->getChild<MainScene>("mainScene"); }
    int errors() { return logged("ERROR") + logged("error"); }
    int sent(const std::string& request) { return logged("send op: \"" + request + "\""); }

    // Always in the place where it is now.
    void tapAtOnce(std::string_view thing, int times, float pause = 0) {
        const Node* node = Tour::find(thing);
        ASSERT_TRUE(node) << thing;
        const Vec2 middle = node->toWorld({node->getContentSize().width / 2, node->getContentSize().height / 2});
        for (int tap = 0; tap < times; ++tap) {
            Input::get().touch(TouchType::began, middle);
            Input::get().touch(TouchType::ended, middle);
            if (pause > 0) frames.pass(pause);
        }
    }
};
