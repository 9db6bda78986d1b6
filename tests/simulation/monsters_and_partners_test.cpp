/*
 * Puts monsters, bosses and partners into small fights and checks what they decide, whom they
 * hate, what they cast and how they grow. Fighters prepares one monster template and registers
 * logics that do next to nothing, so that the test itself sets the pace; Partners adds a partner
 * who is already standing in the fight. A test fills the template records, creates its fighters,
 * moves the clock with pass() and then calls update() or a state method by hand. Records and the
 * server config are shared by all who are created from them, so a change reaches fighters that
 * exist already.
 */
#include "Arena.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "core/GameMessage.h"
#include "proto/avatar_messages.h"
#include "proto/partner_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/monster/GameBoss.h"
#include "world/monster/MonsterLogic.h"
#include "world/partner/CreateTemporaryPartnerFactor.h"
#include "world/partner/GamePartner.h"
#include "world/partner/GamePartnerBridge.h"
#include "world/partner/PartnerLogic.h"

using namespace qd;
using testing::ElementsAre;

namespace {

// Counted by both stubborn logics and set back to 0 by each new fixture.
int decisions;

// Stands and counts, but never chooses another state, so a change of state in a test comes from
// the test or from the monster's own code.
struct StubbornMonster : MonsterLogic {
    void onInit(GameMonster* monster) const override { monster->stand(); }
    void onExecuteStand(GameMonster*) const override { ++decisions; }
    // Left empty so that nothing is decided on entering; a test can put its own roamPosition
    // there.
    void onEnterRoam(GameMonster*) const override {}
    bool checkGameObject(const GameMonster*, const GameMonster*, int) const override { return true; }
};

// Only the attackers have a place round their target.
struct PatientMonster : MonsterLogic {
    bool checkGameObject(const GameMonster*, const GameMonster*, int) const override { return true; }
};

// Changes nothing on its own while it stands, and counts its turns instead. searchTarget() is not
// overridden, so the last test can run the usual one through this type.
struct StubbornPartner : PartnerLogic {
    void onEnterStand(GamePartner*) const override {}
    void onExecuteStand(GamePartner*) const override { ++decisions; }
};

struct NoSpell : SpellLogic {
    static inline int casts = 0;
    // The growing count is turned into a bool, so each cast is reported as a success. The count
    // outlives a test; who reads it must set it to 0 first.
    bool castTo(GeneralGameObject*, GameSpell*) const override { return ++casts; }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

struct Fighters : Arena {
    // Taken before any test or derived fixture writes to the config, and put back by the
    // destructor, so no setting leaks into the next test.
    const ServerConfigTemplate configBefore = *ServerConfigTemplate::getInstance();
    // The template of every monster made here. Tests also change it after a monster exists, and
    // the monster follows the new values.
    MonsterTemplate& kind = record<MonsterTemplate>(1);

    Fighters() {
        decisions = 0;
        // Templates name their logic by a string, so the names must be registered before a
        // monster, partner or spell that uses them is created.
        Strategies<MonsterLogic>::getInstance().add<StubbornMonster>("StubbornMonster");
        Strategies<MonsterLogic>::getInstance().add<PatientMonster>("PatientMonster");
        Strategies<PartnerLogic>::getInstance().add<StubbornPartner>("StubbornPartner");
        Strategies<SpellLogic>::getInstance().add<NoSpell>("NoSpell");
        auto& levels = record<MonsterDict>(1);
        levels.dicts.resize(1);
        // With a ratio of 1 each monster has 100 health, so the health numbers in the tests can be
        // read as percentages.
        levels.dicts[0].hpMax = 100;
        kind.levelDictId = 1;
        kind.type = MONSTER_COMMON;
        kind.monsterLogicType = "StubbornMonster";
        kind.hpMaxRatio = 1;
        kind.actionInterval = 1000;
        kind.aiLogicType = 2;
    }
    ~Fighters() override { *ServerConfigTemplate::getInstance() = configBefore; }

