#include "Arena.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "account/GamePartnerWeapon.h"
#include "core/GameMessage.h"
#include "proto/avatar_messages.h"
#include "world/monster/GameBoss.h"
#include "world/monster/MonsterLogic.h"
#include "world/partner/CreateTemporaryPartnerFactor.h"
#include "world/partner/GamePartner.h"
#include "world/partner/GamePartnerBridge.h"
#include "world/partner/PartnerLogic.h"

using namespace qd;
using testing::ElementsAre;

namespace {

int decisions;

struct StubbornMonster : MonsterLogic {
    void onInit(GameMonster* monster) const override { monster->stand(); }
    void onExecuteStand(GameMonster*) const override { ++decisions; }
    void onEnterRoam(GameMonster*) const override {}
    bool checkGameObject(const GameMonster*, const GameMonster*, int) const override { return true; }
};

struct StubbornPartner : PartnerLogic {
    void onEnterStand(GamePartner*) const override {}
};

struct NoSpell : SpellLogic {
    bool castTo(GeneralGameObject*, GameSpell*) const override { return true; }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

struct Fighters : Arena {
    const ServerConfigTemplate configBefore = *ServerConfigTemplate::getInstance();
    MonsterTemplate& kind = record<MonsterTemplate>(1);

    Fighters() {
        decisions = 0;
        Strategies<MonsterLogic>::getInstance().add<StubbornMonster>("StubbornMonster");
        Strategies<PartnerLogic>::getInstance().add<StubbornPartner>("StubbornPartner");
        Strategies<SpellLogic>::getInstance().add<NoSpell>("NoSpell");
        auto& levels = record<MonsterDict>(1);
        levels.dicts.resize(1);
        levels.dicts[0].hpMax = 100;
        kind.levelDictId = 1;
        kind.type = MONSTER_COMMON;
        kind.monsterLogicType = "StubbornMonster";
        kind.hpMaxRatio = 1;
        kind.actionInterval = 1000;
        kind.aiLogicType = 2;
    }
    ~Fighters() override { *ServerConfigTemplate::getInstance() = configBefore; }

