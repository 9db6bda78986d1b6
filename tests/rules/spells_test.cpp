// Who can be cast at, and what happens when a spell strikes.
#include "duel.h"
#include "world/combat/BattleAttack.h"

using namespace qd;
using testing::Pointwise;

namespace {

struct Spells : Duel {
    std::vector<float> ratios;  // of the hits on enemies

    Spells() {
        listeners.on<BattleAttack>("DefendBegin",
                                   [this](BattleAttack* attack) { ratios.push_back(attack->getEffectRatio()); });
    }
};

TEST_F(Spells, ReachWhatStandsBeforeThem) {
    SpellTemplate record;
    record.castRangeXMax = 200;
    record.castRangeY = 40;
    const auto general = learn(hero(), "GeneralAttackLogic", {}, record);
    const auto exact = learn(hero(), "SequenceThunders", {}, record);
    GameMonster& monster = enemy(600);
    struct Case {
        float x, z;
        int facing;
        bool general, exact;
    };
    for (const Case& c :
         {Case{700, 300, 1, true, true}, Case{701, 341, 1, true, false}, Case{701.5f, 300, 1, false, false},
          Case{700, 342, 1, false, false}, Case{400, 300, 1, false, false}, Case{400, 300, -1, true, true}}) {
        hero().setOrientation(c.facing);
        monster.setGamePosition({c.x, 0, c.z});
        EXPECT_EQ(general->canCastTo(&monster), c.general) << c.x;
        EXPECT_EQ(exact->canCastTo(&monster), c.exact) << c.x;
    }
    monster.setGamePosition({600, 0, 300});
    hero().setOrientation(1);
    monster.setControlled(true, 1);
    EXPECT_FALSE(general->canCastTo(&monster));
    EXPECT_TRUE(exact->canCastTo(&monster));
}

TEST_F(Spells, StrikeWithTheStrengthOfEachHit) {
    const auto strikes = [&](const Ref<GameSpell>& spell, int times) {
        GameMonster& monster = enemy(600);
        ratios.clear();
        for (int i = 0; i < times; ++i) {
            monster.setHp(monster.getMaxHp(), false);
            spell->actOn(&monster);
        }
        return ratios;
    };
    const auto isLike = [](std::vector<float> expected) { return Pointwise(testing::FloatEq(), expected); };
    EXPECT_THAT(strikes(learn(hero(), "LightningChainLogic", {{"declineRatio", 0.25}}), 5),
                isLike({0.75f, 0.5f, 0.25f, 0, 0}));
    EXPECT_THAT(strikes(learn(hero(), "RabbitThreeAttackLogic", {{"skillRatio0", 0.5}, {"skillRatio1", 2.0}}), 3),
                isLike({0.5f, 2}));
    const auto combo = learn(hero(), "BatterAttackLogic", {{"spellEffectRatio_1", 1.5}, {"spellEffectRatio_3", 3.0}});
    combo->castTo(&hero());
    EXPECT_THAT(strikes(combo, 1), isLike({1.5f}));
    combo->setVariable("step", 3);
    EXPECT_THAT(strikes(combo, 1), isLike({3}));
}

TEST_F(Spells, OfAFrogLeaveAnEffectOnlyWhenItLands) {
    GameMonster& monster = enemy(600);
    const auto frog = learn(hero(), "FrogAttackLogic",
                            {{"radius", 200}, {"effectId", int(effectWith("StunEffectLogic"))}, {"ratio", 0.5}});
    for (const size_t effects : {0, 1}) {
        monster.setHp(monster.getMaxHp(), false);
        frog->actOn(&monster);
        EXPECT_EQ(monster.getGameEffectList().size(), effects);
    }
}

TEST_F(Spells, ExecuteTheWeakenedUnlessTheyAreElite) {
    SpellTemplate weak;
    weak.spellEffectRatio = 0.01f;
    const auto spell =
        learn(hero(), "EliminateAttackLogic", {{"castRange", 300.0}, {"hpRatio", 0.3}, {"triggerRatio", 1.0}}, weak);
    spell->setVariable("partnerX", 500.f);
    spell->setVariable("partnerZ", 300.f);
    MonsterTemplate& kind = *getTemplate<MonsterTemplate>(1);
    struct Case {
        uint8_t type;
        float life;
        bool survives;
    };
    for (const Case& c : {Case{MONSTER_COMMON, 0.35f, true}, Case{MONSTER_COMMON, 0.25f, false},
                          Case{MONSTER_ELITE, 0.25f, true}, Case{MONSTER_BOSS, 0.25f, true}}) {
        GameMonster& monster = enemy(600);
        const uint8_t before = std::exchange(kind.type, c.type);
        monster.setHp(monster.getMaxHp() * c.life, false);
        spell->actOn(&hero());
        EXPECT_EQ(monster.isLive(), c.survives) << int(c.type) << " with " << c.life;
        kind.type = before;
        monster.setMonsterState(MONSTERSTATE_DEATH);
    }
}

TEST_F(Spells, DragOnlyWhomTheChainHasHit) {
    run().setPauseLevel(0);
    const int chain = effectWith("SteelChainEffectLogic", {.duration = 300, .interval = -1});
    const auto spell = learn(hero(), "SteelChainSpellLogic", {{"effectId", chain}, {"rangeDiffX", 50}});
    for (const float dodge : {1, 0}) {
        GameMonster& monster = enemy(800);
        addToAttribute(monster.get("dodgeRatio"), AttributePart::Base, dodge);
        spell->actOn(&monster);
        EXPECT_EQ(monster.isBeExternalControl(), dodge == 0);
    }
}

TEST_F(Spells, SweepAllInFrontWithTheLastBlow) {
    GameMonster &first = enemy(600), &second = enemy(650), &behind = enemy(300);
    SpellTemplate record;
    record.castRangeXMax = 110;
    record.castRangeY = 40;
    const auto spell =
        learn(hero(), "ThreeAttackSpellLogic", {{"count", 1}, {"rangX", 200.0}, {"rangZ", 100.0}}, record);
    hero().setOrientation(1);
    spell->actOn(&first);
    EXPECT_LT(first.getHp(), first.getMaxHp());
    EXPECT_EQ(second.getHp(), second.getMaxHp());
    spell->actOn(&first);
    EXPECT_LT(second.getHp(), second.getMaxHp());
    EXPECT_EQ(behind.getHp(), behind.getMaxHp());
}

}  // namespace
