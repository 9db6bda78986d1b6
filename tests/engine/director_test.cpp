#include <SDL.h>

#include "engine/drawing/canvas.h"
#include "engine/stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Writes down what happens in a frame, and ends the program after three.
struct Diary : Application {
    std::vector<std::string> lines;
    Surface surface = Surface::none;
    Weak<Scene> scene;

    void note(Str line) { lines.push_back(line); }

    bool onLaunch() override {
        Director& director = Director::get();
        EXPECT_FALSE(director.hasWindow());
        director.createWindow("test", 480, 240);
        EXPECT_EQ(director.hasWindow(), surface != Surface::none);
        scene = make<Scene>();
        director.replaceScene(scene);
        runOnMainThread([this] {
            note("queue");
            runOnMainThread([this] { note("queued by it"); });
        });
        Scheduler::get().schedule(this, "timer", [this](float) {
            note("timer");
            if (lines.size() > 6) Director::get().end();
        });
        scene->runAction(repeatForever(call([this] { note("action"); })));
        return true;
    }
    void onEnd() override { note("end"); }
};

struct TouchNotes {
    std::string heard;
    Ref<TouchListener> listener = make<TouchListener>();

    TouchNotes() {
        listener->onTouchBegan = note("began");
        listener->onTouchMoved = note("moved");
        listener->onTouchEnded = note("ended");
        listener->onTouchCancelled = note("cancelled");
        Input::get().add(listener, -1);
    }
    ~TouchNotes() { Input::get().remove(listener); }

    std::function<bool(Touch&)> note(Str what) {
        return [this, what](Touch& touch) {
            heard += what + " " + std::to_string(touch.finger) + " " + std::to_string(std::lround(touch.now.x)) + "," +
                     std::to_string(std::lround(touch.now.y)) + "; ";
            return true;
        };
    }
};

// Does one thing in each frame, in a window without a screen, and then quits.
struct Visit : Application {
    std::vector<Fn<>> deeds;
    base::ManualClock clock;
    Ref<Scene> scene = make<Scene>();

    explicit Visit(std::vector<Fn<>> deeds = {}) : deeds(std::move(deeds)) { clock.advance(1); }

    bool onLaunch() override {
        Director::get().createWindow("test", 480, 240);
        Director::get().replaceScene(scene);
        Scheduler::get().schedule(this, "deeds", [this, next = size_t{0}](float) mutable {
            if (next == deeds.size()) return Director::get().end();
            deeds[next++]();
        });
        return true;
    }
    void onEnd() override { Scheduler::get().unscheduleAll(this); }
    void onBackground() override { Director::get().stopLoop(); }
    void onForeground() override { Director::get().startLoop(); }

    void spend() {
        base::Clock::set(&clock);
        Director::get().setFrameInterval(0);
        EXPECT_EQ(run(*this, Surface::offscreen), 0);
        Director::get().setFrameInterval(1.0 / 60);
        base::Clock::set(nullptr);
    }
};

void tell(auto SDL_Event::* part, auto content) {
    SDL_Event event{};
    event.*part = content;
    SDL_PushEvent(&event);
}

void turnKey(uint32_t type, SDL_Keycode key, uint8_t repeat = 0) {
    tell(&SDL_Event::key,
         SDL_KeyboardEvent{.type = type, .repeat = repeat, .keysym = {SDL_GetScancodeFromKey(key), key}});
}

// A key that stays down until it is told of twice.
void strike(char letter) {
    for (const uint8_t repeat : {0, 1}) turnKey(SDL_KEYDOWN, letter, repeat);
    if (letter >= ' ') tell(&SDL_Event::text, SDL_TextInputEvent{.type = SDL_TEXTINPUT, .text = {letter}});
    turnKey(SDL_KEYUP, letter);
}

