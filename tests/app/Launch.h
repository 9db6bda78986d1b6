#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <mutex>
#include <optional>

#include "Classes/Scene/NextScene.h"
#include "Classes/Scene/StartSence.h"
#include "Classes/Scene/Town.h"
#include "GameServer.h"
#include "app/AppDelegate.h"
#include "app/workshop/Tour.h"
#include "guide/GuideSystemManager.h"
#include "net/NetHandler.h"
#include "world/GameWorld.h"

// Each test begins an hour after the one before, whose last short message would else hold back its first.
struct AnHourLater {
    static inline int hours = 0;
    base::ManualClock start{base::Clock::get().wallMs() + ++hours * int64_t{3'600'000}};

    AnHourLater() { base::Clock::set(&start); }
};

// A fresh installation of the game and a game server in the same process. The town is an empty scene named "town".
struct Launch : testing::Test {
    AnHourLater later;
    ManualFrames frames;
    AppDelegate app;
    std::optional<GameServer> server;
    std::string folder;  // holds all of the following
    std::string home;
    std::string overlay;  // searched before the game's content
    std::string updates;

    void SetUp() override {
        char pattern[] = "/tmp/launch-test-XXXXXX";
        folder = std::string(mkdtemp(pattern)) + "/";
        home = folder + "home/";
        overlay = folder + "overlay/";
        updates = folder + "updates/";
        for (const std::string& each : {home, overlay, updates}) std::filesystem::create_directory(each);
        put(overlay + "scene/json/map_main_scene.json", R"({"entity": {}})");  // a town without pictures loads fast
        Files::get().setWritablePath(home);
        for (const char* key : {"userName", "current-version-codelocal"}) Settings::get().removeKey(key);
        setLogSink([this](const char* line) {
            const std::lock_guard lock(logMutex);
            lines.push_back(line);
        });
        startServer();
    }

    void TearDown() override {
        quit();
        server.reset();
        Settings::get().flush();
        setLogSink(nullptr);
        std::filesystem::remove_all(folder);
    }

    void startServer(int port = 0) {
        server.emplace(GameServer::Options{.port = port, .players = folder + "players", .updates = updates});
        server->start();
        app.localPort = server->getPort();
    }

    void launch() {
        Files::get().setSearchPaths({overlay, SOURCE_DIR "/build/content", SOURCE_DIR "/content"});
        GuideSystemManager::getInstance()->isOff = true;  // every test begins past the guide
        app.onLaunch();
        NextScene::lobby = [](const SceneConfig&) {
            Scene* town = make<Scene>();
            town->setName("town");
            return town;
        };
        frames.frame();
    }

    void launchIntoUpdate() {
        launch();
        StartSence::videoOver();
        frames.frame();
    }

    void quit() {
        frames.frame();
        Director::get().replaceScene(make<Scene>());
        frames.frame();
        NetHandler::destroyInstance();
        Town::leftAt.reset();
        if (auto* world = qd::GameWorld::getInstance()) world->removeAllGameObject();
    }

    bool play(const std::string& tour) {
        takeErrors();  // what a test has provoked before is its own business
        const bool isDone = Tour(frames, "").play(tour);
        const std::lock_guard lock(logMutex);
        if (!isDone) std::cerr << lines.back() << '\n';  // where it is stuck
        return isDone;
    }
    static bool shows(std::string_view thing) { return Tour::find(thing) != nullptr; }

    static std::string textOf(std::string_view thing) {
        const auto* text = dynamic_cast<Text*>(Tour::find(thing));
        return text ? text->getString() : "(not shown)";
    }

    static void put(const std::filesystem::path& file, const std::string& text) {
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << text;
    }

    // How many lines of the log hold this text.
    int logged(std::string_view text) {
        const std::lock_guard lock(logMutex);
        return std::ranges::count_if(lines, [text](const std::string& line) { return line.find(text) != line.npos; });
    }

    // The steps that were reported to the operator, in order.
    std::vector<int> reported() {
        const std::lock_guard lock(logMutex);
        std::vector<int> steps;
        for (const std::string& line : lines) {
            if (int step = 0; std::sscanf(line.c_str(), "send no callback message: step=%d", &step) == 1) {
                steps.push_back(step);
            }
        }
        return steps;
    }

 private:
    std::mutex logMutex;  // the server logs from its own threads
    std::vector<std::string> lines;
};
