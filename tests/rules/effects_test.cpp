// What buffs and debuffs do to those who carry them.
#include <array>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Utils/listening.h"
#include "duel.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/attribute_bonuses.h"
#include "rules/fighting/monster_life.h"
#include "world/combat/BattleAttack.h"

using namespace qd;

namespace {

struct Effects : Duel {};

TEST_F(Effects, AddToAttributesForAsLongAsTheyLast) {
    auto* groups = TemplateManager<AttrGroupDictTemplate>::getInstance();
    auto group = std::make_unique<AttrGroupDictTemplate>(1, 2);
    constexpr int strength = 4;
    group->addAttrList(2, {{strength, {5, 5}}});
    groups->addTemplate(made, std::move(group));

    const float before = hero().getNumber("str");
    const auto effect = give(hero(), "AttrEffectLogic", {{"attrGroupId", int(made)}, {"attrItemId", 2}});
    EXPECT_FLOAT_EQ(hero().getNumber("str"), before + 5);
    effect->setStackNum(3);
    effect->onReset();
    EXPECT_FLOAT_EQ(hero().getNumber("str"), before + 15);
    effect->finish();
    EXPECT_FLOAT_EQ(hero().getNumber("str"), before);

    EffectTemplate beating;
    beating.interval = 1000;
    const auto growing =
        give(hero(), "ContinueAttrEffectLogic", {{"attrGroupId", int(made)}, {"attrItemId", 2}}, beating);
    wait(3100);
    hero().calcEffectAttributes();
    EXPECT_FLOAT_EQ(hero().getNumber("str"), before + 15);
    end(*growing);

    // A partner's rage grows as long as there is somebody to fight, until it strikes home.
    const auto partner = partnerWith();
    give(*partner, "ContinueConditionAttrEffectLogic", {{"attrGroupId", int(made)}, {"attrItemId", 2}}, beating);
    const auto rageAfter = [&, calm = partner->getNumber("str")](int ms) {
        wait(ms);
        return partner->getNumber("str") - calm;
    };
    EXPECT_FLOAT_EQ(rageAfter(1500), 0);
    partner->addHatred(&enemy(700), 1);
    EXPECT_FLOAT_EQ(rageAfter(2000), 10);
    partner->criticalHit = true;
    EXPECT_FLOAT_EQ(rageAfter(1000), 0);
    EXPECT_FLOAT_EQ(rageAfter(1000), 5);
    groups->removeTemplate(made);
}

// What equipment, weapons and collections give. Only the first two count for each layer.
TEST_F(Effects, CarryValuesOfEquipment) {
    constexpr uint16_t strength = 4;
    for (const auto& [rule, layers] : {std::pair{"AttrGroupEffectLogic", 2},
                                       {"ChipEffectLogic", 2},
                                       {"CollectEffectLogic", 1},
                                       {"EquipEffectLogic", 1},
                                       {"PartnerEffectLogic", 1}}) {
        const float before = hero().getNumber("str");
        const auto effect = newEffect(int(effectWith(rule)), &hero());
        effect->attributes = std::make_shared<AttributeMap>(AttributeMap{{strength, {5, 5}}});
        apply(effect, hero());
        effect->setStackNum(2);
        effect->onReset();
        EXPECT_EQ(hero().getNumber("str"), before + 5 * layers) << rule;
        end(*effect);
        EXPECT_EQ(hero().getNumber("str"), before) << rule;
    }
}

TEST_F(Effects, TakeNoLifeWithTheHealthTheyLent) {
    auto* attributes = TemplateManager<AttributeTemplate>::getInstance();
    auto* groups = TemplateManager<AttrGroupDictTemplate>::getInstance();
    auto attribute = std::make_unique<AttributeTemplate>();
    attribute->typeName = "effectHpPercent";
    attributes->addTemplate(made, std::move(attribute));
    auto group = std::make_unique<AttrGroupDictTemplate>(1, 2);
    group->addAttrList(1, {{made, {1, 1}}});
    groups->addTemplate(made, std::move(group));

    for (GeneralGameObject* host : std::array<GeneralGameObject*, 3>{&hero(), partnerWith().get(), &enemy(700)}) {
        const float own = host->getNumber("hpMax");
        const auto lent = give(*host, "AttrEffectLogic", {{"attrGroupId", int(made)}, {"attrItemId", 1}});
        EXPECT_FLOAT_EQ(host->getHp(), 2 * own);
        host->setHp(own / 2, false);
        lent->finish();
        EXPECT_FLOAT_EQ(host->getHp(), 1);
    }
    groups->removeTemplate(made);
    attributes->removeTemplate(made);
}

TEST_F(Effects, BonusesAreWorthWhatTheyAdd) {
    enum : uint16_t { armor = made, damage, movable, unknown };
    auto* table = TemplateManager<AttributeTemplate>::getInstance();
    for (const auto& [id, name] : {std::pair{armor, "armor"}, {damage, "damage"}, {movable, "movable"}}) {
        auto attribute = std::make_unique<AttributeTemplate>();
        attribute->typeName = name;
        attribute->powerCoefficient = 3;
        table->addTemplate(id, std::move(attribute));
    }
    const float before = hero().getNumber("armor");

    const AttributeVector chips{{armor, {2, 0}}, {unknown, {7, 7}}, {armor, {3, 0}}};
    EXPECT_FLOAT_EQ(setAttributeAndGetEffectPower(chips, hero(), 2), 30);
    EXPECT_FLOAT_EQ(hero().getNumber("armor"), before + 10);
    EXPECT_FLOAT_EQ(setAttrAndGetPower(damage, {2, 6}, hero(), 1), 12);
    EXPECT_EQ(setAttrAndGetPower(movable, {0, 0}, hero(), 1), 0);
    EXPECT_FALSE(hero().getFlag("movable"));

    const AttributeMap shares{{damage, {1, 1}}, {armor, {0.5f, 0}}};
    EXPECT_FLOAT_EQ(setAttributePercentAndGetEffectPower(shares, hero(), 1), 1.5f);
    EXPECT_FLOAT_EQ(hero().getNumber("armor"), before * 1.5f + 10);
    for (const unsigned id : {armor, damage, movable}) table->removeTemplate(id);
}

TEST_F(Effects, ChangeSingleAttributes) {
    GameMonster& monster = enemy(700);
    const float speed = monster.getSpeed();
    const auto slow = give(monster, "SpeedChangeEffectLogic", {{"ratio", -0.5}});
    EXPECT_FLOAT_EQ(monster.getSpeed(), speed / 2);
    slow->finish();
    EXPECT_FLOAT_EQ(monster.getSpeed(), speed);

    const auto held = give(monster, "ImprisonEffectLogic");
    EXPECT_FALSE(monster.getFlag("movable"));
    held->finish();
    EXPECT_TRUE(monster.getFlag("movable"));

    MonsterDictContent& level = getTemplate<MonsterDict>(1)->dicts[0];
    const int armor = std::exchange(level.armor, 40);
    GameMonster& armoured = enemy(800);
    give(armoured, "ReduceArmorEffectLogic", {{"reduceRatio", 0.25}});
    EXPECT_FLOAT_EQ(armoured.getNumber("armor"), 30);
    level.armor = armor;

    const float strength = hero().getNumber("damageAddPercent");
    ASSERT_TRUE(hero().getFlag("needBullet"));
    const auto frenzy = give(hero(), "ViolentEffectLogic", {{"damageRatio", 0.5}});
    EXPECT_FLOAT_EQ(hero().getNumber("damageAddPercent"), strength + 0.5f);
    EXPECT_FALSE(hero().getFlag("needBullet"));
    frenzy->finish();
    EXPECT_TRUE(hero().getFlag("needBullet"));

    // A whole number where a real one belongs counts as missing.
    give(monster, "SpeedChangeEffectLogic", {{"ratio", 1}});
    EXPECT_FLOAT_EQ(monster.getSpeed(), speed);
}

// By how much each moves a number of its host, and a flag.
TEST_F(Effects, TuneTheirHostAsTheyAreTold) {
    GameMonster& monster = enemy(700);
    struct Tuning {
        const char* rule;
        Params parameters;
        const char* attribute;
        float factor, summand;
    };
    record<AttributeTemplate>(made).typeName = "speed";
    record<AttrGroupDictTemplate>(made) = AttrGroupDictTemplate(1, 2);
    getTemplate<AttrGroupDictTemplate>(made)->addAttrList(1, {{made, {0.25f, 0}}});
    const Params frenzy{{"speedRatio", 0.5}, {"damageResistPercent", 0.25}};
    for (const Tuning& t : {
             Tuning{"YaViolentEffectLogic", frenzy, "speed", 1.5f, 0},
             Tuning{"YaViolentEffectLogic", frenzy, "fireResistPercent", 1, 0.25f},
             Tuning{"DashSpeedupEffectLogic", {{"ratio", 2.0}}, "speed", 3, 0},
             Tuning{"AttrPercentEffectLogic", {{"attrGroupId", int(made)}}, "speed", 1.25f, 0},
             Tuning{"ButterflyManWeakEffectLogic", {{"damageBeAddPercent", 0.5}}, "coldDamageBeAddPercent", 1, 0.5f},
         }) {
        const float before = monster.getNumber(t.attribute);
        const auto effect = give(monster, t.rule, t.parameters);
        EXPECT_FLOAT_EQ(monster.getNumber(t.attribute), before * t.factor + t.summand) << t.rule << ", " << t.attribute;
        end(*effect);
        EXPECT_FLOAT_EQ(monster.getNumber(t.attribute), before) << t.rule;
    }
    for (const auto& [rule, attribute] :
         {std::pair{"WhirlwindEffectLogic", "attackMovable"}, {"DamageImmuneEffectLogic", "damageImmune"}}) {
        const auto effect = give(monster, rule);
        EXPECT_TRUE(monster.getFlag(attribute));
        end(*effect);
        EXPECT_FALSE(monster.getFlag(attribute));
    }

    give(hero(), "DamageIncreasingEffectLogic", {{"damageMultiple", 0.5f}});
    for (const float more : {0.f, 0.5f, 1.f}) {
        const float before = hero().getNumber("damageAddPercent");
        emit(hero(), ev::DamageIncreasingEvent);
        EXPECT_FLOAT_EQ(hero().getNumber("damageAddPercent"), before + more);
    }
}

TEST_F(Effects, CarryTheirHostBehindWhomItStruck) {
    GameMonster& monster = enemy(900);
    monster.setOrientation(-1);
    const auto spell = learn(hero(), "GeneralAttackLogic");
    give(hero(), "CramponWaveEffectLogic", {{"spellTmplId", int(spell->getTmplId())}});
    hit(hero(), monster, 1);
    wait(1000);
    EXPECT_EQ(hero().getGamePosition().x, 500);
    monster.setHp(1000, false);
    strike(*spell, monster);
    wait(1000);
    EXPECT_EQ(hero().getGamePosition().x, 900 + hero().getBoxSize().x);
    EXPECT_EQ(hero().getOrientation(), -1);
}

TEST_F(Effects, HealOnEachBeat) {
    hero().setHp(100, false);
    EffectTemplate record;
    record.interval = 100;
    record.duration = 300;
    give(hero(), "AutoRecoverByPercentEffectLogic", {{"ratio", 0.05}}, record);
    wait(150);
    EXPECT_FLOAT_EQ(hero().getHp(), 100 + hero().getMaxHp() * 0.05f);
    wait(1000);
    EXPECT_FLOAT_EQ(hero().getHp(), 100 + hero().getMaxHp() * 0.15f);
    EXPECT_TRUE(hero().getGameEffectList([](GameEffect* e) { return e->getTmplId() == made; }).empty());
}

TEST_F(Effects, ShieldsTakeTheDamageFirst) {
    GameMonster& monster = enemy(700);
    const auto partner = partnerWith();
    for (GeneralGameObject* host : std::array<GeneralGameObject*, 2>{&hero(), partner.get()}) {
        const auto shield = give(*host, "ShieldEffectLogic", {{"ShieldPercentRatio", 5}});
        const float full = host->getHp();
        const float size = host->getShield();
        EXPECT_FLOAT_EQ(size, host->getNumber("hpMax") * 0.05f);
        hit(monster, *host, size * 0.6f);
        EXPECT_FLOAT_EQ(host->getHp(), full);
        hit(monster, *host, size * 0.6f);
        EXPECT_FLOAT_EQ(host->getHp(), full - size * 0.2f);
        EXPECT_FLOAT_EQ(host->getShield(), 0);
        EXPECT_NE(host->getGameEffect(shield->getId()), nullptr);  // until the next blow
        hit(monster, *host, 10);
        EXPECT_EQ(host->getGameEffect(shield->getId()), nullptr);
    }
}

// What three blows of forty have cost by each of them.
TEST_F(Effects, HoldBackTheirPartOfEachBlow) {
    GameMonster& attacker = enemy(700);
    const auto spell = learn(hero(), "GeneralAttackLogic", {{"recoverRatio", 100.0}});
    struct Case {
        const char* rule;
        Params parameters;
        std::vector<float> lost;
    };
    for (const Case& c : {
             Case{"DamageResistEffectLogic", {{"ratio", 1.0}}, {0, 0, 0}},
             Case{"DamageResistEffectLogic", {{"ratio", 0.0}}, {40, 80, 120}},
             Case{"ElectricBallShieldEffectLogic",
                  {{"castSpell", spell->getId()}, {"absorbRatio", 0.75}, {"absorbCount", 2}},
                  {10, 20, 60}},
             Case{"GuardBossPartnerShieldEffectLogic", {{"ShieldPercentRatio", 5}}, {0, 30, 70}},
             // Its last blow heals whatever that has cost.
             Case{
                 "ShieldAndRecoverAfterBrokenEffectLogic", {{"shield", 50.0}, {"spellId", spell->getId()}}, {0, 0, 40}},
         }) {
        hero().setHp(hero().getMaxHp(), false);
        const auto effect = give(hero(), c.rule, c.parameters);
        std::vector<float> lost;
        for (int blow = 0; blow < 3; ++blow) {
            hit(attacker, hero(), 40);
            lost.push_back(hero().getMaxHp() - hero().getHp());
        }
        EXPECT_EQ(lost, c.lost) << c.rule;
        end(*effect);
    }
}

TEST_F(Effects, SendAShieldedBossAfterItsTarget) {
    run().setPauseLevel(0);
    GameMonster& boss = enemy(1500);
    boss.setMonsterState(MONSTERSTATE_STAND);
    boss.currentTargetId = hero().getId();
    EffectTemplate beating;
    beating.interval = 100;
    give(boss, "GuardBossShieldEffectLogic", {{"ShieldPercentRatio", 50}, {"speed", 300.0}}, beating);
    run().setPauseLevel(1);  // only the effect moves it
    wait(1100);
    EXPECT_LT(boss.getGamePosition().x, 1300);
    hit(hero(), boss, 40);
    EXPECT_EQ(boss.getHp(), boss.getMaxHp());
    hit(hero(), boss, 40);
    EXPECT_EQ(boss.getHp(), boss.getMaxHp() - 30);
}

TEST_F(Effects, DropTheirStonesASecondApart) {
    GameMonster& boss = enemy(900);
    boss.currentTargetId = hero().getId();
    partnerWith()->setGamePosition({650, 0, 300});  // out of their reach
    record<PosTemplate>(made).positionList = {{500, 300}, {500, 300}, {500, 300}};
    auto& stones = record<RandomRegionalAttackTemplate>(made);
    stones.amount = 3;
    stones.type = 1;
    stones.posTmplId = made;
    stones.attackRadius = 100;
    const auto spell = learn(boss, "RandomRegionalAttackLogic");
    EffectTemplate beating;
    beating.interval = 5000;
    give(boss, "RandomRegionalAttackEffectLogic",
         {{"spellId", spell->getId()}, {"randomRegionalAttackTmplId", int(made)}}, beating);
    int hits = 0;
    listeners.add("DefendBegin", [&](base::Event&) { ++hits; });
    wait(5000);
    for (const int fallen : {1, 2, 3, 3}) {
        wait(1000);
        EXPECT_EQ(hits, fallen);
    }

    // Burning drops fall together.
    GameMonster& dragon = enemy(900);
    const auto rain = learn(dragon, "GeneralAttackLogic");
    give(dragon, "FireRainEffectLogic",
         {{"spellId", rain->getId()}, {"randomRegionTmpId", int(made)}, {"radius", 100.0}}, beating);
    hits = 0;
    boss.setMonsterState(MONSTERSTATE_DEATH);
    wait(5900);
    EXPECT_EQ(hits, 3);
}

TEST_F(Effects, ThrowDamageBackOnlyOnce) {
    GameMonster& monster = enemy(700);
    give(hero(), "ReboundEffectLogic", {{"ReboundPercentRatio", 0.5}});
    give(monster, "ReboundEffectLogic", {{"ReboundPercentRatio", 1.0}});
    const float mine = hero().getHp(), its = monster.getHp();
    hit(monster, hero(), 40);
    EXPECT_FLOAT_EQ(hero().getHp(), mine - 40);
    EXPECT_FLOAT_EQ(monster.getHp(), its - 20);

    GameMonster& other = enemy(800);
    const auto partner = partnerWith();
    give(*partner, "ReboundAttrEffectLogic");
    for (const auto& [name, value] : {std::pair{"reboundDamage", 15}, {"sunderAmor", 1}, {"sunderPhysicalResist", 1}})
        addToAttribute(partner->get(name), AttributePart::Base, value);
    hit(other, *partner, 40);
    EXPECT_FLOAT_EQ(other.getHp(), other.getMaxHp() - 15);
}

TEST_F(Effects, SplashOnlyThoseBesideTheTarget) {
    GameMonster &struck = enemy(700), &beside = enemy(750), &far = enemy(1000);
    give(hero(), "SpurtingEffectLogic", {{"triggerRatio", 1.0}, {"radius", 100}});
    addToAttribute(hero().get("rangeAttackRate"), AttributePart::Base, 0.5f);
    std::vector<Id> splashed;
    listeners.on<BattleAttack>("AttackBegin", [&](BattleAttack* attack) {
        if (attack->getDamagePropertyType() == ATTACK_SPLASH) splashed.push_back(attack->getTarget()->getId());
    });
    hit(hero(), struck, 40);
    EXPECT_THAT(splashed, testing::ElementsAre(beside.getId()));
    EXPECT_TRUE(far.isActive());
}

TEST_F(Effects, OfAStormSpareOnlyItsEye) {
    enemy(700);
    GameMonster& outside = enemy(701);
    const auto spell = learn(hero(), "GeneralAttackLogic");
    const auto storm = give(
        hero(), "CherryStormEffectLogic",
        {{"spellId", spell->getId()}, {"posX", 500.0}, {"posZ", 300.0}, {"stormRange", 200.0}, {"damageRatio", 1.0}});
    std::vector<Id> struck;
    listeners.on<BattleAttack>("DefendBegin",
                               [&](BattleAttack* attack) { struck.push_back(attack->getTarget()->getId()); });
    getStrategy<EffectLogic>("CherryStormEffectLogic")->heartbeat(&hero(), storm);
    EXPECT_THAT(struck, testing::ElementsAre(outside.getId()));
}

TEST_F(Effects, StopABossAtItsThresholds) {
    GameMonster& boss = enemy(700);
    const auto effect = give(boss, "BossKing1HpAdjustEffectLogic",
                             {{"curHpRatioIndx", 1}, {"hpRatioCount", 2}, {"hpRatio1", 0.6}, {"hpRatio2", 0.3}});
    SpellTemplate anywhere;
    anywhere.castRangeXMax = anywhere.castRangeY = 900;
    const auto answer = learn(boss, "GeneralScoffLogic", {}, anywhere);
    effect->setVariable("spellTmpId", int(answer->getTmplId()));
    boss.currentTargetId = hero().getId();
    const float full = boss.getMaxHp();
    boss.setHp(full * 0.7f, false);
    hit(hero(), boss, full * 0.5f);
    EXPECT_NEAR(boss.getHp(), full * 0.6f, 0.01f);
    EXPECT_EQ(boss.castingSpell, answer);
    boss.setHp(full * 0.2f, false);
    hit(hero(), boss, 1);
    EXPECT_NEAR(boss.getHp(), full * 0.3f, 0.01f);  // raised to it
    EXPECT_EQ(boss.getGameEffect(effect->getId()), nullptr);
}

TEST_F(Effects, StunTheirHostForTheirTimeAtMost) {
    GameMonster& monster = enemy(700);
    EffectTemplate record;
    record.duration = record.interval = 200;
    record.isControlDebuff = true;
    give(monster, "StunEffectLogic", {}, record);
    EXPECT_EQ(monster.getMonsterState(), MONSTERSTATE_STUN);
    wait(500);
    EXPECT_EQ(monster.getMonsterState(), MONSTERSTATE_STAND);

    addToAttribute(hero().get("controlDebuffDurationReduce"), AttributePart::Base, 1);
    EXPECT_EQ(give(hero(), "StunEffectLogic", {}, record), nullptr);  // shaken off at once
    EXPECT_EQ(hero().getAvatarState(), AVATARSTATE_STAND);
}

TEST_F(Effects, StunForAsLongAsTheLongestLasts) {
    run().setPauseLevel(0);
    GameMonster& monster = enemy(700);
    const auto partner = partnerWith();
    const std::array<GeneralGameObject*, 3> everybody{&hero(), partner.get(), &monster};
    const auto sways = [&] {
        return std::tuple(hero().getAvatarState() == AVATARSTATE_STUN, partner->getPartnerState() == PARTNERSTATE_STUN,
                          monster.getMonsterState() == MONSTERSTATE_STUN);
    };
    const auto stunAll = [&](int duration) {
        EffectTemplate record;
        record.duration = duration;
        record.interval = -1;
        for (auto* fighter : everybody) EXPECT_TRUE(give(*fighter, "StunEffectLogic", {}, record));
    };
    const std::tuple all{true, true, true}, none{false, false, false};
    stunAll(2000);
    stunAll(200);
    wait(500);
    EXPECT_EQ(sways(), all);  // the short one's end frees nobody

    for (auto* fighter : everybody)
        give(*fighter, "RepelEffectLogic", {{"speed", 400.0}, {"distance", 40.0}, {"throwId", hero().getId()}});
    EXPECT_EQ(sways(), none);
    wait(500);
    EXPECT_EQ(sways(), all);  // nor does a push
    wait(1100);
    EXPECT_EQ(sways(), none);
}

TEST_F(Effects, ThawTheFrozenWhole) {
    hero().setHp(10, false);
    give(hero(), "FrozenNirvanaEffectLogic", {{"attrGroupId", 0}, {"attrItemId", 0}, {"resId", 0}})->finish();
    EXPECT_EQ(hero().getHp(), hero().getMaxHp());
}

TEST_F(Effects, LoseNoBeatToAPause) {
    EffectTemplate record;
    record.duration = 6000;
    record.interval = 1000;
    const auto effect = give(hero(), "AttrEffectLogic", {}, record);
    wait(1500);
    run().setPauseLevel(7);
    wait(10'000);
    run().setPauseLevel(1);
    wait(4300);
    EXPECT_TRUE(hero().getGameEffect(effect->getId()));
    wait(1500);
    EXPECT_FALSE(hero().getGameEffect(effect->getId()));
}

TEST_F(Effects, MoveTheirHostAgainstItsWill) {
    run().setPauseLevel(0);
    GameMonster& monster = enemy(700);
    const float x = monster.getGamePosition().x;
    const auto push =
        give(monster, "RepelEffectLogic", {{"speed", 400.0}, {"distance", 200.0}, {"throwId", hero().getId()}});
    EXPECT_TRUE(monster.isBeExternalControl());
    wait(200);
    const float halfWay = monster.getGamePosition().x;
    EXPECT_GT(halfWay, x + 50);
    wait(600);
    EXPECT_FALSE(monster.isBeExternalControl());
    EXPECT_TRUE(monster.getVariable("moveX").isNull());
    EXPECT_FALSE(monster.getGameEffect(push->getId()));

    GameMonster& other = enemy(900);
    give(other, "BeAttackedFlyEffectLogic", {{"flyX", 200}, {"flyY", 150}, {"flySpeed", 500}}, {}, &hero());
    float top = 0;
    for (int i = 0; i < 50; ++i) {
        wait(20);
        top = std::max(top, other.getGamePosition().y);
    }
    EXPECT_NEAR(top, 150, 10);
    EXPECT_FLOAT_EQ(other.getGamePosition().y, 0);
    EXPECT_GE(other.getGamePosition().x, 1050);
}

TEST_F(Effects, HoldWhomTheyDrawTogetherOnlyWhileTheyLast) {
    run().setPauseLevel(0);
    EffectTemplate record;
    record.duration = 600;
    record.interval = 100;
    const Params place{{"posX", 640.f}, {"posY", 0.f}, {"posZ", 200.f}};
    for (const char* logic : {"MonsterControlEffectLogic", "MagneticGrenadeEffectLogic"}) {
        SCOPED_TRACE(logic);
        GameMonster& drawn = enemy(900);
        const auto spell = learn(hero(), "MagneticGrenadeLogic", {{"castRange", 600}, {"controlSpeed", 900}});
        Params known = place;
        known["spellId"] = spell->getId();
        for (const auto& [name, value] : place) spell->setVariable(name, value);
        give(hero(), logic, known, record);
        wait(500);
        EXPECT_TRUE(drawn.isBeExternalControl());
        EXPECT_LT(drawn.getGamePosition().x, 750);
        wait(300);
        EXPECT_FALSE(drawn.isBeExternalControl());
    }
}

TEST_F(Effects, LetGoOnlyOfWhomTheyHoldThemselves) {
    run().setPauseLevel(0);
    EffectTemplate record;
    record.duration = 300;
    record.interval = -1;
    for (const char* logic : {"IcePrisonEffectLogic", "CharmEffectLogic", "SteelChainEffectLogic"}) {
        SCOPED_TRACE(logic);
        for (const bool isHeldBefore : {false, true}) {
            GameMonster& monster = enemy(900);
            if (isHeldBefore)
                leaveBattle(monster);
            else
                monster.setGamePosition({900, 300, 300});  // and they let nobody hang in the air
            give(monster, logic, {}, record);
            monster.sluggish();  // as a thief when it is hit
            EXPECT_TRUE(monster.isBeExternalControl());
            wait(600);
            EXPECT_EQ(monster.isBeExternalControl(), isHeldBefore);
            EXPECT_EQ(monster.getGamePosition().y, 0);
        }
    }
}

// The last one holds him, whenever the first lets go; and all stand on the ground again.
TEST_F(Effects, HoldSomebodyOneAfterTheOther) {
    run().setPauseLevel(0);
    const std::pair<const char*, Params> holds[] = {
        {"IcePrisonEffectLogic", {}},
        {"CharmEffectLogic", {}},
        {"SteelChainEffectLogic", {{"posX", 700.f}, {"posY", 0.f}, {"posZ", 200.f}}},
        {"BeAttackedFlyEffectLogic", {{"flyX", 200}, {"flyY", 150}, {"flySpeed", 500}}},
        {"MultipleDamageAndHitToAirLogic",
         {{"hitTimes", 2}, {"upSpeed", 500.}, {"downSpeed", 600.}, {"flyTime", 0.2}, {"floatTime", 0.2}}},
        {"RepelEffectLogic", {{"speed", 400.}, {"distance", 200.}}},
    };
    EffectTemplate record;
    record.duration = 700;
    record.interval = -1;
    for (const auto& [first, itsParams] : holds) {
        for (const auto& [second, params] : holds) {
            SCOPED_TRACE(std::string(first) + ", then " + second);
            const Ref<GamePartner> partner = partnerWith();
            GameMonster& monster = enemy(900);
            for (GeneralGameObject* fighter : std::array<GeneralGameObject*, 3>{&hero(), partner.get(), &monster}) {
                GeneralGameObject* other = fighter == &monster ? static_cast<GeneralGameObject*>(&hero()) : &monster;
                give(*fighter, first, itsParams, record, other);
                wait(200);
                const bool isFrozen = std::string(second) == "IcePrisonEffectLogic";
                give(*fighter, second, params, record, other);
                wait(600);
                EXPECT_TRUE(!isFrozen || (fighter->isBeExternalControl() && fighter->getGamePosition().y == 0));
                wait(1500);
                EXPECT_FALSE(fighter->isBeExternalControl());
                EXPECT_EQ(fighter->getGamePosition().y, 0);
            }
            killMonster(monster, 0);
            partner->die();
        }
    }
}

TEST_F(Effects, OrderAPartnersHelpOnlyWhenItIsNeeded) {
    GameMonster& monster = enemy(700);
    const auto partner = partnerWith();
    const auto spell = learn(*partner, "GeneralAttackLogic");
    const int spellId = int(spell->getTmplId());
    const auto isOrdered = [&](GeneralGameObject& struck, float life) {
        partner->orderedSpell = nullptr;
        struck.setHp(struck.getNumber("hpMax") * life, false);
        hit(monster, struck, 0);
        return partner->orderedSpell == spell;
    };
    const auto care = give(*partner, "HpDetectionEffectLogic", {{"hpRatio1", 0.3}, {"spellTmpId", spellId}});
    EXPECT_FALSE(isOrdered(hero(), 0.35f));
    EXPECT_TRUE(isOrdered(hero(), 0.25f));
    EXPECT_EQ(spell->ownerExtraId, hero().getId());
    EXPECT_FALSE(isOrdered(hero(), 0.25f));  // it is on its way
    end(*care);

    EffectTemplate beating;
    beating.interval = 1000;
    const auto never = give(*partner, "HavocFlashEffectLogic", {{"ratio", 0.0}, {"spellTmplId", spellId}}, beating);
    EXPECT_FALSE(isOrdered(*partner, 1));
    end(*never);
    give(*partner, "HavocFlashEffectLogic", {{"ratio", 1.0}, {"spellTmplId", spellId}}, beating);
    EXPECT_TRUE(isOrdered(*partner, 1));
    EXPECT_FALSE(isOrdered(*partner, 1));
    wait(1100);
    EXPECT_TRUE(isOrdered(*partner, 1));
}

TEST_F(Effects, HelpInNeedOnceABeat) {
    GameMonster& monster = enemy(700);
    const int help = buffWith("InvincibleEffectLogic", 100);
    EffectTemplate beating;
    beating.interval = 1000;
    give(hero(), "HpDetectionTriggerBuffEffectLogic", {{"hpRatio", 0.3}, {"effectInfoId", help}}, beating);
    const auto isHelpedAt = [&](float life) {
        hero().setHp(hero().getMaxHp() * life, false);
        hit(monster, hero(), 0);
        const bool isHelped = !effectsOn(hero(), help).empty();
        wait(200);
        return isHelped;
    };
    EXPECT_FALSE(isHelpedAt(0.35f));
    EXPECT_TRUE(isHelpedAt(0.25f));
    EXPECT_FALSE(isHelpedAt(0.25f));
    wait(1000);
    EXPECT_TRUE(isHelpedAt(0.25f));
}

TEST_F(Effects, HurtOnEachBeatAsOftenAsTheyAreLayered) {
    for (const float x : {550, 850, 1000, 1051}) enemy(x);
    GameMonster& host = enemy(900);
    addToAttribute(hero().get("damage"), AttributePart::Base, 100);
    const float once = hero().getNumber("damage");
    ASSERT_GE(once, 100);
    std::vector<float> struck;
    float strength = 0;
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* attack) {
        struck.push_back(attack->getTarget()->getGamePosition().x);
        strength = attack->data->damage->value();
        attack->cancel();
    });
    EffectTemplate beating;
    beating.interval = 1000;
    const std::vector<float> itself{900}, allRoundIt{850, 900, 1000};
    for (const auto& [rule, victims] : {std::pair{"AreaHpReduceEffectLogic", allRoundIt},
                                        {"ContinueHpReduceEffectLogic", itself},
                                        {"PoisonOfKissEffectLogic", itself}}) {
        SCOPED_TRACE(rule);
        const auto step = newStep(*learn(hero(), "GeneralAttackLogic"));
        const auto effect = give(host, rule, {{"actionId", step->getId()}, {"radius", 150.0}}, beating, &hero());
        for (const int layers : {1, 3}) {
            effect->setStackNum(layers);
            struck.clear();
            wait(1020);
            EXPECT_THAT(struck, testing::UnorderedElementsAreArray(victims));
            EXPECT_FLOAT_EQ(strength, once * layers);
        }
        finish(*effect);
    }
}

