// The game with the sample account, drawn without a window: for what its screens cost.
#pragma once

#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"
#include "engine/drawing/canvas.h"
#include "engine/widgets/tree.h"

struct OpenGame {
    Surroundings surroundings{{}, Surroundings::Guest::veteran};
    ManualFrames frames;
    AppDelegate game;
    Batch batch;

    OpenGame() {
        setLogSink([](const char*) {});
        Canvas::get().onlyForPictures = true;
        Director::get().setSurface(Surface::offscreen);
        game.localPort = surroundings.getPort();
        game.onLaunch();
        logInSampleAccount(frames);
    }
    ~OpenGame() {
        Director::get().replaceScene(make<Scene>());
        frames.frame();
    }

    void draw() {
        frames.frame();
        NodeTree::collect(*Director::get().getRunningScene(), batch);
        batch.clear();
    }
    KLWidget& open(const std::string& name) {
        MainSceneUIManager::getInstance()->hideAll();
        showSample(name);
        frames.passUntil([&] { return MainSceneUIManager::getInstance()->findNode(name) != nullptr; });
        draw();
        return *MainSceneUIManager::getInstance()->findNode(name);
    }
};