    // The order counts: the monster is registered so that others find it by its id, gets its list
    // of hatreds, and only then is loaded and starts to think. All stand on the x axis, so the
    // difference in x is the distance.
    Ref<GameMonster> monster(float x = 0) {
        auto made = registered(world->createGameMonster(nullptr, world->newId(ObjectKind::Monster), {1}));
        made->setHatredManager(HatredManager::create());
        made->onLoaded();
        made->initAI();
        made->setGamePosition({x, 0, 0});
        return made;
    }
    // A spell that is there, and does nothing.
    SpellTemplate& spellRecord(unsigned id, float range = 900) {
        // The record is returned by reference, so a test can alter one property, such as the type
        // or the nearest reach, before the spell is learned.
        auto& spell = record<SpellTemplate>(id);
        spell.logicType = "NoSpell";
        spell.type = SPELL_ACTIVE;
        spell.castRangeXMax = spell.castRangeY = range;
        return spell;
    }
};

TEST_F(Fighters, MonsterDecidesOnceInAnInterval) {
    const auto m = monster();
    // 320 frames of 10 ms are 3200 ms. With an interval of 1000 ms that gives three decisions, and
    // the 200 ms left over absorb an interval that ends a frame late.
    for (int frame = 0; frame < 320; ++frame) {
        pass(10);
        m->update(10);
    }
    EXPECT_EQ(decisions, 3);
}

TEST_F(Fighters, MonsterChangesItsTargetForAGoodReason) {
    // The present target always has a hatred of 100. Normally a rival needs more than 110. A
    // near-sighted monster asks more of a rival further off: at 400 of its range of 1000 a hatred
    // of 111 is enough, at 500 it isn't but 131 is, and beyond the range even 131 doesn't help.
    const struct {
        bool isNearSighted;
        float hateRange, distance;
        int threat;
        bool changes;
    } cases[] = {
        {false, -1, 5000, 110, false}, {false, -1, 5000, 111, true}, {true, 1000, 500, 111, false},
        {true, 1000, 400, 111, true},  {true, 1000, 500, 131, true}, {true, 1000, 1500, 131, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.isNearSighted << " " << c.distance << " " << c.threat);
        kind.noFullScreenHate = c.isNearSighted;
        kind.hateRange = c.hateRange;
        const auto m = monster(), first = monster(), second = monster(c.distance);
        m->addHatred(first, 100);
        // The first enemy must be the target before the rival appears. Without this call there
        // would be nobody to change from, and the threshold wouldn't be tested.
        m->reCalDefaultTarget();
        ASSERT_EQ(m->getDefaultTarget(), first.get());
        m->addHatred(second, c.threat);
        m->reCalDefaultTarget();
        EXPECT_EQ(m->getDefaultTarget(), c.changes ? second.get() : first.get());
    }
}

TEST_F(Fighters, MonsterGoesForWhomItHatesMost) {
    const auto m = monster(), mild = monster(), hated = monster(), hatedLater = monster();
    for (const auto& [enemy, threat] : {std::pair(mild, 50), std::pair(hated, 80), std::pair(hatedLater, 80)})
        m->addHatred(enemy, threat);
    // Two enemies have 80; the one who came first stays on top.
    EXPECT_EQ(m->getTopEnemy(), hated.get());
    m->addHatred(mild, 31);
    // 50 + 31 = 81, just above the 80 of the others.
    EXPECT_EQ(m->getTopEnemy(), mild.get());
    setAttributeFlag(mild->get("invincible"), true);
    // Who is invincible is passed over but keeps its hatred, so the next one in line is chosen.
    EXPECT_EQ(m->getTopEnemy(), hated.get());
    BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(hatedLater, m, 30));
    // Damage turns into hatred point for point: 80 + 30.
    EXPECT_EQ(m->getHatred(hatedLater->getId()), 110);
    kind.isNoJoinHateList = true;
    EXPECT_FALSE(m->addHatred(monster(), 50)) << "nobody hates it";
}

TEST_F(Fighters, MonsterStrikesWithItsLongestReachAndThenRests) {
    spellRecord(1, 300);
    spellRecord(2, 900);
    spellRecord(3).type = SPELL_PASSIVE;
    kind.spellTmpls = {1, 2, 3};
    // Must happen before the monster is made, as its passive spell is cast while it is being
    // created.
    NoSpell::casts = 0;
    const auto m = monster();
    EXPECT_EQ(NoSpell::casts, 1) << "the passive one works from the beginning";
    m->refreshCastRange();
    // Of the two active spells the one that reaches 900 is chosen, not the one that reaches 300.
    EXPECT_EQ(m->nextSpell->getTmplId(), 2u);
    // The pause counts from here: after 990 ms it still holds, and after 1010 ms it is over.
    m->refreshLastCastTime();
    pass(990);
    EXPECT_FALSE(m->checkSpellsCD());
    pass(20);
    EXPECT_TRUE(m->checkSpellsCD());
}

TEST_F(Fighters, MonsterDiesWhereItLands) {
    struct Throw : GeneralGameObjectControlMoveLogic {
    } move;
    hear({"MonsterLandDeath"});
    const auto m = monster();
    setAttributeFlag(m->get("controlImmune"), true);
    EXPECT_FALSE(m->canBeExternalControl());
    setAttributeFlag(m->get("controlImmune"), false);
    EXPECT_TRUE(m->canBeExternalControl());
    m->enterExternalControl(&move);
    // The monster loses its last health while it is still being thrown. When the control has
    // ended, its death on landing has been announced exactly once.
    m->setHp(0, false);
    m->externalControlComplete();
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(Fighters, MonsterStrikesFromItsPlaceAtWhoStandsBeforeIt) {
    spellRecord(1);
    kind.spellTmpls = {1};
    kind.monsterLogicType = "PatientMonster";
    const auto target = monster(100);
    // The target stands at 100 and the monster at 0, so an orientation of 1 looks towards it. An
    // attacker who looks away has to move first, and a roamer doesn't strike even from a good
    // place.
    const struct {
        AttackRole role;
        GameOrientation facing;
        MonsterState next;
    } cases[] = {{ROLE_ATTACKER, 1, MONSTERSTATE_ATTACK},
                 {ROLE_ATTACKER, -1, MONSTERSTATE_FOLLOW},
                 {ROLE_ROAMER, 1, MONSTERSTATE_ROAM}};
    for (const auto& c : cases) {
        const auto m = monster();
        m->setOrientation(c.facing);
        m->addHatred(target, 10);
        m->reCalDefaultTarget();
        m->refreshCastRange();
        // The role is set by hand, without asking the target's list of attackers, so that it is
        // the one thing that differs.
        m->attackSlotStatus = c.role;
        // Starts the interval anew. The 1010 ms below pass its 1000, so the single update() makes
        // exactly one decision.
        m->refreshAiActionInterval();
        m->stand();
        pass(1010);
        m->update(10);
        EXPECT_EQ(m->getMonsterState(), c.next) << "case " << &c - cases;
    }
    const auto m = monster();
    m->refreshCastRange();
    // The event names the monster and the spell. With no target the monster falls back to roaming;
    // as soon as currentTargetId is set, the same event leads to an attack.
    emit(*m, ev::TriggerSpell, {m->getId(), 1});
    EXPECT_EQ(m->getMonsterState(), MONSTERSTATE_ROAM) << "nobody is there for the spell it is told to cast";
    m->currentTargetId = target->getId();
    emit(*m, ev::TriggerSpell, {m->getId(), 1});
    EXPECT_EQ(m->getMonsterState(), MONSTERSTATE_ATTACK);
    m->roam();
    pass(20);
    setAttributeFlag(target->get("invincible"), true);
    m->attack(target->getId());
    // The attack on an invincible target is refused, and the monster stays in the state it had.
    EXPECT_EQ(m->getMonsterState(), MONSTERSTATE_ROAM);
}

TEST_F(Fighters, BadlyWoundedMonsterWalksAtHalfItsSpeed) {
    const auto m = monster();
    // The limit is 30 of 100 health: exactly 30 still walks at full speed, 29 at half.
    for (const auto& [hp, speed] : {std::pair(100, 1.f), std::pair(30, 1.f), std::pair(29, 0.5f)}) {
        m->setHp(hp, false);
        m->updateVelocity({1000, 0, 0}, 0, {});
        EXPECT_FLOAT_EQ(m->getVelocity().x, speed) << hp;
    }
    m->setSpeed(200);
    // 200 * (1 - 0.25) = 150.
    setAttributePart(m->get("speedPercent"), AttributePart::Base, -0.25f);
    EXPECT_FLOAT_EQ(m->getSpeed(), 150) << "slowed";
}

TEST_F(Fighters, EliteGetsOneGiftOfAGroup) {
    // An entry holds the effect, its weight and its group. Effects 1 and 2 share a group, so
    // although three are asked for, two is all there can be: one of the pair, and 3. The choice is
    // random, hence the ten rounds.
    RandomEffectTemplate gifts{
        .effectWeightList = {{1, 10, 1}, {2, 10, 1}, {3, 10, 2}}, .minEffectNum = 3, .maxEffectNum = 3};
    for (int i = 0; i < 10; ++i) {
        const auto m = monster();
        m->loadBuff(&gifts);
        EXPECT_THAT(m->buffTmplIds, testing::UnorderedElementsAre(testing::AnyOf(1, 2), 3));
    }
}

TEST_F(Fighters, OnlySoManyMonstersAttackOneTarget) {
    kind.attackerUpperLimit = 3;
    const auto victim = monster();
    std::vector<Ref<GameMonster>> pack;
    for (int i = 0; i < 4; ++i) pack.push_back(monster());
    for (const auto& m : pack) m->addAttackAiList(victim->getId());
    EXPECT_EQ(pack[2]->attackSlotStatus, ROLE_ATTACKER);
    EXPECT_EQ(pack[3]->attackSlotStatus, ROLE_ROAMER);
    // The list is kept under the name of the monsters' logic. Taking the first out returns the id
    // of the one who moves up, here the fourth, who was waiting as a roamer.
    EXPECT_EQ(victim->getMonsterAttackList()->removeFromList("StubbornMonster", pack[0]->getId(), 3), pack[3]->getId());
    const auto late = monster();
    late->addAttackAiList(victim->getId());
    EXPECT_EQ(late->attackSlotStatus, ROLE_ROAMER) << "the place is taken again";
}

TEST_F(Fighters, NoPlaceRoundATargetIsLost) {
    kind.attackerUpperLimit = 1;
    const auto victim = monster();
    const auto first = monster();
    first->addAttackAiList(victim->getId());
    // Asking again while holding the single place must not use up another or turn the holder into
    // a roamer.
    first->addAttackAiList(victim->getId());
    EXPECT_EQ(first->attackSlotStatus, ROLE_ATTACKER) << "it doesn't queue behind itself";

    const auto second = monster();
    second->addAttackAiList(victim->getId());
    // The first turns to another victim, which frees its place at the old one. The one waiting
    // there gets the role without asking again.
    first->changeAttackAiList(second->getId(), victim->getId());
    EXPECT_EQ(second->attackSlotStatus, ROLE_ATTACKER) << "it moves up when the first turns away";

    // The test still holds the object, but the world no longer finds its id. That is enough for
    // its place to be given away when the third asks.
    world->removeGameObject(second->getId());
    const auto third = monster();
    third->addAttackAiList(victim->getId());
    EXPECT_EQ(third->attackSlotStatus, ROLE_ATTACKER) << "who is gone holds no place";
}

TEST_F(Fighters, RoamingMonsterWalksItsWayWithItsEyesOnTheTarget) {
    // The target is to the left, at 100, and the way leads to the right, to 900, so walking and
    // looking need opposite directions.
    const auto m = monster(500), target = monster(100);
    m->addHatred(target, 10);
    m->reCalDefaultTarget();
    m->roam();
    m->roamPosition = {900, 0, 0};
    m->updateVelocity(m->roamPosition, 0, {});
    EXPECT_EQ(m->getOrientation(), 1);
    // Turns the monster to its target without touching the velocity, which still points to the
    // right.
    m->updateRoam(10);
    EXPECT_EQ(m->getOrientation(), -1);
    EXPECT_FLOAT_EQ(m->getVelocity().x, 1);
}

TEST_F(Fighters, DeadMonsterTakesNoOrders) {
    const auto m = monster();
    const auto order = [&](int state) {
        return m->handleMessage(ChangeStateMessage::create(state, m->getId(), m->getId()));
    };
    // 17 is no state of a monster: the order is refused with -1, while one that is carried out
    // gives 0.
    EXPECT_EQ(order(17), -1);
    EXPECT_EQ(order(MONSTERSTATE_ROAM), 0);
    EXPECT_EQ(m->getMonsterState(), MONSTERSTATE_ROAM);
    // The death is set for 300 ms from now, so after 320 ms the monster is inactive and refuses
    // even a valid state.
    m->timingSetMonsterDeath(300);
    pass(320);
    EXPECT_FALSE(m->isActive());
    EXPECT_EQ(order(MONSTERSTATE_STAND), -1);
}

TEST_F(Fighters, OfACrowdStopAtDifferentDistances) {
    auto& spell = record<SpellTemplate>(1);
    spell.logicType = "NoSpell";
    spell.type = SPELL_ACTIVE;
    spell.isPublic = true;
    spell.castRangeXMax = 900;
    kind.spellTmpls = {1};
    const auto reaches = [&] {
        std::set<int> different;
        // Five monsters made one after the other get five different shares of the reach of 900,
        // from 0.6 to 1 in steps of 0.1. The set sorts them, so the order in which the shares are
        // given out doesn't matter.
        for (int i = 0; i < 5; ++i) {
            const auto m = monster();
            m->refreshCastRange();
            // Rounded, as a product of floats may lie just below the whole number and would be cut
            // off.
            different.insert(int(std::lround(m->getCastRange().x)));
        }
        return different;
    };
    kind.speed = 150;
    EXPECT_THAT(reaches(), ElementsAre(540, 630, 720, 810, 900));
    kind.speed = 0;
    EXPECT_THAT(reaches(), ElementsAre(900)) << "who can't come nearer would never strike";
}

TEST_F(Fighters, BossFightsInPhases) {
    // Reaches of 100, 200 and 300. A common monster would take the longest, but a boss begins with
    // spell 1, as its table says.
    for (const unsigned id : {1, 2, 3}) {
        auto& spell = record<SpellTemplate>(id);
        spell.logicType = "NoSpell";
        spell.type = SPELL_ACTIVE;
        spell.castRangeXMax = 100.f * id;
    }
    kind.type = MONSTER_BOSS;
    kind.spellTmpls = {1, 2, 3};
    kind.enemyPhase.resize(3);
    // A phase ends when health falls below this share: with 100 health the first ends at 49, not
    // at 50. The last phase gets no share and so has no end.
    kind.enemyPhase[0].hp_ratio = 0.5f;
    // These two spells take turns by time, 3000 ms each. In the next phase the -1 means no time
    // limit, and the last number counts casts instead.
    kind.enemyPhase[0].casting_table = {{1, 3000, 0, 0}, {2, 3000, 0, 0}};
    kind.enemyPhase[1].hp_ratio = 0.3f;
    kind.enemyPhase[1].casting_table = {{3, -1, 0, 2}};
    kind.enemyPhase[2].normal_spell_tmpl_id = 2;
    std::vector<int> left;
    // Takes down the index of the phase that was left, not of the one that begins.
    listeners.on<int>("BossChangPhase", [&](int* phase) { left.push_back(*phase); });

    const auto made = monster();
    auto* boss = dynamic_cast<GameBoss*>(made.get());
    ASSERT_TRUE(boss);
    EXPECT_EQ(boss->nextSpell->getTmplId(), 1u);
    pass(3020);
    EXPECT_EQ(boss->nextSpell->getTmplId(), 2u);
    pass(3020);
    EXPECT_EQ(boss->nextSpell->getTmplId(), 1u);

    constexpr int endsWithThePhase = 2;
    carriedEffect(61, endsWithThePhase);
    // The effect is bound to the phase: it is still there at 50 health and gone once the boss has
    // left the phase.
    castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), 61, boss), boss);
    boss->setHp(50, true);
    EXPECT_TRUE(left.empty());
    EXPECT_EQ(boss->getGameEffectList().size(), 1u);
    boss->setHp(49, true);
    EXPECT_THAT(left, ElementsAre(0));
    // 20 is also below the limit of the second phase, but the boss is still changing from the
    // first, so no further phase is left yet.
    boss->setHp(20, true);
    EXPECT_THAT(left, ElementsAre(0));
    EXPECT_TRUE(boss->getGameEffectList().empty());
    EXPECT_FALSE(boss->isCanAttacked());
    // Standing up ends the change: the boss can be attacked again and takes its spell from the
    // table of the new phase.
    boss->stand();
    EXPECT_TRUE(boss->isCanAttacked());
    EXPECT_EQ(boss->nextSpell->getTmplId(), 3u);
    boss->setHp(10, true);
    boss->stand();
    boss->setHp(5, true);
    EXPECT_THAT(left, ElementsAre(0, 1)) << "the last phase has no end";
    ASSERT_TRUE(boss->nextSpell) << "a phase without a table casts its normal spell";
    EXPECT_EQ(boss->nextSpell->getTmplId(), 2u);
}

