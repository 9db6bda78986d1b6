// One run of a stage: its ends, pauses, conditions and what it hands out.
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "account/GameItem.h"
#include "account/GameStage.h"
#include "made_stage.h"
#include "rules/fighting/combat.h"
#include "rules/modes/battle_course.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/instance/GameSection.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct Instances : MadeStage {
    Instances() { addMilestone("MoreThanParamMileStoneLogic", {{"param", 5}}); }

    void report(const char* event, int value) { run().emitEvent(event, &value, &typeid(int*)); }
};

TEST_F(Instances, AreWonWhenEveryMilestoneIsMet) {
    addMilestone("MonsterKillFinishLogic", {{"killCount", 2}});
    hear({"InstanceFinished"});
    ASSERT_TRUE(start());
    report("MoreThanParam", 4);
    report("MoreThanParam", 5);
    report("MonsterKillDead", 1);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    report("MonsterKillDead", 2);
    EXPECT_EQ(run().getState(), INSTANCE_WON);
    EXPECT_FALSE(run().finish(INSTANCE_LOST));
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(Instances, HideWordsOnlyInTheirOwnSection) {
    hear({"HideInfoEvent"});
    for (const int number : {1, 2})
        sections[0].enterEvents.push_back(sectionEvent("HideInfoEvent", {{"sectionId", number}}));
    ASSERT_TRUE(start());
    wait(700);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(Instances, TakeTheNextGoalAtItsOwnTrigger) {
    instance.objectives = {{.step = 1, .param1 = 5, .logicType = "EnterTriggerInstanceObjectiveLogic"},
                           {.step = 2, .param1 = 1, .logicType = "KillMonsterInstanceObjectiveLogic"}};
    hear({"InstanceObjectiveFinished"});
    ASSERT_TRUE(start());
    run().activeInstanceObjective(1);
    for (const uint16_t trigger : {4, 5, 5}) {
        emit(run(), ev::EnterTrigger, {headless.avatar()->getId(), trigger});
        EXPECT_EQ(heard.size(), trigger == 5 ? 1u : 0u);
    }
    run().activeInstanceObjective(2);
    anotherKind(77);
    for (const unsigned kind : {77, 1}) {
        spawn({900, 80}, kind)->setMonsterState(MONSTERSTATE_DEATH);
        EXPECT_EQ(heard.size(), kind == 1 ? 2u : 1u);
    }
}

TEST_F(Instances, AreLostWhenAWholeGroupOfFailConditionsIsMet) {
    instance.fails = {{1, "", "DefenceFailByMissInstanceFailLogic", 3, {{"escapeNum", 2}}},
                      {2, "", "RacingFailLogic", 3, {{"point", 100}}}};
    ASSERT_TRUE(start());
    Id monster = 1;
    for (int i = 0; i < 2; ++i) emit(run(), ev::MonsterEscape, monster);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    report("RacingPoint", 100);
    EXPECT_EQ(run().getState(), INSTANCE_LOST);
}

TEST_F(Instances, AreDecidedByTheirOwnGoals) {
    struct Goal {
        const char* rule;
        Params parameters;
        std::function<void()> almost, done;
        InstanceState end;
    };
    const auto points = [this](int count) { return [=, this] { report("RacingPoint", count); }; };
    const auto match = [this](bool won) {
        return [=, this] { emit(run(), ev::survivalGameInstanceEndEvent, bool(won)); };
    };
    const auto death = [this](unsigned kind) {
        return [=, this] { spawn({900, 80}, kind)->setMonsterState(MONSTERSTATE_DEATH); };
    };
    const auto finish = [this](uint16_t number) {
        return [=, this] { emit(run(), ev::SectionFinished, {uint32_t(id), number}); };
    };
    const Params here{{"sceneId", int(id)}, {"sectionId", 1}};
    anotherKind(77);
    for (const Goal& goal : {
             Goal{"SectionFinishInstanceMileStoneLogic", here, finish(2), finish(1), INSTANCE_WON},
             Goal{"RacingSectionFinishMileStoneLogic", {{"point", 100}}, points(99), points(100), INSTANCE_WON},
             Goal{"SurvivalFinishInstanceMileStoneLogic", {}, match(false), match(true), INSTANCE_WON},
             Goal{"RacingFailLogic", {{"point", 100}}, points(101), points(100), INSTANCE_LOST},
             Goal{"SurvivalFailInstanceFailLogic", {}, match(true), match(false), INSTANCE_LOST},
             Goal{"MonsterDeathInstanceFailLogic", {{"monsterTmplId", 1}}, death(77), death(1), INSTANCE_LOST},
         }) {
        SCOPED_TRACE(goal.rule);
        instance.milestones = {{1, "", "MoreThanParamMileStoneLogic", {{"param", 5}}}};
        instance.fails.clear();
        if (goal.end == INSTANCE_WON) instance.milestones = {{1, "", goal.rule, goal.parameters}};
        if (goal.end == INSTANCE_LOST) instance.fails = {{1, "", goal.rule, 3, goal.parameters}};
        headless.finish();
        ASSERT_TRUE(start());
        goal.almost();
        EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
        goal.done();
        EXPECT_EQ(run().getState(), goal.end);
    }
}

TEST_F(Instances, AreRefusedWithAnUnknownMode) {
    instance.logicType = "NoSuchLogic";
    EXPECT_FALSE(start());
}

TEST_F(Instances, PauseTheirFightersInSteps) {
    ASSERT_TRUE(start());
    auto* world = GameWorld::getInstance();
    int replies = 0;
    run().setPauseLevel(7);
    world->callLater(0, [&] { ++replies; });
    const auto before = run().getPassTime();
    wait(100);
    EXPECT_EQ(replies, 0);
    EXPECT_EQ(run().getPassTime(), before);
    run().setPauseLevel(5);
    wait(100);
    EXPECT_EQ(replies, 1);
    EXPECT_GT(run().getPassTime(), before);
}

TEST_F(Instances, LeaveTheWorldTalkingWhenTheyCloseInAPause) {
    ASSERT_TRUE(start());
    int replies = 0;
    run().setPauseLevel(7);
    GameWorld::getInstance()->callLater(0, [&] { ++replies; });
    GameWorld::getInstance()->destroyGameInstance(run().getId());
    headless.clock.advance(0.1);
    GameWorld::getInstance()->update(0.1f);
    EXPECT_EQ(replies, 1);
}

TEST_F(Instances, CountDownOnlyAfterTheirPrompt) {
    sections[0].enterEvents = {sectionEvent("SurvivalInstanceStart", {{"sectionTime", 5}})};
    ASSERT_TRUE(start());
    wait(9500);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    wait(1500);
    EXPECT_EQ(run().getState(), INSTANCE_WON);
}

TEST_F(Instances, RunWithoutAnyoneWatching) {
    ASSERT_TRUE(start());
    auto* world = GameWorld::getInstance();
    headless.finish();
    ASSERT_TRUE(world->enterStoryInstance(1));
    GameInstance& unseen = *world->getRunningInstance();
    unseen.enterInstance(headless.avatar());
    unseen.onStartShot();
    for (int i = 0; i < 60 * 50; ++i) {
        headless.clock.advance(0.02);
        world->update(0.02f);
    }
    EXPECT_EQ(unseen.getState(), INSTANCE_RUNNING);
    leaveStage(unseen);
}

TEST_F(Instances, EndAChaseWhenTheBossHasBitten) {
    instance.logicType = "ChaseInstanceLogic";
    instance.params = {{"size", 4}};
    hear({"InstanceFinished"});
    ASSERT_TRUE(start());
    std::vector<float> way;
    listeners.on<float>("ChaseProgressPercent", [&](float* part) { way.push_back(*part); });
    for (int i = 0; i < 4; ++i) report("AddInstanceLeftTime", 0);
    EXPECT_THAT(way, ElementsAre(0.25f, 0.5f, 0.75f, 1.0f));
    run().finish(INSTANCE_LOST);
    EXPECT_TRUE(heard.empty());
    wait(1100);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(Instances, BringTheWantedMonsterByChance) {
    instance.logicType = "MonsterKillLogic";
    instance.params = {{"total", 2}, {"basePercent", 0.0}, {"thresholdPercent", 1.0}, {"monsterId", 1}};
    ASSERT_TRUE(start());
    std::vector<int> alive;
    for (int i = 0; i < 3; ++i) {
        MonsterSequence row;
        row.monsterTmplId = 1;
        auto* made = section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {900, 80}, 0);
        emit(run(), ev::spawnMonster, *made);
        alive.push_back(this->alive());
    }
    EXPECT_THAT(alive, ElementsAre(1, 2, 4));  // two misses, then the certain one
}

TEST(Stage, IsTheNewOneWhenTheOldOneGoesLast) {
    auto before = std::make_unique<BattleView>();
    BattleView replay;
    before.reset();
    EXPECT_EQ(BattleView::running(), &replay);
}

TEST_F(Instances, GiveStarsForHowItWasPlayed) {
    const auto star = [&](const char* logic, Params params) {
        stage.starEvaluations.push_back({int16_t(stage.starEvaluations.size() + 1), "", logic, std::move(params)});
    };
    star("FinishTimeInstanceStarEvaluationLogic", {{"costTime", 2}});
    star("FinishTimeInstanceStarEvaluationLogic", {{"costTime", 1}});
    star("RacingStarLogic", {{"starPoint", 100}});
    star("RacingStarLogic", {{"starPoint", 99}});
    star("UseSpecifyPartnerInstanceStarEvaluationLogic", {{"partnerTmplId", 1}});
    star("MaxDoubleHitInstanceStarEvaluationLogic", {{"maxDoubleHit", 3}, {"doubleHitInterval", 900}});
    for (const float life : {0.3f, 0.5f}) star("FinishBloodInstanceStarEvaluationLogic", {{"remainingBlood", life}});
    for (const int hits : {2, 3}) star("DoubleHitCountInstanceStarEvaluationLogic", {{"doubleHitCount", hits}});
    for (const int kind : {1, 2}) star("MonsterDieStarLogic", {{"monsterTmplId", kind}, {"killCount", 1}});
    star("UseSpecifyWeaponInstanceStarEvaluationLogic", {{"enTypeName", "harpoon"}});
    ASSERT_TRUE(start());
    const GameInstanceStarEvaluation& combo = *run().getGameInstanceStarEvaluationList()[5];
    GameMonster* monster = spawn({900, 80});
    BattleAttack hit(run().getAvatar(), run().getAvatar()), bite(monster, run().getAvatar());
    emit(*monster, ev::AttackDamageCommit, bite);
    monster->setMonsterState(MONSTERSTATE_DEATH);
    for (int i = 0; i < 2; ++i) emit(*run().getAvatar(), ev::AttackDamageCommit, hit);
    EXPECT_EQ(figuresOf(combo), "2/3");
    report("RacingPoint", 100);
    wait(1000);
    EXPECT_EQ(figuresOf(combo), "0/3");
    run().setPauseLevel(7);
    wait(5000);  // does not count
    run().setPauseLevel(0);
    headless.clock.advance(600);  // asleep: neither does that
    wait(500);
    run().getAvatar()->setHp(run().getAvatar()->getMaxHp() * 0.4f, false);
    run().finish(INSTANCE_WON);
    std::vector<bool> earned;
    run().forEachGameInstanceStarEvaluation([&](GameInstanceStarEvaluation* s) { earned.push_back(s->isFinished()); });
    EXPECT_THAT(earned,
                ElementsAre(true, false, false, true, false, false, true, false, true, false, true, false, false));
    EXPECT_EQ(run().getStarEvaluationFinishCount(), 5);
}

TEST_F(Instances, GiveStarsForWhatSheTurnsAgainstThemAndForWhatMissesHer) {
    const auto star = [&](const char* logic, Params params) {
        stage.starEvaluations.push_back({int16_t(stage.starEvaluations.size() + 1), "", logic, std::move(params)});
    };
    for (const int thing : {1, 2})
        star("VictimsInstanceStarEvaluationLogic", {{"monsterTmplId", thing}, {"killCount", 1}});
    star("VictimsInstanceStarEvaluationLogic", {{"monsterTmplId", 1}, {"killCount", 2}});
    anotherKind(77).race = RACE_OBSTACLE;  // a barrel
    for (const int wounds : {4, 5}) star("WoundsInstanceStarEvaluationLogic", {{"wounds", wounds}});
    ASSERT_TRUE(start());
    const auto monster = [&](unsigned kind = 1) { return spawn({900, 80}, kind); };
    for (const unsigned victim : {77, 1}) {
        BattleAttack crush(monster(), monster(victim));
        emit(*crush.getOwner(), ev::AttackKill, crush);
    }
    auto sting = std::make_unique<SpellTemplate>();
    sting->logicType = "GeneralAttackLogic";
    TemplateManager<SpellTemplate>::getInstance()->addTemplate(1, std::move(sting));
    auto* world = GameWorld::getInstance();
    const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), 1, monster());
    ASSERT_TRUE(spell);
    spell->updateLastCastTime();
    SpellAttack bite(spell, run().getAvatar());
    bite.setDamage(5);
    const auto hurtTwice = [&](int pause) {
        for (int i = 0; i < 2; ++i) {
            emit(*bite.getTarget(), ev::AttackDamageCommited, bite);
            wait(pause);
        }
    };
    hurtTwice(2000);  // its poison
    auto* part = TemplateManager<SpellTemplate>::getInstance()->getTemplate(1);
    part->isPublic = false;
    part->rePowerTime = 1000;
    hurtTwice(2000);  // two landings
    hurtTwice(600);   // one throw
    run().finish(INSTANCE_WON);
    std::vector<bool> earned;
    run().forEachGameInstanceStarEvaluation([&](GameInstanceStarEvaluation* s) { earned.push_back(s->isFinished()); });
    EXPECT_THAT(earned, ElementsAre(true, false, false, false, true));
    TemplateManager<SpellTemplate>::getInstance()->removeTemplate(1);
}

