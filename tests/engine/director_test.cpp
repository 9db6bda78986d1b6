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

TEST(DirectorTest, TheDesignsWidthIsFixedAndTheHeightFollowsTheWindow) {
    Director& director = Director::get();
    EXPECT_EQ(director.getWindowSize(), (Size{1920, 1080})) << "without a window the design size";
    director.setSurface(Surface::offscreen);
    director.createWindow("test", 400, 300, 0.5f);
    EXPECT_EQ(director.getWindowSize(), (Size{1920, 1440}));
    EXPECT_EQ(director.getVisibleSize(), director.getWindowSize());
    director.closeWindow();
}
