/*
 * Puts one avatar with one gun through levels, ranks and stars, reloading, firing, lent and second
 * guns, and the strength its hits should have. The templates are changed in place and read by the
 * weapon as it goes, so a test can alter the gun's template and then act on the weapon that
 * already exists. Reloading runs on simulated time: initWeaponReload() chooses the state from the
 * bullets left, and pass() lets the clock run. Bullets are set before initWeaponReload(), and that
 * comes before startFire(), since a press starts nothing while the gun is too empty for a shot.
 */
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Hero.h"
#include "proto/records.h"
#include "proto/weapon_messages.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/avatar/firepower.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct Guns : Avatar {};

TEST_F(Guns, WeaponValuesAddLevelAndRank) {
    EXPECT_EQ(weapon->getAmmunitionCap(), 32);
    // The info holds rank, level and star in this order. Raising both rank and level brings 32 +
    // 10 + 4 = 46 bullets, and raising one of them, as in the preview below, brings 42.
    weapon->initWithWeaponInfo({2, 2, 0});
    EXPECT_EQ(weapon->getAmmunitionCap(), 46);
    EXPECT_FLOAT_EQ(weapon->getMaxDamage(), 24);

    AttributeMap preview;
    GameWeapon::getWeaponNextAttr(preview, gun, 1, 2, 0);
    EXPECT_FLOAT_EQ(preview[ammunition].first, 42);

    gun->levelBaseAttr = 1;
    // Star 2 lists the attributes it strengthens, and the dictionary gives its factor, 3. Only the
    // 4 that level 2 adds is multiplied, not the base of 10 to 20.
    gun->starAttrList[2] = {damage};
    ServerConfigTemplate::getInstance()->avWeaponStarRatioDictId = dict(8, {{2, 3}});
    weapon->initWithWeaponInfo({1, 2, 2});
    EXPECT_FLOAT_EQ(weapon->getMinDamage(), 10 + 3 * 4) << "a star multiplies what its levels have brought";
    EXPECT_FLOAT_EQ(weapon->getMaxDamage(), 20 + 3 * 4);
}

TEST_F(Guns, HasTheStrengthOfTheGunInItsHand) {
    carry();
    // Reads the attribute anew at each call, since the weapon's level and the weapon in hand
    // change in between.
    const auto mostDamage = [&] { return attributeAs<RandomRangeAttrValue>(avatar->get("damage"))->current().high; };
    EXPECT_FLOAT_EQ(mostDamage(), 20);
    weapon->upLevel();
    EXPECT_FLOAT_EQ(mostDamage(), 24);
    // A second gun of the same template but still at level 1, so its 20 can be told from the 24 of
    // the raised one.
    const auto other = world->createGameWeapon(world->newId(ObjectKind::Weapon), 1, &owner(), avatar);
    weapon->setRunning(true);
    avatar->setCurrentWeapon(other, false, false);
    EXPECT_FLOAT_EQ(mostDamage(), 20);
    EXPECT_FALSE(weapon->isRunning()) << "or it would fire by itself when it comes back";
    avatar->setCurrentWeapon(weapon, false, false);
    EXPECT_FLOAT_EQ(mostDamage(), 24);
}

