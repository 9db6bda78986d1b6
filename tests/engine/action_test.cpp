
#include "base/frame_steps.h"
#include "engine/stage.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

using ActionTest = Stage;

TEST_F(ActionTest, StepsWithoutTimeShareAFrameAndNothingFollowsARemoval) {
    std::string calls;
    const auto write = [&calls](char letter) { return call([&calls, letter] { calls += letter; }); };
    const Ref<Node> node = make<Node>();
    node->runAction(sequence(write('a'), delay(0), write('b'), delay(1), removeSelf(), write('c')));
    frames(3, 1);
    EXPECT_EQ(calls, "") << "off the stage actions wait";

    scene->addChild(node);
    EXPECT_EQ(calls, "") << "never inside the call that starts it";
    director.step(0.25f);
    EXPECT_EQ(calls, "ab");
    frames(3, 0.25f);
    EXPECT_NE(node->getParent(), nullptr);
    frames(1, 0.25f);
    EXPECT_EQ(node->getParent(), nullptr);
    frames(3, 1);
    EXPECT_EQ(calls, "ab");
}

TEST_F(ActionTest, WaitsInTheMiddleWhenAStepPausesItsNode) {
    Node* const node = onScene(make<Node>());
    std::string calls;
    node->runAction(sequence(call([node] { node->pause(); }), call([&calls] { calls += "a"; }), delay(1),
                             call([&calls] { calls += "b"; })));
    frames(3, 1);
    EXPECT_EQ(calls, "");
    node->resume();
    director.step(0);
    EXPECT_EQ(calls, "a");
    director.step(1);
    EXPECT_EQ(calls, "ab");
}

TEST_F(ActionTest, GoesThroughALongFrameInStepsWhereTheSceneAsksForIt) {
    Node* const node = onScene(make<Node>());
    std::vector<int64_t> behind;
    node->schedule("look", [&](float seconds) {
        EXPECT_FLOAT_EQ(seconds, 0.02f);
        behind.push_back(base::FrameSteps::behindMs);
    });
    base::FrameSteps::usual = 0.019f;
    director.step(0.1f);
    director.step(0.02f);
    base::FrameSteps::usual = 0;
    EXPECT_THAT(behind, ElementsAre(80, 60, 40, 20, 0, 0));
}

TEST_F(ActionTest, ReachesItsEndExactlyWhateverTheFrameTime) {
    struct Case {
        const char* name;
        Action action;
        Vec2 end;
    };
    const std::vector<Case> cases = {
        {"to", moveTo(1, {3, 7}), {3, 7}},
        {"by", moveBy(1, {3, 7}), {13, 17}},
        {"jump", jumpBy(1, {4, 0}, 50, 3), {14, 10}},
        {"there and back", sequence(moveBy(0.3f, {5, 5}), moveBy(0.3f, {5, 5})->reverse()), {10, 10}},
        {"eased", backOut(moveBy(1, {4, 4})), {14, 14}},
        {"eased and back", sequence(backOut(moveBy(0.1f, {4, 4})), backOut(moveBy(0.1f, {4, 4}))->reverse()), {10, 10}},
        {"rounds", repeat(3, sequence(moveBy(0.1f, {2, 0}), moveBy(0, {0, 2}))), {16, 16}},
        {"at once", together(moveBy(0.5f, {1, 0}), moveBy(1, {0, 1}), moveBy(0, {2, 2})), {13, 13}},
        {"a clone", moveBy(1, {3, 3})->clone(), {13, 13}},
        {"nothing", sequence(Action(), Action()), {10, 10}},
    };
    for (const auto& [name, action, end] : cases) {
        for (const float frame : {1 / 60.0f, 0.07f, 5.0f}) {
            Node* const node = onScene(make<Node>(), 10, 10);
            node->runAction(action);
            for (float time = 0; time < 1.1f; time += frame) director.step(frame);
            director.step(frame);
            EXPECT_NEAR(node->getX(), end.x, 1e-4) << name << " in frames of " << frame;
            EXPECT_NEAR(node->getY(), end.y, 1e-4) << name << " in frames of " << frame;
            EXPECT_TRUE(action->isDone()) << name;
            EXPECT_FALSE(node->hasActions()) << name;
        }
    }
}

TEST_F(ActionTest, AFinishedMoveKnowsItsWayBack) {
    Node* const node = onScene(make<Node>(), 5, 5);
    const Action there = node->runAction(moveTo(0, {100, 50}));
    director.step(1);
    node->runAction(there->reverse());
    director.step(1);
    EXPECT_EQ(node->getPosition(), Vec2(5, 5));
    EXPECT_EQ(scaleTo(1, 2)->reverse(), nullptr);
    EXPECT_THAT(logged, ElementsAre(HasSubstr("reversed")));
}

