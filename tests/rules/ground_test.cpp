// The ground of a stage: who notices whom there, who stands in the way, what falls to it and what is counted.
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameItem.h"
#include "duel.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/instance/GameDropItem.h"
#include "world/monster/SelectSpellLogic.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct Ground : Duel {
    MonsterTemplate& kind = *getTemplate<MonsterTemplate>(1);
    MonsterDictContent& level = getTemplate<MonsterDict>(1)->dicts[0];
    WeaponTemplate& gun = *getTemplate<WeaponTemplate>(1);
    const MonsterTemplate kindBefore = kind;
    const MonsterDictContent levelBefore = level;
    const WeaponTemplate gunBefore = gun;

    ~Ground() override {
        kind = kindBefore;
        level = levelBefore;
        gun = gunBefore;
        TemplateManager<ItemTemplate>::getInstance()->removeTemplate(made);
        TemplateManager<SpellThrowObjectTemplate>::getInstance()->removeTemplate(made);
    }

    template <class T>
    static T& record() {
        auto fresh = std::make_unique<T>();
        fresh->tmplId = made;
        T& filled = *fresh;
        TemplateManager<T>::getInstance()->removeTemplate(made);
        TemplateManager<T>::getInstance()->addTemplate(made, std::move(fresh));
        return filled;
    }

    // It has no mind of its own yet.
    GameMonster& creature(float x, MonsterSequence row = {}) {
        row.monsterTmplId = row.amount = 1;
        return *section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {x, 300}, 0);
    }
    size_t dropsAfterAKill() {
        creature(1500).setMonsterState(MONSTERSTATE_DEATH);
        return place().getDropItemList().size();
    }

    Ref<GameSpellThrowObject> thrown() {
        const auto object =
            GameWorld::getInstance()->createGameSpellThrowObject(made, learn(hero(), "GeneralAttackLogic"));
        object->initParam(hero().getGamePosition(), 1, 0);
        object->setScene(&place());
        return object;
    }
};

TEST_F(Ground, IsWalkedAtASpeedOfItsOwnEachWay) {
    gun.shootMoveSpeed = 5000;
    const struct {
        const char* what;
        Point2D way;
        bool fires;
        Point2D walked;  // in a fifth of a second, at 300 a second
    } cases[] = {{"forwards", {1, 0}, false, {60, 0}},
                 {"backwards", {-1, 0}, false, {-48, 0}},
                 {"firing", {1, 0}, true, {30, 0}},
                 {"inwards", {0, 1}, false, {0, 90}}};
    hero().setTurnable(false);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        hero().setGamePosition({500, 0, 50});
        hero().setOrientation(1);
        hero().getCurrentWeapon()->setRunning(c.fires);
        hero().setVelocity(c.way);
        wait(200);
        EXPECT_NEAR(hero().getGamePosition().x - 500, c.walked.x, 2);
        EXPECT_NEAR(hero().getGamePosition().z - 50, c.walked.y, 2);
    }
    const float reached = hero().getGamePosition().z;
    for (const auto& [flag, on] : {std::pair("stun", true), std::pair("movable", false)}) {
        setAttributeFlag(hero().get(flag), on);
        wait(200);
        EXPECT_EQ(hero().getGamePosition().z, reached) << flag;
        setAttributeFlag(hero().get(flag), !on);
    }
    hero().setGamePosition({500, 0, 50});
    hero().setVelocity({1, 0});
    gun.portability = 3000;
    wait(200);
    EXPECT_NEAR(hero().getGamePosition().x, 590, 2) << "with a light gun";
}

TEST_F(Ground, StopsCreaturesAtItsEdgeAndAtTheirGoal) {
    GameMonster& monster = enemy(1500, 100);
    const auto reaches = [&](GamePosition goal) {
        monster.setGamePosition({1500, 0, 100});
        monster.roam();
        monster.roamPosition = goal;
        monster.updateVelocity(goal, 0, {});
        monster.updateRoam(9000);
        return monster.getGamePosition();
    };
    EXPECT_EQ(reaches({1600, 0, 100}).x, 1600);
    EXPECT_FLOAT_EQ(reaches({1500, 0, 900}).z, place().getGroudUp());
    monster.followMoveTarget = false;
    monster.follow();
    monster.setVelocity({1, 0});
    const float x = monster.getGamePosition().x;
    setAttributeFlag(monster.get("movable"), false);
    monster.updateWalk(1000);
    EXPECT_EQ(monster.getGamePosition().x, x) << "rooted";
    setAttributeFlag(monster.get("movable"), true);
    monster.updateWalk(1000);
    EXPECT_GT(monster.getGamePosition().x, x);

    auto& walled = record<MapTemplate>();
    walled.width = 3000;
    walled.groundUpY = 600;
    walled.areaIsBlock = true;
    walled.area = {{.type = 1, .x = 1550, .width = 100, .height = 600}};
    place().loadArea(made);
    monster.setGamePosition({1500, 0, 100});
    monster.updateWalk(1000);
    EXPECT_EQ(monster.getGamePosition().x, 1500) << "there is a wall";
    TemplateManager<MapTemplate>::getInstance()->removeTemplate(made);
}