    Ref<GameMonster> monster(float x = 0) {
        auto made = registered(world->createGameMonster(nullptr, world->newId(ObjectKind::Monster), {1}));
        made->setHatredManager(HatredManager::create());
        made->onLoaded();
        made->initAI();
        made->setGamePosition({x, 0, 0});
        return made;
    }
};

TEST_F(Fighters, MonsterDecidesOnceInAnInterval) {
    const auto m = monster();
    for (int frame = 0; frame < 320; ++frame) {
        pass(10);
        m->update(10);
    }
    EXPECT_EQ(decisions, 3);
}

TEST_F(Fighters, MonsterChangesItsTargetForAGoodReason) {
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
        m->reCalDefaultTarget();
        ASSERT_EQ(m->getDefaultTarget(), first.get());
        m->addHatred(second, c.threat);
        m->reCalDefaultTarget();
        EXPECT_EQ(m->getDefaultTarget(), c.changes ? second.get() : first.get());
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
    EXPECT_EQ(victim->getMonsterAttackList()->removeFromList("StubbornMonster", pack[0]->getId(), 3), pack[3]->getId());
}

TEST_F(Fighters, NoPlaceRoundATargetIsLost) {
    kind.attackerUpperLimit = 1;
    const auto victim = monster();
    const auto first = monster();
    first->addAttackAiList(victim->getId());
    first->addAttackAiList(victim->getId());
    EXPECT_EQ(first->attackSlotStatus, ROLE_ATTACKER) << "it doesn't queue behind itself";

    const auto second = monster();
    second->addAttackAiList(victim->getId());
    first->changeAttackAiList(second->getId(), victim->getId());
    EXPECT_EQ(second->attackSlotStatus, ROLE_ATTACKER) << "it moves up when the first turns away";

    world->removeGameObject(second->getId());
    const auto third = monster();
    third->addAttackAiList(victim->getId());
    EXPECT_EQ(third->attackSlotStatus, ROLE_ATTACKER) << "who is gone holds no place";
}

TEST_F(Fighters, RoamingMonsterWalksItsWayWithItsEyesOnTheTarget) {
    const auto m = monster(500), target = monster(100);
    m->addHatred(target, 10);
    m->reCalDefaultTarget();
    m->roam();
    m->roamPosition = {900, 0, 0};
    m->updateVelocity(m->roamPosition, 0, {});
    EXPECT_EQ(m->getOrientation(), 1);
    m->updateRoam(10);
    EXPECT_EQ(m->getOrientation(), -1);
    EXPECT_FLOAT_EQ(m->getVelocity().x, 1);
}

TEST_F(Fighters, DeadMonsterTakesNoOrders) {
    const auto m = monster();
    const auto order = [&](int state) {
        return m->handleMessage(ChangeStateMessage::create(state, m->getId(), m->getId()));
    };
    EXPECT_EQ(order(17), -1);
    EXPECT_EQ(order(MONSTERSTATE_ROAM), 0);
    EXPECT_EQ(m->getMonsterState(), MONSTERSTATE_ROAM);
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
        for (int i = 0; i < 5; ++i) {
            const auto m = monster();
            m->refreshCastRange();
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
    for (const unsigned id : {1, 2, 3}) {
        auto& spell = record<SpellTemplate>(id);
        spell.logicType = "NoSpell";
        spell.type = SPELL_ACTIVE;
        spell.castRangeXMax = 100.f * id;
    }
    kind.type = MONSTER_BOSS;
    kind.spellTmpls = {1, 2, 3};
    kind.enemyPhase.resize(3);
    kind.enemyPhase[0].hp_ratio = 0.5f;
    kind.enemyPhase[0].casting_table = {{1, 3000, 0, 0}, {2, 3000, 0, 0}};
    kind.enemyPhase[1].hp_ratio = 0.3f;
    kind.enemyPhase[1].casting_table = {{3, -1, 0, 2}};
    kind.enemyPhase[2].normal_spell_tmpl_id = 2;
    std::vector<int> left;
    listeners.on<int>("BossChangPhase", [&](int* phase) { left.push_back(*phase); });

    const auto made = monster();
    auto* boss = dynamic_cast<GameBoss*>(made.get());
    ASSERT_TRUE(boss);
    EXPECT_EQ(boss->nextSpell->getTmplId(), 1u);
    pass(3020);
    EXPECT_EQ(boss->nextSpell->getTmplId(), 2u);
    pass(3020);
    EXPECT_EQ(boss->nextSpell->getTmplId(), 1u);

    boss->setHp(60, true);
    EXPECT_TRUE(left.empty());
    boss->setHp(40, true);
    boss->setHp(20, true);
    EXPECT_THAT(left, ElementsAre(0));
    EXPECT_FALSE(boss->isCanAttacked());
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

struct Partners : Fighters {
    Ref<GamePartner> partner;

    Partners() {
        auto& growth = record<GrowUpStarTemplate>(1);
        growth.maxHp = 1000;
        growth.starGrowths[1] = {};
        auto& tmpl = record<PartnerTemplate>(1);
        tmpl.logicType = "StubbornPartner";
        tmpl.upstarTmplId = 1;
        tmpl.star = 1;
        tmpl.recovery = 0.5f;
        tmpl.subvertTime = 2;
        tmpl.speed = 360;
        tmpl.actionInterval = 80;
        auto* config = ServerConfigTemplate::getInstance();
        config->partnerSubvertTimeThreshold = 10;
        config->partnerSkillAnger = 100;
        config->partnerSkillAngerForHurt = 30;
        partner = registered(GamePartner::create(world->newId(ObjectKind::Partner), 1, 0, 0, 0, &account()));
        partner->initFightData();
        partner->setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
        partner->stand();
    }
};

TEST_F(Partners, GetUpAsOftenAsTheStageLetsThem) {
    hear({"PartnerStateSubvert", "PartnerGetUp", "PartnerDeath"});
    partner->reviveLimit = 2;
    const auto enemy = Dummy::create(*world);
    for (int hit = 0; hit < 3; ++hit) {
        BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(enemy, partner, 5000));
        EXPECT_FALSE(partner->isActive());
        pass(2050);
        if (hit == 2) break;
        EXPECT_EQ(partner->getPartnerState(), PARTNERSTATE_GETUP);
        EXPECT_FLOAT_EQ(partner->getHp(), 500);
        partner->stand();
    }
    EXPECT_THAT(heard, ElementsAre("PartnerStateSubvert", "PartnerGetUp", "PartnerStateSubvert", "PartnerGetUp",
                                   "PartnerDeath"));
}

TEST_F(Partners, AreSeizedOnlyOnTheirFeet) {
    EXPECT_TRUE(partner->canBeExternalControl());
    for (const auto state : {PARTNERSTATE_DEATH, PARTNERSTATE_GETUP, PARTNERSTATE_FLUNG}) {
        partner->setPartnerState(state);
        EXPECT_FALSE(partner->canBeExternalControl()) << state;
    }
}

TEST_F(Partners, StayInTheFightOnceSwitchedIn) {
    partner->formationRole = PARTNER_BATTLESTATE_ASSIST;
    partner->calcEffectAttributes();
    EXPECT_TRUE(partner->isCanAttacked());
    partner->formationRole = PARTNER_BATTLESTATE_ATTACK;
    partner->setPartnerBattleState(PARTNER_BATTLESTATE_ASSIST);
    partner->calcEffectAttributes();
    EXPECT_FALSE(partner->isCanAttacked());
}

TEST_F(Partners, AreLentWithTheirGear) {
    record<PartnerWeaponTemplate>(5);
    record<ClothesTemplate>(21);
    record<GeneLineTemplate>(1);
    auto& tmpl = *qd::getTemplate<PartnerTemplate>(1);
    tmpl.initWeaponTmplId = 5;
    tmpl.equipTmplIds = {21};
    tmpl.geneLineId = 1;
    auto& loan = record<PartnerTemporaryTemplate>(1);
    loan.partnerId = 1;
    loan.geneRank = 3;
    loan.weapon = {.rank = 2, .level = 7};
    loan.equip = {.rank = 4, .level = 9};

    auto* factory = CreateTemporaryPartnerFactor::getInstance();
    const GamePartner* lent = factory->createGamePartner(1);
    factory->createdPartnerIds.clear();
    ASSERT_TRUE(lent && lent->getWeapon());
    EXPECT_EQ(lent->getWeapon()->getLevel(), 7);
    EXPECT_EQ(lent->getTotalEquipLv(), 9);
    EXPECT_EQ(lent->getTotalEquipRank(), 4);
    EXPECT_EQ(lent->getQuality(), 3);
}

TEST_F(Partners, RaiseASpellWhenTheServerAgrees) {
    record<SpellTemplate>(1).logicType = "NoSpell";
    const auto spell = world->createGameSpell(world->newId(ObjectKind::Spell), 1, partner);
    partner->addGameSpell(spell, 4, 0);
    const auto reply = MessageAvatarSpellUpgrade::create(MessageType::reply);
    reply->spellId = 1;
    EXPECT_EQ(partner->handleMessage(reply), 0);
    EXPECT_EQ(spell->getSpellLevel(), 5);
}

TEST_F(Partners, RetreatToTheSafestSide) {
    GamePartnerBridge bridge;
    bridge.setOwner(partner);
    bridge.setMapSize(100, 80);
    bridge.setCornerSize(180, 130);
    bridge.setCornerDecreasingInfo(10, 4);
    partner->setGamePosition({1000, 0, 1000});
    bridge.setSceneRect({0, 0, 5000, 5000});
    const auto enemy = Dummy::create(*world);
    enemy->setGamePosition({1090, 0, 1090});
    bridge.addObjectIntoMap(enemy);
    bridge.addObjectIntoMap(enemy);
    std::vector<int> power;
    for (int cell = 0; cell < 9; ++cell) power.push_back(bridge.getPower(cell));
    EXPECT_THAT(power, ElementsAre(0, 1, 2, 0, 1, 1, 0, 0, 0));

    bridge.clearMap();
    bridge.setSceneRect({950, 0, 5000, 5000});  // its back to the left edge
    EXPECT_EQ(bridge.getBestDir() % 3, 2);
    EXPECT_EQ(bridge.getCornerInfo(), -1);
}

TEST_F(Partners, StandStillWhereTheyRanTo) {
    partner->setGamePosition({1000, 0, 1000});
    partner->hitAndRunPoint = {1200, 0, 1100};
    constexpr float wayUntilItDecides = 360 * 0.08f;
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
    partner->edgeFlag = EDGE_RIGHT;
    const auto enemy = monster(900);
    enemy->camp = 2;
    partner->camp = 1;
    partner->currentTargetId = enemy->getId();
    partner->hatredForAvatarRange = 900;
    pass(2000);
    partner->setOrientation(1);
    StubbornPartner().searchTarget(partner);
    EXPECT_EQ(partner->getOrientation(), -1);
    EXPECT_EQ(partner->lastSpell, spell);
}

}  // namespace