TEST_F(Instances, GiveAStarForTheLeftOfTwoAlike) {
    stage.starEvaluations = {
        {1, "", "MonsterBloodInstanceStarEvaluationLogic", {{"monsterTmplId", 1}, {"remainingBlood", 0.5}}}};
    ASSERT_TRUE(start());
    const auto lensAt = [&](float x) {
        MonsterSequence row;
        row.monsterTmplId = 1;
        return section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {x, 80}, 0);
    };
    const GameInstanceStarEvaluation& star = *run().getGameInstanceStarEvaluationList().front();
    BattleAttack early(run().getAvatar(), run().getAvatar());
    emit(*run().getAvatar(), ev::AttackDamageCommited, early);
    EXPECT_FALSE(star.isImpossibleFinish());  // nothing to guard has come yet
    GameMonster *left = lensAt(700), *right = lensAt(900);
    const auto wound = [&](GameMonster* lens) {
        lens->setHp(0.4f * lens->getMaxHp(), false);
        BattleAttack bite(right, lens);
        emit(*lens, ev::AttackDamageCommited, bite);
    };
    wound(right);
    EXPECT_FALSE(star.isImpossibleFinish());
    wound(left);
    EXPECT_TRUE(star.isImpossibleFinish());
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
}

TEST_F(Instances, TakeARiddlesClockBackWhenItIsSolved) {
    const auto at = [](int beat, int id, const char* logic, const char* reason) {
        SectionEvent event =
            sectionEvent(logic, {{"startCount", beat}, {"count", 99}, {"sectionTime", 4}, {"failDesc", reason}});
        event.eventId = id;
        return event;
    };
    instance.fails = {{1, "", "TimeOverInstanceFailLogic", 1, {}}};
    sections[0].enterEvents = {sectionEvent("EnableSectionLogic", {{"sectionId", 1}})};
    sections[0].heartbeatEvents = {at(1, 1, "BossBattleStart", "The first knot held."), at(3, 2, "StopClockLogic", ""),
                                   at(9, 3, "BossBattleStart", "The second knot held.")};
    ASSERT_TRUE(start());
    wait(8000);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    wait(8000);
    EXPECT_EQ(run().getState(), INSTANCE_LOST);
    std::vector<std::string> reasons;
    run().forEachGameInstanceFail([&](GameInstanceFail* fail) {
        if (fail->isFinished()) reasons.push_back(fail->failDesc);
    });
    EXPECT_THAT(reasons, ElementsAre("The second knot held."));
}

