// A stage made in the test itself, on top of the sample's fighters.
#pragma once

#include <gmock/gmock.h>

#include <cstdio>
#include <functional>
#include <string_view>

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/MapTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "base/log.h"
#include "headless_director/HeadlessWorld.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/monster/GameMonster.h"

namespace qd {

// A made stage has no files, and the sample's world lacks most of the game's: no news while it is there.
struct MissingFilesUnsaid {
    MissingFilesUnsaid() {
        base::setLogSink([](const char* line) {
            if (!std::string_view(line).ends_with("The file is missing.")) std::fprintf(stderr, "%s\n", line);
        });
    }
    ~MissingFilesUnsaid() { base::setLogSink(nullptr); }
};

struct MadeStage : testing::Test {
    static constexpr unsigned id = 900;

    // A fresh record to be filled in, there until the world is gone.
    template <class Record>
    Record& record(unsigned number = id) {
        auto* table = TemplateManager<Record>::getInstance();
        table->removeTemplate(number);
        table->addTemplate(number, std::make_unique<Record>());
        table->getTemplate(number)->tmplId = number;
        records.remove.push_back([=] { table->removeTemplate(number); });
        return *table->getTemplate(number);
    }

    struct Records {
        std::vector<std::function<void()>> remove;
        ~Records() {
            for (const auto& one : remove) one();
        }
    } records;
    MissingFilesUnsaid quiet;
    HeadlessWorld headless{{SOURCE_DIR "/tests/sample"}, 3};
    base::Listeners listeners;
    InstanceTemplate instance;
    StageTemplate stage;
    SceneTemplate scene;
    std::vector<SectionTemplate> sections;
    std::vector<std::string> heard;

    MadeStage() {
        instance.tmplId = instance.startSceneId = scene.tmplId = stage.tmplId = id;
        stage.plotInstanceTmplId = id;
        stage.stageLevel = stage.monsterDictLevel = 1;
        stage.count = -1;
        instance.logicType = "NormalInstanceLogic";
        instance.scenes = {id};
        scene.logicType = "DefaultSceneLogic";
        scene.mapId = 1;
        SectionTemplate whole;
        whole.sectionId = 1;
        whole.maxMonster = 3;
        whole.right = 3000;
        sections = {whole};
    }
    ~MadeStage() override {
        headless.finish();
        TemplateManager<StageTemplate>::getInstance()->removeTemplate(id);
    }

    void hear(std::initializer_list<const char*> names) {
        for (const char* name : names) listeners.add(name, [this, name](base::Event&) { heard.push_back(name); }, -1);
    }

    // A milestone that is never met unless the test says so.
    void addMilestone(const std::string& logic, Params params = {}) {
        instance.milestones.push_back({uint16_t(instance.milestones.size() + 1), "", logic, std::move(params)});
    }

    bool start() {
        put(stage);
        writeFiles();
        if (!headless.recruit({})) return false;
        headless.account()->unlockStage(id);
        return headless.start(id);
    }
    void writeFiles() {  // a run takes them with it
        scene.sections.clear();
        for (const SectionTemplate& section : sections)
            scene.sections.push_back(std::make_shared<SectionTemplate>(section));
        put(instance);
        put(scene);
    }
    // Once more, with the same crew.
    bool startAgain() {
        headless.finish();
        writeFiles();
        return headless.start(id);
    }

    GameInstance& run() { return *headless.director->getInstance(); }
    GameScene& place() { return *run().getCurrentScene(); }
    GameSection& section(int number = 1) { return *place().getGameSectionByTmplId(uint16_t(number)); }

    void wait(int ms, int frame = 20) {
        for (int passed = 0; passed < ms; passed += frame) headless.director->step(frame);
    }
    int alive() {
        return int(place().getGameMonsterList([](GameMonster* m) { return m->isLive(); }).size());
    }
    GameMonster* spawn(const Point2D& at, unsigned kind = 1, const std::string& logic = "") {
        MonsterSequence row;
        row.monsterTmplId = kind;
        return section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, at, 0, logic);
    }
    // Like the sample's monster, to be changed.
    MonsterTemplate& anotherKind(unsigned number) {
        MonsterTemplate& kind = record<MonsterTemplate>(number);
        kind = *getTemplate<MonsterTemplate>(1);
        kind.tmplId = number;
        return kind;
    }
    void killOne() {
        for (const auto& monster : place().getGameMonsterList())
            if (monster->isLive()) return monster->setMonsterState(MONSTERSTATE_DEATH);
    }

 private:
    template <class T>
    static void put(const T& record) {
        TemplateManager<T>::getInstance()->removeTemplate(id);
        TemplateManager<T>::getInstance()->addTemplate(id, std::make_unique<T>(record));
    }
};

inline SectionEvent spawnEvent(int eventId, int amount, unsigned monster = 1) {
    SectionEvent event;
    event.eventId = eventId;
    event.logicType = "SpawnMonsterLogic";
    event.positionList = {{900, 80}};
    MonsterSequence row;
    row.monsterTmplId = monster;
    row.amount = uint16_t(amount);
    event.monsterSequence = {row};
    return event;
}

inline SectionEvent sectionEvent(const char* logic, Params params = {}) {
    SectionEvent event;
    event.logicType = logic;
    event.baseParams = std::move(params);
    return event;
}

}  // namespace qd
