// The avatar left to itself.
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameItem.h"
#include "made_stage.h"
#include "world/avatar/GameWeapon.h"
#include "world/instance/GameDropItem.h"

using namespace qd;

namespace {

struct AutoFight : MadeStage {
    AutoFight() {
        addMilestone("MoreThanParamMileStoneLogic", {{"param", 5}});
        sections[0].right = 1000;
    }

    void addSection(float left, float right, bool lock) {
        sections.push_back({.sectionId = uint16_t(sections.size() + 1), .lock = lock, .left = left, .right = right});
    }
    float xAfter(int ms) {
        headless.fightAlone();
        wait(ms);
        return headless.avatar()->getGamePosition().x;
    }
};

// How far the next wall is: a near one changes her goal while she is on her way.
struct AutoFightWalls : AutoFight, testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(NearAndFar, AutoFightWalls, testing::Values(1500, 2800));

TEST_P(AutoFightWalls, WalksOnTowardsTheNextWallAndWaitsBeforeIt) {
    addSection(1000, GetParam(), true);
    addSection(GetParam(), 3000, true);
    ASSERT_TRUE(start());
    EXPECT_NEAR(xAfter(5000), 1000 - 900, 1);
    section(2).onUnlock();
    EXPECT_NEAR(xAfter(15000), GetParam() - 900, 1);
}

TEST_F(AutoFight, StaysWhereNoWallIsAhead) {
    addSection(1000, 3000, false);
    ASSERT_TRUE(start());
    wait(1000);  // it has walked in
    EXPECT_NEAR(xAfter(10000), 1000 - 900, 1);
}

TEST_F(AutoFight, WalksRoundWhatStandsInItsWay) {
    MapTemplate& map = record<MapTemplate>();
    map.width = 3000;
    map.height = map.groundUpY = 400;
    map.areaIsBlock = true;
    map.area = {{1, 1, 500, 0, 200, 300, 0}};
    scene.mapId = id;
    addSection(1000, 2800, false);
    addSection(2800, 3000, true);
    ASSERT_TRUE(start());
    EXPECT_NEAR(xAfter(15000), 2800 - 900, 1);
}

// Else it would be lowered again without a shot.
TEST_F(AutoFight, HoldsTheTriggerWhileAGunWindsUp) {
    WeaponTemplate& gun = *getTemplate<WeaponTemplate>(1);
    const WeaponTemplate before = gun;
    gun.attackStartAction = "wind";
    sections[0].enterEvents = {sectionEvent("EnableSectionLogic", {{"sectionId", 1}})};
    sections[0].heartbeatEvents = {spawnEvent(10, 3)};
    ASSERT_TRUE(start());
    hear({"onCancelFire"});
    xAfter(8000);
    EXPECT_EQ(alive(), 0);
    EXPECT_EQ(heard.size(), 3u);  // once for each of them
    gun = before;
}

// She leaves her place for what helps her.
TEST_F(AutoFight, FetchesWhatSheNeeds) {
    ASSERT_TRUE(start());
    ASSERT_NEAR(xAfter(3000), 1000 - 900, 1);
    GameAvatar& hero = *headless.avatar();
    struct Case {
        const char* kind;
        float life;
        bool isFetched;
    };
    unsigned number = id;
    for (const Case& c : {Case{"HpSupplyLogic", 1, false}, Case{"HpSupplyLogic", 0.7f, true},
                          Case{"BuffItemLogic", 1, true}, Case{"TemporaryWeaponLogic", 1, true}}) {
        ItemTemplate& kind = record<ItemTemplate>(++number);
        kind.logicType = c.kind;
        kind.useOnPickup = true;
        const auto item =
            GameItem::create(GameWorld::getInstance()->newId(ObjectKind::Item), nullptr, number, 1, false);
        GameWorld::getInstance()->addGameObject(item);
        emit(place(), ev::DropItemCreated, {place().getId(), {700, 0, 80}, item->getId()});
        hero.setHp(hero.getMaxHp() * c.life, false);
        wait(4000);
        EXPECT_EQ(place().getDropItemList().empty(), c.isFetched) << c.kind << " with " << c.life;
        place().clearDropItems();
    }
}

TEST_F(AutoFight, EndsWithALostDefence) {
    instance.logicType = "DefenseInstanceLogic";
    instance.fails = {{1, "", "AvatarDeathInstanceFailLogic", 3, {}}};
    ASSERT_TRUE(start());
    xAfter(1000);
    emit(run(), ev::AvatarDieOverEvent);
    EXPECT_EQ(run().getState(), INSTANCE_LOST);
    EXPECT_FALSE(headless.avatar()->isAutoFight());
}

TEST_F(AutoFight, TakesEverythingAlongBeforeSheGoesOn) {
    addSection(1000, 2800, false);
    addSection(2800, 3000, true);
    ASSERT_TRUE(start());
    wait(1000);
    record<ItemTemplate>(901).logicType = "GoldSupplyLogic";
    const auto gold = GameItem::create(GameWorld::getInstance()->newId(ObjectKind::Item), nullptr, 901, 1, false);
    GameWorld::getInstance()->addGameObject(gold);
    emit(place(), ev::DropItemCreated, {place().getId(), {200, 0, 80}, gold->getId()});
    headless.avatar()->setGamePosition({900, 0, 80});
    headless.fightAlone();
    for (int i = 0; i < 100 && !place().getDropItemList().empty(); ++i) wait(100);
    EXPECT_LT(headless.avatar()->getGamePosition().x, 500);
    EXPECT_NEAR(xAfter(15'000), 2800 - 900, 1);
}

TEST_F(AutoFight, GoesForTheNearestAndFiresOnceItIsInReach) {
    sections[0].right = 3000;
    ASSERT_TRUE(start());
    wait(700);
    const auto enemyAt = [&](float x, float z) {
        auto* monster = spawn({x, z});
        monster->positionLocked = true;
        return monster;
    };
    const auto far = enemyAt(2600, 80), near = enemyAt(1900, 250);
    GamePosition first{};  // where she began to fire
    listeners.add("onStartFire", [&](base::Event&) {
        if (first == GamePosition{}) first = headless.avatar()->getGamePosition();
    });
    headless.fightAlone();
    for (int i = 0; i < 300 && near->isLive() && far->isLive(); ++i) wait(100);
    EXPECT_FALSE(near->isLive());
    EXPECT_TRUE(far->isLive());
    EXPECT_GE(first.x, 1900 - headless.avatar()->getCastRange().x);
}

TEST_F(AutoFight, WaitsUntilItsFeatureIsOpen) {
    record<FunctionOpenTemplate>().typeName = "FunctionAutoFight";
    ASSERT_TRUE(start());
    EXPECT_FALSE(headless.avatar()->blackBoard);
    headless.account()->checkFunctionOpen(false);
    ASSERT_TRUE(startAgain());
    EXPECT_TRUE(headless.avatar()->blackBoard);
}

TEST_F(AutoFight, OpensTheBoxTwoSecondsAfterTheWin) {
    hear({"OnOpenDropBox"});
    ASSERT_TRUE(start());
    xAfter(500);
    run().finish(INSTANCE_WON);
    wait(1900);
    EXPECT_TRUE(heard.empty());
    wait(2000);
    EXPECT_EQ(heard.size(), 1u);
}

}  // namespace