// Whom each strikes, and how hard for its spell.
TEST_F(Effects, StrikeOnEachBeatWithTheirSpell) {
    for (const float x : {600, 850, 1000}) enemy(x);
    GameMonster& host = enemy(900);
    const auto spell = learn(hero(), "GeneralAttackLogic", {{"castRange", 150}});
    std::vector<float> struck;
    float ratio = 0;
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* attack) {
        struck.push_back(attack->getTarget()->getGamePosition().x);
        ratio = attack->getEffectRatio();
        attack->cancel();
    });
    struct Case {
        const char* rule;
        Params parameters;
        std::vector<float> victims;
        float ratio;
    };
    EffectTemplate beating;
    beating.interval = 1000;
    for (const Case& c : {
             Case{"ElectricBallArcEffectLgic", {{"range", 150.0}, {"ratio", 2.0}}, {850, 900, 1000}, 2},
             Case{"ButterflyDamageEffectLogic", {{"range", 60.0}}, {850, 900}, 1},
             Case{"FullAttackEffectLogic", {}, {600}, 1}, Case{"CharmEffectLogic", {{"damageRatio", 0.5}}, {900}, 0.5f},
             Case{"ToxicLepidopterEffectLogic", {}, {900}, 3},  // once for each layer
         }) {
        const auto effect = give(host, c.rule, c.parameters, beating, &hero());
        effect->setVariable("spellId", spell->getId());
        effect->setStackNum(3);
        struck.clear();
        wait(1020);
        EXPECT_THAT(struck, testing::UnorderedElementsAreArray(c.victims)) << c.rule;
        EXPECT_FLOAT_EQ(ratio, c.ratio) << c.rule;
        end(*effect);
    }
}