// A missing item counts as composable only if a recipe and its ingredients are at hand. One that
// can't be made outweighs one that can, and missing gold outweighs a composable item. Once the
// next level lies above stoneLevel the price is in gems, of which the account has none.
TEST_F(Guns, WeaponSaysWhatItsNextLevelLacks) {
    enum Item { rare = 1, composed = 2, ingredient = 3 };
    record<ItemTemplate>(rare);
    record<ItemTemplate>(ingredient);
    auto& made = record<ItemTemplate>(composed);
    made.sourceType = 3;
    made.recipeTmplId = 1;
    auto& recipe = record<RecipeTemplate>(1);
    recipe.recipeItemList[ingredient] = 1;
    recipe.targetItemList[composed] = 1;
    money();
    owner().addGameItem(ItemTmp{.itemId = ingredient, .stack = 1, .gId = "GameItem-0-99"}, false);
    avatar->setLevel(5);
    gun->levelMax = 10;
    gun->levelUpConsumeDictId = 7;  // 100 a level

    const struct {
        std::vector<int> items;
        uint64_t gold;
        int stoneLevel;
        WeaponError::Code code;
    } cases[] = {
        {{ingredient}, 100, 9, WeaponError::possible},      {{rare}, 100, 9, WeaponError::itemsShort},
        {{composed}, 100, 9, WeaponError::itemsComposable}, {{rare, composed}, 100, 9, WeaponError::itemsShort},
        {{composed}, 99, 9, WeaponError::goldShort},        {{}, 100, 1, WeaponError::superMoneyShort},
    };
    for (const auto& c : cases) {
        // The list is keyed by the level to be reached, 2 here. It is cleared first because the
        // items would otherwise pile up from case to case.
        gun->levelUpItemConsume[2].clear();
        for (const int item : c.items) gun->levelUpItemConsume[2].push_back({.id = item, .count = 1});
        gun->stoneLevel = c.stoneLevel;
        owner().setGold(c.gold);
        WeaponError error;
        weapon->checkLevelUp(error);
        EXPECT_EQ(error.code, c.code) << "case " << &c - cases;
    }
}

TEST_F(Guns, TakeThePriceOfEachStep) {
    money();
    gun->levelUpConsumeDictId = 7;  // 100 a level
    gun->stoneLevel = 2;
    gun->rankInfoMap[2].moneyCost = {{.id = 1, .count = 200}};
    ServerConfigTemplate::getInstance()->avWeaponUpstarConsumeGold = dict(8, {{2, 300}});
    // The steps build on each other: the gun keeps its level, so the second upLevel reaches level
    // 3, beyond stoneLevel 2, and pays in gems. Only the purse is refilled before each step, so
    // the sums show the price of that step alone.
    const struct {
        const char* what;
        void (GameWeapon::*raise)();
        uint64_t gold, gems;  // of 1000
    } steps[] = {{"level 2", &GameWeapon::upLevel, 900, 1000},
                 {"level 3 and all later ones cost gems", &GameWeapon::upLevel, 1000, 900},
                 {"rank", &GameWeapon::upRank, 800, 1000},
                 {"star", &GameWeapon::upStar, 700, 1000}};
    for (const auto& step : steps) {
        owner().setGold(1000);
        owner().setSuperMoney(1000);
        (weapon->*step.raise)();
        EXPECT_EQ(owner().getGold(), step.gold) << step.what;
        EXPECT_EQ(owner().getSuperMoney(), step.gems) << step.what;
    }
}

TEST_F(Guns, AreBuiltAndGetStarsForJustTheirPlans) {
    enum { plan = 5, other = 2 };
    money();
    record<ItemTemplate>(plan);
    auto* config = ServerConfigTemplate::getInstance();
    // Building the gun and giving the other one its next star cost the same, 10 plans and 500
    // gold, so both checks must give the same answer in each case.
    config->avWeaponUpstarConsumeItemCount = dict(8, {{1, 10}, {2, 10}});
    config->avWeaponUpstarConsumeGold = dict(9, {{1, 500}, {2, 500}});
    gun->upstarConsumeItemId = plan;
    gun->starAttrList = {{1, {}}, {2, {}}};
    gun->weaponStar = 1;
    auto& unknown = record<WeaponTemplate>(other) = *gun;
    // The assignment above copied the id of the first gun too, so the record gets its own back.
    unknown.tmplId = other;
    unknown.isPrivate = false;
    const struct {
        // The plans add up over the cases: 9 are one too few, 1 more makes the 10, and the last
        // case adds none and only completes the gold.
        int morePlans, gold, answer;
    } cases[] = {{9, 500, WeaponError::itemsShort}, {1, 499, WeaponError::goldShort}, {0, 500, WeaponError::possible}};
    WeaponError error;
    for (const auto& c : cases) {
        if (c.morePlans)
            owner().addGameItem(ItemTmp{.itemId = plan, .stack = c.morePlans, .gId = "GameItem-0-99"}, false);
        owner().setGold(c.gold);
        weapon->checkStarUp(error);
        EXPECT_EQ(error.code, c.answer) << "case " << &c - cases;
        EXPECT_EQ(GameWeapon::isCanCompose(other), c.answer) << "case " << &c - cases;
    }
    // This takes the gun to star 2, the last entry in starAttrList, so no further star is
    // possible.
    weapon->upStar();
    weapon->checkStarUp(error);
    EXPECT_EQ(error.code, WeaponError::starAtMaximum);
    owner().addGameWeapon(world->createGameWeapon(world->newId(ObjectKind::Weapon), other, &owner(), nullptr));
    EXPECT_EQ(GameWeapon::isCanCompose(other), WeaponError::notComposable) << "one is enough";
}

