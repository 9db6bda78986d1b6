#include "Arena.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"

using namespace qd;
using testing::ElementsAre;

namespace {

int beats;

struct CountingEffect : EffectLogic {
    void heartbeat(GeneralGameObject*, GameEffect*) const override { ++beats; }
    float calPower(GeneralGameObject*, GameEffect* effect) const override {
        return effect->getVariable("power").getFloatValue();
    }
};

struct QuietSpell : SpellLogic {
    bool castTo(GeneralGameObject*, GameSpell*) const override { return true; }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

struct SpellsAndEffects : Arena {
    Ref<Dummy> fighter = registered(Dummy::create(*world));

    SpellsAndEffects() {
        beats = 0;
        Strategies<EffectLogic>::getInstance().add<CountingEffect>("CountingEffect");
        Strategies<SpellLogic>::getInstance().add<QuietSpell>("QuietSpell");
    }

    EffectTemplate& effectRecord(int duration, int interval, int stack = 3, unsigned id = 1) {
        auto& tmpl = record<EffectTemplate>(id);
        tmpl.logicType = "CountingEffect";
        tmpl.duration = duration;
        tmpl.interval = interval;
        tmpl.stack = uint8_t(stack);
        return tmpl;
    }
    Ref<GameEffect> effect(unsigned id = 1) {
        return world->createGameEffect(world->newId(ObjectKind::Effect), id, fighter);
    }
};

TEST_F(SpellsAndEffects, EffectBeatsUntilItsTimeIsUp) {
    const struct {
        const char* what;
        int duration, interval;
        float delay;
        int beatsExpected;
        bool isOver;
    } cases[] = {
        {"each second for five", 5000, 1000, 0, 5, true},
        {"only an end", 3000, -1, 0, 0, true},
        {"without an interval, until someone ends it", 3000, 0, 0, 0, false},
        {"without either", 0, 0, 0, 0, false},
        {"endless", -1, 1000, 0, 7, false},
        {"endless and silent", -1, -1, 0, 0, false},
        {"begins late", 5000, 1000, 2.5f, 3, true},
        {"over before it begins", 1000, -1, 2.5f, 0, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        beats = 0;
        effectRecord(c.duration, c.interval);
        const auto made = effect();
        made->delay = c.delay;
        ASSERT_TRUE(castAndRegister(made, fighter));
        pass(7500);
        EXPECT_EQ(beats, c.beatsExpected);
        EXPECT_EQ(fighter->getGameEffect(made->getId()) == nullptr, c.isOver);
        EXPECT_EQ(world->getGameObject(made->getId()) == nullptr, c.isOver);
        made->finish();
        world->removeGameObject(made->getId());
    }
}

TEST_F(SpellsAndEffects, EffectsOfOneGroupStackOrReplaceEachOther) {
    hear({"GameEffectActivated", "GameEffectChanged", "GameEffectCancelled", "GameEffectFinished"});
    effectRecord(5000, -1, 2).groupId = 4;
    effectRecord(5000, -1, 1, 2).groupId = 4;
    const auto first = effect();
    ASSERT_TRUE(castAndRegister(first, fighter));
    pass(3000);
    EXPECT_FALSE(castAndRegister(effect(), fighter));
    EXPECT_FALSE(castAndRegister(effect(), fighter));
    EXPECT_EQ(first->getStackNum(), 2);  // as far as its record lets it
    pass(3000);
    EXPECT_TRUE(fighter->getGameEffect(first->getId())) << "stacking starts its time again";

    const auto other = effect(2);
    EXPECT_TRUE(castAndRegister(other, fighter));
    EXPECT_FALSE(fighter->getGameEffect(first->getId()));
    EXPECT_TRUE(other->finish());
    EXPECT_FALSE(other->finish());
    EXPECT_THAT(heard, ElementsAre("GameEffectActivated", "GameEffectChanged", "GameEffectChanged",
                                   "GameEffectCancelled", "GameEffectActivated", "GameEffectFinished"));
}

TEST_F(SpellsAndEffects, AWeakerEffectGivesWayToAStronger) {
    effectRecord(5000, -1);
    const struct {
        float there, comes;
        int left;  // how strong
        int stack;
    } cases[] = {{2, 1, 2, 1}, {1, 2, 2, 1}, {1, 1, 1, 2}};
    for (const auto& c : cases) {
        for (const float power : {c.there, c.comes}) {
            const auto made = effect();
            made->setVariable("power", power);
            castAndRegister(made, fighter);
        }
        const auto effects = fighter->getGameEffectList();
        ASSERT_EQ(effects.size(), 1u);
        EXPECT_EQ(effects[0]->getVariable("power").getFloatValue(), c.left);
        EXPECT_EQ(effects[0]->getStackNum(), c.stack);
        effects[0]->finish();
    }
}

TEST_F(SpellsAndEffects, WhatAFighterOwnsLeavesTheWorldWithIt) {
    effectRecord(-1, 1000);
    record<SpellTemplate>(1).logicType = "QuietSpell";
    const Id effectId = castAndRegister(effect(), fighter)->getId();
    const auto spell = registered(world->createGameSpell(world->newId(ObjectKind::Spell), 1, fighter));
    fighter->addGameSpell(spell);

    world->removeGameObject(fighter->getId());
    fighter = nullptr;
    pass(2000);
    EXPECT_FALSE(world->getGameObject(effectId));
    EXPECT_FALSE(world->getGameObject(spell->getId()));
    EXPECT_EQ(beats, 0);
}

TEST_F(SpellsAndEffects, ChargesComeBackOneByOne) {
    auto& tmpl = record<SpellTemplate>(1);
    tmpl.logicType = "QuietSpell";
    tmpl.rePowerCount = 3;
    tmpl.rePowerTime = 1000;
    hear({"SpellRepowerStart", "SpellRepowerEnd"});
    const auto spell = registered(world->createGameSpell(world->newId(ObjectKind::Spell), 1, fighter));
    ASSERT_TRUE(spell);
    EXPECT_TRUE(spell->isCoolDown());
    for (int left = 2; left >= 0; --left) {
        EXPECT_TRUE(spell->consumePower());
        EXPECT_EQ(spell->getPowerCount(), left);
    }
    EXPECT_FALSE(spell->consumePower());
    EXPECT_FALSE(spell->isCoolDown());
    pass(1500);
    EXPECT_EQ(spell->getPowerCount(), 1);
    pass(2500);
    EXPECT_EQ(spell->getPowerCount(), 3);
    EXPECT_EQ(heard.size(), 6u);

    spell->consumePower();
    pass(500);
    spell->resetPower();  // another battle begins
    spell->consumePower();
    pass(600);
    EXPECT_EQ(spell->getPowerCount(), 2) << "the last battle's rest is over";
    pass(500);
    spell->beginRepower();
    pass(1100);
    EXPECT_EQ(spell->getPowerCount(), 3);

    spell->updateLastCastTime();
    spell->pause();
    pass(3000);
    spell->resume();
    EXPECT_FALSE(spell->isCoolDown()) << "time stands still for a paused spell";
    pass(1010);
    EXPECT_TRUE(spell->isCoolDown());
}

TEST_F(SpellsAndEffects, StepOfASpellKeepsTheStrengthOfItsMoment) {
    auto& tmpl = record<SpellTemplate>(1);
    tmpl.logicType = "QuietSpell";
    tmpl.spellEffectRatio = 2;
    const auto spell = registered(world->createGameSpell(world->newId(ObjectKind::Spell), 1, fighter));
    const auto step = GameAction::create(world->newId(ObjectKind::Action), spell);
    fighter->set("damage", 5);
    const auto enemy = Dummy::create(*world);
    auto* attack = new ActionAttack(step);
    attack->setTarget(enemy);
    attack->initTarget();
    float damage = 0;
    attack->registerCompleteHandler([&](BattleAttack& hit) { damage = hit.getDamage(); });
    BattleActionManager::getInstance()->addAction(attack);
    EXPECT_GT(damage, 200);
}

TEST_F(SpellsAndEffects, AttackOfASpellIsWhatItsRecordSays) {
    auto& tmpl = record<SpellTemplate>(1);
    tmpl.logicType = "QuietSpell";
    tmpl.damageAttrType = DAMAGE_FIRE;
    tmpl.spellEffectRatio = 2;
    tmpl.baseDamageDictId = 8;
    auto& byLevel = record<CommonDictTemplate>(8);
    byLevel.setValue(1, 30LL);
    byLevel.setValue(2, 50LL);
    const auto spell = registered(world->createGameSpell(world->newId(ObjectKind::Spell), 1, fighter));
    spell->setSpellLevel(2);
    enum Owner : uint8_t { hero = 1, monster = 3, partner = 4 };
    for (const auto& [owner, damage] : {std::pair(hero, 150), std::pair(monster, 100), std::pair(partner, 150)}) {
        tmpl.ownerType = owner;
        const SpellAttack attack(spell, fighter);
        EXPECT_FLOAT_EQ(attack.data->damage->current().low, damage) << "its level, for owner " << int(owner);
        EXPECT_EQ(attack.getDamageType(), DAMAGE_FIRE);
        EXPECT_FLOAT_EQ(attack.getEffectRatio(), 2);
    }
}

TEST_F(SpellsAndEffects, HealingIsWeakenedOnBothSidesAndEndsAtFullHealth) {
    record<SpellTemplate>(1).logicType = "QuietSpell";
    const auto spell = registered(world->createGameSpell(world->newId(ObjectKind::Spell), 1, fighter));
    const struct {
        float healer, patient;  // shares that curses leave
        float before, after;
    } cases[] = {{1, 1, 100, 500}, {0.5f, 1, 100, 300}, {1, 0.5f, 100, 300}, {1, -1, 100, 100}, {1, 1, 900, 1000}};
    float threat = 0;
    listeners.on<BattleAttack>("RecoveryHpOver", [&](BattleAttack* heal) { threat = heal->getHatred(); });
    for (const auto& c : cases) {
        const auto patient = Dummy::create(*world);
        fighter->set("treatmentEffectPercent", c.healer);
        patient->set("beTreatmentEffectPercent", c.patient);
        patient->hp = c.before;
        auto* heal = new RecoveryHpBattleAttack(spell, patient, 1);
        BattleActionManager::getInstance()->addAction(heal);
        EXPECT_FLOAT_EQ(patient->hp, c.after) << "case " << &c - cases;
        EXPECT_FLOAT_EQ(threat, c.after - c.before) << "what was too much angers nobody";
    }
}

}  // namespace