TEST_F(Ground, GivesWhatLiesWithinReach) {
    record<ItemTemplate>();
    const struct {
        float x, z;
        bool isTaken;
    } cases[] = {{149, 0, true}, {151, 0, false}, {0, 149, true}, {0, 151, false}, {-149, -149, true}};
    for (const auto& c : cases) {
        place().clearDropItems();
        GameMonster& monster = creature(500 + c.x);
        monster.setGamePosition({500 + c.x, 0, 300 + c.z});
        monster.setDropList({{made, 1}});
        monster.setMonsterState(MONSTERSTATE_DEATH);
        hero().checkCollectDropItem();
        EXPECT_EQ(place().getDropItemList().empty(), c.isTaken) << c.x << " " << c.z;
    }
}

TEST_F(Ground, HasPlacesForPartnersBehindTheHero) {
    hero().setGamePosition({1500, 0, 100});
    for (const GameOrientation facing : {1, -1}) {
        hero().setOrientation(facing);
        hero().clearPartnerPosList();
        GamePosition place = hero().getPartnerNearPos();
        EXPECT_NE(place, GameAvatar::noPosition);
        for (; place != GameAvatar::noPosition; place = hero().getNextPartnerPos()) {
            EXPECT_LT((place.x - 1500) * facing, 0);
            EXPECT_GE(place.z, 0) << "not beyond the edge";
        }
    }
}

TEST_F(Ground, HasPlacesForPartnersBeforeTheHeroWhereItEndsBehindHer) {
    for (const float end : {0.0f, place().getWidth()}) {
        hero().setGamePosition({end, 0, 100});
        hero().setOrientation(end == 0 ? 1 : -1);
        hero().clearPartnerPosList();
        EXPECT_EQ(std::abs(hero().getPartnerNearPos().x - end), 200);
    }
}

TEST_F(Ground, HasAPlaceForEachPartner) {
    hero().setGamePosition({1500, 0, 100});
    run().setPauseLevel(0);
    auto* world = GameWorld::getInstance();
    const auto first = partnerWith();
    const auto second =
        world->createGamePartner(world->newId(ObjectKind::Partner), made, {}, 0, 1, 0, headless.account());
    second->formationRole = PARTNER_BATTLESTATE_ATTACK;
    place().enterScene(second);
    for (const auto& partner : {first, second}) {
        partner->avatarId = hero().getId();
        partner->updateVelocity_walk();
        EXPECT_NE(partner->getVelocity(), Point2D{});
    }
    EXPECT_NE(first->getVelocity(), second->getVelocity());
}

TEST_F(Ground, IsBarredByTheLivingOnly) {
    kind.blockEnable = true;
    kind.blockSizeX = kind.blockSizeZ = 40;  // the hero's is 60 wide
    GameMonster& wall = enemy(700);
    const auto isBarred = [&](float x) { return place().isAvatarBlock(hero().getId(), {x, 300}); };
    EXPECT_TRUE(isBarred(650));
    EXPECT_FALSE(isBarred(649));
    const auto partner = partnerWith();
    partner->setGamePosition({670, 0, 300});
    partner->moveBy({20, 0});
    EXPECT_EQ(partner->getGamePosition().x, 670);
    wall.setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_FALSE(isBarred(700));
    partner->moveBy({20, 0});
    EXPECT_EQ(partner->getGamePosition().x, 690);
}

TEST_F(Ground, LetsNoCreatureWalkThroughAnotherOrTheHero) {
    kind.blockEnable = true;
    kind.blockSizeX = kind.blockSizeZ = 40;
    anotherKind(77).blockEnable = false;
    GameMonster& shadow = *spawn({2000, 300}, 77);
    GameMonster& walker = enemy(100);
    enemy(1000);
    shadow.setGamePosition({2000, 0, 300});
    partnerWith()->setGamePosition({1500, 0, 300});
    const auto wayPast = [&](float x, float z) {  // in steps of 10, from 100 before to 100 behind
        walker.setGamePosition({x - 100, 0, z});
        for (int i = 0; i < 20; ++i) walker.moveByNoTarget({10, 0});
        return walker.getGamePosition().x - x;
    };
    const struct {
        const char* whom;
        float x, z;
        float comesTo;
    } cases[] = {{"the hero", 500, 300, -60},   {"the hero, beside her", 500, 400, 100},
                 {"another", 1000, 300, -50},   {"another, beside it", 1000, 341, 100},
                 {"a partner", 1500, 300, 100}, {"one that is in nobody's way", 2000, 300, 100}};
    for (const auto& c : cases) EXPECT_EQ(wayPast(c.x, c.z), c.comesTo) << c.whom;
    kind.blockEnable = false;
    EXPECT_EQ(wayPast(500, 300), 100);
}

