// From a pulled trigger to what the bullets hit.
#include "rules/fighting/shots.h"

#include "Classes/Template/WeaponTemplate.h"
#include "duel.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameBullet.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct Shots : Duel {
    WeaponTemplate& record = *getTemplate<WeaponTemplate>(1);
    const WeaponTemplate before = record;
    Shots() { gun().setHolder(&hero()); }
    ~Shots() override { record = before; }

    GameWeapon& gun() { return *hero().getCurrentWeapon(); }

    std::vector<float> anglesOf(ShootSection section) {
        section.flyLogic = "UniformSpeedBulletLogic";
        section.duration = -1;  // any aim is long enough
        record.weaponType = WEAPON_SNIPER_RIFLE;
        record.shootSections = {section};
        place().exitSceneGameBullet();
        makeShot(gun());
        return angles();
    }
    std::vector<float> angles() {
        std::vector<float> all;
        for (const auto& bullet : place().getGameBulletList()) all.push_back(bullet->angle);
        return all;
    }
};

TEST_F(Shots, SpreadAsTheWeaponSays) {
    ShootSection fan;
    fan.makeLogic = "SectorMakeLogic";
    fan.bulletRatio = 5;
    fan.sectorAngle = 60;
    EXPECT_THAT(anglesOf(fan), ElementsAre(30, 15, 0, -15, -30));
    fan.sectorAngle = 50;
    EXPECT_THAT(anglesOf(fan), ElementsAre(25, 13, 1, -11, -23));
    gun().setFireBulletCount(3);
    EXPECT_THAT(anglesOf(fan), ElementsAre(12, 0, -12));
    EXPECT_EQ(gun().getFireBulletCount(), 0);

    // A bow's stronger shot may come from an effect.
    record.weaponType = WEAPON_BOW;
    record.shootSections.insert(record.shootSections.begin(), record.shootSections[0]);
    record.shootSections[0].bulletRatio = 1;
    place().exitSceneGameBullet();
    give(hero(), "HuntEffectLogic", {{"shootSection", 1}});
    makeShot(gun());
    EXPECT_THAT(angles(), testing::SizeIs(5));

    record.weaponType = before.weaponType;
    record.shootSections = {};
    attributeAs<IntAttrValue>(gun().get("ballNumber"))->setValue(7);
    gun().setScatteringAngle(10);
    place().exitSceneGameBullet();
    makeShot(gun());
    EXPECT_THAT(angles(), testing::SizeIs(7));
    EXPECT_THAT(angles(), testing::Each(testing::AllOf(testing::Ge(-10), testing::Le(10))));
    EXPECT_THAT(angles(), testing::Contains(testing::Ne(0)));

    ShootSection line;
    line.makeLogic = "DotLineMakeLogic";
    line.bulletRatio = 3;
    line.interval = 100;
    EXPECT_THAT(anglesOf(line), ElementsAre(0));
    wait(140);
    EXPECT_EQ(angles().size(), 2u);
    wait(140);
    EXPECT_EQ(angles().size(), 3u);
}

TEST_F(Shots, FlyAtTheirPaceOrQuicken) {
    record.accelerate = 3000;
    run().setPauseLevel(0);
    hero().setOrientation(1);
    for (const auto& [flight, way] : {std::pair{"UniformSpeedBulletLogic", 600}, {"AccelerateBulletLogic", 840}}) {
        record.bulletLogic = flight;
        makeShot(gun());
        const auto bullet = place().getGameBulletList().front();
        const float from = bullet->getGamePosition().x;
        wait(400);
        EXPECT_NEAR(bullet->getGamePosition().x - from, way, 30) << flight;
        place().exitSceneGameBullet();
    }
}

TEST_F(Shots, EndWhereTheGroundDoes) {
    ShootSection fan;
    fan.makeLogic = "SectorMakeLogic";
    fan.bulletRatio = 3;
    fan.sectorAngle = 60;
    record.bulletSpeed = 1500;
    run().setPauseLevel(0);
    const float up = place().getGroudUp(), down = place().getGroudDown();
    for (const auto& [z, left] : {std::pair(up - 100, std::vector<float>{0, -30}), {down + 100, {30, 0}}}) {
        hero().setGamePosition({500, 0, z});
        anglesOf(fan);
        wait(300);
        EXPECT_EQ(angles(), left) << "from " << z;
    }
}

TEST_F(Shots, StopAtTheFirstEnemyOrGoThrough) {
    std::vector<float> hits;  // where each stood
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* shot) {
        hits.push_back(shot->getTarget()->getGamePosition().x);
        EXPECT_EQ(shot->getDamageType(), DAMAGE_FIRE);
    });
    record.damageType = DAMAGE_FIRE;
    GameMonster &near = enemy(700), &far = enemy(760), &aside = enemy(700, 500);
    record.bulletSpeed = 1500;
    const auto fire = [&] {
        near.setHp(near.getMaxHp(), false);
        far.setHp(far.getMaxHp(), false);
        hero().setOrientation(1);
        run().setPauseLevel(0);
        makeShot(gun());
        wait(400);
        return std::pair(near.getHp() < near.getMaxHp(), far.getHp() < far.getMaxHp());
    };
    for (auto* monster : {&near, &far, &aside}) monster->positionLocked = true;
    EXPECT_EQ(fire(), std::pair(true, false));
    EXPECT_FLOAT_EQ(aside.getHp(), aside.getMaxHp());
    EXPECT_TRUE(place().getGameBulletList().empty());

    ShootSection through;
    through.penetrate = true;
    record.shootSections = {through};
    hits.clear();
    EXPECT_EQ(fire(), std::pair(true, true));
    wait(1000);
    EXPECT_TRUE(place().getGameBulletList().empty());
    EXPECT_THAT(hits, ElementsAre(700, 760));

    record.shootSections = {};
    near.positionLocked = false;
    near.setGamePosition({770, 0, 300});  // a long frame reaches both at once
    hits.clear();
    makeShot(gun());
    for (int i = 0; i < 3; ++i) wait(100, 100);
    EXPECT_THAT(hits, ElementsAre(760));

    for (const int facing : {1, -1}) {  // nobody is too near
        const float x = 500 + 5 * facing;
        GameMonster& victim = enemy(x);
        victim.positionLocked = true;
        hero().setOrientation(facing);
        hits.clear();
        makeShot(gun());
        wait(100);
        EXPECT_THAT(hits, ElementsAre(x));
        victim.setMonsterState(MONSTERSTATE_DEATH);
    }
}

}  // namespace