TEST_F(Fighters, BossCastsEachSpellAsOftenAsItsTableSays) {
    for (const unsigned id : {1, 2}) spellRecord(id);
    kind.type = MONSTER_BOSS;
    kind.spellTmpls = {1, 2};
    kind.enemyPhase.resize(1);
    // Spell 1 is cast twice and spell 2 once, without a time limit, and then the table begins
    // again.
    kind.enemyPhase[0].casting_table = {{1, -1, 0, 2}, {2, -1, 0, 1}};
    const auto boss = monster(), target = monster();
    std::vector<unsigned> cast;
    for (int i = 0; i < 6; ++i) {
        pass(20);
        boss->attack(target->getId());
        cast.push_back(boss->castingSpell->getTmplId());
        boss->stand();
    }
    EXPECT_THAT(cast, ElementsAre(1, 1, 2, 1, 1, 2));
}

TEST_F(Fighters, BossStrikesItsUsualBlowBetweenItsSpells) {
    for (const unsigned id : {1, 2}) spellRecord(id);
    qd::getTemplate<SpellTemplate>(2)->rePowerTime = 500;
    kind.type = MONSTER_BOSS;
    kind.spellTmpls = {1, 2};
    kind.enemyPhase.resize(1);
    // The table spell stays the next for 9000 ms, far longer than this test, so what varies is the
    // usual blow.
    kind.enemyPhase[0].casting_table = {{1, 9000, 0, 0}};
    kind.enemyPhase[0].normal_spell_tmpl_id = 2;
    const auto boss = monster(), target = monster();
    std::vector<unsigned> cast;
    // Turns come at 200, 400, 600, 800 and 1000 ms. The blow is cast at 400 and rests 500 ms, so
    // at 800 it isn't ready and the table spell is cast again; at 1000 it is.
    for (int i = 0; i < 5; ++i) {
        pass(200);
        boss->attack(target->getId());
        cast.push_back(boss->castingSpell->getTmplId());
        boss->stand();
    }
    EXPECT_THAT(cast, ElementsAre(1, 2, 1, 1, 2)) << "one while the other rests";
}

