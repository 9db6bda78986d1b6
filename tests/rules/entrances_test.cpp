// What each kind of battle asks of the server, and what it leaves behind.
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/adventure/AccountAdventure.h"
#include "account/guild/AccountGuild.h"
#include "account/survival/AccountSurvival.h"
#include "account/tower/AccountTower.h"
#include "core/clock.h"
#include "made_stage.h"
#include "proto/adventure_messages.h"
#include "proto/stage_messages.h"
#include "rules/fighting/combat.h"
#include "rules/modes/battle_course.h"
#include "world/BattleRequests.h"
#include "world/avatar/GameWeapon.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

using namespace qd;

namespace {

// Notes what is asked.
struct Asked : BattleRequests {
    // The latest request, as the call's name and then its numbers, such as "startClimb 10000". A
    // new request replaces the old one, so a test that expects silence must start from an empty
    // string.
    std::string request;
    // A copy of the battle handed in by the last end request. Clearing request leaves it as it
    // was, so check request before reading it, or an older battle may answer.
    BattleEntranceData end;

    // The numbers travel as uint64_t so that one list fits every call. The cast back to int makes
    // a type of -1, which is a huge number when unsigned, read "-1" again.
    void note(const char* name, std::initializer_list<uint64_t> numbers) {
        request = name;
        for (const uint64_t number : numbers) request += " " + std::to_string(int(number));
    }
    // Notes the name without numbers and keeps the whole battle instead, because the tests look at
    // single fields of it after the call has returned.
    void noteEnd(const char* name, const BattleEntranceData& battle) {
        request = name;
        end = battle;
    }

    void startStage(uint32_t stage, uint32_t act, int type) override {
        note("startStage", {stage, act, uint64_t(type)});
    }
    // The first argument is dropped, so the text holds nothing but the life that the climb begins
    // with.
    void startClimb(uint64_t, uint32_t hp) override { note("startClimb", {hp}); }
    void startElementInstance(uint32_t group, uint32_t index) override { note("startElementInstance", {group, index}); }
    void monsterAdventure(uint32_t adventure, uint32_t stage) override { note("monsterAdventure", {adventure, stage}); }
    void bossAdventure(uint32_t adventure) override { note("bossAdventure", {adventure}); }
    void connectSurvival() override { note("connectSurvival", {}); }
    void endStage(const BattleEntranceData& battle) override { noteEnd("endStage", battle); }
    void endClimb(const BattleEntranceData& battle) override { noteEnd("endClimb", battle); }
    void endElementInstance(const BattleEntranceData& battle) override { noteEnd("endElementInstance", battle); }
    void endAdventure(const BattleEntranceData& battle) override { noteEnd("endAdventure", battle); }
    // The text argument is left out of the note; chapter, stage and index are enough to tell which
    // fight was asked for.
    void challengeGuildStage(const std::string&, uint32_t chapter, uint32_t stage, uint8_t index) override {
        note("challengeGuildStage", {chapter, stage, index});
    }
    // The monsters are not noted. The raid test reads their lives from the guild's own stage,
    // which it holds by reference.
    void endGuildStage(const BattleEntranceData& battle, const RaidMonsters*) override {
        noteEnd("endGuildStage", battle);
    }
};

struct Entrances : MadeStage {
    Asked asked;