TEST_F(Effects, WoundByAShareOfTheWholeLife) {
    GameMonster& monster = enemy(700);
    EffectTemplate beating;
    beating.interval = 1000;
    give(monster, "SeriousInjuryEffectLogic", {{"ratio", 0.2}}, beating, &hero())->setStackNum(2);
    wait(1100);
    EXPECT_FLOAT_EQ(monster.getHp(), monster.getMaxHp() * 0.6f);
}

TEST_F(Effects, StrikeWhomTheyLiftAsOftenAsTheirNumberSays) {
    run().setPauseLevel(0);
    EffectTemplate beating;
    beating.duration = 1900;
    beating.interval = 500;
    int blows = 0;
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* attack) {
        ++blows;
        attack->cancel();
    });
    for (const bool isTooHeavy : {false, true}) {  // then it is struck on each beat
        GameMonster& monster = enemy(900);
        if (isTooHeavy) give(monster, "ControlImmuneEffectLogic");
        blows = 0;
        give(monster, "MultipleDamageAndHitToAirLogic",
             {{"actionId", newStep(*learn(hero(), "GeneralAttackLogic"))->getId()},
              {"hitTimes", 3},
              {"upSpeed", 500.},
              {"downSpeed", 600.},
              {"flyTime", 0.2},
              {"floatTime", 0.2}},
             beating, &hero());
        wait(2500);
        EXPECT_EQ(blows, isTooHeavy ? 5 : 3);
    }
}