// The records and the config are complete before the partner is created from them. The partner
// ends up standing and in the fight, so a test can hit it at once.
struct Partners : Fighters {
    Ref<GamePartner> partner;
    PartnerTemplate& own = record<PartnerTemplate>(1);

    Partners() {
        auto& growth = record<GrowUpStarTemplate>(1);
        growth.maxHp = 1000;
        // The entry for star 1 must be there even though it is empty, because the partner begins
        // with that star; maxHp then gives it 1000 health.
        growth.starGrowths[1] = {};
        own.logicType = "StubbornPartner";
        own.upstarTmplId = 1;
        own.star = 1;
        own.recovery = 0.5f;
        own.subvertTime = 2;
        own.speed = 360;
        own.actionInterval = 80;
        auto* config = ServerConfigTemplate::getInstance();
        config->partnerSubvertTimeThreshold = 3.5f;
        config->partnerSubvertTimeGain = 1;
        config->partnerSkillAnger = 100;
        config->partnerSkillAngerForHurt = 30;
        partner = registered(GamePartner::create(world->newId(ObjectKind::Partner), 1, 0, 0, 0, &account()));
        partner->initFightData();
        partner->setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
        partner->stand();
    }

    void learn(unsigned id) {
        partner->addGameSpell(world->createGameSpell(world->newId(ObjectKind::Spell), id, partner));
    }
    // The damage is given and not worked out from attributes, so the numbers in the tests are
    // exact. The action is made with new and handed to the manager.
    static void strike(GeneralGameObject* from, GeneralGameObject* to, float damage) {
        BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(from, to, damage));
    }
};

