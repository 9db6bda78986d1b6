// The way from the first picture to the next scene, on the sample game's own files.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "Classes/Scene/Config.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Scene/StartSence.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/UI/Widget/ProcessBar3.h"

using namespace testing;

namespace {

struct Scenes : Test {
    std::string folder = TempDir() + "scenes" + std::to_string(getpid()) + "/";
    std::vector<std::string> opened;
    std::vector<std::string> logged;
    SceneConfig town;

    void SetUp() override {
        setLogSink([this](const char* line) { logged.push_back(line); });
        std::filesystem::remove_all(folder);
        Files::get().setWritablePath(folder);
        Files::get().setSearchPaths(
            {folder, std::string(SOURCE_DIR) + "/build/content", std::string(SOURCE_DIR) + "/content"});
        NextScene::update = [this] { opened.push_back("update"); };
        NextScene::lobby = [this](const SceneConfig& config) {
            town = config;
            return next("lobby");
        };
        NextScene::battle = [this](const BattleStart& start) {
            return next("battle of " + std::to_string(start.stage->scenes.size()) + " scene");
        };
    }
    void TearDown() override {
        Director::get().replaceScene(make<Scene>());
        Director::get().step(0);
        LoadingSence::cleanupReloadResource();
        setLogSink(nullptr);
        std::filesystem::remove_all(folder);
    }

    static void put(const std::string& path, const std::string& text) {
        Files::get().createDirectory(std::filesystem::path(path).parent_path().string());
        Files::get().write(path, text);
    }

    Scene* next(const std::string& name) {
        opened.push_back(name);
        return make<Scene>();
    }

    void untilOpened() {
        for (int frame = 0; frame < 2000 && opened.empty(); ++frame) {
            Textures::get().waitForDecoding();
            Director::get().step(1 / 60.f);
        }
    }
};

TEST_F(Scenes, TheTownOpensWhenEverythingItNeedsIsLoaded) {
    std::vector<int> percents;
    Listeners listeners;
    listeners.on<int>(ev::survivalLoadingMyInfoEvent, [&](int* percent) { percents.push_back(*percent); });
    LoadingSence::enterMainScene(1);
    untilOpened();
    EXPECT_THAT(opened, ElementsAre("lobby"));
    EXPECT_THAT(percents, SizeIs(LoadingSence::getReloadResources().size()));
    EXPECT_THAT(percents.back(), 100);
    EXPECT_THAT(town.layers, Not(IsEmpty()));
    EXPECT_TRUE(Textures::get().find("town/sky.png"));

    LoadingSence::cleanupReloadResource();
    EXPECT_FALSE(Textures::get().find("town/sky.png"));
}

TEST_F(Scenes, ABattleGetsItsStage) {
    LoadSceneTemplates(101);
    LoadingSence::enterInstance(101, 101, 5, 6, "StageEntrance");
    untilOpened();
    EXPECT_THAT(opened, ElementsAre("battle of 1 scene"));
}

TEST_F(Scenes, AStageThatCantBeReadLeadsBackToTheTown) {
    LoadingSence::enterInstance(999, 999, 5, 6, "StageEntrance");
    untilOpened();
    EXPECT_THAT(opened, ElementsAre("lobby"));
    EXPECT_THAT(logged, Contains(HasSubstr("stage 999 can't be loaded")));
}

TEST_F(Scenes, AMissingPictureHoldsNothingUp) {
    put("scene/json/map_main_scene.json", R"({"entity": {"layerList": [
        {"zIndex": 0, "width": 10, "height": 10, "isGroundLayer": false, "isLogicLayer": false,
         "imageList": [{"x": 0, "y": 0, "scale": 1, "path": "nobody/drew/this.png"}]}]}})");
    LoadingSence::enterMainScene(1);
    untilOpened();
    EXPECT_THAT(opened, ElementsAre("lobby"));
    EXPECT_THAT(logged, Contains(HasSubstr("nobody/drew/this.png load error")));
}

TEST_F(Scenes, TheStartPicturesTakeFourSeconds) {
    Director::get().replaceScene(make<StartSence>());
    for (int i = 0; i < 39; ++i) Director::get().step(0.1f);
    EXPECT_THAT(opened, IsEmpty());
    for (int i = 0; i < 5; ++i) Director::get().step(0.1f);
    EXPECT_THAT(opened, ElementsAre("update"));
}

TEST_F(Scenes, AStartVideoIsShownOnceInAnInstallation) {
    put("startVideo.mp4", "not really");
    Settings::get().removeKey("videoPlayer");
    Director::get().replaceScene(make<StartSence>());
    Director::get().step(0);
    Events::get().dispatch("DeviceSDKHelperPlayVideoEvent");
    for (int i = 0; i < 3; ++i) Director::get().step(0.1f);
    EXPECT_THAT(opened, ElementsAre("update"));
    EXPECT_EQ(Settings::get().getString("videoPlayer"), "have");
}

TEST_F(Scenes, TheConfigurationKeepsWhatTheFileDoesntName) {
    put("config.json", R"({"designScale": 1, "screenSize": {"width": 1280}, "versionInfo": {"major": 258},
                             "openGuideIndexRecord": 1, "sdkType": 7})");
    Config config;
    config.load();
    EXPECT_EQ(config.designScale, 1);
    EXPECT_EQ(config.screenWidth, 1280);
    EXPECT_EQ(config.screenHeight, 1080);
    EXPECT_EQ(config.versionMajor, 2);
    EXPECT_FALSE(config.openGuideIndexRecord);
    EXPECT_EQ(config.sdkType, "GameSDKHelper");
}

// Which pieces of the filling show, and how wide the widest of them is.
TEST(ProcessBar3, CountsInSegments) {
    const auto shown = [](float fraction, int segments) {
        const uint8_t white[40 * 4] = {};
        for (const char* key : {"end", "middle"}) Textures::get().add(key, 10, 1, white);
        auto* bar = ProcessBar3::create({"end", "middle", "end"}, {"end", "middle", "end"}, 100, segments);
        bar->setPercentage(fraction);
        float width = 0;
        for (const auto& piece : bar->getChildren())
            if (piece->getLocalZOrder() == 0 && piece->isVisible()) width += piece->getBoundingBox().width;
        return width - 100;  // without the background
    };
    EXPECT_NEAR(shown(0, 1), 0, 0.1);
    EXPECT_NEAR(shown(0.5f, 1), 50, 0.1);
    EXPECT_NEAR(shown(1, 1), 100, 0.1);
    EXPECT_NEAR(shown(0.5f, 3), 50, 0.1);
    EXPECT_NEAR(shown(2 / 3.f, 3), 100, 0.1);
    EXPECT_NEAR(shown(0.7f, 3), 10, 0.1);
}

}  // namespace