    Entrances() { addMilestone("MoreThanParamMileStoneLogic", {{"param", 5}}); }
    // Makes a partner of the given kind, writing its template first because the world creates it
    // from that. It is added both to the account's list and to the world, and the returned
    // reference outlives the local handle, so it is for use while those two still have the
    // partner.
    GamePartner& partner(uint32_t kind) {
        record<PartnerTemplate>(kind).upstarTmplId = 1;
        auto* world = GameWorld::getInstance();
        const auto made =
            world->createGamePartner(world->newId(ObjectKind::Partner), kind, {}, 0, 1, 0, headless.account());
        headless.account()->addGamePartner(made);
        world->addGameObject(made);
        return *made;
    }
};

// One won fight is prepared with everything that a report can carry: a star earned and one missed,
// a counted kill and a thief. Then every entrance in the table gets the same battle, and its
// request, its two prices and its three ways of ending are compared with its row.
TEST_F(Entrances, AskForTheirBattleAndReportItsEnd) {
    stage.starEvaluations = {{1, "", "RacingStarLogic", {{"starPoint", 100}}},
                             {2, "", "RacingStarLogic", {{"starPoint", 10}}}};
    stage.consumeResourceAmount = 6;
    stage.failConsumeResourceAmount = 1;
    ASSERT_TRUE(start());
    auto& journey = record<AdventureDifficultyTemplate>();
    journey.monsterEnergy = 4;
    journey.bossEnergy = 9;
    MessageOpenAdventure opened;
    opened.info.adventureId = 8;
    opened.info.difficultyId = id;
    headless.account()->adventure().handle_openAdventure(opened);
    LimitKill goal;
    // One kill of kind 1 is wanted. The single kill below meets it, which comes back as the one
    // entry 1 in the reported limit.
    goal.monsterId = goal.count = 1;
    run().setLimitKillData({goal});
    spawn({900, 80})->setVariable("fleeMonsterDie", 2);  // a thief, by its place in the stage's list
    killOne();
    // 50 lies between the two star goals: it misses the 100 of the first and passes the 10 of the
    // second.
    int points = 50;
    // The event carries a pointer, so points has to live until the call returns; the type goes
    // with it to say what the pointer leads to.
    run().emitEvent("RacingPoint", &points, &typeid(int*));
    run().finish(INSTANCE_WON);
    // Carries the numbers for all the entrances at once, so a row also shows which of them an
    // entrance passes on. The ordinary one ignores activity 7 and asks with 0 and -1, while the
    // activity one sends 7 and 1.
    const BattleEntranceData battle{
        .stageId = id, .actId = 7, .actType = 1, .adventureId = 8, .stageGroupId = 3, .stageIndex = 4};
    // What one entrance should do. begins is the full text of the request, while won, lost and
    // left are names alone, and an empty one means that the server is asked nothing.
    struct Case {
        const char* entrance;
        const char* begins;
        const char* won;
        const char* lost;
        const char* left;
        int win, loss;  // what it costs
    };
    for (const Case& c : {
             // The prices come from the values set above: 6 for a win and 1 for a loss from the
             // stage, 4 and 9 from the adventure's difficulty. The element entrance takes the 6
             // but charges nothing for a loss, although the stage names a price for it. A climb
             // starts with 10000, which stands for full life.
             Case{"OrdinaryBattleEntranceLogic", "startStage 900 0 -1", "endStage", "endStage", "endStage", 6, 1},
             Case{"ActivityBattleEntranceLogic", "startStage 900 7 1", "endStage", "endStage", "endStage", 6, 1},
             Case{"SurvivalChallengeBattleEntranceLogic", "connectSurvival", "endStage", "endStage", "endStage", 0, 0},
             Case{"ElementBattleEntranceLogic", "startElementInstance 3 4", "endElementInstance", "endElementInstance",
                  "endElementInstance", 6, 0},
             Case{"ClimbBattleEntranceLogic", "startClimb 10000", "endClimb", "endClimb", "", 0, 0},
             Case{"ActivityMonsterBattleEntranceLogic", "monsterAdventure 8 900", "endAdventure", "", "", 4, 0},
             Case{"ActivityBossBattleEntranceLogic", "bossAdventure 8", "endAdventure", "", "", 9, 0},
         }) {
        SCOPED_TRACE(c.entrance);
        // Without this, an entrance that asks nothing could pass on the text left by the one
        // before it.
        asked.request.clear();
        getStrategy<BattleEntranceLogic>(c.entrance)->enterInstance(battle);
        EXPECT_EQ(asked.request, c.begins);
        EXPECT_EQ(getStrategy<BattleEntranceLogic>(c.entrance)->costOf(*stageOf(run()), true), c.win);
        EXPECT_EQ(getStrategy<BattleEntranceLogic>(c.entrance)->costOf(*stageOf(run()), false), c.loss);
        // Hands in the end of the fight through the named entrance and returns what was asked, or
        // an empty string. Winning and leaving are told by the data alone; the run itself stays
        // won throughout.
        const auto report = [&](bool isWin, bool isLeft) {
            asked.request.clear();
            BattleEntranceData end = battle;
            end.instanceId = run().getId();
            end.isWin = isWin;
            end.cancel = isLeft;
            reportStageEnd(c.entrance, end);
            return asked.request;
        };
        EXPECT_EQ(report(false, true), c.left);
        EXPECT_EQ(report(false, false), c.lost);
        // Looks at the report of the loss just made. The run was won and has its points, yet a
        // battle handed in as lost must carry no stars.
        if (asked.request == "endStage") {
            EXPECT_EQ(asked.end.star, 0);
            EXPECT_EQ(asked.end.starMarks, 0);
        }
        EXPECT_EQ(report(true, false), c.won);
        if (asked.request == "endStage") {
            // Bit 1 belongs to the missed 100 and stays clear, bit 2 belongs to the 10 and is set.
            // Together with bit 0 that gives 0b101, and two set bits make two stars.
            EXPECT_EQ(asked.end.star, 2);
            EXPECT_EQ(asked.end.starMarks, 0b101);
            EXPECT_THAT(asked.end.limit, testing::ElementsAre(1));
            // The 2 is the value of fleeMonsterDie that was put on the killed thief.
            EXPECT_THAT(asked.end.monsterList, testing::ElementsAre(2));
        }
    }
}

// The hero has 2500 of the power that is advised; each 1000 that she lacks doubles the penalty.
TEST_F(Entrances, MakeCreaturesAsStrongAsThePlaceSays) {
    // The factor is base raised to the number of whole offsets missing. For 5000 advised she lacks
    // 2500, which holds two whole thousands, so 2 * 2 = 4. The largest result here is 16, well
    // under maxCorrectRatio, so that does not come into play.
    record<FightSuppressTemplate>() = {.tmplId = id, .base = 2, .fightBaseOffset = 1000, .maxCorrectRatio = 99};
    auto& chapter = record<StageChapterTemplate>();
    chapter.difficultRatio = 1.5f;
    chapter.stageChapter = {{int(id), int(id), 5000}};
    // 3500 advised leaves 1000 missing, one whole step, so the factor is 2.
    record<ActivityTemplate>(7).stageList = {
        {.stageId = int(id), .difficultRatio = 3, .suppressTmplId = int(id), .recommendFight = 3500}};
    auto& journey = record<AdventureDifficultyTemplate>();
    journey.difficultRatio = 4;
    // 6500 advised leaves 4000 missing, four steps, so the factor is 16.
    journey.monsterStageList = {{.stageId = int(id), .suppressTmplId = int(id), .recommendFight = 6500}};
    ASSERT_TRUE(start());
    MessageOpenAdventure opened;
    opened.info.adventureId = 8;
    opened.info.difficultyId = id;
    headless.account()->adventure().handle_openAdventure(opened);
    // Plays the server's answer for one kind of battle and returns the life ratio, the damage
    // ratio and the penalty of the run that it starts. The reply is taken by value, so the
    // caller's message stays unfilled and can be used again, as the one for the map is.
    const auto strengthOf = [&](auto reply) {
        headless.finish();
        writeFiles();
        // The old director goes before the next answer arrives, so the ratios read below cannot be
        // those of the previous run.
        headless.director = std::make_unique<HeadlessDirector>(headless.clock);
        reply.avatarId = headless.avatar()->getId();
        reply.stageId = id;
        reply.power = 2500;
        reply.stageLevel = reply.monsterDictLevel = 1;
        // Decided at compile time because the messages take different ways: the adventure's goes
        // straight to the account's handler, the other needs a destId and is delivered by the
        // world.
        if constexpr (std::is_same_v<decltype(reply), MessageMonsterAdventure>) {
            headless.account()->adventure().handle_monsterAdventure(reply);
        } else {
            reply.destId = headless.account()->getId();
            GameWorld::getInstance()->handleMessage(&reply);
        }
        return std::tuple(run().getHpDifficultRatio(), run().getDamageDifficultRatio(), run().getSuppressFactor());
    };
    MessageGameInstance stageOfTheMap, ofAnActivity;
    ofAnActivity.actId = 7;
    MessageMonsterAdventure ofAnAdventure;
    ofAnAdventure.adventureId = 8;
    EXPECT_EQ(strengthOf(stageOfTheMap), std::tuple(1.5f, 1.5f, 4));
    EXPECT_EQ(strengthOf(ofAnActivity), std::tuple(3, 3, 2));
    // With the same stage listed as elite, neither the chapter's 1.5 nor the penalty of 4 applies,
    // and all three values fall back to 1. The swap changes the template in place, so it has to
    // follow the first check of the map's stage.
    std::swap(chapter.stageChapter, chapter.eliteStageChapter);  // where power is only advised
    EXPECT_EQ(strengthOf(stageOfTheMap), std::tuple(1, 1, 1));
    EXPECT_EQ(strengthOf(ofAnAdventure), std::tuple(4, 4, 16));
}

// Entering asks the server for no more than a connection; the line-up is kept in the account's
// challenge. That is why the partners are set before entering and the match is read after it.
TEST_F(Entrances, TellAnOpponentWhoWillCome) {
    record<SurvivalChallengeTemplate>(1);
    ASSERT_TRUE(start());
    headless.account()->setProbationPartners({&partner(901)});
    getStrategy<BattleEntranceLogic>("SurvivalChallengeBattleEntranceLogic")->enterInstance({});
    const auto& match = *headless.account()->survival().getChallenge();
    EXPECT_EQ(match.avatarTmplId, 1);
    // The line-up has two places, and the one without a partner holds 0.
    EXPECT_THAT(match.partnerTmplIds, testing::ElementsAre(901, 0));
}

TEST_F(Entrances, OfferAnotherRunWhileThereIsOneAndItCanBePaid) {
    stage.count = 2;
    stage.consumeResourceType = 3;
    stage.consumeResourceAmount = 6;
    stage.failConsumeResourceAmount = 1;
    ASSERT_TRUE(start());
    // kindOfBattle takes no argument, so the name of the entrance has to be in the world's data
    // before it is asked.
    GameWorld::getInstance()->setBattleEntranceData({.logicName = "OrdinaryBattleEntranceLogic", .stageId = id});
    GameStage& fought = *stageOf(run());
    // The count still includes the fight that has just ended, so 2 left means one more run and 1
    // means none.
    const auto isOffered = [&](int left) {
        fought.setCurCanBattleCount(left);
        return kindOfBattle().canPlayAgain(fought, false);
    };
    EXPECT_TRUE(isOffered(2));
    EXPECT_FALSE(isOffered(1));  // the one just fought
    // The last call of isOffered left the count at 1, which would refuse by itself and hide what
    // the difficulty does.
    fought.setCurCanBattleCount(2);
    getTemplate<StageTemplate>(id)->difficultyType = 1;
    EXPECT_FALSE(kindOfBattle().canPlayAgain(fought, true));  // a lamp is lit
    EXPECT_TRUE(kindOfBattle().canPlayAgain(fought, false));
    // Fills resource 3, the type that the stage charges, and asks whether another run can be paid.
    // After a win the next one needs its 6; after a loss the unpaid 1 comes on top, so 6 is too
    // little and 7 is enough.
    const auto isPaid = [&](uint64_t energy, bool won) {
        headless.account()->setFinance(3, energy);
        return !lackForAnother(fought, won);
    };
    EXPECT_FALSE(isPaid(5, true));
    EXPECT_TRUE(isPaid(6, true));
    EXPECT_FALSE(isPaid(6, false));  // the loss is still to be paid
    EXPECT_TRUE(isPaid(7, false));
}

// A floor of the tower begins with the life that the last one has left.
TEST_F(Entrances, ClimbWithWhatIsLeft) {
    auto& rules = record<ClimbTowerTemplate>(1);
    rules.partnerLifeCount = 2;
    rules.battleTime = 60;
    instance.logicType = "ClimbInstanceLogic";
    ASSERT_TRUE(start());
    auto& tower = headless.account()->tower();
    const GameAvatar& hero = *headless.avatar();
    MessageGetClimbInfo news;
    // Life is kept in ten-thousandths of the maximum and by the hero's id, so 5000 is half of it.
    // The first start is needed to have a hero whose id can be used.
    news.tower.hpMap[hero.getId()] = 5000;
    tower.handle_getClimbInfo(news);
    tower.getClimbTower()->inBattle = true;
    GamePartner& friendly = partner(901);
    friendly.formationRole = PARTNER_BATTLESTATE_ATTACK;
    headless.account()->setProbationPartners({&friendly});

    // The tower's news and the partners must be in place by now, since the life and the revive
    // limit checked next are set as the floor starts.
    ASSERT_TRUE(startAgain());
    EXPECT_FLOAT_EQ(hero.getHp(), hero.getMaxHp() / 2);
    EXPECT_EQ(friendly.reviveLimit, 2);
    // 0.375 of the maximum is reported as 3750 when the floor is won. A loss reports 0, although
    // she still has that life.
    run().getAvatar()->setHp(hero.getMaxHp() * 0.375f, false);
    friendly.subvertCount = 1;
    // Of the 15 seconds waited, the first five do not count, so about 10000 ms are reported, give
    // or take 200 for the steps of the clock.
    wait(15'000);  // the clock begins when she has read of it, five seconds later
    for (const bool isWon : {true, false}) {
        reportStageEnd("ClimbBattleEntranceLogic", {.instanceId = run().getId(), .isWin = isWon, .cancel = false});
        EXPECT_EQ(asked.end.hp, isWon ? 3750 : 0);
        EXPECT_EQ(asked.end.reviveCount, 1);
        EXPECT_NEAR(asked.end.fightTime, 10'000, 200);
    }
}

TEST_F(Entrances, LeaveAChestInCommonActivitiesOnly) {
    ASSERT_TRUE(start());
    GameStage& fought = *stageOf(run());
    const auto* rule = getStrategy<BattleEntranceLogic>("ActivityBattleEntranceLogic");
    // The stage belongs to no activity yet, and a chest is left then too.
    EXPECT_TRUE(rule->leavesChest(fought));
    fought.actId = id;
    auto& activity = record<ActivityTemplate>();
    // The three rows change one value at a time: type 0 with subtype 1 leaves a chest, and a
    // different subtype or a different type is enough to prevent it.
    for (const auto& [type, subType, leaves] : {std::tuple{0, 1, true}, {0, 2, false}, {1, 1, false}}) {
        activity.type = type;
        activity.subType = subType;
        EXPECT_EQ(rule->leavesChest(fought), leaves) << type << ", " << subType;
    }
}

// Its bosses keep their wounds until they are down.
TEST_F(Entrances, HandInTheWoundsOfARaid) {
    constexpr uint32_t wounded = 1, beaten = 2, unseen = 3;
    record<GuildTemplate>(1);
    record<GuildStageConfigTemplate>(1);
    record<GuildChapterTemplate>().stageList = {{.stageId = int(id)}};
    ASSERT_TRUE(start());
    auto* world = GameWorld::getInstance();
    const auto guild = GameGuild::create(world->newId(ObjectKind::Guild), 1);
    world->addGameObject(guild);
    headless.account()->guildId = guild->getId();
    // Names the chapter alone. The stage 900 in the request below comes from the first entry of
    // the chapter's list.
    const BattleEntranceData battle{.chapterId = id};
    constexpr const char* raid = "GuildBattleEntranceLogic";
    // The time to choose is what remains until endPrepareTime, 30 seconds here. Once the fight has
    // been entered, nothing remains and 0 is returned.
    guild->findStage(id, 0)->claim.endPrepareTime = serverSeconds() + 30;
    EXPECT_EQ(getStrategy<BattleEntranceLogic>(raid)->secondsToChoose(battle), 30);
    getStrategy<BattleEntranceLogic>(raid)->enterInstance(battle);
    EXPECT_EQ(asked.request, "challengeGuildStage 900 900 0");
    EXPECT_EQ(getStrategy<BattleEntranceLogic>(raid)->secondsToChoose(battle), 0);

    RaidMonsters& bosses = guild->findStage(id, 0)->monsters;
    // All three begin with 100 life. The flag is false for the third, which marks it as not having
    // appeared, so its absence from the field must not count as a defeat.
    bosses = {{wounded, {true, 100}}, {beaten, {true, 100}}, {unseen, {false, 100}}};
    // The first boss stands in the field with 40 left and the second is not there at all. That is
    // how the report tells a wound from a defeat.
    spawn({900, 80}, wounded)->setHp(40, false);
    const auto livesAfter = [&](bool isLeft) {
        reportStageEnd(raid, {.instanceId = run().getId(), .cancel = isLeft});
        EXPECT_EQ(asked.request, "endGuildStage");
        return std::tuple(bosses[wounded].hp, bosses[beaten].hp, bosses[unseen].hp);
    };
    // Leaving comes first because it must change nothing; the other report writes 40 and 0 into
    // the same map.
    EXPECT_EQ(livesAfter(true), std::tuple(100, 100, 100));
    EXPECT_EQ(livesAfter(false), std::tuple(40, 0, 100));
}

// The server hears nothing of it.
TEST_F(Entrances, LendAGunForOneFight) {
    instance.logicType = "ProbationWeaponLogic";
    ASSERT_TRUE(start());
    headless.finish();
    writeFiles();
    headless.director = std::make_unique<HeadlessDirector>(headless.clock);
    GameAvatar& hero = *headless.avatar();
    const size_t guns = hero.getGameWeaponList().size();
    WeaponTemplate& gun = record<WeaponTemplate>(2);
    gun = *getTemplate<WeaponTemplate>(1);
    // The copy from weapon 1 brought its number along, so the number has to be set again or the
    // new gun would pass for the old one.
    gun.tmplId = 2;
    gun.isPrivate = false;
    uint32_t inHand = 0;
    // The weapon is read at the moment of entering, so a gun handed over later would not count.
    listeners.add("EnterInstance", [&](base::Event&) { inHand = hero.getCurrentWeapon()->getTmplId(); }, -1);
    constexpr const char* trial = "ProbationWeaponBattleEntranceLogic";
    getStrategy<BattleEntranceLogic>(trial)->enterInstance(
        {.stageId = id, .avatarId = hero.getId(), .probationWeaponTmplId = 2});
    // No answer from a server is played here; the instance has to come up by itself.
    wait(40);
    ASSERT_TRUE(headless.director->getInstance());
    EXPECT_EQ(inHand, 2);
    EXPECT_EQ(run().monsterDictLevel, 2 * hero.getLevel());
    hear({"stageEnd"});
    // The loss goes first because heard keeps growing: nothing after it, then one stageEnd after
    // the win.
    for (const bool isWon : {false, true}) {
        reportStageEnd(trial, {.stageId = id, .instanceId = run().getId(), .isWin = isWon});
        EXPECT_EQ(heard.size(), isWon);
    }
    EXPECT_TRUE(asked.request.empty());
    // The lent gun goes back when the fight is closed, so the number of guns is compared after
    // this.
    headless.finish();
    EXPECT_EQ(hero.getGameWeaponList().size(), guns);
}

// For as long as the fight lasts.
TEST_F(Entrances, LendHerStrengthForALesson) {
    constexpr uint16_t strength = 4;
    record<AttrGroupDictTemplate>() = AttrGroupDictTemplate(1, 2);
    getTemplate<AttrGroupDictTemplate>(id)->addAttrList(1, {{strength, {5, 5}}});
    auto& bonus = record<EffectTemplate>();
    // The effect does not run out by itself, so its absence after the fight shows that the end of
    // the fight removed it.
    bonus.duration = GameEffect::endless;
    bonus.logicType = "AttrEffectLogic";
    record<EffectTemplate>(901).logicType = "SpeedChangeEffectLogic";
    ASSERT_TRUE(start());
    // Her strength is measured outside a fight, with no loan on her, and both modes must return to
    // exactly this value.
    headless.finish();
    const float before = headless.avatar()->getNumber("str");
    // One set of parameters serves both modes; the last one names the second effect, made above
    // for the guide.
    instance.params = {{"effectTmplId", int(id)}, {"attrGroupId", int(id)}, {"guideEffectTmplId", 901}};
    for (const char* mode : {"BattleInstanceLogic", "GuideInstanceLogic"}) {
        instance.logicType = mode;
        ASSERT_TRUE(startAgain());
        EXPECT_EQ(headless.avatar()->getNumber("str"), before + 5) << mode;
        headless.finish();
        EXPECT_EQ(headless.avatar()->getNumber("str"), before) << mode;
    }
}

struct Modes : Entrances, testing::WithParamInterface<const char*> {};

// Notes the hero's speed, looks and size and counts her effects and partners, then plays a second
// in the given mode and compares. The mode's name is the test's parameter.
TEST_P(Modes, LeaveTheHeroAndHerAccountAsTheyWere) {
    record<PartnerTemplate>(901).upstarTmplId = 1;
    record<PartnerTemporaryTemplate>().partnerId = 901;
    auto& gear = record<EffectTemplate>();
    gear.type = STATIC_EFFECT;
    gear.duration = GameEffect::endless;
    gear.logicType = "SpeedChangeEffectLogic";
    ASSERT_TRUE(start());
    headless.finish();
    GameAvatar& hero = *headless.avatar();
    // She wears this before the fight begins. It must still be there afterwards, so a mode that
    // cleared away all of her effects would fail as surely as one that left its own behind.
    const auto effect = newEffect(id, &hero);
    effect->setVariable("ratio", 1.0);
    ASSERT_TRUE(apply(effect, hero));
    const auto state = [&] {
        return std::tuple(hero.getSpeed(), hero.getAppearanceId(), hero.getBlockSize().x,
                          hero.getGameEffectList().size(), headless.account()->getGamePartnerList().size());
    };
    const auto before = state();
    instance.logicType = GetParam();
    instance.temporaryPartner = {id};
    // Values for all the modes together. Those for speed, appearance and block size differ from
    // the usual on purpose, since a mode that forgets to undo them shows in state.
    instance.params = {{"size", 4},         {"thresholdPercent", 1.0}, {"monsterId", 1},
                       {"distance", 3000.}, {"racingSpeed", 300.0},    {"appearanceId", 77},
                       {"blockSizeX", 9.0}, {"guideEffectTmplId", 1},  {"ratio", 1.0}};
    ASSERT_TRUE(startAgain());
    wait(1000);
    headless.finish();
    EXPECT_EQ(state(), before);
}

// Every name becomes a test of its own. A new mode that changes the hero or lends her something
// belongs in this list, with its parameters in the set above.
INSTANTIATE_TEST_SUITE_P(Each, Modes,
                         testing::Values("NormalInstanceLogic", "BattleInstanceLogic", "DefenseInstanceLogic",
                                         "SurvivalInstanceLogic", "MonsterKillLogic", "ChaseInstanceLogic",
                                         "ClimbInstanceLogic", "GuideInstanceLogic", "RacingInstanceLogic"));

}  // namespace
