// Spells that reach an area, cast effects, summon, or let their caster vanish.
#include "Classes/Template/AttributeTemplate.h"
#include "duel.h"
#include "headless_director/casts.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/bombs.h"
#include "rules/fighting/monster_life.h"

using namespace qd;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

struct Casts : Duel {
    std::vector<std::pair<float, float>> hits;  // where the victim stood, and the ratio
    std::vector<Id> announced;                  // spells

    Casts() {
        listeners.on<BattleAttack>("DefendBegin", [this](BattleAttack* attack) {
            hits.emplace_back(attack->getTarget()->getGamePosition().x, attack->getEffectRatio());
            attack->getTarget()->setHp(attack->getTarget()->getNumber("hpMax"), false);  // nobody dies of many
        });
        listeners.on<Casting>("CastingSpell", [this](Casting* casting) { announced.push_back(casting->spellId); });
        hero().setOrientation(1);
    }

    // The places of those who were hit since the last look.
    std::vector<float> struck() {
        std::vector<float> places;
        for (const auto& [x, ratio] : std::exchange(hits, {})) places.push_back(x);
        return places;
    }

    static SpellTemplate reaching(float x) {
        SpellTemplate record;
        record.castRangeXMax = x;
        record.castRangeY = 40;
        return record;
    }
};

TEST_F(Casts, ReachTheirAreaAndNoMore) {
    for (const float x : {300, 450, 600, 700, 900}) enemy(x);
    partnerWith()->setGamePosition({610, 0, 300});
    struct Case {
        const char* rule;
        Params parameters;
        std::vector<float> expected;
    };
    GameMonster& target = enemy(800);  // the hero is at 500; the spells reach 150
    for (const Case& c : {
             Case{"StormAttackLogic", {{"castRange", 200.0}}, {300, 450, 600, 700}},
             Case{"WhirlwindLogic", {{"range", 200.0}}, {450, 600}},
             Case{"IcePrisonSpellLogic", {{"range", 50.0}}, {450}},
             Case{"SumoAttackLogic", {}, {450, 600}},
             Case{"BeamAttackLogic", {}, {600}},
             Case{"LaserBeamAttackLogic", {}, {600}},
             Case{"LongTongueAttackLogic", {{"tongueX", 250}, {"rangeZ", 60}}, {600, 700}},
             Case{"PoisonAttackLogic", {}, {600, 700, 900, 800}},
             Case{"ElectricBoltLogic", {{"attackRadius", 99.0}}, {800}},
             Case{"RangeAttackByPositionLogic", {}, {700, 900, 800}},
             Case{"GeneralStoneLogic", {}, {700, 900, 800}},
             Case{"GeneralBombLogic", {}, {700, 900, 800}},
             Case{"NoteBombLogic", {{"bombRange", 100}}, {700, 900, 800}},
         }) {
        const auto spell = learn(hero(), c.rule, c.parameters, reaching(150));
        ASSERT_TRUE(spell) << c.rule;
        playBlow(*spell, target);
        EXPECT_THAT(struck(), testing::UnorderedElementsAreArray(c.expected)) << c.rule;
    }
    leaveBattle(enemy(520));
    playBlow(*learn(hero(), "WhirlwindLogic", {{"range", 200.0}}, reaching(150)), target);
    EXPECT_THAT(struck(), testing::UnorderedElementsAre(450, 600));
}

TEST_F(Casts, BurstEachBombWhereItWasThrown) {
    enemy(700);
    enemy(1200);
    const auto spell = learn(hero(), "RandomBombsLogic", {}, reaching(100));
    noteBomb(*spell, 1, {700, 0, 300});
    noteBomb(*spell, 2, {1000, 0, 300});
    burstBomb(*spell, 1);
    EXPECT_THAT(struck(), ElementsAre(700));
    burstBomb(*spell, 1);  // it is spent
    EXPECT_THAT(struck(), IsEmpty());
    const auto step = newStep(*spell);
    step->setVariable("bombAttackRadius", 200.f);
    burstBomb(*spell, 2, step);
    EXPECT_THAT(struck(), ElementsAre(1200));
    EXPECT_TRUE(spell->getVariable("bombs").isNull());
}

