#pragma once

#include <stdlib.h>

#include <filesystem>

#include "stage.h"

// A stage with a clock that moves by hand, fingers, and a folder of its own for files.
struct FingerStage : Stage {
    base::ManualClock clock;
    std::string folder;

    void SetUp() override {
        using namespace engine;
        Clock::set(&clock);
        char pattern[] = "/tmp/engine-test-XXXXXX";
        folder = std::string(mkdtemp(pattern)) + "/";
        Files::get().setWritablePath(folder);
        Files::get().setSearchPaths({folder});
        Stage::SetUp();
    }

    void TearDown() override {
        using namespace engine;
        Stage::TearDown();
        std::filesystem::remove_all(folder);
        Files::get().setSearchPaths({});
        Clock::set(nullptr);
    }

    void frame(float seconds = 1 / 60.0f) {
        clock.advance(seconds);
        director.step(seconds);
    }

    // It takes a few frames for the way and rests before it lifts, so that nothing is thrown.
    void swipe(engine::Vec2 from, engine::Vec2 to) {
        using engine::TouchType;
        engine::Input::get().touch(TouchType::began, from);
        for (int i = 1; i <= 10; ++i) {
            frame();
            engine::Input::get().touch(TouchType::moved, from + (to - from) * (static_cast<float>(i) / 10));
        }
        frame(0.5f);
        engine::Input::get().touch(TouchType::ended, to);
    }

    void tap(engine::Vec2 at) {
        engine::Input::get().touch(engine::TouchType::began, at);
        engine::Input::get().touch(engine::TouchType::ended, at);
    }
};