// As hard as it was high.
TEST_F(Effects, CrashWithWhomTheyCarryUp) {
    run().setPauseLevel(0);
    std::vector<float> blows;
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* attack) {
        blows.push_back(attack->getEffectRatio());
        attack->cancel();
    });
    for (const bool isShotDown : {false, true}) {
        GameMonster& carrier = enemy(700);
        give(carrier, "UpFlyEffectLogic",
             {{"targetId", hero().getId()},
              {"flyHeight", 400.0},
              {"flySpeed", 400.0},
              {"actionId", newStep(*learn(carrier, "GeneralAttackLogic"))->getId()}});
        wait(500);
        EXPECT_NEAR(hero().getGamePosition().y, 200, 20);
        if (isShotDown) carrier.setHp(0, false);
        wait(1500);
        EXPECT_EQ(hero().getGamePosition().y, 0);
        EXPECT_FALSE(carrier.isLive());
    }
    EXPECT_THAT(blows, testing::ElementsAre(testing::FloatNear(1, 0.05f), testing::FloatNear(0.5f, 0.05f)));
}

TEST_F(Effects, HealLessWhileTheyHurt) {
    const float before = hero().getNumber("beTreatmentEffectPercent");
    const auto wound = give(hero(), "TraumaEffectLogic", {{"percent", 0.2}});
    EXPECT_FLOAT_EQ(hero().getNumber("beTreatmentEffectPercent"), before - 0.2f);
    wound->setStackNum(2);
    wound->onReset();
    EXPECT_FLOAT_EQ(hero().getNumber("beTreatmentEffectPercent"), before - 0.4f);
    end(*wound);

    EffectTemplate twice;
    twice.stack = 2;
    const int stun = effectWith("StunEffectLogic");
    const auto deep = give(hero(), "TraumaEffectLogic", {{"stunEffectId", stun}}, twice);
    EXPECT_TRUE(effectsOn(hero(), stun).empty());
    deep->setStackNum(2);
    deep->onReset();
    EXPECT_EQ(effectsOn(hero(), stun).size(), 1);
    EXPECT_FALSE(hero().getGameEffect(deep->getId()));
}

