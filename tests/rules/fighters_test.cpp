// Monsters and partners that stages treat in their own way, and those who send others.
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Utils/listening.h"
#include "duel.h"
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
    listen(listeners, ev::PartnerEnterState, [&](GamePartner& one) {
        if (one.getPartnerState() == PARTNERSTATE_DEATH) isOut.push_back(isOutForGood(one));
    });
    for (int i = 0; i < 3; ++i) {
        partner->subvert();
        partner->stand();
    }
    EXPECT_THAT(isOut, ElementsAre(false, false, true));
}

TEST_F(Fighters, BringTheirPassiveSkillsAlong) {
    const auto partner = partnerWith();
    SpellTemplate record;
    record.type = SPELL_PASSIVE;
    learn(*partner, "GeneralScoffLogic", {}, record);
    std::vector<Id> casters;
    listen(listeners, ev::CastingSpell, [&](Casting& casting) { casters.push_back(casting.targetId); });
    readyPartner(*partner, hero());
    EXPECT_THAT(casters, ElementsAre(partner->getId()));
}

TEST_F(Fighters, LeaveTheBaseWhereItStands) {
    run().setPauseLevel(0);
    MonsterSequence row;
    row.monsterTmplId = row.amount = 1;
    auto* base = section().spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {900, 300}, 0,
                                        "BaseDefenseMonsterLogic");
    wait(40);
    give(*base, "RepelEffectLogic", {{"speed", 400.0}, {"distance", 200.0}, {"throwId", hero().getId()}});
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
    apply(newEffect(shelter, &boss), boss);
    give(boss, "SunmonEssenceMonsterEffectLogic",
         {{"sunmonMonsterTmplId", int(made)}, {"cancelEffectTmplId", shelter}});
    emit(boss, ev::BossChangPhase, 1);
    EXPECT_EQ(alive(), 1);
    emit(boss, ev::BossChangPhase, 0);
    wait(40);
    EXPECT_EQ(alive(), 3);
    for (const size_t shelters : {1, 0}) {
        for (const auto& one : place().getGameMonsterList())
            if (one != &boss && one->isLive()) {
                one->setMonsterState(MONSTERSTATE_DEATH);
                break;
            }
        EXPECT_EQ(effectsOn(boss, shelter).size(), shelters);
    }
}

// One sends three and then one, of whom the field holds two at a time.
struct Summoner : MadeStage {
    Summoner() {
        MonsterTemplate& sender = record<MonsterTemplate>(77);
        sender = *getTemplate<MonsterTemplate>(1);
        sender.tmplId = 77;
        sender.speed = 0;
        record<PosTemplate>().positionList = {{100, 9000}, {200, -9000}, {300, 0}};
        SpawnsWave wave;
        wave.waittingTime = 5;
        wave.loopTimes = 1;
        wave.positionListId = id;
        wave.referenceType = 2;  // from where it stands
        wave.monsterSequence = {{.monsterTmplId = 1, .amount = 1}};
        auto& summons = record<SummonMonsterTemplate>();
        summons.amountLimit = 2;
        summons.spawnWaves = {wave, wave};
        summons.spawnWaves[0].amount = 3;
        summons.spawnWaves[1].amount = 1;
        auto& beat = record<EffectTemplate>();
        beat.duration = GameEffect::endless;
        beat.interval = 1000;
        beat.logicType = "SunmonMonsterEffectLogic";

        addMilestone("DefenceSuccessByNoMissInstanceMileStoneLogic");
        instance.ends[1].barracksMonsterId = 77;
        sections[0].maxMonster = 9;
        sections[0].enterEvents = {sectionEvent("EnableSectionLogic", {{"sectionId", 1}})};
        sections[0].heartbeatEvents = {spawnEvent(10, 1, 77)};
    }
};

TEST_F(Summoner, SendsItsWavesAsAnnouncedAndIsBeatenWithTheLast) {
    ASSERT_TRUE(start());
    wait(1100);
    const auto sender = place().getGameMonsterList().front();
    const auto effect = newEffect(id, sender);
    effect->setVariable("sunmonMonsterTmplId", int(id));
    effect->setVariable("showDefence", true);
    ASSERT_TRUE(apply(effect, *sender));
    const auto sent = [&] {
        std::vector<Ref<GameMonster>> all = place().getGameMonsterList();
        std::erase_if(all, [&](const auto& one) { return one == sender || !one->isLive(); });
        return all;
    };
    const auto sentAfter = [&](int ms) {
        wait(ms);
        return sent().size();
    };
    EXPECT_EQ(sentAfter(5000), 0);
    EXPECT_EQ(sentAfter(3000), 2);
    EXPECT_EQ(sentAfter(5000), 2);
    for (const auto& monster : sent()) {
        EXPECT_GE(monster->getGamePosition().z, place().getGroudDown());
        EXPECT_LE(monster->getGamePosition().z, place().getGroudUp());
    }
    sent().front()->setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_EQ(sentAfter(3000), 2);  // the first wave's third
    for (const auto& monster : sent()) monster->setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_EQ(sentAfter(8000), 1);
    EXPECT_EQ(run().getState(), INSTANCE_RUNNING);
    sent().front()->setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_EQ(sentAfter(8000), 0);
    EXPECT_EQ(run().getState(), INSTANCE_WON);
}

}  // namespace
