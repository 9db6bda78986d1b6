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
#include "core/clock.h"
#include "frame/Town.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"
#include "ui/screens.h"
#include "wire/settings.h"
#include "world/EngineGameWorld.h"

// Founding a town takes longer than most tests, so all begin with copies of one.
struct FoundedTown {
    std::string folder = "/tmp/founded-town-XXXXXX";

    FoundedTown() {
        mkdtemp(folder.data());
        GameServer({.port = 0, .players = folder}).getTown().found();
    }
    ~FoundedTown() { std::filesystem::remove_all(folder); }
};

// An empty window stack, and a new player who is logged in at a game server of the test's own.
struct Online : ScreenStage {
    std::unique_ptr<GameServer> server;
    const char* gifts = "server/newcomer.json";  // what the player begins with
    Listeners listeners;
    std::vector<std::string> heard;

    static qd::GameAccount& account() { return *qd::getCurrentGameAccount(); }
    static NetHandler& net() { return *NetHandler::getInstance(); }

    void SetUp() override {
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
        static const FoundedTown town;
        std::filesystem::copy(town.folder, folder + "players");
        server =
            std::make_unique<GameServer>(GameServer::Options{.port = 0, .players = folder + "players", .gifts = gifts});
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

    // For the game and its server.
    void later(double seconds) {
        clock.advance(seconds);
        qd::SetServerTime(qd::GetCurrentTime());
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
    T* open(Fn<T&> fill = [](T&) {}) {
        openScreen<T>([fill](T& page) {
            fill(page);
            page.show();
        });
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

    // What is asked before something is taken; "" when nothing is.
    std::string asked() {
        Node* prompt = screens.findNode("PromptUI");
        return prompt ? textsIn(prompt->getChild("backimage3")).at(0) : "";
    }
    void agree() { touch(screens.findNode("PromptUI"), "backimage/OKbtn"); }

    // Those of a class that can be seen, in the order of drawing.
    template <class T>
    static std::vector<T*> nodesOf(Node* root) {
        std::vector<T*> found;
        if (!root->isVisible()) return found;
        if (auto* one = dynamic_cast<T*>(root)) found.push_back(one);
        for (const auto& child : root->getChildren()) std::ranges::copy(nodesOf<T>(child), std::back_inserter(found));
        return found;
    }
    static std::string textOf(Node* page, Str path) { return page->getChild<Text>(path)->getString(); }
    static bool isShown(Node* page, Str path) { return page->getChild(path)->isVisible(); }

    // The first one in a text.
    static double numberIn(const std::string& text) {
        const size_t at = text.find_first_of("0123456789");
        return at == text.npos ? -1 : std::stod(text.substr(at));
    }
};