TEST_F(Guns, HaveTheAbilitiesOfTheirRankAlone) {
    struct Ability : WeaponFeatureLogic {
        void castTo(const WeaponEffectInfo*, uint16_t level, GameWeapon* weapon) const override {
            const AttributeMap gain{{damage, {level, level}}};
            // The weapon is told the id of the effect, so that it can take away the effect of one
            // rank when it gets another.
            weapon->addFeatureEffectId(
                GameWorld::getInstance()->addAttrEffect(weapon, 60, weapon, std::make_shared<AttributeMap>(gain)));
        }
    };
    // The template names the logic by this string, so it must be registered before the weapon is
    // initialised.
    Strategies<WeaponFeatureLogic>::getInstance().add<Ability>("AbilityOfTheTest");
    carry();
    gun->effects[1] = {.effectId = 1, .effectType = "AbilityOfTheTest"};
    for (const uint16_t rank : {1, 2}) gun->rankInfoMap[rank].effects[1] = {.level = rank, .effectId = 1};
    // Going back to rank 1 shows that the stronger effect is dropped on the way down as well. One
    // effect must be left each time, with the level of the rank as its damage.
    for (const int rank : {1, 2, 1}) {
        weapon->initWithWeaponInfo({rank, 1, 0});
        const auto abilities = weapon->getGameEffectList();
        ASSERT_EQ(abilities.size(), 1u);
        EXPECT_FLOAT_EQ(abilities[0]->attributes->at(damage).first, rank);
    }
}

// A shot needs 3 bullets. With fewer the reload starts at once and takes 800 ms; with 3 or more it
// waits 500 ms first, which makes 1300. The bullets arrive together at the end, so the count is
// checked just before and 60 ms after.
TEST_F(Guns, GunReloadsAtOnceWhenEmptyAndAfterARestWhenNot) {
    const struct {
        const char* what;
        int bullets;
        ReloadState state;
        int ready;  // ms until it is full
    } cases[] = {{"full", 32, RELOAD_NONE, 0},
                 {"too few for a shot", 2, RELOAD_EMPTY, 800},
                 {"enough for a shot", 3, RELOAD_TOPPING_UP, 1300}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        weapon->setBulletCount(c.bullets);
        avatar->initWeaponReload();
        EXPECT_EQ(avatar->getWeaponReloadState(), c.state);
        pass(c.ready);
        EXPECT_EQ(weapon->getBulletCount(), c.bullets);
        pass(60);
        EXPECT_EQ(weapon->getBulletCount(), 32);
        EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE);
    }
}

TEST_F(Guns, GoesOnReloadingWhenFireIsPressed) {
    avatar->initWeaponReload();
    pass(400);
    // The empty gun can't fire, so the press doesn't disturb the reload, which is complete after
    // 400 + 450 = 850 ms.
    avatar->startFire();
    pass(450);
    EXPECT_EQ(weapon->getBulletCount(), 32);

    weapon->setBulletCount(10);
    avatar->initWeaponReload();
    pass(600);
    // With 10 bullets the gun can fire, so the press ends the topping up for good. Otherwise it
    // would have been full 1300 ms after its start, well within the 2600 that pass.
    avatar->startFire();
    pass(2000);
    EXPECT_EQ(weapon->getBulletCount(), 10) << "a gun that fires isn't topped up";
}

