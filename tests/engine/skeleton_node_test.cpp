#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "base/files.h"
#include "engine/director.h"
#include "engine/skeletons/skeleton.h"
#include "skeleton_fixture.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Animations that turn bones: "a" takes 1 s and has keys on the way, "b" 0.5 s; "arm" only turns the arm; "still" has
// no length.
const std::string moving = R"({
  "bones": [{"name": "root"}, {"name": "arm", "parent": "root"}],
  "slots": [{"name": "s", "bone": "arm", "attachment": "p"}, {"name": "none", "bone": "root"}],
  "skins": {"default": {"s": {"p": {"path": "box", "x": 10, "width": 20, "height": 10}}}},
  "events": {"start": {}, "half": {}, "late": {}},
  "animations": {
    "a": {"bones": {"root": {"rotate": [{"time": 0, "angle": 10}, {"time": 1, "angle": 10}]},
                    "arm": {"rotate": [{"time": 0, "angle": 20}]}},
          "events": [{"time": 0, "name": "start"}, {"time": 0.5, "name": "half"}, {"time": 0.75, "name": "late"}]},
    "b": {"bones": {"root": {"rotate": [{"time": 0.5, "angle": 90}]}}},
    "arm": {"bones": {"arm": {"rotate": [{"time": 0, "angle": 45}, {"time": 0.5, "angle": 45}]}}},
    "still": {"bones": {"root": {"rotate": [{"time": 0, "angle": 5}]}}}
  }
})";

SkeletonData* data() {
    auto* result = make<SkeletonData>();
    result->def = readSkeleton(moving);
    return result;
}

// Writes down what a node calls back.
struct Figure {
    Ref<SkeletonNode> node = SkeletonNode::createWithData(data());
    std::vector<std::string> calls;

    Figure() {
        node->onStart = [this](int track) {
            add("start", track, node->getState()->getCurrent(track)->animation->name);
        };
        node->onEnd = [this](int track) { add("end", track, ""); };
        node->onComplete = [this](int track, int count) { add("complete", track, std::to_string(count)); };
        node->onEvent = [this](int track, const SkeletonEvent& event) { add("event", track, event.name); };
    }
    ~Figure() {
        node = nullptr;
        drainReleases();
    }

    void add(const std::string& what, int track, const std::string& more) {
        calls.push_back(what + std::to_string(track) + (more.empty() ? "" : " " + more));
    }
    void play(std::initializer_list<float> steps) {
        for (const float step : steps) node->update(step);
    }
    float angle(int bone = 0) { return node->getSkeleton().bones[bone].rotation; }
};

TEST(SkeletonNode, TellsWhatItsAnimationsDo) {
    Figure once;
    once.node->setAnimation(0, "a", false);
    once.play({0.25, 0.5, 0.25, 0.25, 0.25});
    EXPECT_THAT(once.calls,
                ElementsAre("start0 a", "event0 start", "event0 half", "event0 late", "complete0 1", "end0"));
    EXPECT_FALSE(once.node->getState()->getCurrent(0));
    EXPECT_EQ(once.angle(), 10) << "the pose stays";

    Figure loop;
    loop.node->setAnimation(1, "b", true);
    loop.play({0.25, 0.5, 0.25, 1.25});
    EXPECT_THAT(loop.calls, ElementsAre("start1 b", "complete1 1", "complete1 2", "complete1 4"));

    Figure still;
    still.node->setAnimation(0, "still", true);
    still.play({0.25, 0.25});
    still.node->setAnimation(0, "still", false);
    still.play({0.25, 0.25, 0.25});
    EXPECT_THAT(still.calls, ElementsAre("start0 still", "complete0 1", "complete0 2", "end0", "start0 still",
                                         "complete0 1", "end0"));
}