TEST_F(Casts, StunOnlyInTheInnerRingOfAGrenade) {
    GameMonster& inner = enemy(1100);
    GameMonster& outer = enemy(1300);
    enemy(1301);
    const int stun = effectWith("StunEffectLogic");
    const auto spell = learn(hero(), "MagneticGrenadeLogic",
                             {{"innerRange", 100},
                              {"outterRange", 300},
                              {"innerEffectRatio", 1.0},
                              {"outEffectRatio", 0.5},
                              {"stunEffectId", stun}});
    spell->setVariable("posX", 1000.f);
    spell->setVariable("posZ", 300.f);
    spell->actOn(nullptr);
    EXPECT_THAT(hits, ElementsAre(Pair(1100, 1), Pair(1300, 0.5f)));
    EXPECT_EQ(effectsOn(inner, stun).size(), 1);
    EXPECT_THAT(effectsOn(outer, stun), IsEmpty());
}

TEST_F(Casts, DropEachStoneOnceOnAllBeneathIt) {
    enemy(700);
    enemy(750);
    const int stones = effectWith("AttrEffectLogic");
    const auto roar = learn(hero(), "RandomRegionalAttackLogic", {{"effectTmplId", stones}}, reaching(100));
    ASSERT_TRUE(roar->castTo(nullptr));
    EXPECT_FALSE(roar->canCastTo(nullptr));
    const auto step = newStep(*roar);
    step->setVariable("stoneX", 700.0);
    step->setVariable("stoneZ", 300.0);
    step->setVariable("effectRatio", 0.25);
    SpellObjectShow stone;
    stone.what = SpellObjectShow::randomStone;
    stone.actionId = step->getId();
    stone.at = {700, 0, 300};
    stone.radius = 100;
    headless.director->throwSpellObject(stone);
    wait(700);
    EXPECT_THAT(hits, ElementsAre(Pair(700, 0.25f), Pair(750, 0.25f)));
    EXPECT_TRUE(roar->canCastTo(nullptr));  // its animation is over
}

TEST_F(Casts, EntwineNoMoreThanTheirNumber) {
    std::vector<GameMonster*> enemies = {&enemy(600), &enemy(650), &enemy(700)};
    const int prison = effectWith("ImprisonEffectLogic");
    EffectTemplate beating;
    beating.interval = 500;
    const int thorns = effectWith("DamageOverTimeLogic", beating);
    const auto vine = learn(hero(), "RoseVineLogic",
                            {{"monsterNum", 2}, {"imprisonEffectId", prison}, {"dotEffectId", thorns}}, reaching(200));
    playBlow(*vine, *enemies[1]);
    std::vector<float> held;
    for (GameMonster* monster : enemies)
        if (!effectsOn(*monster, prison).empty()) held.push_back(monster->getGamePosition().x);
    EXPECT_EQ(held.size(), 2);
    wait(600);
    EXPECT_THAT(struck(), testing::UnorderedElementsAreArray(held));
}

TEST_F(Casts, HandTheirParametersToAnEffectOnTheCaster) {
    struct Case {
        const char* rule;
        const char* names;  // the effect's record
        const char* parameter;
        const char* variable;
        bool answersWithoutEffect;
    };
    for (const Case& c : {
             Case{"ViolentSpellLogic", "effectTmplId", "damageRatio", "damageRatio", false},
             Case{"TriggerSpellLogic", "effectTmplId", "castSpellTmplId", "castSpellTmplId", false},
             Case{"ControlTemporarySpellLogic", "effectTmpId", "spellTmpId", "spellTmpId", true},
             Case{"PurpleGourdSpellLogic", "effectTmpId", "minHp", "minHp", true},
             Case{"SunmonEssenceMonsterLogic", "effectTmplId", "cancelEffectTmplId", "cancelEffectTmplId", true},
             Case{"BossKing1HpAdjustSpellLogic", "effectTmplId", "hpRatio2", "hpRatio2", true},
             Case{"HoloSpellLogic", "auraWatchEffectTmplId", "auraEffectInfoTmplId", "holoEffectInfoTmplId", false},
             Case{"GeneralSunmonMonsterLogic", "effectTmplId", "sunmonMonsterTmplId", "sunmonMonsterTmplId", false},
         }) {
        const int record = effectWith("AttrEffectLogic");
        EXPECT_TRUE(learn(hero(), c.rule, {{c.names, record}, {c.parameter, 7}, {"hpRatioCount", 2}})->castTo(&hero()));
        const auto given = effectsOn(hero(), record);
        ASSERT_EQ(given.size(), 1) << c.rule;
        EXPECT_EQ(given[0]->getVariable(c.variable).getIntValue(), 7) << c.rule;
        EXPECT_TRUE(findObject<GameEffect>(given[0]->getId())) << c.rule;
        EXPECT_EQ(learn(hero(), c.rule, {{c.parameter, 7}})->castTo(&hero()), c.answersWithoutEffect) << c.rule;
    }
    EXPECT_THAT(announced, IsEmpty());
}

