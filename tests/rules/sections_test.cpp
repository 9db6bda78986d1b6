// Sections: waves, their ends, and what the data can get wrong.
#include <set>

#include "Classes/Utils/listening.h"
#include "made_stage.h"
#include "rules/fighting/combat.h"

using namespace qd;

namespace {

struct Sections : MadeStage {
    Sections() {
        addMilestone("SectionFinishInstanceMileStoneLogic", {{"sceneId", int(id)}, {"sectionId", 1}});
        sections[0].enterEvents = {sectionEvent("EnableSectionLogic", {{"sectionId", 1}})};
        sections[0].finishEventIdList = {10};
    }
};

TEST_F(Sections, KeepNoMoreMonstersAliveThanTheyHaveRoomFor) {
    sections[0].heartbeatEvents = {spawnEvent(10, 5)};
    ASSERT_TRUE(start());
    wait(3000);
    EXPECT_EQ(alive(), 3);
    killOne();
    wait(1100);
    EXPECT_EQ(alive(), 3);
    for (int i = 0; i < 2; ++i) killOne();
    wait(2200);
    EXPECT_EQ(alive(), 2);  // five in all
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    for (int i = 0; i < 2; ++i) killOne();
    EXPECT_EQ(run().getState(), INSTANCE_WON);
}

TEST_F(Sections, GiveEachMonsterAPlaceOfItsOwn) {
    sections[0].heartbeatEvents = {spawnEvent(10, 3)};
    sections[0].heartbeatEvents[0].positionList = {{700, 80}, {900, 80}, {1100, 80}};
    std::set<float> places;
    listen(listeners, ev::MonsterCreated,
           [&](MonsterMade& made) { places.insert(findObject<GameMonster>(made.monsterId)->getGamePosition().x); });
    ASSERT_TRUE(start());
    wait(3000);
    EXPECT_EQ(places.size(), 3u);
}

TEST_F(Sections, RunTheirEventsInTheirOwnBeat) {
    hear({"ShowInfoEvent"});
    sections[0].finishEventIdList = {99};
    sections[0].heartbeatEvents = {
        sectionEvent("ShowInfoEvent", {{"startCount", 3}, {"count", 2}, {"strInfo", "wave"}})};
    ASSERT_TRUE(start());
    section().onEnable(false);
    wait(7500, 10);  // beats 1 to 7: the third, fifth and seventh count
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(Sections, EndWhenTheirLastMonsterCannotCome) {
    sections[0].maxMonster = 1;
    sections[0].heartbeatEvents = {spawnEvent(10, 1)};
    sections[0].heartbeatEvents[0].monsterSequence.push_back({.monsterTmplId = 404, .amount = 1});
    ASSERT_TRUE(start());
    wait(1500);
    ASSERT_EQ(alive(), 1);
    killOne();
    wait(2500);
    EXPECT_EQ(run().getState(), INSTANCE_WON);
}

TEST_F(Sections, HoldAWaveBackUntilItIsCalledAgain) {
    SectionEvent off = sectionEvent("UnactiveHeartbeatEventLogic");
    SectionEvent on = sectionEvent("ActiveHeartbeatEventLogic", {{"startCount", 4}});
    off.operationEventIdList = on.operationEventIdList = {10};
    on.eventId = 11;
    sections[0].enterEvents.push_back(off);
    sections[0].heartbeatEvents = {spawnEvent(10, 1), on};
    ASSERT_TRUE(start());
    wait(3500);
    EXPECT_EQ(alive(), 0);
    wait(2000);
    EXPECT_EQ(alive(), 1);
}

TEST_F(Sections, SendNobodyWhenTheyAreSwitchedOff) {
    SectionEvent off = sectionEvent("DisableSectionLogic", {{"sectionId", 1}});
    sections[0].heartbeatEvents = {off, spawnEvent(10, 1)};
    sections[0].heartbeatEvents[0].eventId = 9;
    sections[0].heartbeatEvents[1].baseParams = {{"startCount", 3}};
    ASSERT_TRUE(start());
    wait(6000);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Sections, SkipWhatNobodyKnows) {
    sections[0].heartbeatEvents = {sectionEvent("NoSuchLogic"), spawnEvent(10, 1)};
    sections[0].heartbeatEvents[0].eventId = 11;
    ASSERT_TRUE(start());
    wait(1500);
    killOne();
    EXPECT_EQ(run().getState(), INSTANCE_WON);
}

TEST_F(Sections, RaiseEventsFromDataWithoutHarm) {
    sections[0].enterEvents.push_back(
        sectionEvent("SendCustomEventLogic", {{"event", "MonsterDie"}, {"cutSceneId", 1}}));
    sections[0].enterEvents.push_back(
        sectionEvent("SendCustomEventLogic", {{"event", "CutSceneOver"}, {"cutSceneId", 1}}));
    ASSERT_TRUE(start());
    wait(500);
    EXPECT_EQ(run().getState(), INSTANCE_WON);  // by the second one, an int for those who want an int
}

TEST_F(Sections, StartCountdownsThatCanBeStretched) {
    sections[0].enterEvents = {sectionEvent("BossBattleStart", {{"sectionTime", 5}}),
                               sectionEvent("AddInstanceLeftTime", {{"addSectionTime", -3000}})};
    ASSERT_TRUE(start());
    wait(1500);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    wait(1500);
    EXPECT_EQ(run().getState(), INSTANCE_LOST);
}

struct Clock {
    const char* start;
    const char* seconds;
    InstanceState end;
};
struct SectionClocks : Sections, testing::WithParamInterface<Clock> {};

TEST_P(SectionClocks, DecideTheStageWhenTheyRunOut) {
    sections[0].enterEvents = {sectionEvent(GetParam().start, {{GetParam().seconds, 3}})};
    ASSERT_TRUE(start());
    wait(9000);  // some begin when their prompt has been read
    EXPECT_EQ(run().getState(), GetParam().end);
}

INSTANTIATE_TEST_SUITE_P(Each, SectionClocks,
                         testing::Values(Clock{"ChaseKillInstanceStart", "sectionTime", INSTANCE_LOST},
                                         Clock{"CollectInstanceStart", "limitTime", INSTANCE_LOST},
                                         Clock{"MonsterKillInstanceStart", "limitTime", INSTANCE_LOST},
                                         Clock{"SurvivalInstanceStart", "sectionTime", INSTANCE_WON}));

TEST_F(Sections, PutNobodyOnTopOfTheHero) {
    sections[0].enterEvents = {};
    sections[0].heartbeatEvents = {spawnEvent(10, 1)};
    float x = 0;
    listen(listeners, ev::MonsterCreated,
           [&](MonsterMade& made) { x = findObject<GameMonster>(made.monsterId)->getGamePosition().x; });
    ASSERT_TRUE(start());
    wait(700);
    GameAvatar& hero = *headless.avatar();
    hero.setGamePosition({900, 0, 80});
    section().onEnable(false);
    wait(1100);
    EXPECT_GE(x, 900 + hero.getBlockSize().x);
}

TEST_F(Sections, LockTheWay) {
    SectionTemplate next = sections[0];
    sections[0].right = 1000;
    next.sectionId = 2;
    next.left = 1000.5f;
    next.right = 1200;
    next.lock = true;
    next.enterEvents = {};
    sections.push_back(next);
    ASSERT_TRUE(start());
    EXPECT_EQ(place().getMovableRightUpPoint(500).x, 1000.5f);
    EXPECT_EQ(place().getMovableLeftDownPoint(500).x, 0);
    GameAvatar& hero = *headless.avatar();
    hero.setGamePosition({999, 0, 100});
    for (const float step : {10, 400}) {  // the long one would end beyond it
        hero.moveBy({step, 10});
        EXPECT_EQ(hero.getGamePosition().x, 999);
    }
    EXPECT_EQ(hero.getGamePosition().z, 120);  // along the wall
    moveTo(hero, {1300, 0, 120});              // thrown
    EXPECT_EQ(hero.getGamePosition().x, 999.5f);
    section(2).onUnlock();
    EXPECT_EQ(place().getMovableRightUpPoint(500).x, 1000);
}

TEST_F(Sections, OpenShutAndBeginWhenSheStepsOnATrigger) {
    SectionTemplate next = sections[0];
    sections[0].right = next.left = 1000;
    next.sectionId = 2;
    next.lock = true;
    next.enterEvents = {};
    next.heartbeatEvents = {spawnEvent(10, 1)};
    sections.push_back(next);
    const Params here{{"sceneId", int(id)}, {"sectionId", 2}};
    const auto trigger = [&](int number, float x, const char* rule) {
        scene.triggers.push_back({.triggerId = number, .x = x, .y = 100, .width = 50, .height = 100, .enable = true});
        scene.triggers.back().enterEvents = {{number, rule, here}};
    };
    trigger(1, 500, "TriggerUnlockSectionLogic");  // switched off at once
    trigger(2, 600, "TriggerUnlockSectionLogic");
    trigger(3, 700, "TriggerSectionLogic");
    sections[0].enterEvents.push_back(sectionEvent("DisableTriggerLogic", {{"triggerId", 1}}));
    ASSERT_TRUE(start());
    wait(700);
    GameAvatar& hero = *headless.avatar();
    const auto stepTo = [&](float x) {
        hero.setGamePosition({x - 10, 0, 100});
        hero.moveBy({10, 0});
        wait(1100);
        return std::pair(section(2).isLocked(), alive());
    };
    EXPECT_EQ(stepTo(500), std::pair(true, 0));
    EXPECT_EQ(stepTo(600), std::pair(false, 0));
    EXPECT_EQ(stepTo(700), std::pair(false, 1));
}

TEST_F(Sections, ShutTheDoorBehindHer) {
    SectionTemplate next = sections[0];
    next.sectionId = 2;
    next.left = 1000;
    sections[0].right = 1000;
    next.enterEvents = {sectionEvent("LockSectionLogic", {{"sectionId", 1}})};
    sections.push_back(next);
    ASSERT_TRUE(start());
    wait(700);
    GameAvatar& hero = *headless.avatar();
    EXPECT_FALSE(section(1).isLocked());
    hero.setGamePosition({995, 0, 100});
    hero.moveBy({10, 0});
    EXPECT_TRUE(section(1).isLocked());
    hero.moveBy({-10, 0});
    EXPECT_EQ(hero.getGamePosition().x, 1005);
}

TEST_F(Sections, HoldABossWithItsHero) {
    auto kind = std::make_unique<MonsterTemplate>(*getTemplate<MonsterTemplate>(1));
    kind->tmplId = 77;
    kind->type = MONSTER_BOSS;
    TemplateManager<MonsterTemplate>::getInstance()->addTemplate(77, std::move(kind));
    SectionTemplate next = sections[0];
    sections[0].right = next.left = 1000;
    sections[0].heartbeatEvents = {spawnEvent(10, 1, 77)};
    next.sectionId = 2;
    next.lock = true;
    next.enterEvents = {};
    sections.push_back(next);
    ASSERT_TRUE(start());
    wait(1100);
    ASSERT_EQ(alive(), 1);
    const auto boss = place().getGameMonsterList().front();
    boss->roamPosition = {2000, 0, boss->getGamePosition().z};
    for (int step = 0; step < 100; ++step) {
        boss->updateVelocity(boss->roamPosition, 0, {});
        boss->updateRoam(50);
    }
    EXPECT_FLOAT_EQ(boss->getGamePosition().x, 1000 - boss->getBoxSize().x / 2);
    headless.finish();
    TemplateManager<MonsterTemplate>::getInstance()->removeTemplate(77);
}

// Its beat is so long that it runs past the places it flees to.
TEST_F(Sections, LetAThiefGetAway) {
    auto kind = std::make_unique<MonsterTemplate>(*getTemplate<MonsterTemplate>(1));
    kind->tmplId = 77;
    kind->monsterLogicType = "FleeActivityMonster";
    kind->speed = 260;
    kind->actionInterval = 400;
    kind->params = {{"fleeTimes", 3}, {"prepRunAwayTime", 500}, {"runAwayTime", 500}};
    TemplateManager<MonsterTemplate>::getInstance()->addTemplate(77, std::move(kind));
    sections[0].heartbeatEvents = {spawnEvent(10, 3, 77)};
    int away = 0;
    listen(listeners, ev::MonsterFled, [&] { ++away; });
    ASSERT_TRUE(start());
    run().screenRect = {0, 0, 1920, 1080};
    wait(60'000);
    EXPECT_EQ(away, 3);
    EXPECT_EQ(run().getState(), INSTANCE_WON);  // nobody is left
    headless.finish();
    TemplateManager<MonsterTemplate>::getInstance()->removeTemplate(77);
}

}  // namespace