TEST(SkeletonNode, AnimationsFollowOneAnother) {
    Figure figure;
    figure.node->addAnimation(0, "b", false);  // an empty track: at once
    figure.node->addAnimation(0, "a", true);
    figure.node->addAnimation(0, "b", false, 0.5);
    figure.play({0.5, 0.25, 0.5, 0.25, 0.5});
    EXPECT_THAT(figure.calls, ElementsAre("start0 b", "complete0 1", "end0", "start0 a", "event0 start", "event0 half",
                                          "event0 late", "event0 start", "complete0 1", "event0 half"));
    EXPECT_EQ(figure.node->getState()->getCurrent(0)->animation->name, "a");
    figure.play({0.1});
    EXPECT_EQ(figure.node->getState()->getCurrent(0)->animation->name, "b") << "half a second after the round";

    LogLines log;
    EXPECT_FALSE(figure.node->setAnimation(0, "nonsense", true));
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("nonsense")));
    EXPECT_EQ(figure.node->getState()->getCurrent(0)->animation->name, "b");
}

TEST(SkeletonNode, AHandlerMayTurnTimeBack) {
    Figure figure;
    bool isTurned = false;
    figure.node->onEvent = [&](int track, const SkeletonEvent& event) {
        figure.add("event", track, event.name);
        if (event.name == "late" && !std::exchange(isTurned, true)) figure.node->getState()->getCurrent(0)->time = 0.5;
    };
    figure.node->setAnimation(0, "a", false);
    figure.play({0.25, 0.75, 0.25, 0.25});
    EXPECT_THAT(figure.calls,
                ElementsAre("start0 a", "event0 start", "event0 half", "event0 late", "event0 late", "complete0 1"));
}

TEST(SkeletonNode, AHandlerMayLetGoOfTheNode) {
    for (const bool onStage : {false, true}) {
        auto* scene = make<Scene>();
        const Ref<Scene> kept = scene;
        if (onStage) {
            Director::get().replaceScene(scene);
            Director::get().step(0);
        }
        auto* node = new SkeletonNode(data());
        scene->addChild(node);
        node->release();
        const Weak<SkeletonNode> watched = node;
        int count = 0;
        node->onComplete = [&, node](int, int) {
            ++count;
            node->setAnimation(0, "b", false);
            node->onComplete = nullptr;
            node->removeFromParent();
        };
        node->setAnimation(0, "b", false);
        node->setAnimation(1, "b", false);
        node->update(1);
        drainReleases();
        EXPECT_EQ(count, 1);
        EXPECT_FALSE(watched);
    }
}

TEST(SkeletonNode, AnAnimationSetByAHandlerStartsWithTheNextStep) {
    Figure figure;
    figure.node->onComplete = [&](int, int) {
        figure.node->setAnimation(1, "still", false)->onComplete = [&](int) { figure.add("own", 1, ""); };
    };
    figure.node->setAnimation(0, "b", false);
    figure.play({0.5});
    EXPECT_THAT(figure.calls, ElementsAre("start0 b", "start1 still"));
    figure.node->onComplete = nullptr;
    figure.play({0.1});
    EXPECT_THAT(figure.calls, ElementsAre("start0 b", "start1 still", "end0", "own1"));
}

TEST(SkeletonNode, LaterTracksAndStatesWin) {
    Figure figure;
    figure.node->setAnimation(0, "a", true);
    figure.node->setAnimation(1, "arm", false);
    figure.play({0.25});
    EXPECT_EQ(figure.angle(1), 45);
    EXPECT_EQ(figure.angle(0), 10);
    figure.play({0.25, 0.25});
    EXPECT_EQ(figure.angle(1), 20) << "a finished animation gives its bones back";

    figure.calls.clear();
    {
        LogLines log;
        EXPECT_FALSE(figure.node->setExtraAnimation(0, "arm", false));
        EXPECT_EQ(log.lines.size(), 1u) << "not created";
    }
    figure.node->createExtraAnimationState();
    figure.node->setExtraAnimation(0, "arm", false)->onComplete = [&](int) { figure.add("own", 0, ""); };
    figure.play({0.01});
    EXPECT_EQ(figure.angle(1), 45);
    figure.node->createSpecialAnimationState();
    figure.node->setSpecialAnimation(0, "b", false);
    figure.play({0.5});
    EXPECT_EQ(figure.angle(0), 90);
    figure.node->clearSpecialTracks();
    figure.node->destroyExtraAnimationState();
    figure.play({0.001});
    EXPECT_EQ(figure.angle(0), 10);
    EXPECT_EQ(figure.angle(1), 20);
    for (const std::string& call : figure.calls) EXPECT_THAT(call, HasSubstr("0")) << "only the main track tells";
    EXPECT_THAT(figure.calls, testing::Not(testing::Contains(testing::AnyOf(HasSubstr("own"), HasSubstr("end")))));
}

