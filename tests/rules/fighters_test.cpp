// Monsters and partners that stages treat in their own way, and those who send others.
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Utils/listening.h"
#include "duel.h"
#include "rules/fighting/monster_life.h"
#include "rules/fighting/partner_life.h"
#include "rules/modes/battle_course.h"
#include "world/events.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct Fighters : Duel {};

TEST_F(Fighters, GetUpAsOftenAsTheStageAllows) {
    const auto partner = partnerWith();
    partner->reviveLimit = 2;
    std::vector<bool> isOut;
    // Asked inside the event, at the moment of the fall, because the partner is made to stand
    // right after it. With a limit of 2 the first two falls are not final and the third is.
    listen(listeners, ev::PartnerEnterState, [&](GamePartner& one) {
        if (one.getPartnerState() == PARTNERSTATE_DEATH) isOut.push_back(isOutForGood(one));
    });
    for (int i = 0; i < 3; ++i) {
        partner->subvert();
        partner->stand();
    }
    EXPECT_THAT(isOut, ElementsAre(false, false, true));
}

// The partner arrives with 1 life and a passive spell that it has not cast. Making it ready must
// fill its life and cast that spell at itself, which is why the target is compared with its own
// id.
TEST_F(Fighters, ComeInHealthWithTheirPassiveSkills) {
    const auto partner = partnerWith();
    partner->setHp(1, false);
    SpellTemplate record;
    record.type = SPELL_PASSIVE;
    learn(*partner, "GeneralScoffLogic", {}, record);
    std::vector<Id> casters;
    listen(listeners, ev::CastingSpell, [&](Casting& casting) { casters.push_back(casting.targetId); });
    readyPartner(*partner, hero());
    EXPECT_EQ(partner->getHp(), partner->getMaxHp());
    EXPECT_THAT(casters, ElementsAre(partner->getId()));
}

TEST_F(Fighters, TakeNoHarmOnceTheyHaveWon) {
    // The configuration is shared by the whole program, so the old value is kept here and put back
    // at the end. The checks between are EXPECTs, which do not leave the test early.
    auto* config = ServerConfigTemplate::getInstance();
    const int before = std::exchange(config->winInvinciblEffectId, int(effectWith("InvincibleEffectLogic")));
    const auto partner = partnerWith();
    run().addGamePartner(partner);
    GameMonster& monster = enemy(600);
    // The same blow is struck before and after the victory. The first round proves that it does
    // harm, without which the unchanged life in the second would show nothing.
    for (const bool isWon : {false, true}) {
        if (isWon) run().finish(INSTANCE_WON);
        wait(40);
        for (GeneralGameObject* fighter :
             {static_cast<GeneralGameObject*>(&hero()), static_cast<GeneralGameObject*>(partner.get())}) {
            const float life = fighter->getHp();
            hit(monster, *fighter, 1);
            EXPECT_EQ(fighter->getHp() == life, isWon);
        }
    }
    config->winInvinciblEffectId = before;
}

TEST_F(Fighters, LeaveTheBaseWhereItStands) {
    run().setPauseLevel(0);
    auto* base = spawn({900, 300}, 1, "BaseDefenseMonsterLogic");
    wait(40);
    give(*base, "RepelEffectLogic", {{"speed", 400.0}, {"distance", 200.0}, {"throwId", hero().getId()}});
    // At a speed of 400 an ordinary monster would be about 120 further by now, so an unchanged 900
    // means that the push had no hold.
    wait(300);
    EXPECT_FLOAT_EQ(base->getGamePosition().x, 900);
}