TEST_F(Effects, HealByWhatTheirSpellHits) {
    GameMonster& monster = enemy(700);
    const auto spell = learn(hero(), "GeneralAttackLogic"), other = learn(hero(), "GeneralAttackLogic");
    give(hero(), "HpRecoveryEffectLogic", {{"spellId", spell->getId()}});
    const auto healedBy = [&](const Ref<GameSpell>& means, float wound) {
        hero().setHp(hero().getMaxHp() - wound, false);
        monster.setHp(monster.getMaxHp(), false);
        const float before = hero().getHp();
        means ? strike(*means, monster) : hit(hero(), monster, 30);
        return std::pair(hero().getHp() - before, monster.getMaxHp() - monster.getHp());
    };
    EXPECT_EQ(healedBy(nullptr, 500).first, 0);
    EXPECT_EQ(healedBy(other, 500).first, 0);
    const auto [healed, hurt] = healedBy(spell, 500);
    EXPECT_GT(hurt, 0);
    EXPECT_GE(healed, hurt);  // the last hit counts whole
    EXPECT_EQ(healedBy(spell, 1).first, 1);
}

TEST_F(Effects, LendTheirSkillWhileOneOfTheLendersLives) {
    const int skill = int(learn(hero(), "GeneralAttackLogic")->getTmplId());
    GameMonster &first = enemy(700), &second = enemy(800);
    for (GameMonster* lender : {&first, &second})
        give(*lender, "ControlTemporarySpellEffectLogic", {{"spellTmpId", skill}});
    ASSERT_TRUE(hero().getTemporarySpell());
    killMonster(first, 0);
    EXPECT_TRUE(hero().getTemporarySpell());
    killMonster(second, 0);
    EXPECT_FALSE(hero().getTemporarySpell());
}