void press(uint32_t type, int x, uint8_t button = SDL_BUTTON_LEFT, uint32_t mouse = 0) {
    tell(&SDL_Event::button, SDL_MouseButtonEvent{.type = type, .which = mouse, .button = button, .x = x, .y = 60});
}
void moveMouse(int x) { tell(&SDL_Event::motion, SDL_MouseMotionEvent{.type = SDL_MOUSEMOTION, .x = x, .y = 60}); }
void touch(uint32_t type, int finger, float x) {
    tell(&SDL_Event::tfinger, SDL_TouchFingerEvent{.type = type, .fingerId = finger, .x = x, .y = 0.25f});
}
void change(uint8_t window) { tell(&SDL_Event::window, SDL_WindowEvent{.type = SDL_WINDOWEVENT, .event = window}); }

}  // namespace

TEST(DirectorTest, RunsTheStepsOfAFrameInOrderOnEverySurface) {
    for (const Surface surface : {Surface::none, Surface::offscreen}) {
        Diary diary;
        diary.surface = surface;
        Director::get().setFrameInterval(0.001);
        EXPECT_EQ(run(diary, surface), 0);
        EXPECT_THAT(diary.lines, ElementsAre("queue", "timer", "action", "queued by it", "timer", "action", "timer",
                                             "end", "action"));
        EXPECT_EQ(diary.scene.get(), nullptr) << "the last scene is let go";
        EXPECT_FALSE(Director::get().hasWindow());
        Scheduler::get().unscheduleAll(&diary);
    }
    Director::get().setFrameInterval(1.0 / 60);
}

TEST(DirectorTest, LettersMoveTheHeroOnlyWhileNobodyTypes) {
    const Ref<TextField> field = TextField::create("name");
    std::vector<int> pressed;
    const Ref<KeyListener> keys = make<KeyListener>();
    keys->onKeyPressed = [&](int code) { pressed.push_back(code); };
    const auto strikeAll = [] { std::ranges::for_each(std::string("wasd qexy\b"), strike); };
    Visit visit;
    visit.deeds = {[&] {
                       visit.scene->addChild(field);
                       Input::get().add(keys, field);
                       field->setTyping(true);
                       strikeAll();
                   },
                   [&] {
                       EXPECT_EQ(field->getString(), "wasd qe");
                       EXPECT_THAT(pressed, ElementsAre());
                       field->setTyping(false);
                       strikeAll();
                   },
                   [&] {
                       EXPECT_EQ(field->getString(), "wasd qe");
                       EXPECT_THAT(pressed, ElementsAre(keyUp, keyLeft, keyDown, keyRight, keyFire, 'Q', 'E'));
                   }};
    visit.spend();
}

TEST(DirectorTest, OfTwoKeysForOneWayTheLastReleaseCounts) {
    std::string heard;
    const Ref<KeyListener> keys = make<KeyListener>();
    keys->onKeyPressed = [&](int) { heard += "goes "; };
    keys->onKeyReleased = [&](int) { heard += "stops "; };
    Visit visit;
    visit.deeds = {[&] {
                       Input::get().add(keys, visit.scene);
                       turnKey(SDL_KEYDOWN, SDLK_a), turnKey(SDL_KEYDOWN, SDLK_LEFT), turnKey(SDL_KEYUP, SDLK_a);
                   },
                   [&] {
                       EXPECT_EQ(heard, "goes goes ");
                       EXPECT_TRUE(Input::get().isKeyDown(keyLeft));
                       turnKey(SDL_KEYUP, SDLK_LEFT);
                   },
                   [&] { EXPECT_EQ(heard, "goes goes stops "); }};
    visit.spend();
}

TEST(DirectorTest, TheWheelScrollsWhatLiesUnderTheMouse) {
    const Ref<ScrollView> view = make<ScrollView>();
    view->setContentSize({400, 400});
    view->setInnerContainerSize({400, 1000});
    Visit visit;
    visit.deeds = {[&] {
                       visit.scene->addChild(view);
                       for (const int x : {50, 150})  // the second beside it
                           tell(
                               &SDL_Event::wheel,
                               SDL_MouseWheelEvent{.type = SDL_MOUSEWHEEL, .preciseY = -1, .mouseX = x, .mouseY = 200});
                   },
                   [&] { EXPECT_EQ(view->getContentOffset(), Vec2(0, -480)); }};
    visit.spend();
}