TEST_F(Fighters, ShelterABossWhileItsHelpersLive) {
    GameMonster& boss = enemy(900);
    record<PosTemplate>(made).positionList = {{700, 300}, {800, 300}};
    SpawnsWave wave;
    wave.amount = 2;
    wave.positionListId = made;
    wave.monsterSequence = {{.monsterTmplId = 1, .amount = 2}};
    record<SummonMonsterTemplate>(made).spawnWaves = {wave};
    const int shelter = effectWith("DamageImmuneEffectLogic");
    // The shelter is on the boss before the summoning effect, which gets its number as the effect
    // to cancel when the helpers are gone.
    apply(newEffect(shelter, &boss), boss);
    give(boss, "SunmonEssenceMonsterEffectLogic",
         {{"sunmonMonsterTmplId", int(made)}, {"cancelEffectTmplId", shelter}});
    // Phase 1 calls nobody. Phase 0 calls both helpers, which makes three alive with the boss.
    emit(boss, ev::BossChangPhase, 1);
    EXPECT_EQ(alive(), 1);
    emit(boss, ev::BossChangPhase, 0);
    wait(40);
    EXPECT_EQ(alive(), 3);
    // One helper dies in each round. The shelter must outlast the first death and end with the
    // second.
    for (const size_t shelters : {1, 0}) {
        for (const auto& one : place().getGameMonsterList())
            if (one != &boss && one->isLive()) {
                one->setMonsterState(MONSTERSTATE_DEATH);
                break;
            }
        EXPECT_EQ(effectsOn(boss, shelter).size(), shelters);
    }
}

TEST_F(Fighters, MissWhoHasLeftTheirReach) {
    GameMonster& monster = enemy(600);
    const auto partner = partnerWith();
    partner->setGamePosition({500, 0, 300});
    partner->setOrientation(1);
    monster.setOrientation(-1);
    SpellTemplate record;
    record.castRangeXMax = 200;
    record.castRangeY = 40;
    // Spell and target are set by hand so that commitAttack can strike without a cast before it.
    // The monster strikes with castingSpell, the partner with lastSpell.
    monster.castingSpell = learn(monster, "GeneralAttackLogic", {}, record).get();
    monster.currentTargetId = partner->getId();
    partner->lastSpell = learn(*partner, "GeneralAttackLogic", {}, record).get();
    partner->currentTargetId = monster.getId();
    int hits = 0;
    listeners.add("DefendBegin", [&](base::Event&) { ++hits; });
    // At 600 they are 100 apart, within the reach of 200, and both blows land. At 900 they are 400
    // apart, and since hits is not reset, a total that stays at 2 means that both missed.
    for (const float x : {600, 900}) {
        monster.setGamePosition({x, 0, 300});
        commitAttack(monster);
        commitAttack(*partner);
        EXPECT_EQ(hits, 2);
    }
}

TEST_F(Fighters, LeaveTheirTargetWhenTheyStepOut) {
    GameMonster& monster = enemy(600);
    const auto partner = partnerWith();
    partner->attack(monster.getId());
    // Without an active partner at this point, the checks after stepping out would pass for
    // nothing.
    ASSERT_TRUE(partner->isActive());
    stepOut(*partner);
    EXPECT_FALSE(partner->isActive());
    EXPECT_FALSE(partner->getCurrentTarget());
    stepIn(*partner);
    EXPECT_TRUE(partner->isActive());
}

TEST_F(Fighters, ArePushedByWhatIsHeavyEnough) {
    GameMonster& monster = enemy(600);
    BattleAttack blow(&hero(), &monster);
    blow.setMomentum(400);
    hero().setOrientation(1);
    monster.mass = 2;
    EXPECT_FLOAT_EQ(knockBackOf(blow, monster), 10);
    // The monster is still alive, and a blow that has not killed throws nobody.
    EXPECT_EQ(deathThrowOf(blow), 0);
    hero().setOrientation(-1);  // it ran into the shot, with more behind it
    EXPECT_EQ(knockBackOf(blow, monster), 0);

    hero().setOrientation(1);
    std::vector<float> throws;
    // The throw can be measured here because the blow has just killed. Its momentum is cut to 1,
    // so the 500 is owed to the critical hit and not to the push; the same blow without it gives
    // 0.
    listeners.on<BattleAttack>("AttackKill", [&](BattleAttack* last) {
        last->setMomentum(1);
        for (const bool isCritical : {false, true}) {
            last->setCritical(isCritical);
            throws.push_back(deathThrowOf(*last));
        }
    });
    hit(hero(), monster, 1000);
    EXPECT_THAT(throws, ElementsAre(0, 500));
}