TEST_F(Partners, GetUpAsOftenAsTheStageLetsThem) {
    enum Effect : unsigned { curse = 61, guard };
    hear({"PartnerDeath"});
    ServerConfigTemplate::getInstance()->partnerSubvertEffectId = int(carriedEffect(guard, 1));
    carriedEffect(curse, 1);
    // Three falls can be survived; the fourth is the end.
    partner->reviveLimit = 3;
    const auto enemy = Dummy::create(*world);
    // The first fall takes the template's 2 seconds, and each further one adds 1 second up to the
    // threshold of 3.5, so the third takes 3.5 and not 4. The checks 50 ms before and after keep
    // clear of frame boundaries.
    for (const int msOnTheGround : {2000, 3000, 3500}) {
        castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), curse, enemy), partner);
        strike(enemy, partner, 5000);
        // Falling takes away all effects: the curse just cast, and in later rounds the guard from
        // the last time as well.
        EXPECT_TRUE(partner->getGameEffectList().empty());
        pass(msOnTheGround - 50);
        EXPECT_EQ(partner->getPartnerState(), PARTNERSTATE_DEATH) << msOnTheGround;
        pass(100);
        EXPECT_EQ(partner->getPartnerState(), PARTNERSTATE_GETUP) << msOnTheGround;
        // Half of 1000, from the template's recovery of 0.5. The guard effect is then the only one
        // carried.
        EXPECT_FLOAT_EQ(partner->getHp(), 500);
        ASSERT_EQ(partner->getGameEffectList().size(), 1u);
        EXPECT_EQ(partner->getGameEffectList()[0]->getTmplId(), guard);
        partner->stand();
    }
    // The three falls so far were not announced as deaths.
    EXPECT_TRUE(heard.empty());
    strike(enemy, partner, 5000);
    pass(10'000);
    EXPECT_FALSE(partner->isActive());
    EXPECT_EQ(heard.size(), 1u);
    // Sets back the time on the ground, which had grown with every fall.
    partner->clearFightBaseData();
    EXPECT_FLOAT_EQ(partner->getSubvertTime(), 2) << "in the next fight";
}

TEST_F(Partners, GatherEnergyForOneGreatSkill) {
    ServerConfigTemplate::getInstance()->partnerSKillAngerForKillTarget = 25;
    spellRecord(1);
    own.spellUnlocks[1].spellType = PARTNER_SPELL_ACTIVE;
    learn(1);
    // Comes after the spell is learned, as it picks the active one from those the partner has.
    partner->initActiveSpell();
    const auto enemy = Dummy::create(*world), victim = Dummy::create(*world);
    // The steps build on each other, so their order can't be changed. Being hit gives 30, hitting
    // gives nothing and a kill gives 25. From 85 another 30 would make 115, but 100 is the limit.
    const struct {
        const char* what;
        std::function<void()> happens;
        int energy;  // of 100
    } steps[] = {
        {"hit", [&] { strike(enemy, partner, 1); }, 30},
        {"hits", [&] { strike(partner, victim, 1); }, 30},
        {"kills", [&] { strike(partner, victim, 5000); }, 55},
        {"hit again", [&] { strike(enemy, partner, 1); }, 85},
        {"full", [&] { strike(enemy, partner, 1); }, 100},
        {"the skill takes it all", [&] { partner->playActiveSpell(); }, 0},
        {"and it begins anew", [&] { strike(enemy, partner, 1); }, 30},
    };
    for (const auto& step : steps) {
        step.happens();
        EXPECT_EQ(partner->skillAnger, step.energy) << step.what;
        EXPECT_EQ(partner->canBeUseActiveSkill(), step.energy == 100) << step.what;
    }
    // Fills the energy again, so that the stun is the reason why the skill can't be used.
    partner->addSkillAnger(100, false);
    partner->setPartnerState(PARTNERSTATE_STUN);
    EXPECT_FALSE(partner->canBeUseActiveSkill());
}

TEST_F(Partners, LetTheirSkillsRest) {
    enum Spell : unsigned { blow = 1, skill, blessing, cure };
    for (const unsigned id : {blow, skill, blessing, cure}) {
        spellRecord(id);
        learn(id);
    }
    qd::getTemplate<SpellTemplate>(skill)->rePowerTime = 4000;
    // Groups are tried in the order of their keys. The number in group 0 is a share of health
    // below which the cure is cast, and the one in group 2 is a pause in seconds. The plain blow
    // stands last and fills the gaps.
    own.spellGroups = {{0, {{{0, cure}}, 0.3f}}, {2, {{{0, blessing}}, 10}}, {3, {{{0, skill}}}}, {4, {{{0, blow}}}}};
    const auto enemy = registered(Dummy::create(*world));
    const auto fight = [&](int seconds) {
        std::vector<unsigned> cast;
        for (int second = 0; second < seconds; ++second) {
            partner->stand();
            partner->seleteNextSpell();
            partner->attack(enemy->getId());
            cast.push_back(partner->lastSpell->getTmplId());
            pass(1010);
        }
        return cast;
    };
    // A turn takes 1010 ms. The skill rests 4000 ms, so it comes back every fourth turn: 1, 5 and
    // 9. The blessing has its 10 seconds behind it at turn 10, where it goes before the rest.
    EXPECT_THAT(fight(12),
                ElementsAre(blessing, skill, blow, blow, blow, skill, blow, blow, blow, skill, blessing, blow));
    // 250 of 1000 is 0.25, below the 0.3 of the first group, so the cure goes before everything
    // else until health rises.
    partner->setHp(250, false);
    EXPECT_THAT(fight(2), ElementsAre(cure, cure));
    partner->orderSpell(partner->findGameSpell(blow));
    EXPECT_THAT(fight(2), ElementsAre(blow, cure)) << "an order comes first, once";
}

TEST_F(Partners, PauseBetweenTheirStrikes) {
    own.attackInterval = 1500;
    spellRecord(1);
    learn(1);
    const auto enemy = registered(Dummy::create(*world));
    partner->setNextSpell(partner->findGameSpell(1));
    partner->attack(enemy->getId());
    partner->stand();
    // There is a next spell again, which leaves the pause as the thing that is tested. At exactly
    // 1500 ms it still holds.
    partner->setNextSpell(partner->findGameSpell(1));
    pass(1500);
    EXPECT_FALSE(partner->searchTargetCondition());
    pass(10);
    EXPECT_TRUE(partner->searchTargetCondition());
}

TEST_F(Partners, KeepTheDistanceOfTheirSkill) {
    spellRecord(1, 300).castRangeXMin = 100;
    own.spellGroups[4] = {{{0, 1}}};
    learn(1);
    partner->seleteNextSpell();
    // The spell reaches from 100 to 300, but the partner keeps a margin: it steps back below 120
    // (100 * 1.2), comes nearer above 240 (300 * 0.8) and stands still in between.
    const std::pair<float, float> ways[] = {{50, -1}, {119, -1}, {121, 0}, {239, 0}, {241, 1}};
    for (const auto& [distance, way] : ways) {
        partner->updateVelocity_follow({distance, 0, 0});
        EXPECT_FLOAT_EQ(partner->getVelocity().x, way) << distance;
    }
}