TEST_F(Instances, CountLimitKills) {
    hear({"onLimitKillActivate", "onLimitKilled", "onLimitKillFinished"});
    ASSERT_TRUE(start());
    LimitKill kill;
    kill.monsterId = 1;
    kill.count = 2;
    run().setLimitKillData({kill});
    for (int i = 0; i < 3; ++i) {
        MonsterSequence row;
        row.monsterTmplId = 1;
        ASSERT_TRUE(section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {900, 80}, 0));
        killOne();
    }
    EXPECT_THAT(heard, ElementsAre("onLimitKillActivate", "onLimitKilled", "onLimitKilled", "onLimitKillFinished"));
}

TEST_F(Instances, HoldWeakAccountsDown) {
    FightSuppressTemplate rule;
    rule.base = 0.9f;
    rule.fightBaseOffset = 1000;
    rule.minCorrectRatio = 0.1f;
    rule.maxCorrectRatio = 1;
    TemplateManager<FightSuppressTemplate>::getInstance()->addTemplate(1,
                                                                       std::make_unique<FightSuppressTemplate>(rule));
    ASSERT_TRUE(start());
    run().setSuppressCorrectInfo(1, 5000, 2500);
    EXPECT_FLOAT_EQ(run().getSuppressFactor(), 0.81f);
    run().setSuppressCorrectInfo(1, 500000, 0);
    EXPECT_FLOAT_EQ(run().getSuppressFactor(), 0.1f);
}