TEST_F(Ground, IsSeenWholeByAllButTheNearSighted) {
    kind.hateRange = 300;
    const struct {
        bool isNearSighted;
        float distance;
        bool notices;
    } cases[] = {{false, 2000, true}, {true, 299, true}, {true, 301, false}};
    for (const auto& c : cases) {
        kind.noFullScreenHate = c.isNearSighted;
        GameMonster& monster = creature(500 + c.distance);
        monster.checkAround();
        EXPECT_EQ(monster.checkInHatred(&hero()), c.notices) << c.distance;
    }
    kind.noFullScreenHate = false;
    const auto partner = partnerWith();
    GameMonster& monster = creature(700);
    monster.stand();
    monster.checkAround();
    EXPECT_GT(monster.getHatred(hero().getId()), monster.getHatred(partner->getId()));
    EXPECT_GT(monster.getHatred(partner->getId()), 0);

    auto* config = ServerConfigTemplate::getInstance();
    const float shareBefore = std::exchange(config->hatredDownForPartnerDead, 0.5f);
    partner->subvert();
    EXPECT_EQ(monster.getHatred(partner->getId()), 8) << "who lies on the ground is half as bad";
    config->hatredDownForPartnerDead = shareBefore;
    partner->relive();
    partner->setPartnerBattleState(PARTNER_BATTLESTATE_ASSIST);
    GameMonster& late = creature(700);
    late.checkAround();
    EXPECT_EQ(late.getHatred(partner->getId()), 0) << "and who waits is left alone";
}

TEST_F(Ground, HasEndsThatPartnersFeel) {
    const auto partner = partnerWith();
    const struct {
        float step, x;
        EdgeFlag edge;
    } steps[] = {{-9000, 0, EDGE_LEFT}, {10, 10, EDGE_FREE}, {9000, 3000, EDGE_RIGHT}, {-10, 2990, EDGE_FREE}};
    for (const auto& c : steps) {
        partner->moveBy({c.step, 0});
        EXPECT_EQ(partner->getGamePosition().x, c.x);
        EXPECT_EQ(partner->edgeFlag, c.edge);
    }
}

TEST_F(Ground, IsNotWalkedByAPinnedPartner) {
    const auto partner = partnerWith();
    setAttributePart(partner->get("speed"), AttributePart::Base, 100);
    for (const bool isPinned : {true, false}) {
        partner->setGamePosition({1500, 0, 300});
        setAttributeFlag(partner->get("movable"), !isPinned);
        partner->setVelocity({1, 0});
        partner->updateWalk(1000);
        EXPECT_EQ(partner->getGamePosition().x == 1500, isPinned);
    }
}

TEST_F(Ground, IsFreeWhereAPartnerIsSwitchedIn) {
    hero().setGamePosition({1500, 0, 100});
    hero().setOrientation(1);
    hero().clearPartnerPosList();
    const GamePosition offered = hero().getPartnerNearPos();
    hero().clearPartnerPosList();
    const GameMonster& monster = enemy(offered.x, offered.z);
    const auto partner = partnerWith();
    partner->avatarId = hero().getId();
    partner->getPostionForCutGroup();
    const GamePosition& at = partner->getGamePosition();
    const GamePosition half = monster.getBoxSize();
    EXPECT_TRUE(std::abs(at.x - offered.x) > half.x / 2 || std::abs(at.z - offered.z) > half.z / 2);
    EXPECT_LT(std::hypot(at.x - offered.x, at.z - offered.z), 200);
}

TEST_F(Ground, ShowsPartnersWhatThePlayerSees) {
    const auto partner = partnerWith();
    getTemplate<PartnerTemplate>(made)->hatredRange = 2000;
    partner->hatredForAvatarRange = 2000;
    partner->setGamePosition({500, 0, 300});
    const GameMonster &seen = enemy(900), &unseen = enemy(1100);
    partner->clearHatreds();
    run().screenRect = {0, 0, 1000, 640};
    partner->checkAround();
    EXPECT_GT(partner->getHatred(seen.getId()), 0);
    EXPECT_EQ(partner->getHatred(unseen.getId()), 0);

    const auto cure = learn(*partner, "GeneralAttackLogic");
    hero().setHp(1, false);
    const int before = seen.getHatred(partner->getId());
    post(new RecoveryHpBattleAttack(cure.get(), &hero(), 1));
    EXPECT_GT(seen.getHatred(partner->getId()), before) << "a cure angers its enemies";
    place().getGameMonster(seen.getId())->setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_EQ(partner->getHatred(seen.getId()), 0);
}