TEST_F(Guns, TellHowFarTheReloadingIs) {
    std::vector<float> percent;
    listeners.on<float>("weaponReloading", [&](float* now) { percent.push_back(*now); });
    avatar->initWeaponReload();
    for (const int ms : {400, 500}) {
        pass(ms);
        avatar->updateWeaponReload();
    }
    // One report only: 400 of 800 ms is 50 percent, and at 900 the reload is over and there is
    // nothing left to tell.
    EXPECT_THAT(percent, ElementsAre(testing::FloatNear(50, 2)));
}

TEST_F(Guns, ReloadFasterInAQuickHand) {
    // Half of 800 ms is 400, so the gun is still empty at 390 and full at 450.
    setAttributePart(avatar->get("reloadTimePercent"), AttributePart::Base, 0.5f);
    weapon->setHolder(avatar);
    avatar->initWeaponReload();
    pass(390);
    EXPECT_EQ(weapon->getBulletCount(), 0);
    pass(60);
    EXPECT_EQ(weapon->getBulletCount(), 32);
}

TEST_F(Guns, AreAimedAsLongAsTheTriggerIsHeld) {
    gun->shootType = SHOOT_TYPE_AIM;
    gun->shootSections.resize(2);
    gun->shootSections[0].duration = 500;
    gun->shootSections[1].duration = 1000;
    // The section depends on how long the trigger was held: 400 ms doesn't reach the first
    // duration of 500, 700 does, and 1500 reaches the second. The result is compared by address,
    // as the weapon points into the template's own list.
    for (const auto& [ms, section] : {std::pair(400, -1), std::pair(700, 0), std::pair(1500, 1)}) {
        weapon->setBulletCount(32);
        avatar->initWeaponReload();
        avatar->startFire();
        EXPECT_EQ(weapon->getState(), WEAPON_AIM);
        pass(ms);
        avatar->stopFire();
        EXPECT_EQ(weapon->getCurrentSection(0), section < 0 ? nullptr : &gun->shootSections[section]) << ms;
        weapon->reset();
    }
}

TEST_F(Guns, SwingAnewAfterAPause) {
    auto& type = record<WeaponTypeTemplate>(1);
    type.attackList = {"first", "second", "third"};
    gun->weaponType = 1;
    const auto sword = world->createGameWeapon(world->newId(ObjectKind::Weapon), 1, &owner(), avatar);
    sword->setHolder(avatar);
    sword->setBulletCount(32);
    std::vector<std::string> swings;
    // The swings go round the list, each name being read before its swing. After the pause of 1100
    // ms the round starts over, and so the fifth swing has the same name as the very first, where
    // 500 ms would have led on to "third".
    for (const int pause : {500, 500, 500, 1100, 500}) {
        sword->setState(WEAPON_ATTACK);
        swings.push_back(sword->getAnimationName(WEAPON_ATTACK));
        sword->fire();
        pass(pause);
    }
    EXPECT_THAT(swings, ElementsAre("second", "third", "first", "second", "second"));
}

TEST_F(Guns, FindsBulletsForWhatIsEmpty) {
    weapon->setBulletCount(7);
    // Half of the 32 the gun holds is 16: 7 + 16 = 23, and the next 16 stop at the cap.
    for (const int bullets : {23, 32}) {
        avatar->recoverBullectCount(0.5f);
        EXPECT_EQ(weapon->getBulletCount(), bullets);
    }
}