TEST_F(Partners, ChangeTheirTargetForAGoodReason) {
    own.hatredRange = 400;
    // The present target has 100. Within the partner's hatred range of 400 any greater hatred is
    // enough, so 101 changes the target; further off it takes more than 130.
    const struct {
        float distance;
        int threat;
        bool changes;
    } cases[] = {{5000, 130, false}, {5000, 131, true}, {399, 101, true}, {399, 100, false}, {401, 120, false}};
    for (const auto& c : cases) {
        const auto first = monster(), second = monster(c.distance);
        for (const auto& enemy : {first, second}) enemy->camp = 2;
        // The partner stays the same through all cases, so its old hatreds and target must go, or
        // they would decide the next case.
        partner->clearHatreds();
        partner->defaultTargetId = 0;
        partner->addHatred(first, 100);
        partner->reCalDefaultTarget();
        partner->addHatred(second, c.threat);
        partner->reCalDefaultTarget();
        EXPECT_EQ(partner->getDefaultTarget(), c.changes ? second.get() : first.get()) << c.distance << " " << c.threat;
    }
}

TEST_F(Partners, StayNearTheirHero) {
    record<AvatarTemplate>(1);
    const auto hero = registered(world->createGameAvatar(world->newId(ObjectKind::Avatar), 1, getCurrentGameAccount()));
    partner->avatarId = hero->getId();
    partner->hatredForAvatarRange = 900;
    // The hero stands at 0 and the range around him is 900. The far enemy is hated fifty times as
    // much but lies 1 beyond it, so it isn't chosen.
    const auto far = monster(901), near = monster(899);
    for (const auto& [enemy, threat] : {std::pair(far, 500), std::pair(near, 10)}) {
        enemy->camp = 2;
        partner->addHatred(enemy, threat);
    }
    partner->reCalDefaultTarget();
    EXPECT_EQ(partner->getDefaultTarget(), near.get());
    hero->stand();
    strike(near, hero, 30);
    // 10 from before and 30 for the damage done to the hero.
    EXPECT_EQ(partner->getHatred(near->getId()), 40) << "who hits the hero is hated for it";
}

TEST_F(Partners, HaveWhatTheyWearAndNoMore) {
    enum { strength = 4, boots = 21 };
    auto& attribute = record<AttributeTemplate>(strength);
    attribute.typeName = "str";
    attribute.effectAttrType = "NumericAttrValue";
    auto& values = record<AttrGroupDictTemplate>(3);
    values = AttrGroupDictTemplate(2, 2);
    // The assignment above replaced the whole record, its id included, so the id has to be set
    // again.
    values.tmplId = 3;
    // Level 1 is worth 5 strength and level 2 is worth 9. The clothes and the gene line both use
    // this dictionary, which is why the talisman below gives 5 as well.
    values.addAttrList(1, {{strength, {5, 0}}});
    values.addAttrList(2, {{strength, {9, 0}}});
    for (const long long level : {1, 2}) {
        // The record is made on the first turn; the second turn adds its row to the same one.
        if (level == 1) record<CommonDictTemplate>(8);
        qd::getTemplate<CommonDictTemplate>(8)->setValue(int(level), level);
    }
    ServerConfigTemplate::getInstance()->PartnerEquipLevelDict = 8;
    ServerConfigTemplate::getInstance()->PartnerEquipEffectId = int(carriedEffect());
    auto& kindOfBoots = record<ClothesTemplate>(boots);
    kindOfBoots.levelUpAttrGroupDictId = 3;
    kindOfBoots.levelAttrList = {strength};
    record<GeneLineTemplate>(1).rankAttrDict = 3;
    const struct {
        const char* what;
        std::function<void()> change;
        float strength;
    } steps[] = {{"boots", [&] { partner->addEquip(boots, 1, 1, false); }, 5},
                 {"the server raises them",
                  [&] {
                      // The reply names the clothes but no level: the partner raises them by one
                      // itself, from 5 strength to 9.
                      const auto reply = MessagePartnerUpgradeEquip::create(MessageType::reply);
                      reply->tmplId = boots;
                      partner->handleMessage(reply);
                  },
                  9},
                 {"new ones", [&] { partner->addEquip(boots, 1, 1, false); }, 5},
                 {"a talisman", [&] { partner->setGameGene(GameGene::create(1, 1, 1, {}, partner)); }, 10},
                 {"nothing else", [&] { partner->clearEquip(); }, 5}};
    // The steps run on one partner. New boots replace the raised ones (5, not 14), the talisman
    // adds its own 5, and taking off the clothes leaves the talisman's share.
    for (const auto& step : steps) {
        step.change();
        EXPECT_FLOAT_EQ(partner->getNumber("str"), step.strength) << step.what;
    }
}

TEST_F(Partners, GrowAsFarAsTheyMayForTheirPrice) {
    enum { piece = 5 };
    record<MoneyTemplate>(1).typeName = "gold";
    record<ItemTemplate>(piece);
    auto* config = ServerConfigTemplate::getInstance();
    const auto dict = [](unsigned id, std::initializer_list<std::pair<int, long long>> rows) {
        auto& made = record<CommonDictTemplate>(id);
        for (const auto& [key, value] : rows) made.setValue(key, value);
        return int(id);
    };
    own.levelDictId = unsigned(dict(7, {{1, 100}, {2, 100}, {3, 100}, {4, 100}}));
    // Place 1 opens at level 1, place 2 at level 3 and place 3 at level 4.
    config->partnerEquipUnlockPositionDict = dict(8, {{1, 1}, {2, 3}, {3, 4}});
    std::vector<int> places;
    listeners.on<IdInt>("PartnerEquipUnlock", [&](IdInt* opened) { places.push_back(opened->value); });
    // Each level costs 100, so 250 lead from level 1 to level 3 with 50 left. Level 3 opens places
    // 1 and 2, but not yet 3.
    partner->addExp(250);
    EXPECT_EQ(partner->getLevel(), 3);
    EXPECT_THAT(places, ElementsAre(1, 2));

    GameAccount& owner = *getCurrentGameAccount();
    own.starItemId = piece;
    qd::getTemplate<GrowUpStarTemplate>(1)->starGrowths[2] = {};
    // The second star costs 10 pieces and 500 gold.
    config->partnerStarItemDictId = dict(9, {{2, 10}});
    config->partnerStarGoldDictId = dict(10, {{2, 500}});
    const struct {
        int morePieces, gold, answer;
    } cases[] = {{9, 500, UPGRADE_ITEMS_SHORT}, {1, 499, UPGRADE_GOLD_SHORT}, {0, 500, UPGRADE_POSSIBLE}};
    // The pieces pile up from case to case: 9, then 10, then still 10. The gold is set anew each
    // time. With one piece missing the answer names the items, although the gold is enough.
    for (const auto& c : cases) {
        if (c.morePieces)
            owner.addGameItem(ItemTmp{.itemId = piece, .stack = c.morePieces, .gId = "GameItem-0-99"}, false);
        owner.setGold(c.gold);
        EXPECT_EQ(partner->canUpStar(), c.answer) << "case " << &c - cases;
    }
    const auto reply = MessagePartnerUpStar::create(MessageType::reply);
    reply->star = 2;
    partner->handleMessage(reply);
    EXPECT_EQ(partner->getStar(), 2);
    // There is growth for stars 1 and 2 alone, so no third star can be bought.
    EXPECT_EQ(partner->canUpStar(), UPGRADE_STAR_AT_MAXIMUM);

    spellRecord(1);
    learn(1);
    // The partner is at level 3 by now, and the row for that level lets the spell grow up to 5, at
    // a price of 0. What remains to decide is the type of the spell.
    own.spellUnlocks[1] = {.levelDictId = dict(11, {{3, 5}}), .goldDictId = dict(12, {{1, 0}, {2, 0}})};
    for (const auto& [type, answer] :
         {std::pair(PARTNER_SPELL_GROWING, UPGRADE_POSSIBLE), std::pair(PARTNER_SPELL_FIXED, UPGRADE_NEVER)}) {
        own.spellUnlocks[1].spellType = type;
        EXPECT_EQ(partner->findGameSpell(1)->canUpLevel(), answer) << type;
    }
}