TEST(DirectorTest, MouseAndFingersAreHeardOnceAndInTheirPlace) {
    struct Case {
        const char* what;
        Fn<> tell;
        std::string heard;
    };
    const Case cases[] = {
        {"a drag", [] { press(SDL_MOUSEBUTTONDOWN, 120), moveMouse(240), press(SDL_MOUSEBUTTONUP, 240), moveMouse(0); },
         "began 0 480,720; moved 0 960,720; ended 0 960,720; "},
        {"a press that was kept back, for the last release got lost", [] { press(SDL_MOUSEBUTTONUP, 120); },
         "began 0 480,720; ended 0 480,720; "},
        {"the other button", [] { press(SDL_MOUSEBUTTONDOWN, 120, SDL_BUTTON_RIGHT); }, ""},
        {"a finger's echo", [] { press(SDL_MOUSEBUTTONDOWN, 120, SDL_BUTTON_LEFT, SDL_TOUCH_MOUSEID); }, ""},
        {"two fingers",
         [] {
             touch(SDL_FINGERDOWN, 0, 0.25f), touch(SDL_FINGERDOWN, 1, 0.5f);
             touch(SDL_FINGERMOTION, 0, 0.75f), touch(SDL_FINGERUP, 1, 0.5f), touch(SDL_FINGERUP, 0, 0.75f);
         },
         "began 1 480,720; began 2 960,720; moved 1 1440,720; ended 2 960,720; ended 1 1440,720; "},
        {"a window made wider, whose picture stays in the middle",
         [] {
             SDL_SetWindowSize(Canvas::get().getWindow(), 960, 240);
             press(SDL_MOUSEBUTTONDOWN, 360), press(SDL_MOUSEBUTTONUP, 360);
         },
         "began 0 480,720; ended 0 480,720; "},
    };
    TouchNotes notes;
    Visit visit;
    for (const Case& one : cases) {
        visit.deeds.push_back(one.tell);
        visit.deeds.push_back([&] { EXPECT_EQ(std::exchange(notes.heard, ""), one.heard) << one.what; });
    }
    visit.spend();
}

TEST(DirectorTest, AWindowHearsNothingWhileItIsPutAwayAndOnceItIsClosed) {
    TouchNotes notes;
    Visit({[] {
               touch(SDL_FINGERDOWN, 0, 0.25f), change(SDL_WINDOWEVENT_MINIMIZED), touch(SDL_FINGERDOWN, 1, 0.5f);
               change(SDL_WINDOWEVENT_RESTORED), touch(SDL_FINGERDOWN, 2, 0.5f), touch(SDL_FINGERUP, 2, 0.5f);
               tell(&SDL_Event::quit, SDL_QuitEvent{.type = SDL_QUIT});
           },
           [] { ADD_FAILURE(); }})
        .spend();
    EXPECT_EQ(notes.heard, "began 1 480,720; cancelled 1 480,720; began 3 960,720; ended 3 960,720; ");
}

TEST(DirectorTest, AfterTheComputerHasSleptTheGameGoesOnWhereItWas) {
    float passed = 0;
    Visit visit;
    visit.deeds = {[&] {
                       Scheduler::get().schedule(&passed, "game", [&](float seconds) { passed += seconds; });
                       visit.clock.advance(3600);
                   },
                   [] {}, [&] { Scheduler::get().unscheduleAll(&passed); }};
    visit.spend();
    EXPECT_GT(passed, 0);
    EXPECT_LT(passed, 1);
}

TEST(DirectorTest, WhatIsAskedBeforeTheEndIsStillAnswered) {
    int answers = 0;
    Visit({[&] { HttpClient::get().send({"http://127.0.0.1:1/"}, [&](const HttpResponse&) { ++answers; }); }}).spend();
    EXPECT_EQ(answers, 1);
}

TEST(DirectorTest, TheDesignsWidthIsFixedAndTheHeightFollowsTheWindow) {
    Director& director = Director::get();
    EXPECT_EQ(director.getWindowSize(), (Size{1920, 1080})) << "without a window the design size";
    director.setSurface(Surface::offscreen);
    director.createWindow("test", 400, 300, 0.5f);
    EXPECT_EQ(director.getWindowSize(), (Size{1920, 1440}));
    EXPECT_EQ(director.getVisibleSize(), director.getWindowSize());
    director.closeWindow();
}
