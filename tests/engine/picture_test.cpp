/*
 * Checks how textures, sprite sheets and sprites behave with good, broken and missing files. Each
 * test writes its pictures and property lists into a folder of its own, loads them through the
 * shared Textures and SpriteFrames, and looks at the sprites, the lines in logged and what find()
 * still gives. Those two stores outlive a single sprite, so several tests drop entries and check
 * what is still held.
 */
#include <filesystem>
#include <fstream>

#include "engine/stage.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct PictureTest : Stage {
    // The process id keeps test programs that run side by side out of each other's files.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("pictures" + std::to_string(getpid()));

    void SetUp() override {
        Stage::SetUp();
        std::filesystem::create_directories(folder);
    }
    void TearDown() override {
        std::filesystem::remove_all(folder);
        Stage::TearDown();
    }

    // The stream is a temporary that closes at the end of its statement, so the file is complete
    // before its path is returned.
    std::string write(Str name, Str text) {
        std::ofstream(folder / name) << text;
        return (folder / name).string();
    }

    // Pure red beside half-transparent white.
    std::string writePicture(Str name) {
        // The picture is 40 by 20, and only its left 20 columns are painted.
        return write(name, R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">
            <rect width="20" height="20" fill="#ff0000"/></svg>)");
    }

    // The property list doesn't name its picture, which therefore has to be found by the shared
    // name: a.plist beside a.png. The frames come as finished XML from frame() and text().
    std::string writeSheet(Str name, Str frames) {
        writePicture(name + ".png");
        return write(name + ".plist", "<plist><dict><key>frames</key><dict>" + frames + "</dict></dict></plist>");
    }
};

std::string frame(Str name, Str entries) { return "<key>" + name + "</key><dict>" + entries + "</dict>"; }
std::string text(Str key, Str value) { return "<key>" + key + "</key><string>" + value + "</string>"; }

}  // namespace

TEST_F(PictureTest, SheetsGiveFramesAndSpritesTakeTheirSize) {
    // On a page of 40 by 20, outside.png would reach from 30 to 50, past the right edge, and
    // words.png has no numbers. Both are left out and named in one line, although the sheet is
    // added twice.
    const std::string sheet =
        writeSheet("a", frame("left.png", text("rect", "0 0 20 20")) +
                            frame("turned.png", text("rect", "20 0 10 20") + "<key>rotated</key><true/>" +
                                                    text("offset", "2 -1") + text("size", "30 40")) +
                            frame("outside.png", text("rect", "30 0 20 20")) + frame("words.png", text("rect", "a b")));
    SpriteFrames::get().addSheet(sheet);
    SpriteFrames::get().addSheet(sheet);
    EXPECT_THAT(logged, ElementsAre(HasSubstr("a.plist: broken frames: outside.png words.png")));

    Sprite* const sprite = Sprite::create("turned.png");
    // The size is that of the untrimmed picture, 30 by 40, not the packed 10 by 20.
    EXPECT_EQ(sprite->getContentSize(), (Size{30, 40}));
    const SpriteFrame* const turned = SpriteFrames::get().find("turned.png");
    EXPECT_EQ(turned->uvAt(0, 0), Vec2(1, 0)) << "packed clockwise: the upper left is the upper right";
    // Turned, the rect covers 20 by 10 on the page, from x 20 to 40 and y 0 to 10. The upper right
    // corner is therefore at 40/40 and 10/20.
    EXPECT_EQ(turned->uvAt(1, 0), Vec2(1, 0.5f));

    // No sprite holds left.png, so it goes; adding the sheet again has to bring it back instead of
    // being skipped as known.
    SpriteFrames::get().removeUnused();
    EXPECT_EQ(SpriteFrames::get().find("left.png"), nullptr);
    SpriteFrames::get().addSheet(sheet);
    EXPECT_NE(SpriteFrames::get().find("left.png"), nullptr) << "as in the next fight";

    SpriteFrames::get().removeSheet(sheet);
    EXPECT_EQ(SpriteFrames::get().find("left.png"), nullptr);
    EXPECT_EQ(sprite->getFrame()->name, "turned.png") << "still held";
}