TEST_F(Casts, LeaveAnEffectOnWhomTheyStrike) {
    GameMonster& target = enemy(600);
    struct Case {
        const char* rule;
        const char* names;
    };
    for (const Case& c : {
             Case{"ClawDartSpellLogic", "effectInfoId"},
             Case{"ShredThePreySpellLogic", "effectInfoId"},
             Case{"ForkLightningLogic", "stunEffectId"},
             Case{"GeneralVirulenceAttackLogic", "effectTmpId"},
             Case{"GeneralStoneLogic", "stunEffectId"},
             Case{"IcePrisonSpellLogic", "effectInfoId"},
             Case{"LaserBeamAttackLogic", "effectInfo"},
             Case{"LongTongueAttackLogic", "effectInfoId"},
             Case{"CharmSpellLogic", "effectInfoId"},
             Case{"GlacierSpellLogic", "effectInfoId"},
             Case{"ToxicLepidopterSpellLogic", "effectId"},
         }) {
        const int mark = buffWith("ImprisonEffectLogic");
        const auto spell =
            learn(hero(), c.rule, {{c.names, mark}, {"range", 150.0}, {"tongueX", 150}, {"rangeZ", 60}}, reaching(150));
        playBlow(*spell, target);
        EXPECT_EQ(effectsOn(target, mark).size(), 1) << c.rule;
    }
}

TEST_F(Casts, FreezeAsManyAsTheirCount) {
    std::vector<GameMonster*> enemies = {&enemy(600), &enemy(650), &enemy(700)};
    const int ice = buffWith("ImprisonEffectLogic");
    playBlow(*learn(hero(), "GlacierSpellLogic", {{"effectInfoId", ice}, {"count", 2}}, reaching(200)), *enemies[0]);
    EXPECT_EQ(std::ranges::count_if(enemies, [&](auto* one) { return !effectsOn(*one, ice).empty(); }), 2);
}