TEST_F(Partners, FollowTheirHeroOnlyOutOfAFight) {
    for (const auto& [mode, follows] : {std::pair(FIGHTMODE_FIGHT, false), std::pair(FIGHTMODE_CALM, true)}) {
        partner->fightMode = mode;
        partner->setVelocity({1, 0});
        EXPECT_EQ(partner->checkForWalk(), follows);
    }
    EXPECT_FALSE(partner->checkForStand());
    partner->setVelocity({0, 0});
    EXPECT_TRUE(partner->checkForStand()) << "they have arrived";
    // The power is told to the world by id, and the partner looks it up there.
    world->setBattlePower({{partner->getId(), 500}});
    EXPECT_EQ(partner->getPower(), 500);
}

TEST_F(Partners, KnowTheirNearestAttacker) {
    // The nearest one stands on the other side, at -50: the distance counts, not the coordinate.
    const auto near = monster(100), far = monster(300), nearer = monster(-50);
    for (const auto& enemy : {near, far, nearer}) partner->addAttacker(enemy);
    EXPECT_EQ(partner->getNearAttackerId(), nearer->getId());
}

TEST_F(Partners, ThatShootMakeRoom) {
    enum { strikes = 1, shoots = 2 };
    own.dangeRange = 200;
    // The danger range is 200. One who shoots draws back at 199 but not at 201, and one who
    // strikes stays even at 199.
    const struct {
        int kind;
        float distance;
        bool withdraws;
    } cases[] = {{shoots, 199, true}, {shoots, 201, false}, {strikes, 199, false}};
    for (const auto& c : cases) {
        own.attackType = uint8_t(c.kind);
        const auto enemy = monster(c.distance);
        partner->defaultTargetId = enemy->getId();
        partner->fightMode = FIGHTMODE_FIGHT;
        // Puts the partner back on its feet, as the case before may have left it drawing back.
        partner->stand();
        EXPECT_EQ(partner->checkForHitAndRun(), c.withdraws) << c.distance;
        EXPECT_EQ(partner->getPartnerState() == PARTNERSTATE_HITANDRUN_STAND, c.withdraws);
    }
}

TEST_F(Partners, MeetElitesWithWhatCountsForThemAlone) {
    auto& level = record<MonsterDict>(1).dicts.emplace_back();
    level.hpMax = 100;
    // Both sides get 100 in both of these attributes, so against a common monster the factor comes
    // out as exactly 1, and what the elite changes can be read off directly.
    level.sunderAmor = level.sunderPhysicalResist = 100;
    for (const char* sunder : {"sunderAmor", "sunderPhysicalResist"})
        setAttributePart(partner->get(sunder), AttributePart::Base, 100);
    setAttributePart(partner->get("eliteResistPercent"), AttributePart::Base, 0.25f);
    setAttributePart(partner->get("eliteDamageAddPercent"), AttributePart::Base, 0.5f);
    const struct {
        MonsterType type;
        float taken, dealt;
    } cases[] = {{MONSTER_COMMON, 1, 1}, {MONSTER_ELITE, 0.75f, 1.5f}};
    for (const auto& c : cases) {
        kind.type = c.type;
        const auto enemy = monster();
        BattleAttack its(enemy, partner), ours(partner, enemy);
        // The monster takes part in both directions: as attacker in the first and as defender in
        // the second. These calls must come before the factors are worked out, as they let the
        // elite's shares into the attacks.
        enemy->onAttackBegin(its);
        enemy->onDefendBegin(ours);
        EXPECT_FLOAT_EQ(its.calculateDamageFactor(), c.taken) << c.type;
        EXPECT_FLOAT_EQ(ours.calculateDamageFactor(), c.dealt) << c.type;
    }
}

TEST_F(Partners, AreSeizedOnlyOnTheirFeet) {
    EXPECT_TRUE(partner->canBeExternalControl());
    for (const auto state : {PARTNERSTATE_DEATH, PARTNERSTATE_GETUP, PARTNERSTATE_FLUNG}) {
        partner->setPartnerState(state);
        EXPECT_FALSE(partner->canBeExternalControl()) << state;
    }
}

TEST_F(Partners, StayInTheFightOnceSwitchedIn) {
    // Its place in the formation is to assist, but it has been switched into the fight. The battle
    // state decides whether it can be attacked, not the formation role.
    partner->formationRole = PARTNER_BATTLESTATE_ASSIST;
    partner->calcEffectAttributes();
    EXPECT_TRUE(partner->isCanAttacked());
    partner->formationRole = PARTNER_BATTLESTATE_ATTACK;
    partner->setPartnerBattleState(PARTNER_BATTLESTATE_ASSIST);
    // The answer to isCanAttacked() follows the new state after the attributes are worked out
    // again.
    partner->calcEffectAttributes();
    EXPECT_FALSE(partner->isCanAttacked());

    partner->update(10);
    EXPECT_EQ(decisions, 0) << "who waits does nothing";
    partner->setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
    partner->update(10);
    EXPECT_EQ(decisions, 1);
    // Longer than the 80 ms between decisions, so it is the frost and not the interval that holds
    // the partner back.
    pass(100);
    setAttributeFlag(partner->get("frozen"), true);
    partner->update(10);
    EXPECT_EQ(decisions, 1);
}

