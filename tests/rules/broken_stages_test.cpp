// Whatever a stage's files get wrong: one line in the log, and the stage is refused or can be won.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/log.h"
#include "core/GameObjectManager.h"
#include "headless_director/HeadlessWorld.h"
#include "world/instance/GameInstance.h"

using namespace qd;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr const char* scene = "template/tpl_scenes/1.json";
constexpr const char* instance = "template/tpl_instance/1.json";

struct Damage {
    const char* file;
    std::string sound;   // the first place in the sample's file that reads so
    std::string broken;  // reads so instead
    const char* logged;
    bool isPlayed;
};

struct BrokenStages : testing::Test {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("stage" + std::to_string(getpid()));
    HeadlessWorld headless{{folder.string(), SOURCE_DIR "/tests/sample"}};
    std::vector<std::string> log;

    BrokenStages() {
        base::setLogSink([this](const char* line) {
            if (!std::string_view(line).starts_with("[DEBUG]")) log.push_back(line);
        });
    }
    ~BrokenStages() override {
        base::setLogSink(nullptr);
        std::filesystem::remove_all(folder);
    }

    void write(const Damage& damage) {
        for (const char* file : {scene, instance}) {
            std::ostringstream sample;
            sample << std::ifstream(std::string(SOURCE_DIR "/tests/sample/") + file).rdbuf();
            std::string text = sample.str();
            if (file == damage.file) text.replace(text.find(damage.sound), damage.sound.size(), damage.broken);
            std::filesystem::create_directories((folder / file).parent_path());
            std::ofstream(folder / file) << text;
        }
    }

    static size_t objects() {
        return GameObjectManager::getInstance()->getGameObjectList([](GameObject*) { return true; }).size();
    }
};

TEST_F(BrokenStages, AreRefusedOrCanBeWon) {
    const std::string wave = R"({"monsterTmplId": 1, "amount": 3, "emergeMode": "normal"})";
    const Damage cases[] = {
        {scene, R"("monsterTmplId": 1)", R"("monsterTmplId": 404)", "monster 404", true},
        {scene, R"("enterEvents": [)", R"("enterEvents": [{"eventId": 7, "logicType": "Odd"},)", "event 7", true},
        {scene, R"("enterEvents": [)", R"("lock": true, "enterEvents": [{"eventId": 7, "logicType": "Odd"},)",
         "event 7", false},  // nobody opens its door
        {instance, R"("scenes")", R"("fails": [{"index": 1, "logicType": "Odd"}], "scenes")", "\"Odd\"", true},
        {instance, R"("scenes")", R"("temporaryPartner": [404], "scenes")", "partner 404", true},
        {scene, wave, "", "event 10 is a wave without monsters", false},
        {scene, R"("amount": 3)", R"("amount": 0)", "event 10 has a row without an amount", false},
        {scene, R"("maxMonster": 3)", R"("maxMonster": 0)", "section 1, event 10 has no room", false},
        {scene, R"("amount": 3)", R"("amount": -1)", "event 10 has a row without an amount", false},
        {scene, R"("maxMonster": 3)", R"("maxMonster": -1)", "section 1, event 10 has no room", false},
        {scene, R"("right": 3000)", R"("right": 0)", "section 1 has no width", false},
        {scene, R"("left": 0)", R"("enable": true, "left": 0)", "section 1 is enabled", false},
        {scene, "SpawnMonsterLogic", "Odd", "event 10", false},
        {scene, "EnableSectionLogic", "Odd", "event 1 ", false},
        {scene, R"({"sectionId": 1})", R"({"sectionId": 9})", "section 9", false},
        {scene, R"("mapId": 1)", R"("mapId": 404)", "map 404", false},
        {scene, "DefaultSceneLogic", "Odd", "\"Odd\"", false},
        {instance, "NormalInstanceLogic", "Odd", "\"Odd\"", false},
        {instance, "NormalInstanceLogic", "MachineGunInstanceLogic", "gun 0", false},
        {instance, "NormalInstanceLogic", "RacingInstanceLogic", "\"distance\"", false},
        {instance, "SectionFinishInstanceMileStoneLogic", "DefenceSuccessByNoMissInstanceMileStoneLogic", "attackers",
         false},
        {instance, "SectionFinishInstanceMileStoneLogic", "Odd", "milestone 1", false},
        {instance, R"("index": 1)", R"("index": 2)", "milestone 1 has the number 2", false},
        {instance, R"("sectionId": 1)", R"("sectionId": 9)", "section 9", false},
        {instance, R"("startSceneId": 1)", R"("startSceneId": 404)", "scene 404", false},
    };
    for (const Damage& damage : cases) {
        SCOPED_TRACE(damage.broken + " for " + damage.sound);
        write(damage);
        ASSERT_TRUE(headless.recruit({}));
        const size_t before = objects();
        log.clear();
        ASSERT_EQ(headless.start(1), damage.isPlayed);
        if (damage.isPlayed) {
            headless.fightAlone();
            EXPECT_TRUE(headless.play(60));
            EXPECT_EQ(headless.director->getInstance()->getState(), INSTANCE_WON);
        }
        headless.finish();
        EXPECT_THAT(log, ElementsAre(AllOf(HasSubstr(damage.file), HasSubstr(damage.logged))));
        EXPECT_EQ(objects(), before);
    }
}

TEST_F(BrokenStages, AreRefusedWhenAFileIsCutOff) {
    for (const char* file : {scene, instance}) {
        write({file, "{", "{{"});
        ASSERT_TRUE(headless.recruit({}));
        log.clear();
        EXPECT_FALSE(headless.start(1));
        EXPECT_THAT(log, testing::Each(HasSubstr(file)));
        EXPECT_FALSE(log.empty());
        headless.finish();
    }
}

}  // namespace