TEST_F(PictureTest, WhatIsMissingOrBrokenBecomesABoxAndOneLine) {
    const std::string broken = write("broken.png", "not a picture");
    const std::string missing = (folder / "missing.png").string();
    const std::string noSheet = write("no.plist", "<plist><dict><key>frames</key></array>");
    const std::string noParticles = write("no.particle", "\xff\xfe");
    const size_t before = Textures::get().missing().size();
    // The second round must add neither log lines nor entries to missing(), which grows by two for
    // the two pictures.
    for (int again = 0; again < 2; ++again) {
        for (Str file : {broken, missing}) {
            Sprite* const sprite = Sprite::create(file);
            EXPECT_TRUE(sprite->getTexture()->standIn);
            EXPECT_EQ(Textures::get().load(file), nullptr);
            EXPECT_EQ(Textures::get().find(file), nullptr);
        }
        SpriteFrames::get().addSheet(noSheet);
    }
    EXPECT_THAT(logged, ElementsAre(HasSubstr("broken.png"), HasSubstr("missing.png"), HasSubstr("no.plist")));
    EXPECT_EQ(Textures::get().missing().size(), before + 2);

    logged.clear();
    onScene(ParticleSystem::create(noParticles));
    // Several frames run, yet the unreadable file may be reported just once.
    frames(3, 0.5f);
    EXPECT_THAT(logged, ElementsAre(HasSubstr("no.particle")));

    Sprite* const sized = Sprite::create("");
    sized->setContentSize({300, 20});
    sized->setPicture(missing);
    EXPECT_EQ(sized->getContentSize(), (Size{300, 20})) << "the box has the right size";
}

TEST_F(PictureTest, DecodesInTheBackgroundAndAlwaysAnswers) {
    const std::string good = writePicture("good.svg");
    std::vector<std::string> answers;
    const auto note = [&answers](Str name) {
        // The name is captured by value, because the callback runs after note() has returned.
        return [&answers, name](Texture* texture) { answers.push_back(name + (texture ? " here" : " failed")); };
    };
    Textures& textures = Textures::get();
    textures.loadAsync(good, note("first"));
    textures.loadAsync(good, note("second"));
    textures.loadAsync((folder / "none.png").string(), note("third"));
    EXPECT_TRUE(answers.empty());
    // This only ends the decoding; the callbacks come with the step after it.
    textures.waitForDecoding();
    director.step(0.1f);
    EXPECT_THAT(answers, testing::UnorderedElementsAre("first here", "second here", "third failed"));
    textures.loadAsync(good, note("again"));
    EXPECT_EQ(answers.back(), "again here") << "at once";

    const Ref<Texture> held = textures.find(good);
    textures.removeUnused();
    EXPECT_EQ(textures.find(good), held);
    // remove() drops the texture from the store although held still refers to it, which
    // removeUnused() did not do.
    textures.remove(good);
    EXPECT_EQ(textures.find(good), nullptr);
}

TEST_F(PictureTest, APartChangesTheSizeUnlessToldNotTo) {
    const std::vector<uint8_t> pixels(100 * 20 * 4);
    Texture* const bar = Textures::get().add("bar", 100, 20, pixels.data());
    for (const bool keepSize : {false, true}) {
        Sprite* const sprite = Sprite::create(bar, {0, 0, 100, 20});
        sprite->setScale(2);
        sprite->setTextureRect({0, 0, 30, 20}, keepSize);
        // Without keepSize the content shrinks to 30, which is 60 at scale 2. With it the sprite
        // stays 100 wide, or 200 scaled.
        EXPECT_EQ(sprite->getContentSize(), (Size{keepSize ? 100.0f : 30.0f, 20}));
        EXPECT_EQ(sprite->getBoundingBox().width, keepSize ? 200 : 60);
        EXPECT_EQ(sprite->getTextureRect().width, 30);
        Batch batch;
        sprite->draw(batch);
        const float left = sprite->getBoundingBox().x;
        // In both cases the part drawn is 30 wide, so 60 on stage: 59 from the left edge is
        // covered and 61 is not.
        EXPECT_TRUE(batch.covers({left + 59, 0}));
        EXPECT_FALSE(batch.covers({left + 61, 0}));
        // A part without width, such as an empty bar, is accepted as it is.
        sprite->setTextureRect({0, 0, 0, 20}, keepSize);
        EXPECT_EQ(sprite->getTextureRect().width, 0);
    }
}
