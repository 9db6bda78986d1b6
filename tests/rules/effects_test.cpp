// What buffs and debuffs do to those who carry them.
#include <array>

#include "Classes/Template/AttributeTemplate.h"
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
    groups->removeTemplate(made);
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

    // A whole number where a real one belongs counts as missing.
    give(monster, "SpeedChangeEffectLogic", {{"ratio", 1}});
    EXPECT_FLOAT_EQ(monster.getSpeed(), speed);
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

TEST_F(Effects, ThrowDamageBackOnlyOnce) {
    GameMonster& monster = enemy(700);
    give(hero(), "ReboundEffectLogic", {{"ReboundPercentRatio", 0.5}});
    give(monster, "ReboundEffectLogic", {{"ReboundPercentRatio", 1.0}});
    const float mine = hero().getHp(), its = monster.getHp();
    hit(monster, hero(), 40);
    EXPECT_FLOAT_EQ(hero().getHp(), mine - 40);
    EXPECT_LT(monster.getHp(), its);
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
    const float full = boss.getMaxHp();
    boss.setHp(full * 0.7f, false);
    hit(hero(), boss, full * 0.5f);
    EXPECT_NEAR(boss.getHp(), full * 0.6f, 0.01f);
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
    give(monster, "RepelEffectLogic", {{"speed", 400.0}, {"distance", 200.0}, {"throwId", hero().getId()}});
    EXPECT_TRUE(monster.isBeExternalControl());
    wait(200);
    const float halfWay = monster.getGamePosition().x;
    EXPECT_GT(halfWay, x + 50);
    wait(600);
    EXPECT_FALSE(monster.isBeExternalControl());
    EXPECT_TRUE(monster.getVariable("moveX").isNull());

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
            if (isHeldBefore) leaveBattle(monster);
            give(monster, logic, {}, record);
            monster.sluggish();  // as a thief when it is hit
            EXPECT_TRUE(monster.isBeExternalControl());
            wait(600);
            EXPECT_EQ(monster.isBeExternalControl(), isHeldBefore);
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
    const unsigned influence = effectWith("HoloInfluenceEffectLogic");
    const unsigned buff = effectWith("ImprisonEffectLogic");
    auto* infos = TemplateManager<EffectInfoTemplate>::getInstance();
    EffectInfoTemplate info;
    info.tmplId = made;
    info.effectId = int(buff);
    infos->addTemplate(made, std::make_unique<EffectInfoTemplate>(info));

    GameMonster &source = enemy(700), &friendly = enemy(800);
    const auto aura = give(
        source, "HoloEffectLogic",
        {{"holoEffectInfoTmplId", int(made)}, {"holoInfluenceEffectTmplId", int(influence)}, {"isCastSameCamp", true}});
    GameMonster& late = enemy(900);
    EXPECT_FALSE(friendly.getFlag("movable"));
    EXPECT_FALSE(late.getFlag("movable"));
    EXPECT_TRUE(hero().getFlag("movable"));
    end(*aura);
    EXPECT_TRUE(friendly.getFlag("movable"));
    EXPECT_TRUE(late.getFlag("movable"));
    infos->removeTemplate(made);
}

}  // namespace