TEST_F(Ground, CarriesAngerNoFurtherThanTheOwnPack) {
    const Id target = hero().getId();
    GameMonster &sharing = creature(700, {.sharedHatredGroup = 1}), &withIt = creature(700, {.sharedHatredGroup = 1}),
                &stranger = creature(700, {.sharedHatredGroup = 2}), &loner = creature(700), &other = creature(700);
    sharing.addHatred(&hero(), 30);
    loner.addHatred(&hero(), 20);
    EXPECT_EQ(withIt.getHatred(target), 30);
    EXPECT_EQ(stranger.getHatred(target), 0);
    EXPECT_EQ(other.getHatred(target), 0);

    GameMonster &calling = creature(700, {.linkedHatredGroup = 1}), &called = creature(700, {.linkedHatredGroup = 1}),
                &deaf = creature(700, {.linkedHatredGroup = 2});
    calling.addHatred(&hero(), 40);
    calling.reCalDefaultTarget();
    calling.broadcastHatred();
    EXPECT_EQ(called.getHatred(target), 40);
    EXPECT_EQ(called.getDefaultTarget(), &hero());
    EXPECT_EQ(deaf.getHatred(target), 0);
}

TEST_F(Ground, HasAPlaceForTheNextWhenAnAttackerDies) {
    kind.aiLogicType = 2;
    kind.attackerUpperLimit = 1;
    GameMonster &first = creature(700), &second = creature(700);
    for (auto* monster : {&first, &second}) {
        monster->addHatred(&hero(), 10);
        monster->reCalDefaultTarget();
    }
    EXPECT_EQ(second.attackSlotStatus, ROLE_ROAMER);
    first.setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_EQ(second.attackSlotStatus, ROLE_ATTACKER);
}

TEST_F(Ground, HasItsWeakestHealedFirst) {
    const auto healer = partnerWith();
    const auto cure = learn(*healer, "GeneralAttackLogic");
    getTemplate<PartnerTemplate>(made)->spellGroups[1] = {{{0, cure->getTmplId()}}, 0.6f};
    GameMonster &first = enemy(600), &second = enemy(700);
    for (auto* friendly : {&first, &second}) friendly->camp = hero().camp;
    const struct {
        float hero, first, second;
        const GeneralGameObject* healed;
    } cases[] = {
        {0.5f, 0.3f, 0.4f, &first}, {0.2f, 0.3f, 0.4f, &hero()}, {1, 1, 0.5f, &second}, {0.9f, 0.8f, 0.7f, {}}};
    for (const auto& c : cases) {
        hero().setHp(hero().getMaxHp() * c.hero, false);
        first.setHp(first.getMaxHp() * c.first, false);
        second.setHp(second.getMaxHp() * c.second, false);
        const GameSpell* chosen = SelectSpellLogic::selectFactor(healer);
        EXPECT_EQ(chosen ? chosen->ownerExtraId : 0, c.healed ? c.healed->getId() : 0) << "case " << &c - cases;
    }
}

TEST_F(Ground, HasItsFavouriteSupported) {
    const auto helper = partnerWith();
    SpellTemplate support;
    support.spellTargetType = TARGET_ALLY;
    GameMonster& favourite = enemy(600);
    favourite.camp = hero().camp;
    kind.favorite = 5;
    helper->setNextSpell(learn(*helper, "GeneralAttackLogic", {}, support));
    EXPECT_EQ(helper->getExtraTarget(), &favourite);
    kind.favorite = -5;
    helper->setExtraTargetId(0);
    EXPECT_EQ(helper->getExtraTarget(), &hero());
}

TEST_F(Ground, StandsStillInSteps) {
    record<SpellThrowObjectTemplate>().logicType = "StraightLineMoveLogic";
    const auto partner = partnerWith();
    const auto knife = thrown();
    const GameMonster& monster = enemy(900);
    const auto still = [&](int level) {
        run().setPauseLevel(level);
        return std::vector<bool>{monster.paused, knife->paused, partner->paused, hero().paused};
    };
    EXPECT_THAT(still(1), ElementsAre(true, false, false, false));
    EXPECT_THAT(still(2), ElementsAre(true, true, false, false));
    EXPECT_THAT(still(3), ElementsAre(true, true, true, false));
    EXPECT_THAT(still(4), ElementsAre(true, true, true, true));
    EXPECT_THAT(still(1), ElementsAre(true, false, false, false));
    EXPECT_THAT(still(0), ElementsAre(false, false, false, false));
}

