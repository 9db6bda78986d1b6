#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/engine.h"

// A fresh scene, driven frame by frame, and what is logged meanwhile.
struct Stage : testing::Test {
    engine::Director& director = engine::Director::get();
    engine::Scene* scene = nullptr;
    std::vector<std::string> logged;

    void SetUp() override {
        base::setLogSink([this](const char* line) { logged.push_back(line); });
        scene = newScene();
    }

    void TearDown() override {
        newScene();
        engine::Input::get().letAllGo();
        base::setLogSink(nullptr);
    }

    engine::Scene* newScene() {
        auto* const created = engine::make<engine::Scene>();
        director.replaceScene(created);
        director.step(0);
        return created;
    }

    void frames(int count, float seconds) {
        for (int i = 0; i < count; ++i) director.step(seconds);
    }

    template <class T>
    T* onScene(T* node, float x = 0, float y = 0) {
        node->setPosition(x, y);
        scene->addChild(node);
        return node;
    }
};
