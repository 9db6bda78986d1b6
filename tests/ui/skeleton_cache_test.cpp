#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "Classes/Utils/SkeletonResourceManager.h"
#include "base/files.h"
#include "base/log.h"
#include "engine/skeletons/skeleton.h"

using namespace engine;

namespace {

// A catalogue of small figures in a folder of its own.
struct SkeletonCache : testing::Test {
    const std::string folder = testing::TempDir() + "skeletons" + std::to_string(getpid()) + "/";
    std::unique_ptr<SkeletonResourceManager> cache;

    void SetUp() override {
        setLogSink([](const char*) {});
        Files& files = Files::get();
        files.setSearchPaths({folder});
        files.createDirectory(folder + "template");
        files.createDirectory(folder + "spine");
        files.write(folder + "template/tpl_spine.json", R"([
            {"tmplId": 1, "path": "spine/box", "scale": 2, "fileType": 0},
            {"tmplId": 1, "path": "spine/other", "scale": 1, "fileType": 0},
            {"tmplId": 2, "path": "spine/packed", "scale": 0.5},
            {"tmplId": 3, "path": "spine/box", "scale": 1, "fileType": 7},
            {"tmplId": 4, "path": "spine/missing", "scale": 1, "fileType": 0}])");
        files.write(folder + "spine/box.json", R"({"bones": [{"name": "root", "x": 10}]})");
        files.write(folder + "spine/box.atlas", "page \"box.png\"\n");
        const uint8_t pixel[4] = {};
        Textures::get().add("spine/box.png", 1, 1, pixel);
        cache = std::make_unique<SkeletonResourceManager>();
    }
    void TearDown() override {
        cache = nullptr;
        drainReleases();
        std::filesystem::remove_all(folder);
        Files::get().setSearchPaths({});
        setLogSink({});
    }

    bool hasPicture() const { return Textures::get().find("spine/box.png") != nullptr; }
    SkeletonNode* show(int id) {
        auto* node = new SkeletonNode(cache->getSkeletonResource(id));
        drainReleases();
        return node;
    }
};

TEST_F(SkeletonCache, TheFirstRowOfAnIdCounts) {
    EXPECT_EQ(cache->getSkeletonTemplate(1)->skeletonPath, "spine/box.json");
    EXPECT_EQ(cache->getSkeletonTemplate(2)->skeletonPath, "spine/packed.skel");
    EXPECT_EQ(cache->getSkeletonTemplate(2)->atlasPath, "spine/packed.atlas");
    EXPECT_FALSE(cache->getSkeletonTemplate(9));
    ASSERT_TRUE(cache->getSkeletonResource(1));
    EXPECT_EQ(cache->getSkeletonResource(1)->def->bones[0].x, 20);
    EXPECT_EQ(cache->getSkeletonResource(1), cache->getSkeletonResource(1));
    for (const int id : {2, 3, 4, 9}) EXPECT_FALSE(cache->getSkeletonResource(id)) << id;
}

TEST_F(SkeletonCache, NodesShareTheDataAndLeaveItThere) {
    SkeletonNode* first = show(1);
    SkeletonNode* second = show(1);
    const Weak<SkeletonData> data = cache->getSkeletonResource(1);
    EXPECT_EQ(data->refCount(), 3);
    first->release();
    cache->removeUnusedSkeletonResources();
    EXPECT_EQ(data->refCount(), 2);
    second->release();
    EXPECT_EQ(data->refCount(), 1);
    cache->removeUnusedSkeletonResources();
    EXPECT_FALSE(data);
    EXPECT_TRUE(hasPicture());
}

TEST_F(SkeletonCache, WhatIsRemovedWhileShownGoesWithItsLastNode) {
    void (SkeletonResourceManager::* const removeById)(int) = &SkeletonResourceManager::removeSkeletonResourceById;
    for (const auto remove : {removeById, &SkeletonResourceManager::removeSkeletonResource}) {
        SkeletonNode* first = show(1);
        SkeletonNode* second = show(1);
        const Weak<SkeletonData> data = cache->getSkeletonResource(1);
        (cache.get()->*remove)(1);
        (cache.get()->*remove)(1);
        first->release();
        ASSERT_TRUE(data);
        second->update(0.1f);
        EXPECT_TRUE(hasPicture());
        second->release();
        EXPECT_FALSE(data);
        EXPECT_FALSE(hasPicture());
        const uint8_t pixel[4] = {};
        Textures::get().add("spine/box.png", 1, 1, pixel);
    }
}

TEST_F(SkeletonCache, NodesOutliveTheCache) {
    SkeletonNode* node = show(1);
    SkeletonNode* older = node;
    cache->loadAllSkeletonResources();
    drainReleases();
    node = show(1);
    cache->clearAllSkeletonResources();
    cache = nullptr;
    for (SkeletonNode* each : {older, node}) {
        each->update(0.1f);
        EXPECT_TRUE(each->getSkeleton().findBone("root"));
        each->release();
    }
}

}  // namespace