TEST_F(Effects, LetGoOfWhomTheyHaveEntwined) {
    GameMonster& monster = enemy(700);
    const auto vine =
        give(monster, "ImprisonTargetEffectLogic", {{"imprisonEffectId", int(effectWith("ImprisonEffectLogic"))}});
    EXPECT_FALSE(monster.getFlag("movable"));
    end(*vine);
    EXPECT_TRUE(monster.getFlag("movable"));

    EffectTemplate beating;
    beating.interval = 1000;
    give(monster, "ImprisonOverTimeEffectLogic", {{"imprisonEffectId", int(effectWith("ImprisonEffectLogic"))}},
         beating);
    EXPECT_TRUE(hero().getFlag("movable"));
    wait(1100);
    EXPECT_FALSE(hero().getFlag("movable"));
}

TEST_F(Effects, ShakeOffALayerWithEachButterfly) {
    const int dust = effectWith("ImprisonEffectLogic");
    const auto layers = newEffect(dust, &hero());
    apply(layers, hero());
    layers->setStackNum(2);
    const auto spell = learn(enemy(1500), "GeneralAttackLogic");
    int stings = 0;
    listeners.add("DefendBegin", [&](base::Event&) { ++stings; });
    for (const int left : {1, 0}) {
        GameMonster& butterfly = enemy(600);
        give(butterfly, "ButterflyDeathEffectLogic",
             {{"spellId", spell->getId()}, {"range", 200.0}, {"reducedEffectId", dust}, {"damageRatio", 1.0}});
        killMonster(butterfly, 0);
        EXPECT_EQ(effectsOn(hero(), dust).size(), left);
        EXPECT_EQ(layers->getStackNum(), 1);
    }
    EXPECT_EQ(stings, 2);
}