TEST_F(Instances, LetMoversOnlyWhereTheyFitWholly) {
    MapTemplate map;
    map.tmplId = 900;
    map.width = map.height = 1000;
    map.groundUpY = 1000;
    map.area = {{1, 1, 0, 0, 100, 100, 0}, {2, 2, 500, 500, 0, 0, 50}};  // a square and a circle to walk on
    TemplateManager<MapTemplate>::getInstance()->addTemplate(900, std::make_unique<MapTemplate>(map));
    scene.mapId = 900;
    ASSERT_TRUE(start());
    const std::pair<Point2D, bool> cases[] = {{{10, 50}, true},   {{90, 50}, true},    {{9, 50}, false},
                                              {{540, 500}, true}, {{541, 500}, false}, {{50, 5}, false}};
    for (const auto& [at, fits] : cases) EXPECT_EQ(place().checkMovable(at, 10), fits) << at.x << ", " << at.y;
}

TEST_F(Instances, BeginWithHerWholeLifeAndLetNobodyHurtTheWinners) {
    ASSERT_TRUE(start());
    GameAvatar& hero = *headless.avatar();
    hero.setHp(1, false);
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(hero.getHp(), hero.getMaxHp());
    EXPECT_FALSE(hero.getFlag("invincible"));
    GameStage& fought = *stageOf(run());
    fought.addBoxDropItems({{1, 1}});
    run().finish(INSTANCE_WON);
    EXPECT_EQ(starsOfWin(run()), 3);  // it asks for nothing else
    wait(100);
    EXPECT_TRUE(hero.getFlag("invincible"));
    headless.finish();
    EXPECT_FALSE(hero.getFlag("invincible"));
    EXPECT_TRUE(fought.getBoxDropItems().empty());  // nobody gets them twice
}

