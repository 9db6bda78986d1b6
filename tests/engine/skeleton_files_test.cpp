/*
 * Tests the way of a figure from JSON over its packed bytes to a SkeletonDef, and what happens
 * when either form is damaged. Good input is compared field by field and then played, while bad
 * input has to give no definition and one log line with the reason. Where damage leaves a figure
 * readable, playAll() runs it through its animations, so that a bad index or length in the
 * definition comes to light.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/skeletons/skeleton.h"
#include "skeleton_fixture.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Uses a figure as a view would, so that a bad index or length shows.
void playAll(const SkeletonDef& def) {
    // One skeleton serves all animations in turn, so each starts from the pose the one before it
    // left.
    Skeleton skeleton(def);
    for (const Animation& animation : def.animations) {
        for (const float time : {0.f, 0.4f, 0.8f, 1.f}) {
            Fired fired;
            // The steps overlap and begin before 0, so that keys at the very start and end are
            // passed too.
            animation.apply(skeleton, time - 0.4f, time, true, &fired, time);
            skeleton.updateWorldTransform();
            for (const Slot* slot : skeleton.drawOrder) {
                if (!slot->attachment) continue;
                const auto points = skeleton.worldVertices(*slot->attachment, *slot);
                // A box has no picture or triangles to compare, but its vertices have been worked
                // out by now.
                if (slot->attachment->kind == Attachment::box) continue;
                // Points and uv both hold two numbers for each vertex, so corner n needs the
                // numbers 2n and 2n + 1.
                ASSERT_EQ(points.size(), slot->attachment->uv.size());
                for (const uint16_t corner : slot->attachment->triangles) ASSERT_LT(corner * 2u, points.size());
            }
        }
    }
}

TEST(SkeletonFiles, TheBinaryFormIsReadByteByByte) {
    const std::vector<uint8_t> bytes = {
        0,    2,    '7',                                     // no hash, version
        0x42, 0xc8, 0,   0,    0x80, 0,    0,    0,          // 100, and a zero with a sign
        1,    2,    'i',                                     // with what an editor needs
        1,    5,    'R', 0xc3, 0xa9, 0xe4, 0xb8, 0xad, '!',  // a bone: é keeps its code, 中 the low byte of its own
        0,    0x40, 0,   0,    0,    0xc0, 0,    0,    0,    // no parent, x 2, y -2
        0x3f, 0x80, 0,   0,    0x7f, 0xc0, 0,    0,          // scale 1 and infinity
        0x42, 0xb4, 0,   0,    0x3f, 0,    0,    0,          // rotation 90, length 0.5
        0,    1,    1,   0,    1,    2,    3,    4,          // flips, what is inherited, a colour
        0,                                                   // no constraint
        1,    0,    0,   255,  0,    0,    51,   1,    1,    // a slot without a name that shows what has none
        0,    1,    2,   's',  0,                            // no default skin; "s" is empty
        1,    2,    'e', 3,    0x3f, 0x80, 0,    0,    1,    // an event: -2, 1, an empty text
        1,    2,    'a',                                     // an animation
        0,    1,    0,   1,    10,   1,    0x3f, 0,    0,   0, 0,        // turns the bone back at 0.5
        0,    0,    0,                                                   // no constraints, deforms, drawing order
        1,    0x40, 0,   0,    0,    0,    0x80, 1,    0,   0, 0, 0, 0,  // its event at 2: 64, 0, no text
    };
    // An empty atlas will do, because no attachment in these bytes needs a picture.
    const SkeletonAtlas atlas;
    SkeletonBinary reader(atlas);
    // Lengths grow tenfold while reading: x 2 becomes 20, y -2 becomes -20 and length 0.5 becomes
    // 5. Scale, rotation and the width of the figure stay.
    reader.scale = 10;
    const auto def = reader.readSkeletonData(bytes, "bytes");
    ASSERT_TRUE(def);
    EXPECT_EQ(def->version, "7");
    EXPECT_EQ(def->width, 100);
    // A comparison with 0 would not notice a negative zero, so the sign itself is looked at.
    EXPECT_FALSE(std::signbit(def->height));
    const BoneData& bone = def->bones.at(0);
    EXPECT_EQ(bone.name, "R\xe9\x2d!");
    EXPECT_THAT((std::vector{bone.x, bone.y, bone.scaleX, bone.rotation, bone.length}), ElementsAre(20, -20, 1, 90, 5));
    EXPECT_TRUE(std::isinf(bone.scaleY));
    EXPECT_TRUE(!bone.flipX && bone.flipY && bone.inheritScale && !bone.inheritRotation);
    // Colour bytes are divided by 255, so 51 becomes 0.2.
    EXPECT_EQ(def->slots.at(0).color, (Color4f{1, 0, 0, 0.2f}));
    EXPECT_TRUE(def->slots[0].additive);
    EXPECT_FALSE(def->defaultSkin);
    EXPECT_EQ(def->skins.size(), 1u);
    EXPECT_EQ(def->events.at(0).i, -2);
    EXPECT_EQ(def->events[0].s, "");
    // The last key of any kind sets the duration: the event at 2, not the flip at 0.5.
    EXPECT_EQ(def->animations.at(0).duration, 2);

    Skeleton skeleton(*def);
    Fired fired;
    // Starting before 0 and ending exactly at 2 has to fire the event that lies on the end.
    def->animations[0].apply(skeleton, -1, 2, false, &fired);
    EXPECT_FALSE(skeleton.bones[0].flipY);
    ASSERT_EQ(fired.size(), 1u);
    EXPECT_EQ(fired[0].i, 64);
    EXPECT_FALSE(fired[0].s) << "a key without a text has none, whatever the definition says";
}

TEST(SkeletonFiles, ScaleIsForLengthsOnly) {
    const auto def = readSkeleton(fullSkeleton, 2);
    ASSERT_TRUE(def);
    EXPECT_EQ(def->width, 100);
    EXPECT_EQ(def->bones[1].x, 20);
    EXPECT_EQ(def->bones[1].length, 20);
    const auto at = [&](int slot, const char* key) { return def->defaultSkin->find(slot, key); };
    EXPECT_EQ(at(0, "picture")->width, 40);
    EXPECT_THAT(at(1, "cloth")->vertices, ElementsAre(0, 0, 0, 20, 20, 20));
    // The hull is counted in numbers, not vertices: 3 in the JSON becomes 6.
    EXPECT_EQ(at(1, "cloth")->hull, 6);
    // The numbers of bones and their indices are gone from this list, which keeps x, y and weight
    // for each bone. Only x and y are scaled: 1, 2, 1 becomes 2, 4, 1.
    EXPECT_THAT(at(2, "skin")->weights, ElementsAre(2, 4, 1, 0, 8, 0.5, 0, 0, 0.5, 10, 10, 1));
    Skeleton skeleton(*def);
    def->animations[0].apply(skeleton, -1, 1, false, nullptr);
    EXPECT_EQ(skeleton.bones[0].y, 40);
    EXPECT_EQ(skeleton.bones[0].scaleY, 2);
    // The key at 1 starts at the third number with 4 and 8, which scale to 8 and 16. Added to the
    // vertex 0, 20 they give 8, 36, and the rest stays as in the mesh.
    EXPECT_THAT(skeleton.slots[1].deform, ElementsAre(0, 0, 8, 36, 20, 20));
}

TEST(SkeletonFiles, APictureThatTheAtlasLacksIsLeftOut) {
    std::string json = fullSkeleton;
    // The text replaced is exactly 29 characters long. The walk animation still deforms "cloth",
    // so playing shows that its keys cope with the attachment left out.
    json.replace(json.find(R"("type": "mesh", "path": "box")"), 29, R"("type": "mesh", "path": "bow")");
    LogLines log;
    const auto def = readSkeleton(json);
    ASSERT_TRUE(def);
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("Region not found: bow")));
    EXPECT_FALSE(def->defaultSkin->find(1, "cloth"));
    playAll(*def);
}

TEST(SkeletonFiles, FaultsAreNamed) {
    // One bone and one slot that are in order. It stops after a comma, so that each case adds its
    // own fault and the closing brace.
    const char* start = R"({"bones":[{"name":"r"}],"slots":[{"name":"s","bone":"r"}],)";
    const std::pair<std::string, const char*> cases[] = {
        {R"({"bones":[)", "refused at character"},
        {R"([])", "an object should hold"},
        {R"({"bones":[{"name":"a","parent":"b"},{"name":"b"}]})", "no earlier bone b"},
        {R"({"bones":[{"name":"a","x":"1"}]})", "x is no number"},
        {R"({"bones":[{"name":"a"}],"ik":[{"bones":["a","a","a"],"target":"a"}]})", "needs 1 or 2 bones"},
        {std::string(start) + R"("skins":{"x":{"s":{"k":{"type":"cloud"}}}}})", "unknown type of attachment: cloud"},
        {std::string(start) + R"("skins":{"x":{"s":{"k":{"type":"mesh","path":"box","vertices":[1,2]}}}}})",
         "without its place"},
        {std::string(start) + R"("skins":{"x":{"s":{"k":{"type":"mesh","path":"box","triangles":[0,0,0]}}}}})",
         "no such vertex"},
        {std::string(start) + R"("animations":{"a":{"bones":{"r":{"turn":[]}}}}})", "unknown timeline of a bone: turn"},
        {std::string(start) + R"("animations":{"a":{"drawOrder":[{"offsets":[{"slot":"s","offset":-1}]}]}}})",
         "place in the drawing order"},
        {std::string(start) + R"("skins":{"x":{"s":{}}},"animations":{"a":{"deform":{"x":{"s":{"k":[]}}}}}})",
         "names no attachment: k"},
        {std::string(start) + R"("animations":{"a":{"events":[{"name":"e"}]}}})", "no event e"},
    };
    for (const auto& [json, why] : cases) {
        LogLines log;
        EXPECT_FALSE(readSkeleton(json)) << json;
        // Exactly one line is expected, with the name of the source, "test", and the reason, so a
        // fault may not set off further messages.
        EXPECT_THAT(log.lines, ElementsAre(testing::AllOf(HasSubstr("test"), HasSubstr(why)))) << json;
    }
}

TEST(SkeletonFiles, NoBrokenFileDoesHarm) {
    const SkeletonAtlas atlas = testAtlas();
    const SkeletonBinary reader(atlas);
    auto bytes = packSkeleton(fullSkeleton, "test");
    ASSERT_TRUE(reader.readSkeletonData(bytes, "whole"));
    // Created after the whole file has been read, so that it counts only the lines of the
    // shortened ones.
    LogLines log;
    // Each shorter beginning, down to no bytes at all, has to be refused with one line, which
    // makes as many lines as there are bytes.
    for (size_t length = 0; length < bytes.size(); ++length) {
        EXPECT_FALSE(reader.readSkeletonData(std::span(bytes).first(length), "short")) << length;
    }
    EXPECT_EQ(log.lines.size(), bytes.size());

    int readable = 0;
    for (uint8_t& byte : bytes) {
        const uint8_t right = byte;
        // Flips single bits low and high in the byte and also tries its two extremes, which
        // reaches small slips as well as huge counts and indices.
        for (const int wrong : {right ^ 1, right ^ 2, right ^ 0x10, right ^ 0x40, right ^ 0x80, 0, 0xff}) {
            byte = static_cast<uint8_t>(wrong);
            if (const auto def = reader.readSkeletonData(bytes, "flipped")) {
                // Counted to make sure that playAll() had something to play.
                ++readable;
                playAll(*def);
            }
        }
        // Put back before the next byte, so that only one is wrong at a time.
        byte = right;
    }
    EXPECT_GT(readable, 0);

    // Does the same to the JSON, at every third character. Most checks lie in packSkeleton() and
    // the reader; whatever passes both has to be playable.
    for (size_t i = 0; i < fullSkeleton.size(); i += 3) {
        std::string text = fullSkeleton;
        text[i] = '1';
        if (const auto def = readSkeleton(text)) playAll(*def);
    }
}

}  // namespace
}  // namespace engine