TEST_F(Ground, HoldsWhatFallsUnlessTheStageForbidsIt) {
    record<ItemTemplate>();
    kind.dropListId = 0;
    const auto kill = [&] {
        GameMonster& monster = creature(1500);
        monster.setDropList({{made, 1}});
        monster.setMonsterState(MONSTERSTATE_DEATH);
        return place().getDropItemList().size();
    };
    EXPECT_EQ(kill(), 1u);
    EXPECT_EQ(kill(), 2u);
    getTemplate<StageTemplate>(id)->notDropItem = true;
    EXPECT_EQ(kill(), 2u);
    getTemplate<StageTemplate>(id)->notDropItem = false;
    getTemplate<InstanceTemplate>(id)->hideDropItem = true;
    EXPECT_EQ(kill(), 2u);
    run().finish(INSTANCE_WON);
    EXPECT_TRUE(place().getDropItemList().empty()) << "the winner takes it all";
}

TEST_F(Ground, HoldsEachCoinAndBadgeOfTheStageOnce) {
    record<ItemTemplate>();
    auto* config = ServerConfigTemplate::getInstance();
    const int goldBefore = std::exchange(config->GoldItemTmplId, int(made));
    StageTemplate& stage = *getTemplate<StageTemplate>(id);
    stage.copyWeightTable = {{2, 1}};
    run().setInstanceDropGolds(3);
    std::vector<size_t> coins;
    for (int i = 0; i < 3; ++i) coins.push_back(dropsAfterAKill());
    EXPECT_THAT(coins, ElementsAre(2, 3, 3));

    place().clearDropItems();
    run().setInstanceDropGolds(1);
    stage.finishGoldCopy = 2;
    run().setInstanceBoxItems({{{made, 7}}});
    run().createDropBoxItems({500, 0, 100});
    int pieces = 0;
    for (const auto& [dropId, drop] : place().getDropItemList()) pieces += drop->getGameItem()->getStack();
    EXPECT_EQ(pieces, 1 + 2 + 7);
    config->GoldItemTmplId = goldBefore;
}

TEST_F(Ground, TellsWhichThievesWereCaught) {
    run().setInstanceFleeMonsterList({{1}, {1}});
    FleeMonster thief;
    for (const int index : {0, 1}) {
        ASSERT_TRUE(run().popFrontInstanceFleeMonster(thief));
        EXPECT_EQ(thief.index, index);
    }
    EXPECT_FALSE(run().popFrontInstanceFleeMonster(thief));
    GameMonster& caught = creature(700);
    caught.setVariable("fleeMonsterDie", thief.index);
    caught.setMonsterState(MONSTERSTATE_DEATH);
    dropsAfterAKill();
    EXPECT_THAT(run().getKilledFleeMonsters(), ElementsAre(1));
}

TEST_F(Ground, BringsCreaturesAsStageAndRowSay) {
    level.minBaseDamage = level.maxBaseDamage = 10;
    run().setHpDifficultRatio(2);
    run().setDamageDifficultRatio(3);
    const GameMonster& half = creature(700, {.hpRatio = 0.5f});
    EXPECT_FLOAT_EQ(half.getMaxHp(), 200);
    EXPECT_FLOAT_EQ(half.getHp(), 100);
    EXPECT_FLOAT_EQ(attributeAs<RandomRangeAttrValue>(half.get("damage"))->current().high, 30);

    const auto comes = [&] {
        MonsterSequence row;
        row.monsterTmplId = row.amount = row.isRandom = 1;
        return section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {700, 300}, 0);
    };
    EXPECT_FALSE(comes()) << "the server has chosen another";
    run().setRandomMonsterTmplId(1);
    EXPECT_TRUE(comes());
}

TEST_F(Ground, GivesItsElitesGiftsAndItsArchersTime) {
    record<RandomEffectTemplate>() = {
        .tmplId = made, .effectWeightList = {{1, 1, 1}}, .minEffectNum = 1, .maxEffectNum = 1};
    auto& times = record<CommonDictTemplate>();
    times.setValue(1, 1.5);
    times.setValue(2, 2.5);
    StageTemplate& stage = *getTemplate<StageTemplate>(id);
    stage.randomEffectId = made;
    stage.castTimeDictId = made;
    stage.castBeforeLevel = 1;
    const struct {
        MonsterType type;
        int race;
        bool forAll, hasGift;
    } cases[] = {{MONSTER_COMMON, 0, false, false},
                 {MONSTER_ELITE, 0, false, true},
                 {MONSTER_COMMON, 0, true, true},
                 {MONSTER_ELITE, RACE_SCENERY, true, false}};
    for (const auto& c : cases) {
        kind.type = c.type;
        kind.race = uint8_t(c.race);
        stage.castElite = c.forAll;
        const GameMonster& monster = creature(700);
        EXPECT_EQ(!monster.buffTmplIds.empty(), c.hasGift) << "case " << &c - cases;
        EXPECT_FLOAT_EQ(monster.getCastBeforeTime(), 1.5f);
    }
    stage.enemyCastMap[1] = 2;
    EXPECT_FLOAT_EQ(creature(700).getCastBeforeTime(), 2.5f);
    TemplateManager<RandomEffectTemplate>::getInstance()->removeTemplate(made);
    TemplateManager<CommonDictTemplate>::getInstance()->removeTemplate(made);
}