TEST_F(Guns, HasMoreRoomForBulletsInTheRightKindOfGun) {
    const std::pair<const char*, WeaponType> kinds[] = {{"pistolAmmunitionCapAdd", WEAPON_PISTOL},
                                                        {"miniSmgAmmunitionCapAdd", WEAPON_MINI_SMG},
                                                        {"shotGunAmmunitionCapAdd", WEAPON_SHOTGUN},
                                                        {"assaultAmmunitionCapAdd", WEAPON_ASSAULT_RIFLE},
                                                        {"sniperAmmunitionCapAdd", WEAPON_SNIPER_RIFLE},
                                                        {"twoGunsAmmunitionCapAdd", WEAPON_TWO_GUNS},
                                                        {"machineGunAmmunitionCapAdd", WEAPON_MACHINE_GUN},
                                                        {"rocketAmmunitionCapAdd", WEAPON_ROCKET_LAUNCHER},
                                                        {"arrowAmmunitionCapAdd", WEAPON_BOW}};
    setAttributePart(avatar->get("ammunitionCapAddPercent"), AttributePart::Base, 0.5f);
    for (const auto& [attribute, kind] : kinds) {
        setAttributePart(avatar->get(attribute), AttributePart::Base, 5);
        // The flat bonus is added after the percentage: 30 * 1.5 + 5 = 50. The other way round it
        // would be 35 * 1.5. Kinds without the bonus stay at 45.
        for (const auto& [other, gunKind] : kinds)
            EXPECT_EQ(avatar->getAmmunitionCap(30, gunKind), gunKind == kind ? 50 : 45) << attribute << " " << gunKind;
        // Cleared before the next round, or this kind would still get its bonus there and reach
        // 50.
        setAttributePart(avatar->get(attribute), AttributePart::Base, 0);
    }
}

TEST_F(Guns, HoldsTheTriggerOfAnAutomaticGun) {
    constexpr int automatic = 2;
    for (const int type : {SHOOT_TYPE_SINGLE, automatic}) {
        gun->shootType = uint8_t(type);
        weapon->setBulletCount(32);
        avatar->initWeaponReload();
        avatar->startFire();
        EXPECT_EQ(avatar->isCancelShooting(), type == SHOOT_TYPE_SINGLE);
        avatar->stopFire();
        EXPECT_TRUE(avatar->isCancelShooting());
        weapon->reset();
    }
}

TEST_F(Guns, ScattersItsShotsUpToAnAngle) {
    gun->precision = 90;
    gun->maxAngle = 9;
    gun->stability = 2;
    weapon->setBulletCount(32);
    avatar->initWeaponReload();
    // Brings the angle to its resting value of 3 before the first reading. Each shot then adds 3
    // up to maxAngle, and letting go returns it to 3.
    weapon->stopFire();
    std::vector<float> angles{weapon->getScatteringAngle()};
    avatar->startFire();
    for (int shot = 0; shot < 3; ++shot) {
        weapon->fire();
        angles.push_back(weapon->getScatteringAngle());
    }
    avatar->stopFire();
    angles.push_back(weapon->getScatteringAngle());
    EXPECT_THAT(angles, ElementsAre(3, 6, 9, 9, 3));
}

TEST_F(Guns, CarriesOneSecondGunUntilItPutsItAway) {
    std::vector<Ref<GameWeapon>> shelf;
    for (const unsigned id : {2, 3}) {
        auto& tmpl = record<WeaponTemplate>(id) = *gun;
        tmpl.tmplId = id;
        tmpl.isPrivate = false;
        shelf.push_back(world->createGameWeapon(world->newId(ObjectKind::Weapon), id, &owner(), nullptr));
        owner().addGameWeapon(shelf.back());
    }
    // Plays the server's answer to a change of the second gun. Type 1 grants it, and then weapon
    // id 0 means that the gun is put away; type 0 refuses and leaves things as they are.
    const auto told = [&](Id weaponId, int type = 1) {
        const auto reply = MessageExGeneralWeapon::create(MessageType::reply);
        reply->weaponId = weaponId;
        reply->type = type;
        avatar->handleMessage(reply);
        return avatar->getGeneralWeapon();
    };
    EXPECT_EQ(told(shelf[0]->getId()), shelf[0].get());
    EXPECT_EQ(told(shelf[1]->getId()), shelf[1].get());
    // The private gun and one other: the second grant has replaced the first, and the gun it
    // replaced no longer counts an avatar.
    EXPECT_EQ(avatar->getGameWeaponList().size(), 2u);
    EXPECT_EQ(shelf[0]->getAvatarCount(), 0);
    EXPECT_EQ(told(0, 0), shelf[1].get()) << "it was refused";
    EXPECT_EQ(told(0), nullptr);
    EXPECT_EQ(avatar->getPrivateWeapon(), weapon.get());
}