TEST_F(Fighters, AreThrownNoFurtherThanTheGround) {
    run().setPauseLevel(0);
    // A monster is made just to learn how wide its box is. The ground ends at 3000, and a flying
    // body has to stop half its width before that.
    const float up = place().getGroudUp(), end = 3000 - enemy(100).getBoxSize().x / 2;
    struct Throw {
        const char* rule;
        Variables variables;
        GamePosition from;
        float x, z;
    };
    // Half a second at 400 is a way of 200: from 900 to 1100, but from 2900 it is cut off at 3000.
    const Variables retreat{{"retreatTime", 0.5}, {"retreatSpeed", 400.0}, {"orient", 1}};
    // Builds a push of 200 in the direction x, z that starts from the monster's own place.
    const auto push = [](const GamePosition& from, double x, double z) {
        return Variables{{"speed", 500.0}, {"distance", 200.0},        {"moveX", x},
                         {"moveZ", z},     {"startX", double(from.x)}, {"startZ", double(from.z)}};
    };
    // back lies 50 in front of the upper border, so a push of 200 towards it has to end at the
    // border.
    const GamePosition middle{900, 0, 100}, edge{2900, 0, 100}, back{900, 0, up - 50};
    for (const Throw& one : {
             Throw{"RetreatControlLogic", retreat, middle, 1100, 100},
             Throw{"RetreatControlLogic", retreat, edge, 3000, 100},
             Throw{"SlightFloatControlLogic",
                   {{"upSpeed", 500.0}, {"upTime", 0.2}, {"downSpeed", 500.0}},
                   middle,
                   900,
                   100},
             Throw{"RepelControlLogic", push(middle, 1, 0), middle, 1100, 100},
             Throw{"RepelControlLogic", push(back, 0, 1), back, 900, up},
         }) {
        GameMonster& monster = enemy(one.from.x, one.from.z);
        forceMove(monster, one.rule, one.variables);
        // Longer than the longest of these moves, which takes half a second, so control must have
        // been given back by now.
        wait(1000);
        EXPECT_FALSE(monster.isBeExternalControl()) << one.rule;
        EXPECT_NEAR(monster.getGamePosition().x, one.x, 15) << one.rule;
        EXPECT_NEAR(monster.getGamePosition().z, one.z, 15) << one.rule;
        monster.setMonsterState(MONSTERSTATE_DEATH);
    }
    GameMonster& flying = enemy(2800);
    // From 2800 a flight of 600 would end at 3400, far outside the ground.
    give(flying, "BeAttackedFlyEffectLogic", {{"flyX", 600}, {"flyY", 150}, {"flySpeed", 500}}, {}, &hero());
    wait(2500);
    EXPECT_NEAR(flying.getGamePosition().x, end, 15);
}

// A body is as high as its box; the ground behind it rises for the eye.
TEST_F(Fighters, AreHitWhereTheEyeSeesThem) {
    GameMonster& monster = enemy(900, 300);
    // The 0.5 turns depth into height for the eye: an aim 300 further back counts as 150 higher
    // up. The radius widens the aim.
    const auto isHit = [&](const GamePosition& aim, float radius) {
        return GetEnemiesBySkewDirection{&hero(), aim, radius, 0.5f}(&monster);
    };
    EXPECT_TRUE(isHit({900, 0, 300}, 1));
    EXPECT_TRUE(isHit({900, 159, 300}, 1));
    // The box is about 160 high, so an aim at 170 with a radius of 9 just misses it. The depth of
    // 640 below comes to the same 170.
    EXPECT_FALSE(isHit({900, 170, 300}, 9));
    EXPECT_TRUE(isHit({900, 0, 600}, 1));  // 150 above its feet
    EXPECT_FALSE(isHit({900, 0, 640}, 9));
    EXPECT_FALSE(isHit({900, 0, 280}, 9));
    // The side of the box is about 10 away from this aim, so a radius of 11 touches it and 9 does
    // not.
    EXPECT_TRUE(isHit({950, 80, 300}, 11));
    EXPECT_FALSE(isHit({950, 80, 300}, 9));
}