TEST_F(Ground, HasABadgeAtLastAndThenLetsWaitAgain) {
    record<ItemTemplate>();
    run().setCollectData(
        {.dropItemTmplId = made, .initProbability = 0, .adjustProbability = 100, .adjustCount = 3, .targetCount = 9});
    std::vector<size_t> badges;
    for (int i = 0; i < 8; ++i) badges.push_back(dropsAfterAKill());
    EXPECT_THAT(badges, ElementsAre(0, 0, 0, 1, 1, 1, 1, 2));
}

TEST_F(Ground, CountsSpecialKillsInTheirTimeOnly) {
    hear({"onLimitKillActivate", "onLimitKilled", "onLimitKillFinished", "onLimitKillFailed"});
    LimitKill both;
    both.monsterId = 1;
    both.count = 2;
    run().setLimitKillData({both});
    for (int i = 0; i < 3; ++i) dropsAfterAKill();
    EXPECT_THAT(heard, ElementsAre("onLimitKillActivate", "onLimitKilled", "onLimitKilled", "onLimitKillFinished"));

    heard.clear();
    run().setLimitKillData({both});
    dropsAfterAKill();
    run().setLimitKillFailed();  // the time is up
    dropsAfterAKill();
    EXPECT_THAT(heard, ElementsAre("onLimitKillActivate", "onLimitKilled", "onLimitKillFailed"));
}

TEST_F(Ground, IsHarderForTooWeakAHero) {
    level.hpMax = level.armor = 10;
    level.minBaseDamage = level.maxBaseDamage = level.physicalResist = level.fireResist = level.coldResist =
        level.lightingResist = level.acidResist = level.sunderAmor = level.sunderPhysicalResist =
            level.sunderFireResist = level.sunderColdResist = level.sunderLightingResist = level.sunderAcidResist = 10;
    constexpr const char* names[] = {"hpMax",
                                     "damage",
                                     "armor",
                                     "physicalResist",
                                     "fireResist",
                                     "coldResist",
                                     "lightingResist",
                                     "acidResist",
                                     "sunderAmor",
                                     "sunderPhysicalResist",
                                     "sunderFireResist",
                                     "sunderColdResist",
                                     "sunderLightingResist",
                                     "sunderAcidResist"};
    auto& rule = record<FightSuppressTemplate>();
    rule.base = 2;
    rule.fightBaseOffset = 1000;
    rule.maxCorrectRatio = 9;
    rule.attributeGroup = {made};
    for (const std::string raised : names) {
        record<AttributeTemplate>().typeName = raised;
        run().setSuppressCorrectInfo(made, 5000, 2500);  // two whole steps
        const GameMonster& monster = creature(1500);
        for (const std::string name : names) {
            auto* range = attributeAs<RandomRangeAttrValue>(monster.get(name.c_str()));
            EXPECT_FLOAT_EQ(range ? range->current().high : monster.getNumber(name.c_str()), name == raised ? 40 : 10)
                << name << " when it raises " << raised;
        }
    }
    rule.minCorrectRatio = 1;
    for (const auto& [expected, has, factor] : {std::tuple(9000, 0, 9), std::tuple(0, 9000, 1)}) {
        run().setSuppressCorrectInfo(made, expected, has);
        EXPECT_FLOAT_EQ(run().getSuppressFactor(), factor);
    }
    TemplateManager<FightSuppressTemplate>::getInstance()->removeTemplate(made);
    TemplateManager<AttributeTemplate>::getInstance()->removeTemplate(made);
}

TEST_F(Ground, IsCrossedByWhatIsThrownUpToItsFirstVictimOrThrough) {
    auto& knife = record<SpellThrowObjectTemplate>();
    knife.logicType = "StraightLineMoveLogic";
    knife.speed = 1000;
    knife.distance = 600;
    knife.moveCollision = true;
    knife.penetrateInterval = 10'000;
    knife.gameBoxSizeX = knife.gameBoxSizeY = knife.gameBoxSizeZ = 40;
    std::vector<Id> struck;
    listeners.on<BattleAttack>("DefendBegin",
                               [&](BattleAttack* attack) { struck.push_back(attack->getTarget()->getId()); });
    const Id first = enemy(715).getId(), beside = enemy(710).getId(), behind = enemy(900).getId();
    thrown();
    wait(1000);
    EXPECT_THAT(struck, ElementsAre(first));
    struck.clear();
    knife.penetrate = true;
    thrown();
    wait(1000);
    EXPECT_THAT(struck, ElementsAre(first, beside, behind));
}