TEST_F(Casts, DashToTheirTargetAndStrikeThere) {
    run().setPauseLevel(0);
    GameMonster& creature = enemy(1500);
    creature.addHatred(&hero(), 100);
    creature.reCalDefaultTarget();
    EffectTemplate beating;
    beating.interval = 100;
    const auto next = learn(creature, "GeneralScoffLogic");
    const auto dash = learn(creature, "FlungAttack",
                            {{"effectTmplId", int(effectWith("DashSpeedupEffectLogic", beating))},
                             {"ratio", 4.0},
                             {"attackRadius", 150.0},
                             {"nextSpellTmplId", int(next->getTmplId())}});
    dash->castTo(&hero());
    announced.clear();
    for (int ms = 0; ms < 10'000 && announced.empty(); ms += 20) wait(20);
    EXPECT_THAT(announced, ElementsAre(next->getId()));
    EXPECT_NEAR(creature.getGamePosition().x, 500, 150);
}

TEST_F(Casts, CreepUpAndStrikeWhenTheyAreThere) {
    GameMonster& creature = enemy(900);
    creature.addHatred(&hero(), 100);
    creature.reCalDefaultTarget();
    creature.setOrientation(-1);
    learn(creature, "GeneralScoffLogic", {}, reaching(900));
    const auto pop = learn(creature, "GeneralScoffLogic", {}, reaching(900));
    EffectTemplate beating;
    beating.interval = 100;
    give(creature, "DashCreepEffectLogic", {{"attackRadius", 150.0}, {"nextSpellId", int(pop->getTmplId())}}, beating);
    run().setPauseLevel(0);
    creature.positionLocked = true;
    wait(300);
    EXPECT_THAT(announced, IsEmpty());
    creature.positionLocked = false;
    creature.setGamePosition({600, 0, 300});
    wait(200);
    EXPECT_THAT(announced, ElementsAre(pop->getId()));
}

TEST_F(Casts, GiveMoreWithTheirLevel) {
    constexpr uint16_t strength = 4;
    auto group = std::make_unique<AttrGroupDictTemplate>(1, 2);
    group->addAttrList(2, {{strength, {5, 5}}});
    TemplateManager<AttrGroupDictTemplate>::getInstance()->addTemplate(made, std::move(group));
    const int buff = buffWith("AttrEffectLogic", 0, {{"attrGroupId", int(made)}, {"attrItemId", 2}, {"perLevel", 0.5}});
    const float before = hero().getNumber("str");
    const auto spell = learn(hero(), "CastBuffToSelfLogic", {{"effectInfoTmplId", buff}});
    spell->setSpellLevel(3);
    spell->castTo(&hero());
    EXPECT_FLOAT_EQ(hero().getNumber("str"), before + 10);
    TemplateManager<AttrGroupDictTemplate>::getInstance()->removeTemplate(made);
}

TEST_F(Casts, BlowABubbleRoundEachEnemy) {
    GameMonster& blower = enemy(900);
    const int trap = buffWith("ImprisonEffectLogic");
    learn(blower, "SummonBubbleLogic", {{"monsterTmpId", 1}, {"effectInfoId", trap}})->actOn(&hero());
    const auto bubbles = place().getGameMonsterList([&](GameMonster* one) { return one != &blower; });
    ASSERT_EQ(bubbles.size(), 1);
    EXPECT_EQ(bubbles[0]->getGamePosition().x, hero().getGamePosition().x);
    ASSERT_EQ(effectsOn(*bubbles[0], trap).size(), 1);
    EXPECT_EQ(effectsOn(*bubbles[0], trap)[0]->getVariable("targetId").getLongValue(), hero().getId());
}

TEST_F(Casts, HideTheirTargetInAGourdForATime) {
    GameMonster& friendly = enemy(900);
    const auto gourd = learn(friendly, "SummonPurpleGourdProtectSpellLogic", {{"duration", 1.0}});
    EXPECT_TRUE(gourd->castTo(&hero()));
    EXPECT_EQ(hero().getAvatarState(), AVATARSTATE_PROTECTED);
    wait(1100);
    EXPECT_EQ(hero().getAvatarState(), AVATARSTATE_STAND);
}

// Nobody's thorns answer it.
TEST_F(Casts, BurstAsAnExplosion) {
    std::vector<int> kinds;
    listeners.on<BattleAttack>("DefendBegin",
                               [&](BattleAttack* attack) { kinds.push_back(attack->getDamagePropertyType()); });
    learn(enemy(600), "SelfExplosionLogic")->actOn(&hero());
    EXPECT_THAT(kinds, ElementsAre(ATTACK_EXPLOSION));
}

TEST_F(Casts, HealWithARose) {
    hero().setHp(100, false);
    learn(hero(), "BattleForgeRoseAttackLogic")->actOn(&hero());
    EXPECT_GT(hero().getHp(), 100);
}

TEST_F(Casts, ComeByTheirChance) {
    GameMonster& target = enemy(600);
    for (const double chance : {0.0, 1.0}) {
        const auto storm = learn(hero(), "StormAttackLogic", {{"triggerRatio", chance}});
        EXPECT_EQ(storm->canCastTo(&target), chance == 1);
    }
}

TEST_F(Casts, TauntThoseInRangeAndLongerWithTheirLevel) {
    GameMonster& near = enemy(300);
    GameMonster& far = enemy(900);
    EffectTemplate record;
    record.duration = 4000;
    const int taunt = effectWith("TauntedEffectLogic", record);
    const auto spell = learn(hero(), "TauntLogic", {{"effectTmplId", taunt}, {"perLevel", 0.5}}, reaching(300));
    spell->setSpellLevel(3);
    EXPECT_TRUE(spell->castTo(nullptr));
    EXPECT_THAT(announced, ElementsAre(spell->getId()));
    EXPECT_GE(near.getHatred(hero().getId()), 500000);
    EXPECT_EQ(near.getGameEffectList().front()->getDuration(), 8000);
    EXPECT_LT(far.getHatred(hero().getId()), 500000);
}

TEST_F(Casts, ReplaceTheShieldsOfTheLastCast) {
    GameMonster& monster = enemy(600);
    const int shield = effectWith("ElectricBallShieldEffectLogic");
    const auto spell = learn(hero(), "ElectricBallShieldLogic",
                             {{"shieldEffectId", shield}, {"absorbRatio", 0.5}, {"absorbCount", 3}});
    const auto partner = partnerWith();
    spell->castTo(&hero());
    EXPECT_EQ(effectsOn(*partner, shield).size(), 1);
    const Id first = effectsOn(hero(), shield).at(0)->getId();
    spell->castTo(&hero());
    EXPECT_FALSE(findObject<GameEffect>(first));
    EXPECT_THAT(effectsOn(monster, shield), IsEmpty());
    const float before = hero().getHp();
    hit(monster, hero(), 100);
    EXPECT_EQ(hero().getHp(), before - 50);
    EXPECT_THAT(struck(), testing::Contains(600));  // it strikes back
}

TEST_F(Casts, MakeCopiesThatKeepTheirShare) {
    GameMonster& boss = enemy(900);
    const auto spell = learn(boss, "MultipleSelfSpellLogic",
                             {{"monsterTmpId", 1}, {"monsterCount", 2}, {"hpMaxRatio", 0.3}, {"speedRatio", 2.0}});
    const float hpMax = boss.getMaxHp();
    spell->actOn(&hero());
    const auto copies = place().getGameMonsterList([&](GameMonster* monster) { return monster != &boss; });
    ASSERT_EQ(copies.size(), 2);
    for (const auto& copy : copies) {
        give(*copy, "InvincibleEffectLogic");  // its attributes are computed anew
        EXPECT_NEAR(copy->getHp(), hpMax * 0.3f, 0.5f);
        EXPECT_NEAR(copy->getMaxHp(), hpMax * 0.3f, 0.5f);
        EXPECT_EQ(copy->getSpeed(), boss.getSpeed() * 2);
        EXPECT_FALSE(copy->dropEnabled || copy->getCollisionState());
        EXPECT_EQ(named<GameMonster>(*copy, "bossId").get(), &boss);
    }
    EXPECT_EQ(boss.getHp(), hpMax);
}

// Its enemies are stunned when the time is up; once every copy has fallen it is the boss itself.
TEST_F(Casts, HideABossBehindItsCopiesUntilTheyStrikeOrFall) {
    GameMonster& boss = enemy(900);
    const int itsStun = effectWith("ImprisonEffectLogic"), theirStun = effectWith("ImprisonEffectLogic");
    const Params ends{{"stun1EffectId", itsStun}, {"stun2EffectId", theirStun}};
    for (const bool areBeaten : {true, false}) {
        SCOPED_TRACE(areBeaten);
        const auto spell = learn(boss, "MultipleSelfSpellLogic",
                                 {{"monsterTmpId", 1},
                                  {"monsterCount", 2},
                                  {"hpMaxRatio", 0.3},
                                  {"effectInfoId", buffWith("MultipleSelfCountDownEffectLogic", 1000, ends)}});
        playBlow(*spell, hero());
        playEnd(*spell);
        EXPECT_FALSE(boss.isCanAttacked());
        const auto copies = place().getGameMonsterList([&](GameMonster* one) { return one != &boss && one->isLive(); });
        ASSERT_EQ(copies.size(), 2);
        for (const auto& copy : copies) copy->setMonsterState(MONSTERSTATE_STAND);
        if (areBeaten) copies[0]->setMonsterState(MONSTERSTATE_DEATH);
        EXPECT_FALSE(boss.isCanAttacked());
        if (areBeaten) copies[1]->setMonsterState(MONSTERSTATE_DEATH);
        EXPECT_EQ(boss.isCanAttacked(), areBeaten);
        wait(1100);
        EXPECT_EQ(effectsOn(boss, itsStun).size(), 1);
        EXPECT_EQ(effectsOn(hero(), theirStun).size(), areBeaten ? 0 : 1);
        if (areBeaten) continue;
        EXPECT_EQ(copies[0]->getVariable("backstabTargetId").getLongValue(), hero().getId());
        EXPECT_TRUE(copies[1]->getVariable("backstabDead").getBoolValue());
        EXPECT_EQ(endBackstab(*copies[0]), &boss);  // it has struck
        EXPECT_TRUE(boss.isCanAttacked());
        EXPECT_THAT(effectsOn(hero(), theirStun), IsEmpty());
    }
}

TEST_F(Casts, BurstABlockOfIceWithWhomItHolds) {
    GameMonster& frozen = enemy(900);
    enemy(690);
    enemy(710);
    EffectTemplate beating;
    beating.interval = 500;
    const auto spell = learn(hero(), "GlacierSpellLogic");
    give(frozen, "GlacierEffectLogic",
         {{"spellId", spell->getId()}, {"damageRatio", 0.5}, {"explosionRatio", 2.0}, {"range", 400.0}}, beating,
         &hero());
    wait(600);
    EXPECT_THAT(std::exchange(hits, {}), ElementsAre(Pair(900, 0.5f)));
    frozen.setMonsterState(MONSTERSTATE_DEATH);
    EXPECT_THAT(hits, ElementsAre(Pair(690, 2)));  // round the caster
    wait(600);
    EXPECT_EQ(hits.size(), 1);
}

TEST_F(Casts, CallCopiesOfAPartnerForATime) {
    const uint32_t offered = learn(hero(), "GeneralAttackLogic")->getTmplId();
    const uint32_t foreign = learn(hero(), "GeneralAttackLogic")->getTmplId();
    const auto partner = partnerWith({{offered, 0, 3}});
    ASSERT_GT(partner->getMaxHp(), 0);
    ASSERT_GT(partner->getNumber("damage"), 0);
    const int countDown = buffWith("PartnerMultipleSelfCountDownEffectLogic", 1000);
    learn(*partner, "PartnerMultipleSelfSpellLogic",
          {{"partnerCount", 2},
           {"hpMaxRatio", 0.5},
           {"damageRatio", 0.5},
           {"effectInfoId", countDown},
           {"spellCount", 2},
           {"spellId1", int(foreign)},
           {"spellId2", int(offered)}})
        ->actOn(partner);
    const auto copies = place().getGamePartnerList([&](GamePartner* other) { return other != partner.get(); });
    ASSERT_EQ(copies.size(), 2);
    for (const auto& copy : copies) {
        give(*copy, "ControlImmuneEffectLogic");
        EXPECT_TRUE(copy->isCanAttacked());
        EXPECT_FALSE(hero().checkTargetType(copy, TARGET_ENEMY));
        EXPECT_NEAR(copy->getHp(), partner->getMaxHp() / 2, 0.5f);
        EXPECT_FLOAT_EQ(copy->getNumber("damage"), partner->getNumber("damage") / 2);
        EXPECT_FALSE(copy->findGameSpell(foreign));
        ASSERT_TRUE(copy->findGameSpell(offered));
        EXPECT_EQ(copy->findGameSpell(offered)->getSpellLevel(), 3);
    }
    leaveBattle(*partner);  // as long as one of them fights
    for (const auto& copy : copies) {
        EXPECT_TRUE(partner->isBeExternalControl());
        copy->subvert();
    }
    EXPECT_FALSE(partner->isBeExternalControl());
    wait(1100);
    EXPECT_EQ(place().getGamePartnerList().size(), 1);
}

TEST_F(Casts, KeepTheMasterOfButterfliesOutOfReachWhileTheyFly) {
    GameMonster& master = enemy(900);
    const int weakness = buffWith("ButterflyManWeakEffectLogic", 1000), death = buffWith("ButterflyDeathEffectLogic");
    const auto spell = learn(
        master, "ButterflySpellLogic",
        {{"monsterTmpId", 1},
         {"monsterCount", 3},
         {"deathMonitorEffectInfoId",
          buffWith("ButterflyDeathMonitorEffectLogic", 1000, {{"effectInfoId", weakness}, {"cancelEffectId", death}})},
         {"deathEffectInfoId", death}});
    spell->actOn(&hero());
    wait(900);
    EXPECT_EQ(alive(), 4);
    EXPECT_FALSE(master.isCanAttacked());
    wait(200);
    EXPECT_EQ(alive(), 1);
    EXPECT_TRUE(master.isCanAttacked());
    EXPECT_THAT(effectsOn(master, weakness), IsEmpty());

    spell->actOn(&hero());  // now they are beaten
    for (const auto& one : place().getGameMonsterList()) {
        if (one == &master || !one->isLive()) continue;
        EXPECT_FALSE(master.isCanAttacked());
        one->setMonsterState(MONSTERSTATE_DEATH);
    }
    EXPECT_TRUE(master.isCanAttacked());
    EXPECT_EQ(effectsOn(master, weakness).size(), 1);
}

TEST_F(Casts, HoldMosquitoesUntilTheCastIsOver) {
    const auto spell = learn(enemy(900), "ChangeMosquitoLogic");
    spell->actOn(nullptr);
    EXPECT_THAT(idsOf(spell->getVariable("mosquitoList")), ElementsAre(hero().getId()));
    EXPECT_TRUE(hero().isBeExternalControl());
    EXPECT_TRUE(spell->getVariable("isWait").getBoolValue());
    wait(520);
    spell->actOn(nullptr);  // the same cast: nothing more
    EXPECT_FALSE(spell->getVariable("isWait").getBoolValue());
    playEnd(*spell);
    EXPECT_FALSE(hero().isBeExternalControl());
}

TEST_F(Casts, LeaveAGourdInPlaceOfTheCasterForATime) {
    GameMonster& caster = enemy(900);
    EXPECT_FALSE(learn(caster, "SummonPurpleGourdSpellLogic", {{"monsterTmpId", 77}})->castTo(&hero()));
    EXPECT_TRUE(caster.isLive());
    EXPECT_TRUE(
        learn(caster, "SummonPurpleGourdSpellLogic", {{"monsterTmpId", 1}, {"duration", 1000}})->castTo(&hero()));
    EXPECT_FALSE(caster.isLive());
    wait(900);
    EXPECT_EQ(alive(), 1);
    wait(200);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Casts, ReappearBehindTheTargetForTheNextSpell) {
    GameMonster& boss = enemy(1500);
    const auto next = learn(boss, "GeneralScoffLogic");
    const auto blade = learn(boss, "OnionBladeLogic", {{"nextSpellTmpId", int(next->getTmplId())}});
    hero().setGamePosition({1000, 0, 300});
    for (const auto& [facing, x] : {std::pair{1, 600}, {-1, 1400}}) {
        announced.clear();
        hero().setOrientation(facing);
        blade->castTo(&hero());
        wait(700);
        EXPECT_FALSE(boss.isCanAttacked());
        wait(300);
        EXPECT_TRUE(boss.isCanAttacked());
        EXPECT_EQ(boss.getGamePosition().x, x);
        EXPECT_EQ(boss.getOrientation(), facing);
        EXPECT_THAT(announced, ElementsAre(next->getId()));
    }
}

TEST_F(Casts, ComeBackWhenTheTargetIsGone) {
    GameMonster& boss = enemy(1500);
    GameMonster& target = enemy(1000);
    const auto next = learn(boss, "GeneralScoffLogic");
    learn(boss, "OnionBladeLogic", {{"nextSpellTmpId", int(next->getTmplId())}})->castTo(&target);
    const Id gone = target.getId();
    GameWorld::getInstance()->destroyGameMonster(gone);
    GameWorld::getInstance()->removeGameObject(gone);
    wait(1000);
    EXPECT_TRUE(boss.isCanAttacked());
    EXPECT_EQ(boss.getGamePosition().x, 1500);
    EXPECT_THAT(announced, IsEmpty());
}

TEST_F(Casts, AppearAsOftenAsTheirCountSays) {
    GameMonster& boss = enemy(600);
    const auto next = learn(boss, "GeneralScoffLogic");
    const auto spell = learn(
        boss, "AirSuspendedBombLogic",
        {{"nextSpellTmpId", int(next->getTmplId())}, {"count", 3}, {"width", 400.0}, {"height", 100.0}}, reaching(200));
    boss.addHatred(&hero(), 100);
    boss.setOrientation(-1);
    boss.setNextSpell(spell);
    boss.attack(hero().getId());
    wait(5000);
    EXPECT_THAT(announced, ElementsAre(next->getId(), next->getId(), next->getId()));
    EXPECT_TRUE(spell->getVariable("playing").isNull());
    EXPECT_TRUE(boss.isCanAttacked());
    EXPECT_NE(boss.getMonsterState(), MONSTERSTATE_ATTACK);
    EXPECT_NEAR(boss.getGamePosition().x, 1500, 200);  // the middle of the ground
}

TEST_F(Casts, LeaveABombAndLandOutsideItsBlast) {
    enemy(600);
    enemy(900);
    const auto spell = learn(hero(), "HavocFlashInitiative", {{"bombRadius", 300.0}});
    for (int i = 0; i < 20; ++i) {
        hero().setGamePosition({500, 0, 300});
        spell->castTo(nullptr);
        wait(1200);
        EXPECT_GE(std::abs(hero().getGamePosition().x - 500), 300);
        EXPECT_THAT(struck(), ElementsAre(600));
    }
}

}  // namespace