TEST(SkeletonNode, TimeScalesMultiplyAndMixesBlend) {
    Figure figure;
    figure.node->timeScale = 2;
    figure.node->getState()->timeScale = 2;
    TrackEntry* entry = figure.node->setAnimation(0, "a", true);
    entry->timeScale = 0.5;
    figure.play({0.25});
    EXPECT_EQ(entry->time, 0.5);
    EXPECT_EQ(figure.node->getSkeleton().time, 0.5);

    figure.node->timeScale = figure.node->getState()->timeScale = 1;
    figure.node->getState()->setMix("a", "still", 1);
    figure.node->setAnimation(0, "still", true);
    figure.play({0.25});
    EXPECT_FLOAT_EQ(figure.angle(), 10 - 5 * 0.25f);
    figure.play({0.75});
    EXPECT_FLOAT_EQ(figure.angle(), 5);
}

TEST(SkeletonNode, DrawsItsSlots) {
    Figure figure;
    EXPECT_EQ(figure.node->getSkeletonBox(), (Rect{0, -5, 20, 10}));
    figure.node->setPosition(100, 0);
    Batch batch;
    figure.node->draw(batch);
    EXPECT_TRUE(batch.covers({115, 0}));
    EXPECT_FALSE(batch.covers({95, 0}));
    batch.clear();
    figure.node->drawSlot = [&](Slot& slot) { return figure.node->batch == &batch && slot.data->name == "s"; };
    figure.node->draw(batch);
    EXPECT_TRUE(batch.isEmpty());
}

TEST(SkeletonNode, SurvivesMissingFiles) {
    LogLines log;
    EXPECT_FALSE(SkeletonNode::createWithData(nullptr));
    for (const int type : {0, 1, 2}) {
        SkeletonNode* node = SkeletonNode::createWithFiles("no.json", "no.atlas", type);
        ASSERT_TRUE(node);
        EXPECT_FALSE(node->setAnimation(0, "a", true));
        node->update(1);
        EXPECT_EQ(node->getSkeletonBox(), Rect{});
        EXPECT_FALSE(node->getSkeleton().findBone("root"));
    }
    drainReleases();
}

// The sample game's figures, as text and packed by the build.
TEST(SkeletonNode, BothFormsShowTheSameFigure) {
    const std::filesystem::path folder = SOURCE_DIR "/build/content/spine";
    int compared = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".skel") continue;
        const std::string path = entry.path().string();
        const std::string base = path.substr(0, path.size() - 5);
        const std::string atlas = base + ".atlas";
        LogLines log;
        const SkeletonData* text = SkeletonData::create((base + ".json").c_str(), atlas.c_str(), 0.5, 1, nullptr, 0);
        const SkeletonData* packed = SkeletonData::create(path.c_str(), atlas.c_str(), 0.5, 1, nullptr, 1);
        ASSERT_TRUE(text && packed) << path;
        EXPECT_THAT(log.lines, IsEmpty()) << path;
        Skeleton first(*text->def);
        Skeleton second(*packed->def);
        ASSERT_EQ(text->def->animations.size(), packed->def->animations.size());
        for (size_t i = 0; i < text->def->animations.size(); ++i) {
            const float time = text->def->animations[i].duration * 0.6f;
            text->def->animations[i].apply(first, -1, time, false, nullptr);
            packed->def->animations[i].apply(second, -1, time, false, nullptr);
            first.updateWorldTransform();
            second.updateWorldTransform();
            for (size_t slot = 0; slot < first.slots.size(); ++slot) {
                const Attachment* shown = first.slots[slot].attachment;
                ASSERT_EQ(!shown, !second.slots[slot].attachment);
                if (!shown) continue;
                EXPECT_EQ(first.worldVertices(*shown, first.slots[slot]),
                          second.worldVertices(*second.slots[slot].attachment, second.slots[slot]));
            }
        }
        ++compared;
    }
    EXPECT_GT(compared, 0);
    drainReleases();
}

}  // namespace
}  // namespace engine