TEST_F(Partners, AreLentWithTheirGear) {
    record<PartnerWeaponTemplate>(5);
    record<ClothesTemplate>(21);
    record<GeneLineTemplate>(1);
    // The template says which weapon, clothes and gene line the partner has; the record of the
    // loan says at which rank and level.
    own.initWeaponTmplId = 5;
    own.equipTmplIds = {21};
    own.geneLineId = 1;
    auto& loan = record<PartnerTemporaryTemplate>(1);
    loan.partnerId = 1;
    loan.geneRank = 3;
    loan.weapon = {.rank = 2, .level = 7};
    loan.equip = {.rank = 4, .level = 9};
    spellRecord(1);
    own.spellUnlocks[1] = {};
    loan.spells = {{.tmplId = 1, .level = 6}};

    auto* factory = CreateTemporaryPartnerFactor::getInstance();
    GamePartner* lent = factory->createGamePartner(1);
    // The factory is shared and outlives the test, so it must not keep the id of a partner who is
    // gone with this world.
    factory->createdPartnerIds.clear();
    ASSERT_TRUE(lent && lent->getWeapon());
    EXPECT_EQ(lent->getWeapon()->getLevel(), 7);
    // One piece of clothing is worn, so the totals are simply its own level and rank.
    EXPECT_EQ(lent->getTotalEquipLv(), 9);
    EXPECT_EQ(lent->getTotalEquipRank(), 4);
    EXPECT_EQ(lent->getQuality(), 3);
    ASSERT_TRUE(lent->findGameSpell(1));
    EXPECT_EQ(lent->findGameSpell(1)->getSpellLevel(), 6);

    hear({"PartnerDeath"});
    // A limit of 1 would let an ordinary partner get up once. One who is lent dies at the first
    // fall, without any time having to pass.
    lent->reviveLimit = 1;
    strike(Dummy::create(*world), lent, 5000);
    EXPECT_EQ(heard.size(), 1u) << "they don't get up again";
}

TEST_F(Partners, RaiseASpellWhenTheServerAgrees) {
    record<SpellTemplate>(1).logicType = "NoSpell";
    const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), 1, partner);
    partner->addGameSpell(spell, 4, 0);
    const auto reply = MessageAvatarSpellUpgrade::create(MessageType::reply);
    // The reply says which spell by its template id and not at which level; the partner adds one
    // to the 4 it has.
    reply->spellId = 1;
    EXPECT_EQ(partner->handleMessage(reply), 0);
    EXPECT_EQ(spell->getSpellLevel(), 5);
}

TEST_F(Partners, RetreatToTheSafestSide) {
    GamePartnerBridge bridge;
    bridge.setOwner(partner);
    // The map has three by three cells of 100 by 80 with the partner in the middle one.
    bridge.setMapSize(100, 80);
    bridge.setCornerSize(180, 130);
    bridge.setCornerDecreasingInfo(10, 4);
    partner->setGamePosition({1000, 0, 1000});
    bridge.setSceneRect({0, 0, 5000, 5000});
    const auto enemy = Dummy::create(*world);
    enemy->setGamePosition({1090, 0, 1090});
    bridge.addObjectIntoMap(enemy);
    // Added a second time on purpose: an enemy must count once.
    bridge.addObjectIntoMap(enemy);
    std::vector<int> power;
    for (int cell = 0; cell < 9; ++cell) power.push_back(bridge.getPower(cell));
    // The enemy is 90 to the right and 90 up in z, which is cell 2. It weighs 2 there and 1 in the
    // neighbouring cells 1, 4 and 5.
    EXPECT_THAT(power, ElementsAre(0, 1, 2, 0, 1, 1, 0, 0, 0));

    // Without the enemy, the edge of the scene is all that can influence the direction.
    bridge.clearMap();
    bridge.setSceneRect({950, 0, 5000, 5000});  // its back to the left edge
    // The remainder by 3 is the column, and 2 is the right one, away from the edge.
    EXPECT_EQ(bridge.getBestDir() % 3, 2);
    // One edge alone makes no corner.
    EXPECT_EQ(bridge.getCornerInfo(), -1);
}

TEST_F(Partners, StandStillWhereTheyRanTo) {
    partner->setGamePosition({1000, 0, 1000});
    partner->hitAndRunPoint = {1200, 0, 1100};
    // The way covered between two decisions: 360 a second for 80 ms, which is 28.8.
    constexpr float wayUntilItDecides = 360 * 0.08f;
    // The point is about 224 away, so 20 steps are more than enough to reach it. The steps are
    // long and may jump past the point; the test makes sure that the partner comes to rest instead
    // of trembling around it.
    for (int decision = 0; decision < 20; ++decision) {
        partner->updateVelocity_hitAndRun({900, 0, 1000});
        const GamePosition& at = partner->getGamePosition();
        const Point2D& towards = partner->getVelocity();
        partner->setGamePosition(
            {at.x + towards.x * wayUntilItDecides, 0, at.z + towards.y * wayUntilItDecides * 1.5f});
    }
    EXPECT_EQ(partner->getVelocity(), Point2D{});
}

TEST_F(Partners, TurnWithTheirBacksToTheWall) {
    auto& kick = record<SpellTemplate>(1);
    kick.logicType = "NoSpell";
    kick.type = SPELL_ACTIVE;
    kick.castRangeXMax = kick.castRangeY = 300;
    const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), 1, partner);
    partner->addGameSpell(spell, 1, 0);
    partner->setNextSpell(spell);
    partner->setGamePosition({1000, 0, 0});
    // The partner is at the right edge and looks to the right, while the enemy stands 100 behind
    // it, well within the reach of 300. It can't draw back further, so it has to turn and strike.
    partner->edgeFlag = EDGE_RIGHT;
    const auto enemy = monster(900);
    enemy->camp = 2;
    partner->camp = 1;
    partner->currentTargetId = enemy->getId();
    partner->hatredForAvatarRange = 900;
    // Long enough that no pause between strikes holds it back.
    pass(2000);
    partner->setOrientation(1);
    // The logic is called directly on a temporary object, as everything it changes is kept in the
    // partner.
    StubbornPartner().searchTarget(partner);
    EXPECT_EQ(partner->getOrientation(), -1);
    EXPECT_EQ(partner->lastSpell, spell);
}

}  // namespace