TEST_F(Fighters, DodgeWithTheirTreasureWhenTheyAreHit) {
    MonsterTemplate& thief = anotherKind(77);
    thief.monsterLogicType = "FleeActivityMonster";
    thief.params = {{"fleeTimes", 3}, {"prepRunAwayTime", 5000}, {"runAwayTime", 500}};
    run().screenRect = {0, 0, 1920, 1080};
    // A fresh thief is used each time, since the first has already dodged. The stunned one gets
    // the same hit but has to stay stunned.
    for (const bool isStunned : {false, true}) {
        auto* monster = spawn({900, 300}, 77);
        wait(40);
        if (isStunned) give(*monster, "StunEffectLogic");
        hit(hero(), *monster, 1);
        EXPECT_EQ(monster->getMonsterState(), isStunned ? MONSTERSTATE_STUN : MONSTERSTATE_SLUGGISH);
    }
}

// One sends three and then one, of whom the field holds two at a time.
struct Summoner : MadeStage {
    // Kept by reference so that a test can change the waves before it calls summon.
    SummonMonsterTemplate& summons = record<SummonMonsterTemplate>();
    Ref<GameMonster> sender;

    Summoner() {
        anotherKind(77).speed = 0;
        // Two of the places lie far outside the ground in depth, to show that those who are sent
        // are brought back onto it.
        record<PosTemplate>().positionList = {{100, 9000}, {200, -9000}, {300, 0}};
        SpawnsWave wave;
        wave.waittingTime = 5;
        wave.loopTimes = 1;
        wave.positionListId = id;
        wave.referenceType = 2;  // from where it stands
        wave.monsterSequence = {{.monsterTmplId = 1, .amount = 1}};
        summons.amountLimit = 2;
        // The list takes copies of wave, which is why the two amounts are set afterwards on the
        // copies.
        summons.spawnWaves = {wave, wave};
        summons.spawnWaves[0].amount = 3;
        summons.spawnWaves[1].amount = 1;
        auto& beat = record<EffectTemplate>();
        beat.duration = GameEffect::endless;
        beat.interval = 1000;
        beat.logicType = "SunmonMonsterEffectLogic";

        addMilestone("DefenceSuccessByNoMissInstanceMileStoneLogic");
        instance.ends[1].barracksMonsterId = 77;
        // Well above the two that the summoner may have out, so the section's own limit does not
        // hold anyone back.
        sections[0].maxMonster = 9;
        sections[0].enterEvents = {sectionEvent("EnableSectionLogic", {{"sectionId", 1}})};
        sections[0].heartbeatEvents = {spawnEvent(10, 1, 77)};
    }

    // Starts the stage, waits until it has sent the summoner and puts the effect on it. Given
    // parameters are set before the effect is applied. A failed ASSERT leaves this method but not
    // the test that called it.
    void summon(Params parameters = {}) {
        ASSERT_TRUE(start());
        wait(1100);
        sender = place().getGameMonsterList().front();
        const auto effect = newEffect(id, sender);
        parameters["sunmonMonsterTmplId"] = int(id);
        parameters["showDefence"] = true;
        for (const auto& [name, value] : parameters) effect->setVariable(name, value);
        ASSERT_TRUE(apply(effect, *sender));
    }
    std::vector<Ref<GameMonster>> sent() {
        // A copy of the list, so taking out the summoner and the dead does not touch the place
        // itself.
        auto all = place().getGameMonsterList();
        std::erase_if(all, [&](const auto& one) { return one == sender || !one->isLive(); });
        return all;
    }
    size_t sentAfter(int ms) {
        wait(ms);
        return sent().size();
    }
    void killSent(size_t count) {
        // The living are looked up again for every kill, so the front is always the next one
        // alive. No more may be asked for than are out.
        for (size_t i = 0; i < count; ++i) sent().front()->setMonsterState(MONSTERSTATE_DEATH);
    }
};

TEST_F(Summoner, SendsItsWavesAsAnnouncedAndIsBeatenWithTheLast) {
    summon();
    // The wave is announced 5 seconds ahead, so nobody is there yet; 3 seconds later two have
    // come, and the limit holds back the third.
    EXPECT_EQ(sentAfter(5000), 0);
    EXPECT_EQ(sentAfter(3000), 2);
    EXPECT_EQ(sentAfter(5000), 2);
    for (const auto& monster : sent()) {
        EXPECT_GE(monster->getGamePosition().z, place().getGroudDown());
        EXPECT_LE(monster->getGamePosition().z, place().getGroudUp());
    }
    killSent(1);
    EXPECT_EQ(sentAfter(3000), 2);  // the first wave's third
    killSent(2);
    // The second wave comes once the first is used up and its last two are dead. The stage still
    // runs, since it is won with the death of the last one sent.
    EXPECT_EQ(sentAfter(8000), 1);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    killSent(1);
    EXPECT_EQ(sentAfter(8000), 0);
    EXPECT_EQ(run().getState(), INSTANCE_WON);
}

