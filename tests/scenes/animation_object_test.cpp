// Groups of animations and the handlers that steer them.
#include <gmock/gmock.h>

#include "Classes/Object/Handler/HandlerTable.h"
#include "engine/skeleton_fixture.h"
#include "engine/stage.h"

namespace {

// "sing" lasts 1.5 s and has its two cues after 0.5 and 1 s; all others last half a second.
const std::string figure = R"({"bones": [{"name": "root"}], "events": {"singBegin": {}, "singEnd": {}, "over": {}},
  "animations": {
    "a": {"events": [{"time": 0.5, "name": "over"}]}, "b": {"events": [{"time": 0.5, "name": "over"}]},
    "c": {"events": [{"time": 0.5, "name": "over"}]},
    "sing": {"events": [{"time": 0.5, "name": "singBegin"}, {"time": 1, "name": "singEnd"}, {"time": 1.5, "name": "over"}]}}})";

// Writes down each start, and each end of a group as its reason.
struct Actor : AnimationObject {
    using AnimationObject::AnimationObject;
    std::string story;
    std::vector<int> answers;  // to the ends of "b"; then it goes on
    Fn<Actor&> atGroupEnd = [](Actor&) {};

    void pass(float seconds) {
        for (float time = 0; time < seconds; time += 0.125f) Director::get().step(0.125f);
    }
};

struct Groups : Stage {
    Ref<Actor> actor() {
        HandlerTable<Actor> table;
        table.start("TestStart", [](Actor& one, int, const std::string& name) { one.story += name + " "; });
        table.start("TestStart", [](Actor& one) { one.story += "the second of this name "; });
        table.group("TestEnd", [](Actor& one, int reason) {
            one.story += std::to_string(reason) + " ";
            one.atGroupEnd(one);
        });
        table.animation("TestAnswer", [](Actor& one) {
            if (one.answers.empty()) return int(ANIMATION_NEXT);
            const int answer = one.answers.front();
            one.answers.erase(one.answers.begin());
            return answer;
        });
        auto* data = make<SkeletonData>();
        data->def = readSkeleton(figure);
        Ref<Actor> one = onScene(make<Actor>(data));
        one->createExtraAnimationState();
        one->setAnimationCollection({{"abc", {0, {"a", "b", "c"}}},
                                     {"c", {0, {"c"}}},
                                     {"legs", {1, {"a", "b"}}},
                                     {"gap", {0, {"a", "nothing", "c"}}},
                                     {"sing", {0, {"sing", "c"}}}});
        for (const char* name : {"a", "b", "c", "sing"}) one->installStartHandler(name, "TestStart");
        for (const char* name : {"abc", "legs", "gap"}) one->installGroupHandler(name, "TestEnd");
        one->installAnimationHandler("b", "TestAnswer");
        one->installAnimationHandler("a", "nobody has this name");
        return one;
    }
};

TEST_F(Groups, PlayAsTheirHandlersSay) {
    const auto after = [](float seconds, Fn<Actor&> act) {
        return [=](Actor& one) {
            one.play("abc");
            one.pass(seconds);
            act(one);
        };
    };
    const struct {
        const char* what;
        Fn<Actor&> act;
        const char* story;
    } cases[] = {
        {"to the end", after(0, [](Actor&) {}), "a b c 0 "},
        {"again", after(0, [](Actor& one) { one.answers = {ANIMATION_AGAIN}; }), "a b b c 0 "},
        {"stopped", after(0, [](Actor& one) { one.answers = {ANIMATION_STOP}; }), "a b "},
        {"a jump", after(0.75f, [](Actor& one) { one.nextAnimationIndex = 0; }), "a b a b c 0 "},
        {"interrupted", after(0.75f, [](Actor& one) { one.play("c"); }), "a b 2 c "},
        {"over before the next", after(2, [](Actor& one) { one.play("c"); }), "a b c 0 c "},
        {"on another track", after(0.75f, [](Actor& one) { one.play("legs"); }), "a b c 0 "},
        {"an unknown group", after(0.75f, [](Actor& one) { EXPECT_FALSE(one.play("none")); }), "a b c 0 "},
        {"a missing animation", [](Actor& one) { one.play("gap"); }, "a c 0 "},
        {"a missing bone, asked for twice",
         after(0, [](Actor& one) { EXPECT_EQ(one.getBoneNodePosition("tail"), one.getBoneNodePosition("tail")); }),
         "a b c 0 "},
        {"a handler that starts its group anew",
         after(0.25f,
               [](Actor& one) {
                   one.atGroupEnd = [](Actor& told) { told.play("abc"); };
                   one.play("c");
               }),
         "a 2 a c "},
    };
    for (const auto& [what, act, story] : cases) {
        scene = newScene();
        const Ref<Actor> one = actor();
        act(*one);
        one->pass(5);
        EXPECT_EQ(one->story, story) << what;
    }
    EXPECT_THAT(logged, testing::ElementsAre(testing::HasSubstr("nobody has this name"), testing::HasSubstr("none"),
                                             testing::HasSubstr("nothing"), testing::HasSubstr("tail")));
}

TEST_F(Groups, PutDownTheWholeOfASkin) {
    auto* skins = qd::TemplateManager<qd::SkinTemplate, std::string>::getInstance();
    skins->addTemplate(
        "pistol", std::make_unique<qd::SkinTemplate>(qd::SkinTemplate{"pistol", {"sheath"}, {{"hand", "pistol.png"}}}));
    const Ref<Actor> one = actor();
    SlotData hand{.name = "hand"}, sheath{.name = "sheath"};
    Slot slots[]{{.data = &hand}, {.data = &sheath}};
    for (const bool isWorn : {true, false}) {
        isWorn ? one->addKlSkin("pistol") : one->removeKlSkin("pistol");
        for (Slot& slot : slots) EXPECT_EQ(one->drawSkinSlot(&slot), isWorn) << slot.data->name;
    }
}

TEST_F(Groups, AreSungForAsLongAsTheCastTakes) {
    for (const auto& [castTime, length] : {std::pair{0.f, 1.5f}, {1.2f, 2.5f}}) {
        const Ref<Actor> one = actor();
        one->setCastBeforeTime(castTime);
        one->play("sing");
        one->pass(length - 0.25f);
        EXPECT_EQ(one->story, "sing ");
        one->pass(0.25f);
        EXPECT_EQ(one->story, "sing c ");
    }
}

}  // namespace