TEST_F(Guns, FiresWhileItCanActAndHasBullets) {
    hear({"MakeBullet"});
    std::vector<int> results;
    listeners.on<WeaponStep>("EngineWeaponFire", [&](WeaponStep* step) { results.push_back(step->result); });
    avatar->startFire();
    EXPECT_FALSE(weapon->isRunning()) << "it is empty";
    weapon->setBulletCount(7);
    avatar->initWeaponReload();
    avatar->startFire();
    // Each shot takes 3 bullets, 7 to 4 to 1, and the third is refused. A refused shot still
    // reports its step with a result but makes no bullet.
    EXPECT_TRUE(weapon->fire());
    EXPECT_TRUE(weapon->fire());
    EXPECT_FALSE(weapon->fire());
    EXPECT_EQ(weapon->getBulletCount(), 1);
    EXPECT_THAT(results, ElementsAre(0, 0, RESULT_NO_BULLETS));
    EXPECT_EQ(heard.size(), 2u);

    setAttributeFlag(avatar->get("needBullet"), false);
    EXPECT_TRUE(weapon->fire()) << "for nothing";
    EXPECT_EQ(weapon->getBulletCount(), 1);

    // Filled again so that drawing the weapon is the only thing that keeps it from firing.
    weapon->setBulletCount(7);
    weapon->reset();
    avatar->initWeaponReload();
    avatar->preparingWeapon = true;
    avatar->startFire();
    EXPECT_FALSE(weapon->isRunning()) << "it is being drawn";
    avatar->preparingWeapon = false;
    weapon->setBulletCount(1);
    avatar->initWeaponReload();
    // Entering a state without action ends the reload that has just begun. Standing up starts it
    // again without another call of initWeaponReload().
    avatar->setAvatarState(AVATARSTATE_PROTECTED);
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE) << "who can't act can't reload";
    avatar->startFire();
    EXPECT_FALSE(weapon->isRunning());
    avatar->stand();
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_EMPTY);
}

TEST_F(Guns, ReloadsAgainAfterAStun) {
    Strategies<EffectLogic>::getInstance().add<Stun>("StunOfTheTest");
    auto& tmpl = record<EffectTemplate>(1);
    tmpl.logicType = "StunOfTheTest";
    tmpl.duration = 1000;
    tmpl.interval = -1;
    avatar->watchEffectEvents();
    ASSERT_EQ(avatar->getWeaponReloadState(), RELOAD_EMPTY);
    castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), 1, avatar), avatar);
    pass(990);
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE);
    EXPECT_EQ(weapon->getBulletCount(), 0);
    // The reload starts from the beginning once the stun ends at 1000 ms, so it is complete at
    // 1800. By now 1890 have passed.
    pass(900);
    EXPECT_EQ(weapon->getBulletCount(), 32);
}