TEST_F(Summoner, WaitsForTheLastOfABatchIfItShould) {
    // In this mode a gap is not filled at once. The third stays away while one of the first two
    // lives, and comes after both have died.
    summons.spawnWaves[0].spawnEndmode = 0;
    summon();
    EXPECT_EQ(sentAfter(8000), 2);
    killSent(1);
    EXPECT_EQ(sentAfter(5000), 1);
    killSent(1);
    EXPECT_EQ(sentAfter(2000), 1);
}

TEST_F(Summoner, SendsSomeForATimeAndNobodyAfterTheEnd) {
    summon({{"delayDeathTime", 2500}});
    EXPECT_EQ(sentAfter(8000), 2);
    // Both have outlived their 2.5 seconds. The first wave still owes its third, so the end of the
    // fight is what keeps the field empty below.
    EXPECT_EQ(sentAfter(2000), 0);
    run().finish(INSTANCE_LOST);
    EXPECT_EQ(sentAfter(8000), 0);
}

TEST_F(Summoner, SendsStrongerOnesWithEachWaveOfAMatch) {
    record<CommonDictTemplate>().setValue(1, 1);
    auto& match = record<SurvivalChallengeTemplate>();
    match.initWaveDictId = match.monsterWaveLevelDictId = match.monsterWaveDataLevelDictId = id;
    match.additionRatio = 2;
    summons.survivalTmplId = id;
    // One monster per wave, so each round of the loop below meets the next wave. The first has the
    // armor of 40 as it is, the second has it times additionRatio, 80.
    summons.spawnWaves[0].amount = 1;
    MonsterDictContent& level = getTemplate<MonsterDict>(1)->dicts[0];
    const int armor = std::exchange(level.armor, 40);
    summon();
    for (const float expected : {40, 80}) {
        ASSERT_EQ(sentAfter(8000), 1);
        EXPECT_FLOAT_EQ(sent()[0]->getNumber("armor"), expected);
        killSent(1);
    }
    level.armor = armor;
}

TEST_F(Summoner, SendsEachKindInItsTurn) {
    anotherKind(78);
    // Without a limit all five of the first wave can be out together. The sequence of two and one
    // starts over when it is through, which gives 1, 1, 78 and then 1, 1.
    summons.amountLimit = -1;
    summons.spawnWaves[0].monsterSequence = {{.monsterTmplId = 1, .amount = 2}, {.monsterTmplId = 78, .amount = 1}};
    summons.spawnWaves[0].amount = 5;
    getTemplate<PosTemplate>(id)->positionList.resize(5);
    std::vector<unsigned> kinds;
    summon();
    // Added after the summoner has come, so that its own arrival is not in the list, and before
    // the 5 seconds of announcement are over.
    listen(listeners, ev::spawnMonster, [&](GameMonster& one) { kinds.push_back(one.getTmplId()); });
    wait(8000);
    EXPECT_THAT(kinds, ElementsAre(1, 1, 78, 1, 1));
}

TEST_F(Summoner, SendsWalkersToTheEndOfTheirRoad) {
    instance.ends[1].monsterEndX = 1500;
    instance.ends[1].monsterEndWidth = 100;
    for (SpawnsWave& wave : summons.spawnWaves) wave.monsterLogic = "WalkMonsterLogic";
    hear({"MonsterEscape"});
    summon();
    // Two are on their way and none has reached the end of the road yet; 12 seconds later at least
    // these two must have escaped.
    EXPECT_EQ(sentAfter(8000), 2);
    EXPECT_EQ(heard.size(), 0u);
    wait(12'000);
    EXPECT_GE(heard.size(), 2u);
}

}  // namespace
