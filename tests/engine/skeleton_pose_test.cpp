#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/skeletons/skeleton.h"
#include "skeleton_fixture.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

constexpr float near = 0.001f;

TEST(SkeletonPose, AChildFollowsItsParent) {
    struct Case {
        const char* parent;
        const char* child;
        std::vector<float> expected;  // the child's place, then the direction and length of its x axis
    };
    const Case cases[] = {
        {"", "", {15, 0, 1, 0}},
        {R"(,"rotation":90)", "", {10, 5, 0, 1}},
        {R"(,"rotation":90)", R"(,"inheritRotation":false)", {10, 5, 1, 0}},
        {R"(,"scaleX":2)", "", {20, 0, 2, 0}},
        {R"(,"scaleX":2)", R"(,"inheritScale":false)", {20, 0, 1, 0}},
        {R"(,"flipX":true)", "", {5, 0, -1, 0}},
        {R"(,"rotation":90,"flipY":true)", "", {10, -5, 0, -1}},
        {R"(,"flipX":true)", R"(,"flipX":true)", {5, 0, 1, 0}},
    };
    for (const Case& each : cases) {
        const auto def = readSkeleton(std::string(R"({"bones":[{"name":"a","x":10)") + each.parent +
                                      R"(},{"name":"b","parent":"a","x":5)" + each.child + "}]}");
        ASSERT_TRUE(def);
        const Skeleton skeleton(*def);
        const Bone& bone = skeleton.bones[1];
        EXPECT_THAT((std::vector{bone.worldX, bone.worldY, bone.m00, bone.m10}),
                    Pointwise(FloatNear(near), each.expected))
            << each.parent << each.child;
    }
}