TEST_F(Guns, LentGunCopiesTheRegularOne) {
    gun->temporaryDamageRadio = 2;
    auto& tmpl = record<WeaponTemplate>(2);
    tmpl.isTemporary = true;
    tmpl.levelAttrDictId = tmpl.rankAttrDict = 9;
    group(9, {{{pellets, {2, 0}}}});
    const auto lend = [&] {
        const auto lent =
            world->createGameTemporaryWeapon(world->generateGameTemporaryWeaponId(), 2, getCurrentGameAccount());
        lent->modifyAttrs(5000, 50, 1.5f);
        return lent;
    };
    const auto first = lend();
    // The regular gun's 20 times temporaryDamageRadio 2 times the lent factor 1.5. Lending again
    // must start from the 20, not from the 60.
    EXPECT_FLOAT_EQ(first->getMaxDamage(), 60);
    EXPECT_EQ(first->getAmmunitionCap(), 50);
    EXPECT_EQ(first->getBallNumber(), 4);
    first->modifyAttrs(5000, 50, 1.5f);
    EXPECT_FLOAT_EQ(first->getMaxDamage(), 60) << "lent anew, it is no stronger";

    tmpl.bulletNeed = 1;
    first->setHolder(avatar);
    first->setBulletCount(2);
    // One press and release. fire() is tried only if the press has set the gun running, and the
    // release lets the next press count as a new one.
    const auto press = [&] {
        first->startFire();
        const bool hasShot = first->isRunning() && first->fire();
        first->stopFire();
        return hasShot;
    };
    EXPECT_TRUE(press());
    EXPECT_TRUE(press());
    EXPECT_FALSE(press()) << "it is empty";
    avatar->setCurrentWeapon(first, false, true);
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE) << "there is no more for it";
    // A count of -1 makes the bullets endless, so the empty gun fires again without being loaded.
    first->modifyAttrs(5000, -1, 1);
    for (int i = 0; i < 9; ++i) EXPECT_TRUE(press()) << "it never is";
    avatar->setCurrentWeapon(first, false, false);
    // The avatar holds the lent gun at this moment, yet a new loan copies the regular one, so
    // loans don't build on each other.
    EXPECT_EQ(lend()->getSourceWeapon(), weapon.get());
    world->destroyTemporaryGameWeapon(first->getId());
    EXPECT_EQ(avatar->getCurrentWeapon(), weapon.get()) << "when it is given back";
}

TEST_F(Guns, ShotPromisesItsGunAndItsOwnStrength) {
    carry();
    record<MonsterDict>(1);
    qd::getTemplate<GrowUpStarTemplate>(1)->damage = 10;
    avatar->calcEffectAttributes();
    // The luck is the mean of the 1 to 10 a hit gets on top, and it is added after all factors.
    constexpr float luck = 5.5f, strength = 1.225f;
    EXPECT_FLOAT_EQ(expectedHit(*avatar, *gun, 15, 0, 1), 25 * strength + luck);
    // The share applies to the sum of both strengths: (40 + 10) * 0.5 = 25, the same as 15 + 10
    // above.
    EXPECT_FLOAT_EQ(expectedHit(*avatar, *gun, 40, 0, 0.5f), 25 * strength + luck);
    SpellTemplate skill;
    skill.spellEffectRatio = 2;
    // The skill starts from the avatar's 10 and the mean of its gun, 15, adds its own 30 and
    // doubles the whole.
    EXPECT_FLOAT_EQ(expectedBlow(*avatar, skill, 30), (25 + 30) * 2 * strength + luck);
    EXPECT_FLOAT_EQ(expectedCritical(*avatar, 0.5f, 1.5f), 2) << "each second one three times as hard";

    auto& creature = record<MonsterDict>(1).dicts.emplace_back();
    creature.armor = 100;
    creature.physicalResist = 300;
    qd::getTemplate<GrowUpStarTemplate>(1)->sunderAmor = 100;
    qd::getTemplate<GrowUpStarTemplate>(1)->sunderResist = 100;
    // The avatar's attributes are worked out from the template, so they must be calculated again
    // after it changes. Armour then leaves 100 / 200 and resistance 100 / 400, together one
    // eighth, and the luck isn't reduced.
    avatar->calcEffectAttributes();
    EXPECT_FLOAT_EQ(expectedHit(*avatar, *gun, 15, 0, 1), 25 * strength / 8 + luck);
}

}  // namespace