TEST_F(Effects, LeaveWhatFollowsThem) {
    GameMonster& monster = enemy(900);
    const int next = buffWith("ImprisonEffectLogic");
    EffectTemplate brief;
    brief.duration = 300;
    brief.interval = -1;
    give(monster, "CharmEffectLogic", {{"effectInfoId", next}}, brief, &hero());
    EXPECT_TRUE(effectsOn(monster, next).empty());
    wait(400);
    EXPECT_EQ(effectsOn(monster, next).size(), 1);

    EffectTemplate debuff, beating;
    debuff.type = 2;
    beating.interval = 1000;
    const auto trouble = give(hero(), "SpeedChangeEffectLogic", {}, debuff);
    hero().setHp(100, false);
    give(hero(), "YaViolentEffectLogic",
         {{"effectInfoId", next}, {"spellId", learn(hero(), "GeneralAttackLogic")->getId()}, {"recoveryHpRatio", 1.0}},
         beating);
    EXPECT_FALSE(hero().getGameEffect(trouble->getId()));
    wait(1100);
    EXPECT_GT(hero().getHp(), 100);
    EXPECT_TRUE(effectsOn(hero(), next).empty());
    hero().getCurrentWeapon()->startFire();  // it ends her frenzy
    EXPECT_EQ(effectsOn(hero(), next).size(), 1);
}

TEST_F(Effects, TurnTheTauntedRound) {
    const auto partner = partnerWith();
    for (const char* logic : {"TauntedEffectLogic", "RecoveryTauntEffectLogic"}) {
        GameMonster& monster = enemy(700);
        monster.addHatred(partner, 1000);
        monster.reCalDefaultTarget();
        ASSERT_EQ(monster.getDefaultTarget(), partner);
        give(monster, logic, {}, {}, &hero());
        EXPECT_EQ(monster.getDefaultTarget(), &hero()) << logic;
    }
}