TEST_F(Ground, IsWhereThrownThingsEndAsTheirRecordSays) {
    auto& bomb = record<SpellThrowObjectTemplate>();
    bomb.logicType = "StraightLineMoveLogic";
    bomb.speed = 1000;
    bomb.distance = 300;
    bomb.gameBoxSizeX = bomb.gameBoxSizeY = bomb.gameBoxSizeZ = 40;
    enum { vanishes = 1, bursts = 3 };
    const struct {
        int end;
        bool burstsOnContact;
        float enemy;
        const char* how;
        int ms;
    } cases[] = {{vanishes, false, 2000, "SpellThrowObjectDestroy", 300},
                 {bursts, false, 2000, "SpellThrowObjectExplosion", 300},
                 {vanishes, true, 700, "SpellThrowObjectExplosion", 140}};
    hear({"SpellThrowObjectDestroy", "SpellThrowObjectExplosion", "DefendBegin"});
    for (const auto& c : cases) {
        heard.clear();
        bomb.endLogic = c.end;
        bomb.moveCollision = bomb.collisionAfterExplosion = c.burstsOnContact;
        enemy(c.enemy);
        thrown();
        wait(c.ms - 60);
        EXPECT_TRUE(heard.empty());
        wait(120);
        EXPECT_THAT(heard, ElementsAre(c.how));
    }
}

TEST_F(Ground, IsLeftByNothingThatEndsAtItsEdge) {
    auto& bomb = record<SpellThrowObjectTemplate>();
    bomb.logicType = "StraightLineMoveLogic";
    bomb.speed = 1000;
    bomb.distance = 900;
    bomb.gameBoxSizeZ = 10;
    enum { vanishes = 1, bursts = 2 };
    bomb.endLogic = vanishes;  // at the end of its way
    const float up = place().getGroudUp(), down = place().getGroudDown();
    const struct {
        bool endsThere;
        int type;
        float angle;
        int facing;
        const char* how;
        float z;
    } cases[] = {{true, vanishes, 90, 1, "SpellThrowObjectDestroy", up},
                 {true, bursts, 90, 1, "SpellThrowObjectHit", up},
                 {true, bursts, 270, 1, "SpellThrowObjectHit", down},
                 {true, bursts, 90, -1, "SpellThrowObjectHit", down},
                 {true, bursts, 0, 1, "SpellThrowObjectDestroy", 300},
                 {false, bursts, 90, 1, "SpellThrowObjectDestroy", 1200}};
    hear({"SpellThrowObjectDestroy", "SpellThrowObjectHit"});
    for (const auto& c : cases) {
        heard.clear();
        bomb.borderCollision = c.endsThere;
        bomb.type = c.type;
        const auto object = thrown();
        object->initParam({500, 0, 300}, GameOrientation(c.facing), c.angle);
        wait(1000);
        EXPECT_THAT(heard, ElementsAre(c.how)) << "case " << &c - cases;
        EXPECT_NEAR(object->getGamePosition().z, c.z, 25) << "case " << &c - cases;
    }
}

TEST_F(Ground, ShakesHarderUnderABurstThanUnderAHit) {
    auto& grenade = record<SpellThrowObjectTemplate>();
    grenade.logicType = "StraightLineMoveLogic";
    grenade.explosionRatio = 3;
    grenade.collisionRatio = 0.5f;
    constexpr int plain = 1;
    grenade.effectList = {{int(effectWith("ImprisonEffectLogic")), plain}};
    GameMonster& monster = enemy(700);
    std::vector<float> ratios;
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* attack) {
        ratios.push_back(attack->getEffectRatio());
        attack->cancel();
    });
    for (const bool byExplosion : {true, false}) thrown()->attackTarget(&monster, byExplosion);
    EXPECT_THAT(ratios, ElementsAre(3, 0.5f));
    EXPECT_FALSE(monster.getFlag("movable")) << "what it leaves behind";
}

// What must be there before the stage begins.
struct Ways : MadeStage {
    Ways() { addMilestone("MoreThanParamMileStoneLogic", {{"param", 5}}); }
};

TEST_F(Ways, HaveTrapsThatSnapAgainAndAmbushesThatDoNot) {
    TriggerTemplate trap;
    trap.triggerId = 5;
    trap.x = 800;
    trap.y = 100;
    trap.width = trap.height = 100;
    trap.enable = true;
    scene.triggers = {trap, trap};
    scene.triggers[1].triggerId = 6;
    scene.triggers[1].enable = false;
    SectionTemplate next = sections[0];
    sections[0].right = 1000;
    next.sectionId = 2;
    next.left = 1001;
    next.enterEvents = {sectionEvent("ShowInfoEvent", {{"strInfo", "ambush"}})};
    sections.push_back(next);
    ASSERT_TRUE(start());
    wait(700);
    hear({"EnterTrigger", "ShowInfoEvent"});
    for (const float x : {700, 760, 840, 900, 1200, 800, 800, 700, 1200}) {
        headless.avatar()->setGamePosition({x, 0, 100});
        headless.avatar()->moveBy({0, 0});
    }
    EXPECT_THAT(heard, ElementsAre("EnterTrigger", "ShowInfoEvent", "EnterTrigger"));
}