TEST_F(ActionTest, OwnActionsHearEachRoundFromStartToExactlyOne) {
    struct Recorder : IntervalAction {
        std::vector<float> heard;
        void startWithTarget(Node* node) override {
            IntervalAction::startWithTarget(node);
            heard.push_back(-1);
        }
        void update(float t) override { heard.push_back(t); }
    };
    const Ref<Recorder> recorder = make<Recorder>();
    EXPECT_FALSE(recorder->initWithDuration(-1));
    EXPECT_FALSE(recorder->initWithDuration(NAN));
    ASSERT_TRUE(recorder->initWithDuration(1));
    Node* const node = onScene(make<Node>());
    node->runAction(repeatForever(Action(recorder)));
    frames(4, 0.5f);
    EXPECT_THAT(recorder->heard, ElementsAre(-1, 0, 0.5f, 1, -1, 0, 0.5f));
    node->removeFromParent();
    frames(2, 0.5f);
    EXPECT_EQ(recorder->heard.size(), 7u);
}

TEST_F(ActionTest, IsLetGoWhenOverAndRunsOnOneNodeAtATime) {
    struct Tidy : IntervalAction {
        bool* tidied = nullptr;
        ~Tidy() override { *tidied = true; }
    };
    bool tidied = false;
    Node* const node = onScene(make<Node>());
    {
        const Ref<Tidy> action = Ref<Tidy>::adopt(new Tidy);
        action->tidied = &tidied;
        node->runAction(Action(action));
        onScene(make<Node>())->runAction(Action(action));
        EXPECT_THAT(logged, ElementsAre(HasSubstr("runs already")));
    }
    EXPECT_FALSE(tidied);
    director.step(0.1f);
    EXPECT_TRUE(tidied);
}

TEST_F(ActionTest, HeldActionsGoOnWhereTheyStopped) {
    Node* const old = onScene(make<Node>());
    old->runAction(moveBy(1, {100, 0}));
    director.step(0);
    director.step(0.4f);
    const auto held = pauseRunningActions();
    EXPECT_EQ(held.size(), 1u);
    Node* const young = onScene(make<Node>());
    young->runAction(moveBy(1, {100, 0}));
    frames(2, 0.5f);
    EXPECT_FLOAT_EQ(old->getX(), 40);
    EXPECT_FLOAT_EQ(young->getX(), 50);
    resumeActions(held);
    director.step(0.1f);
    EXPECT_FLOAT_EQ(old->getX(), 50);
}

TEST_F(ActionTest, ChangesLooks) {
    Node* const node = onScene(make<Node>());
    node->runAction(together(fadeTo(1, 55), tintBy(1, 0, -255, -255), blink(1, 3), rotateTo(1, 350)));
    director.step(0);
    director.step(0.5f);
    EXPECT_EQ(node->getOpacity(), 155);
    EXPECT_EQ(node->getColor(), (Color3{255, 128, 128}));
    EXPECT_FLOAT_EQ(node->getRotation(), -5) << "the short way round";
    frames(2, 0.5f);
    EXPECT_TRUE(node->isVisible());

    node->runAction(sequence(tintBy(0.1f, 0, -255, -255)->reverse(), vanish()));
    frames(2, 0.5f);
    EXPECT_EQ(node->getColor(), (Color3{255, 255, 255}));
    EXPECT_FALSE(node->isVisible());
}

TEST_F(ActionTest, FramesPlayInOrderAndTheFormerOneComesBack) {
    const uint8_t pixels[16] = {};
    for (const char* name : {"walk_00.png", "walk_01.png", "stand.png"}) Textures::get().add(name, 2, 2, pixels);
    Sprite* const sprite = onScene(Sprite::create("stand.png"));
    const auto shown = [sprite] { return sprite->getTexture()->key; };
    sprite->runAction(animate(FrameAnimation::create("walk_%02d.png", 0, 1, 0.1f, true)));
    std::vector<std::string> seen;
    for (int i = 0; i < 4; ++i) {
        director.step(0.07f);
        seen.push_back(shown());
    }
    EXPECT_THAT(seen, ElementsAre("walk_00.png", "walk_00.png", "walk_01.png", "stand.png"));
    EXPECT_EQ(logged.size(), 0u);
}
