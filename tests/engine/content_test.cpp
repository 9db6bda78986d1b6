#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "base/files.h"
#include "engine/skeletons/skeleton.h"
#include "skeleton_fixture.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

const fs::path made = fs::path(SOURCE_DIR) / "build/content";

std::vector<std::string> madeFiles(const std::string& ending) {
    std::vector<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(made)) {
        if (entry.path().extension() == ending) files.push_back(fs::relative(entry.path(), made).string());
    }
    return files;
}

struct Content : testing::Test {
    LogLines log;
    void SetUp() override { Files::get().setSearchPaths({made.string()}); }
    void TearDown() override {
        Files::get().setSearchPaths({});
        EXPECT_THAT(log.lines, testing::IsEmpty());
    }
};

TEST_F(Content, EveryFigureLoadsAndCanStand) {
    const auto files = madeFiles(".atlas");
    ASSERT_GE(files.size(), 8u);
    for (const std::string& atlas : files) {
        const std::string name = atlas.substr(0, atlas.size() - 6);
        const SkeletonData* data = SkeletonData::create((name + ".json").c_str(), atlas.c_str(), 1, 0, nullptr, 0);
        ASSERT_TRUE(data) << name;
        const bool isOnlyShown = data->def->findAnimation("loop");  // the flags between two players
        EXPECT_TRUE(isOnlyShown || data->def->findAnimation("stand")) << name;
    }
}

TEST_F(Content, EverySheetHasItsPictures) {
    const auto files = madeFiles(".plist");
    ASSERT_GE(files.size(), 1u);
    for (const std::string& sheet : files) SpriteFrames::get().addSheet(sheet);
    const SpriteFrame* panel = SpriteFrames::get().find("kit/panel.png");
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->sourceSize, Size(200, 152));  // drawn with two pixels a point
    EXPECT_EQ(Textures::get().load("kit/panel.png")->pixels, panel->sourceSize);
}

}  // namespace
}  // namespace engine