TEST_F(Ways, AreClosedBehindTheHeroToo) {
    SectionTemplate next = sections[0];
    sections[0].right = 1000;
    sections[0].lock = true;
    next.sectionId = 2;
    next.left = 1001;
    sections.push_back(next);
    ASSERT_TRUE(start());
    EXPECT_EQ(place().getMovableLeftDownPoint(1500).x, 1000);
    section(1).onUnlock();
    EXPECT_EQ(place().getMovableLeftDownPoint(1500).x, 1001);
}

TEST_F(Ways, KeepWhoWandersBehindALockThere) {
    sections.resize(3, sections[0]);
    for (int i = 0; i < 3; ++i) {
        sections[i].sectionId = uint16_t(i + 1);
        sections[i].left = 1000.f * i;
        sections[i].right = 1000.f * (i + 1);
        sections[i].lock = i != 1;
    }
    ASSERT_TRUE(start());
    headless.avatar()->setGamePosition({1500, 0, 100});
    GameMonster& wanderer = *spawn({2500, 100});
    wanderer.attackSlotStatus = ROLE_ATTACKER;
    wanderer.addHatred(headless.avatar(), 10);
    wanderer.reCalDefaultTarget();
    for (int i = 0; i < 20; ++i) {
        wanderer.stand();
        wanderer.roam();
        EXPECT_GE(wanderer.roamPosition.x, 2000);
        EXPECT_LE(wanderer.roamPosition.x, 3000);
    }
}

TEST_F(Ways, TellWhenAWaveHasComeAndWhenItIsBeaten) {
    sections[0].heartbeatEvents = {spawnEvent(10, 1)};
    sections[0].heartbeatEvents[0].spawnFinishEvents = {sectionEvent("ShowInfoEvent", {{"strInfo", "come"}})};
    sections[0].heartbeatEvents[0].killedFinishEvents = {sectionEvent("HideInfoEvent", {{"sectionId", 1}})};
    ASSERT_TRUE(start());
    wait(700);
    hear({"ShowInfoEvent", "HideInfoEvent"});
    section().onEnable(false);
    run().setPauseLevel(5);
    wait(3000);
    EXPECT_TRUE(heard.empty()) << "a stage that stands still sends nobody";
    run().setPauseLevel(0);
    wait(1100);
    EXPECT_THAT(heard, ElementsAre("ShowInfoEvent"));
    killOne();
    EXPECT_THAT(heard, ElementsAre("ShowInfoEvent", "HideInfoEvent"));
}

TEST_F(Ways, AreLostWhenTooManyGetToTheirEnd) {
    instance.ends[1] = {.index = 1, .monsterEndX = 100, .monsterEndWidth = 200};
    instance.fails = {{1, "", "DefenceFailByMissInstanceFailLogic", 1, {{"escapeNum", 2}}}};
    ASSERT_TRUE(start());
    const auto walk = [&](float x) {
        MonsterSequence row;
        row.monsterTmplId = row.amount = 1;
        GameMonster* monster =
            section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {x, 100}, 0);
        monster->stand();
        monster->endPositionId = 1;
        monster->walkToEnd();
        return monster->isLive();
    };
    EXPECT_FALSE(walk(200));
    EXPECT_TRUE(walk(301));
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    EXPECT_FALSE(walk(200));
    EXPECT_EQ(run().getState(), INSTANCE_LOST);
}

TEST_F(Ways, AreGoneByAsManyLentPartnersAsThereArePlaces) {
    auto kind = std::make_unique<PartnerTemplate>();
    kind->tmplId = kind->upstarTmplId = 1;
    TemplateManager<PartnerTemplate>::getInstance()->addTemplate(1, std::move(kind));
    auto loan = std::make_unique<PartnerTemporaryTemplate>();
    loan->tmplId = loan->partnerId = 1;
    loan->showActive = true;
    TemplateManager<PartnerTemporaryTemplate>::getInstance()->addTemplate(1, std::move(loan));
    instance.temporaryPartner = {1, 1, 1, 1, 1};
    ASSERT_TRUE(start());
    EXPECT_EQ(run().getGamePartnerList().size(), 4u);
    headless.finish();
    TemplateManager<PartnerTemporaryTemplate>::getInstance()->removeTemplate(1);
    TemplateManager<PartnerTemplate>::getInstance()->removeTemplate(1);
}

}  // namespace