TEST(SkeletonPose, BonesReachForTheirTarget) {
    struct Case {
        const char* bones;
        const char* ik;
        float first;
        float second;
    };
    const char* plain = R"("bones":["arm"])";
    const char* both = R"("bones":["arm","hand"])";
    const Case cases[] = {
        {"", plain, 45, 0},
        {"", R"("bones":["arm"],"mix":0.5)", 22.5, 0},
        {R"(,"rotation":350)", R"("bones":["arm"],"mix":0)", 350, 0},
        {R"(,"flipX":true)", plain, 135, 0},
        {"", both, 0, 90},
        {"", R"("bones":["arm","hand"],"bend":-1)", 90, -90},
        {"", R"("bones":["arm","hand"],"mix":0.5)", 0, 45},
    };
    for (const Case& each : cases) {
        const auto def =
            readSkeleton(std::string(R"({"bones":[{"name":"arm","length":10)") + each.bones +
                         R"(},{"name":"hand","parent":"arm","x":10,"length":10},{"name":"goal","x":10,"y":10}],
                                      "ik":[{"name":"i","target":"goal",)" +
                         each.ik + "}]}");
        ASSERT_TRUE(def);
        Skeleton skeleton(*def);
        skeleton.updateWorldTransform();  // a second time changes nothing
        EXPECT_NEAR(skeleton.bones[0].turned, each.first, near) << each.bones << each.ik;
        EXPECT_NEAR(skeleton.bones[1].turned, each.second, near) << each.bones << each.ik;
    }
}

TEST(SkeletonPose, PicturesAndMeshesStandOnTheirBones) {
    const auto def = readSkeleton(fullSkeleton);
    ASSERT_TRUE(def);
    Skeleton skeleton(*def);
    skeleton.iks[0].mix = 0;
    skeleton.updateWorldTransform();
    const auto shown = [&](int slot) {
        return skeleton.worldVertices(*skeleton.slots[slot].attachment, skeleton.slots[slot]);
    };
    EXPECT_THAT(shown(0), ElementsAre(0, -5, 0, 5, 20, 5, 20, -5));
    EXPECT_THAT(skeleton.slots[0].attachment->uv, ElementsAre(0, 1, 0, 0, 0.5, 0, 0.5, 1));
    EXPECT_THAT(shown(1), ElementsAre(20, 0, 20, 10, 30, 10));
    EXPECT_THAT(shown(2), ElementsAre(1, 2, 10, 7, 25, 15));
    EXPECT_THAT(shown(3), ElementsAre(0, 0, 5, 0, 5, 5));

    skeleton.skin = def->findSkin("winter");
    skeleton.time = 7;
    skeleton.setAttachment(skeleton.slots[0], "picture");
    EXPECT_EQ(skeleton.slots[0].attachment->name, "coat");
    EXPECT_EQ(skeleton.slots[0].attachmentTime, 7);
    EXPECT_THAT(shown(0), ElementsAre(5, -3, 5, 5, 15, 5, 15, -3));
    EXPECT_THAT(skeleton.slots[0].attachment->uv, ElementsAre(0, 0, 0.5, 0, 0.5, 1, 0, 1));
    skeleton.setAttachment(skeleton.slots[1], "cloth");
    EXPECT_EQ(skeleton.slots[1].attachment->name, "cloth") << "the default skin fills in";
    skeleton.setAttachment(skeleton.slots[1], "unknown");
    EXPECT_FALSE(skeleton.slots[1].attachment);
}

TEST(SkeletonPose, TimelinesMoveOneProperty) {
    struct Case {
        const char* timeline;
        float time;
        float expected;
    };
    const auto rotation = [](Skeleton& s) { return s.bones[0].rotation; };
    const auto x = [](Skeleton& s) { return s.bones[0].x; };
    const auto scale = [](Skeleton& s) { return s.bones[0].scaleX; };
    const std::pair<float (*)(Skeleton&), std::vector<Case>> tables[] = {
        {rotation,
         {{R"("rotate":[{"time":1,"angle":20}])", 0.5, 10},
          {R"("rotate":[{"time":1,"angle":20}])", 9, 30},
          {R"("rotate":[{"time":0,"angle":350},{"time":1,"angle":10}])", 0.75, 375}}},
        {x,
         {{R"("translate":[{"time":0,"x":10},{"time":1,"x":20}])", 0.25, 112.5},
          {R"("translate":[{"time":0,"x":10,"curve":"stepped"},{"time":1,"x":20}])", 0.99, 110},
          {R"("translate":[{"time":0,"x":0,"curve":[0.5,0,0.5,1]},{"time":1,"x":100}])", 0.5, 150},
          {R"("translate":[{"time":0,"x":0,"curve":[0,0,1,1]},{"time":1,"x":100}])", 0.3, 130},
          {R"("translate":[{"time":0,"x":0,"curve":[1,0,1,1]},{"time":1,"x":100}])", 0.578125, 115.625}}},
        {scale, {{R"("scale":[{"time":0,"x":3}])", 0, 6}}},
    };
    for (const auto& [probe, cases] : tables) {
        for (const Case& each : cases) {
            const auto def = readSkeleton(std::string(R"({"bones":[{"name":"b","x":100,"rotation":10,"scaleX":2}],
                                          "animations":{"a":{"bones":{"b":{)") +
                                          each.timeline + "}}}}}");
            ASSERT_TRUE(def);
            Skeleton skeleton(*def);
            def->animations[0].apply(skeleton, -1, each.time, false, nullptr);
            EXPECT_NEAR(probe(skeleton), each.expected, 0.01) << each.timeline << " at " << each.time;
        }
    }
}

TEST(SkeletonPose, SlotsChangeOverTime) {
    const auto def = readSkeleton(fullSkeleton);
    ASSERT_TRUE(def);
    Skeleton skeleton(*def);
    const Animation& walk = def->animations[0];
    const auto order = [&] {
        std::string names;
        for (const Slot* slot : skeleton.drawOrder) names += slot->data->name;
        return names;
    };

    walk.apply(skeleton, -1, 0.25, false, nullptr);
    EXPECT_TRUE(skeleton.slots[0].attachment);
    EXPECT_EQ(skeleton.slots[0].color, (Color4f{0.25, 0.25, 0.25, 0.75}));
    EXPECT_THAT(skeleton.slots[1].deform, ElementsAre(0, 0, 1, 12, 10, 10)) << "moved from where the mesh stands";
    EXPECT_THAT(skeleton.slots[2].deform, ElementsAre(1, 1, 0, 0, 0, 0, 0, 0)) << "an offset for each influence";
    EXPECT_EQ(order(), "abcd");
    EXPECT_EQ(skeleton.iks[0].mix, 0.25);
    EXPECT_EQ(skeleton.iks[0].bend, 1);

    walk.apply(skeleton, -1, 0.75, false, nullptr);
    EXPECT_FALSE(skeleton.slots[0].attachment);
    EXPECT_EQ(order(), "acdb");
    EXPECT_TRUE(skeleton.bones[0].flipX && skeleton.bones[0].flipY);

    def->animations[1].apply(skeleton, -1, 0, false, nullptr);
    EXPECT_EQ(order(), "acdb") << "an animation leaves what it has no keys for";
}

TEST(SkeletonPose, MovedSlotsLeaveTheOthersInOrder) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"slot":"b","offset":2})", "acdb"},
        {R"({"slot":"d","offset":-2})", "adbc"},
        {R"({"slot":"d","offset":-3},{"slot":"a","offset":3})", "dbca"},
        {"", "abcd"},
    };
    for (const auto& [offsets, expected] : cases) {
        const auto def = readSkeleton(std::string(R"({"bones":[{"name":"r"}],
            "slots":[{"name":"a","bone":"r"},{"name":"b","bone":"r"},{"name":"c","bone":"r"},{"name":"d","bone":"r"}],
            "animations":{"x":{"drawOrder":[{"time":0,"offsets":[)") +
                                      offsets + "]}]}}}");
        ASSERT_TRUE(def) << offsets;
        Skeleton skeleton(*def);
        def->animations[0].apply(skeleton, -1, 0, false, nullptr);
        std::string names;
        for (const Slot* slot : skeleton.drawOrder) names += slot->data->name;
        EXPECT_EQ(names, expected);
    }
}

TEST(SkeletonPose, KeysFireOnceOnTheWay) {
    const auto def = readSkeleton(fullSkeleton);
    ASSERT_TRUE(def);
    Skeleton skeleton(*def);
    const auto fired = [&](float last, float time) {
        Fired events;
        def->animations[0].apply(skeleton, last, time, true, &events);
        std::string names;
        for (const SkeletonEvent& event : events) names += event.name + event.s.value_or("-") + " ";
        return names;
    };
    EXPECT_EQ(fired(-1, 0), "blow- ");
    EXPECT_EQ(fired(0, 0.5), "stepleft ") << "what the key leaves out comes from the definition";
    EXPECT_EQ(fired(0.5, 0.75), "");
    EXPECT_EQ(fired(1.75, 2.25), "stepright blow- ") << "a new round";
}

}  // namespace
}  // namespace engine
