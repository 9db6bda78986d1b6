#pragma once

#include <thread>

#include "Classes/Template/IpTemplate.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/UI/Dialog/NoticeUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/register_panels.h"
#include "GameServer.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "core/Platform.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"
#include "ui/screens.h"
#include "wire/settings.h"
#include "world/EngineGameWorld.h"

// An empty window stack, and a new player who is logged in at a game server of the test's own.
struct Online : ScreenStage {
    std::unique_ptr<GameServer> server;
    Listeners listeners;
    std::vector<std::string> heard;

    static qd::GameAccount& account() { return *qd::getCurrentGameAccount(); }
    static NetHandler& net() { return *NetHandler::getInstance(); }

    void SetUp() override {
        // Each test has a day of its own: a short message is dropped when one has just been shown.
        static int64_t days = 20'000;
        clock.startMs = (days += 30) * 86'400'000;
        ScreenStage::SetUp();
        Files::get().setSearchPaths({folder, SOURCE_DIR "/build/content/", SOURCE_DIR "/content/"});
        registerPanels();
        scene->addChild(make<NetUI>());
        qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
        connect();
        logIn();
    }

    void TearDown() override {
        listeners.clear();
        screens.hideAll();
        pass(0.1f);
        NetHandler::destroyInstance();
        ServerManager::destroyInstance();
        server.reset();
        qd::GameWorld::getInstance()->removeAllGameObject();
        qd::GameWorld::getInstance()->accountId = 0;
        ScreenStage::TearDown();
    }

    void connect() {
        server = std::make_unique<GameServer>(GameServer::Options{.port = 0, .players = folder + "players"});
        server->start();
        NetSettings::load();
        LoadAllIpTemplates();
        IpTemplate endpoints = ipTemplate;
        for (std::string* url : {&endpoints.serverUrl, &endpoints.loginUrl, &endpoints.noticeUrl, &endpoints.reportUrl})
            url->replace(url->find(":8600"), 5, ":" + std::to_string(server->getPort()));
        NetHandler::create(endpoints);
    }

    // The account is made anew from what the server has kept.
    void logIn() {
        net().platformLogin("Mara", "lamp");
        pass();
        net().login(ServerManager::getInstance()->chosenServer, "", "", "", "");
        pass();
        net().gameInit();
        pass();
        for (auto* board : shown<NoticeUI>()) board->removeFromParent();
        ASSERT_TRUE(qd::getCurrentGameAccount());
    }

    // Answers take no time.
    void pass(float seconds = 0.5f) {
        for (float passed = 0; passed < seconds; passed += 0.05f) {
            waitForAnswers();
            frame(0.05f);
        }
        waitForAnswers();
    }

    static void waitForAnswers() {
        while (HttpClient::get().getOutstanding() > 0) {
            std::this_thread::yield();
            runMainThreadQueue();
        }
        Textures::get().waitForDecoding();
    }

    void hear(std::initializer_list<const char*> events) {
        for (const char* event : events) listeners.add(event, [this, event](Event&) { heard.push_back(event); });
    }

    template <class T>
    T* open() {
        showScreen(className<T>);
        pass();
        return dynamic_cast<T*>(screens.findNode(className<T>));
    }

    template <class T>
    T* add() {
        T* widget = onScene(newWidget<T>(), 300, 300);
        pass();
        return widget;
    }

    void touch(Node* screen, Str path, int times = 1) {
        auto* widget = screen->getChild<Widget>(path);
        ASSERT_TRUE(widget) << path;
        for (const Vec2 place = middle(widget); times > 0; --times) tap(place);
        pass();
    }

    // The short message that is up; afterwards it is gone.
    std::string takeMessage() {
        std::string message;
        for (auto* up : shown<SystemMessageUI>()) message = textsIn(up).at(0);
        pass(3.5f);
        return message;
    }
};