TEST_F(Effects, FollowOnlyTheirOwnSpell) {
    GameMonster& monster = enemy(700);
    const auto first = learn(hero(), "GeneralAttackLogic"), other = learn(hero(), "GeneralAttackLogic");
    give(hero(), "TriggerSpellEffectLogic", {{"triggerSpellTmplId", int(first->getTmplId())}, {"castSpellTmplId", 7}});
    std::vector<int> followed;
    listen(listeners, ev::TriggerSpell, [&](IdInt& next) { followed.push_back(next.value); });
    strike(*other, monster);
    hit(hero(), monster, 0);
    EXPECT_TRUE(followed.empty());
    strike(*first, monster);
    EXPECT_THAT(followed, testing::ElementsAre(7));

    followed.clear();
    listen(listeners, ev::PassiveSkill, [&](IdInt& next) { followed.push_back(next.value); });
    give(hero(), "BeAttackEffectLogic", {{"castSpellTmplId", 8}});
    hit(monster, hero(), 1);
    EXPECT_THAT(followed, testing::ElementsAre(8));
}

TEST_F(Effects, WaitForTheirOwnHostsDeath) {
    const auto spell = learn(hero(), "GeneralAttackLogic");
    std::vector<Id> casters;
    std::vector<float> burst;
    listen(listeners, ev::CastingSpell, [&](Casting& casting) { casters.push_back(casting.targetId); });
    listeners.on<BattleAttack>("DefendBegin", [&](BattleAttack* attack) {
        burst.push_back(attack->getTarget()->getGamePosition().x);
        attack->cancel();
    });
    GameMonster &host = enemy(900), &other = enemy(950);
    enemy(1000);
    enemy(1101);
    give(host, "DeathCastPoisonEffectLogic", {{"GameSpellId", spell->getId()}});
    give(host, "PoisonOfKissEffectLogic", {{"actionId", newStep(*spell)->getId()}, {"radius", 200.0}});
    killMonster(other, 0);
    wait(600);
    EXPECT_TRUE(casters.empty() && burst.empty());
    killMonster(host, 0);
    EXPECT_THAT(casters, testing::ElementsAre(host.getId()));
    wait(600);
    EXPECT_THAT(burst, testing::ElementsAre(1000));
}

TEST_F(Effects, LetTheirHostRiseAgainWithWhatItHasGathered) {
    for (const auto& [gathered, share] : {std::pair{0.1, 0.2f}, {0.5, 0.5f}, {0.9, 0.8f}}) {
        GameMonster& host = enemy(900);
        const float full = host.getMaxHp();
        give(host, "RecoverAndSpawnMonsterEffectLogic",
             {{"hp", gathered}, {"minHp", 0.2}, {"maxHp", 0.8}, {"monsterTmpId", 1}});
        killMonster(host, 0);
        ASSERT_EQ(alive(), 1);
        EXPECT_FLOAT_EQ(place().getGameMonsterList().back()->getHp(), full * share);
        killOne();
    }
}

TEST_F(Effects, LetABallOfLightningGoOut) {
    GameMonster& ball = enemy(900);
    EffectTemplate brief;
    brief.duration = 800;
    brief.interval = 400;
    give(ball, "ElectricBallArcEffectLgic", {}, brief);
    wait(700);
    EXPECT_TRUE(ball.isLive());
    wait(300);
    EXPECT_FALSE(ball.isLive());
}

TEST_F(Effects, HoldNobodyWhoCannotBeHeld) {
    run().setPauseLevel(0);
    GameMonster& monster = enemy(900);
    give(monster, "ControlImmuneEffectLogic");
    for (const char* logic : {"IcePrisonEffectLogic", "CharmEffectLogic", "SteelChainEffectLogic",
                              "BeAttackedFlyEffectLogic", "RepelEffectLogic", "UpFlyEffectLogic"}) {
        give(monster, logic, {{"throwId", hero().getId()}}, {}, &hero());
        EXPECT_FALSE(monster.isBeExternalControl()) << logic;
    }
}

TEST_F(Effects, LetTheDeadFallWhileTheyAreHeld) {
    run().setPauseLevel(0);
    GameMonster& monster = enemy(900);
    monster.setGamePosition({900, 200, 300});
    give(monster, "CharmEffectLogic", {}, {}, &hero());
    hit(hero(), monster, 1000);
    wait(200);
    EXPECT_TRUE(monster.isLive());
    wait(400);
    EXPECT_FALSE(monster.isLive());
}

TEST_F(Effects, PullNobodyOutOfTheScene) {
    run().setPauseLevel(0);
    EffectTemplate record;
    record.duration = 300;
    record.interval = -1;
    give(hero(), "SteelChainEffectLogic", {{"posX", -70.f}, {"posY", 0.f}, {"posZ", 300.f}}, record);
    wait(600);
    EXPECT_FLOAT_EQ(hero().getGamePosition().x, hero().getBoxSize().x / 2);
}

TEST_F(Effects, SpreadAsAnAura) {
    const int influence = effectWith("HoloInfluenceEffectLogic"), buff = buffWith("ImprisonEffectLogic");
    GameMonster &source = enemy(700), &friendly = enemy(800);
    const auto aura =
        give(source, "HoloEffectLogic",
             {{"holoEffectInfoTmplId", buff}, {"holoInfluenceEffectTmplId", influence}, {"isCastSameCamp", true}});
    GameMonster& late = enemy(900);
    EXPECT_FALSE(friendly.getFlag("movable"));
    EXPECT_FALSE(late.getFlag("movable"));
    EXPECT_TRUE(hero().getFlag("movable"));
    end(*aura);
    EXPECT_TRUE(friendly.getFlag("movable"));
    EXPECT_TRUE(late.getFlag("movable"));

    // One against its enemies reaches whoever gets up under it.
    give(source, "HoloEffectLogic",
         {{"holoEffectInfoTmplId", buff}, {"holoInfluenceEffectTmplId", influence}, {"isCastSameCamp", false}});
    const auto partner = partnerWith();
    emit(*partner, ev::PartnerGetUp, *partner);
    EXPECT_FALSE(partner->getFlag("movable"));
    EXPECT_TRUE(friendly.getFlag("movable"));
}

}  // namespace