// The hero runs over what stands in his way, on a track that ends before the finish.
TEST_F(Instances, LayARacesTrackAheadOfHim) {
    instance.logicType = "RacingInstanceLogic";
    instance.params = {{"distance", 3000.0}, {"racingSpeed", 300.0}};
    sections[0].right = 800;
    for (const uint16_t number : {2, 3, 4, 5}) {
        sections.push_back(sections[0]);
        sections.back().sectionId = number;
    }
    scene.initSectionCount = 2;
    hear({"RacingMonsterDie"});
    ASSERT_TRUE(start());
    GameAvatar& hero = *headless.avatar();
    MonsterSequence row;
    row.monsterTmplId = 1;
    for (const float z : {80, 300})
        section(place().getGameSectionList().front()->getSectionId())
            .spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {1500, z}, 0);
    wait(40);
    float end = 0;
    for (float x = 0; x < 2900; x += 50) {
        moveTo(hero, {x, 0, 80});
        float left = 3000, right = 0;
        for (const auto& stretch : place().getGameSectionList()) {
            left = std::min(left, stretch->getLeft());
            right = std::max(right, stretch->getRight());
        }
        EXPECT_LE(left, x);
        end = std::max(end, right);
    }
    EXPECT_EQ(end, 2400);
    EXPECT_EQ(heard.size(), 1u);
}

// A thumb near the middle of the stick aims finely.
TEST_F(Instances, AimAFixedGunAsFarAsTheThumbIsPushed) {
    auto& gun = record<GunInstanceConfigTemplate>();
    gun.innerRadiusPercent = 0.5f;
    gun.innerRingCameraMoveSpeedX = 2;
    gun.outerRingCameraMoveSpeedX = 7;
    gun.partnerPos = {{300, 30}};
    auto& shelter = record<EffectTemplate>();
    shelter.duration = -1;
    shelter.logicType = "InvincibleEffectLogic";
    instance.logicType = "MachineGunInstanceLogic";
    instance.params = {{"gunInstanceConfigTmplId", int(id)}, {"invincibleEffectTmplId", int(id)}};
    ASSERT_TRUE(start());
    EXPECT_TRUE(headless.avatar()->getFlag("invincible"));
    EXPECT_EQ(headless.avatar()->getPartnerNearPos().x, 300);
    struct Sight : BattleView {
        float thumb = 0, moved = 0;
        CameraView camera() override { return {.aimVelocity = {1, 0}, .joystickRadius = 100, .joystickNow = thumb}; }
        CameraMove moveCamera(Point2D by) override {
            moved = by.x;
            return {};
        }
    } sight;
    for (const auto& [thumb, moved] : {std::pair{49.f, 2.f}, {51.f, 7.f}}) {
        sight.thumb = thumb;
        run().onMoveCamera(1 / 60.f);
        EXPECT_FLOAT_EQ(sight.moved, moved);
    }
}

}  // namespace
