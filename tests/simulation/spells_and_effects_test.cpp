#include "Arena.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"

using namespace qd;
using testing::ElementsAre;

namespace {

int beats;

struct CountingEffect : EffectLogic {
    void heartbeat(GeneralGameObject*, GameEffect*) const override { ++beats; }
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

}  // namespace
