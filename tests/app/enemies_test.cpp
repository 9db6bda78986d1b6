// The moves of every creature and boss against the hero, in the real scene.
#include "Classes/Object/Enemy/EnemyBoss.h"
#include "Classes/Object/Enemy/MonsterHp.h"
#include "Classes/Object/Handler/shared_moves.h"
#include "Classes/Object/Spell/Chain/Lightning.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Sparring.h"
#include "hud/Field/AlertNode.h"
#include "rules/fighting/combat.h"

namespace enemies {

using enum TestStreet::Deed;
constexpr int nothing = 0;

// How she escapes its blows: off the ground that it marks, or away before it strikes.
enum Escape { no, aside, away };

struct EnemyMove {
    uint32_t monster;
    uint32_t spell;
    float distance;  // from the hero
    int does;        // at least
    Escape escape = no;
    bool lasts = false;  // until its caster falls
};

const EnemyMove enemyMoves[] = {
    {1, 301, 110, hurts, away},
    {1, 313, 400, hurts | moves, away},
    {2, 302, 140, hurts, away},
    {2, 319, 500, hurts | moves},
    {2, 320, 500, hurts, aside},
    {3, 303, 120, hurts, away},
    {3, 317, 600, hurts, aside},
    {3, 318, 120, hurts | dies, aside},
    {4, 304, 400, hurts, away},
    {4, 322, 600, nothing, aside},
    {5, 305, 130, hurts, away},
    {5, 323, 600, hurts, away},
    {6, 306, 400, hurts, aside},
    {6, 326, 500, hurts, aside},
    {7, 307, 150, hurts, away},
    {7, 327, 500, hurts | moves, aside},
    {7, 328, 200, marks},
    {8, 308, 100, hurts | dies, aside},
    {8, 335, 400, hurts | moves | dies, aside},
    {9, 309, 100, hurts, away},
    {9, 324, 500, hurts, aside},
    {9, 325, 80, hurts | dies, aside},
    {10, 310, 100, hurts},
    {10, 314, 450, hurts | moves, away},
    {11, 311, 300, hurts, away},
    {11, 330, 550, hurts | holds, away},
    {11, 331, 400, hurts, aside},
    {12, 312, 550, hurts, away},
    {12, 329, 600, nothing},
    {13, 332, 600, hurts, away},
    {14, 321, 450, hurts | moves | dies},
    {14, 333, 120, hurts | dies, away},
    {17, 336, 90, hurts | dies, aside},

    {21, 351, 260, hurts, away},
    {21, 352, 300, hurts | holds, away},
    {21, 353, 600, summons},
    {21, 354, 600, strengthens},
    {21, 355, 700, hurts, aside},
    {21, 356, 700, hurts | moves, aside},
    {121, 357, 700, hurts | moves | strengthens},
    {121, 358, 700, hurts, aside},
    {121, 9905, 400, hurts | moves, away},
    {221, 359, 300, hurts | strengthens, away},
    {221, 360, 600, strengthens, aside},
    {221, 381, 700, hurts | marks},
    {221, 390, 260, hurts | marks, aside},
    {321, 382, 600, hurts, away},
    {321, 383, 240, hurts, away},
    {321, 384, 500, summons | dies, away},
    {421, 386, 260, hurts},
    {421, 388, 260, hurts | marks, away},
    {421, 389, 350, hurts | holds, away},

    {24, 401, 350, hurts | marks, aside},
    {24, 402, 700, hurts | marks | moves, aside},
    {24, 403, 700, hurts, aside},
    {24, 404, 550, hurts},
    {24, 405, 700, hurts},
    {24, 416, 350, hurts | holds | strengthens, away},
    {124, 406, 700, hurts | holds | moves},
    {124, 407, 700, summons},
    {224, 408, 380, hurts | marks, away},
    {224, 409, 600, hurts, aside},
    {224, 414, 600, hurts | marks},
    {324, 410, 700, nothing},
    {324, 411, 600, hurts | marks},
    {324, 412, 700, summons | hurts},
    {324, 413, 600, summons | dies},

    {22, 361, 350, hurts, away},
    {222, 363, 550, hurts, away},
    {22, 421, 600, marks},
    {22, 422, 600, strengthens},
    {22, 423, 500, nothing},
    {22, 424, 600, nothing, no, true},
    {122, 364, 600, summons},
    {122, 425, 600, summons},
    {122, 426, 600, hurts, away},
    {122, 427, 600, moves},
    {222, 428, 700, hurts, away},
    {122, 428, 60, hurts},  // at his feet
    {222, 429, 600, summons | moves, aside},
    {222, 431, 700, hurts},
    {422, 432, 600, hurts | moves},
    {422, 433, 550, hurts},
    {422, 434, 600, hurts | holds},
    {422, 435, 300, hurts | summons | strengthens, aside},  // further off the waves do not reach

    {25, 441, 650, hurts},
    {25, 442, 700, hurts},
    {25, 443, 600, hurts},
    {25, 444, 700, hurts | marks},
    {25, 445, 600, hurts | summons},
    {125, 447, 700, hurts | holds, aside},
    {125, 448, 600, moves},
    {225, 449, 600, hurts | moves},
    {225, 450, 380, hurts | marks, away},
    {225, 455, 500, marks | strengthens, away},
    {225, 451, 600, moves},
    {325, 452, 600, strengthens},
    {325, 453, 500, summons},
    {325, 454, 700, hurts | moves},

    {23, 375, 600, hurts},
    {23, 372, 700, hurts, aside},
    {23, 374, 600, nothing},
    {23, 470, 600, hurts | strengthens},
    {23, 461, 700, hurts | holds | summons, aside},
    {23, 462, 340, hurts | marks, away},
    {23, 463, 700, hurts},
    {123, 362, 400, hurts | marks},
    {423, 469, 500, hurts | marks},
    {123, 464, 600, strengthens},
    {123, 465, 700, nothing},
    {223, 373, 700, hurts, aside},
    {223, 466, 600, nothing},
    {423, 467, 700, hurts, aside},
    {423, 468, 700, hurts},
};

struct Enemies : Sparring {
    bool isReady() const { return foe->getMonsterState() == qd::MONSTERSTATE_STAND; }

    void expectQuietField() {
        EXPECT_TRUE(within(15, [this] {
            slayHelpers();
            return isQuiet();
        }));
    }

    void forEachMove(auto check) {
        for (const EnemyMove& move : enemyMoves) {
            SCOPED_TRACE(move.spell);
            ASSERT_TRUE(face(move.monster, move.distance));
            complaints.clear();
            check(move);
        }
    }
};

TEST_F(Enemies, EachMoveDoesItsPartAndLeavesNothingBehind) {
    forEachMove([this](const EnemyMove& move) {
        const auto hasDoneIt = [&] { return (deeds() & move.does) == move.does; };
        int casts = 0;
        do provoke(move.spell);
        while (!within(12, hasDoneIt) && ++casts < 4);  // what rains may miss
        EXPECT_EQ(deeds() & move.does, move.does);
        if (move.lasts) pass(4), slay(*foe);
        expectQuietField();
        EXPECT_THAT(complaints, testing::IsEmpty());
    });
}

TEST_F(Enemies, ARingShowsWhereSomethingWillBurst) {
    const auto ringsShown = [] {
        return std::ranges::count_if(fighterLayer()->getChildren(), [](const auto& piece) {
            constexpr int warning = 110004;
            const auto* ring = dynamic_cast<const SpellObject*>(piece.get());
            return ring && ring->getSkeletonId() == warning;
        });
    };
    const struct {
        uint32_t monster, spell;
        float distance;
        int rings;
    } bursts[] = {{3, 317, 400, 1}, {2, 320, 400, 2}, {4, 322, 400, 8}, {8, 308, 100, 1}};
    for (const auto& [monster, spell, distance, rings] : bursts) {
        SCOPED_TRACE(spell);
        ASSERT_TRUE(face(monster, distance));
        provoke(spell);
        EXPECT_TRUE(within(5, [&] { return ringsShown() == rings; }));
        EXPECT_TRUE(within(2, [&] { return ringsShown() == 0; }));
    }
}

TEST_F(Enemies, SparksShowForASecondWhereLightningWillLeap) {
    constexpr uint32_t conductor = 22, staccato = 423;
    constexpr int spark = 6003;
    const auto areThere = [](Node* layer, auto is) {
        return std::ranges::any_of(layer->getChildren(), [&](const auto& piece) { return is(piece.get()); });
    };
    const auto isSpark = [](const Node* piece) {
        const auto* object = dynamic_cast<const SpellObject*>(piece);
        return object && object->getSkeletonId() == spark;
    };
    const auto leaps = [&] {
        return areThere(groundLayer(), [](const Node* piece) { return dynamic_cast<const ElectricArc*>(piece); });
    };
    ASSERT_TRUE(face(conductor, 500));
    provoke(staccato);
    ASSERT_TRUE(within(5, [&] { return areThere(fighterLayer(), isSpark); }));
    EXPECT_FALSE(within(1.3f, leaps)) << "a second to aim, and the stroke";
    EXPECT_TRUE(within(1, leaps));
}

TEST_F(Enemies, ASpikeFromTheGroundTossesHerUp) {
    constexpr uint32_t croaker = 224, burstPipes = 409;
    ASSERT_TRUE(face(croaker, 600));
    provoke(burstPipes);
    EXPECT_TRUE(within(5, [] { return !scene().hands().isEnableControl(); }));
    EXPECT_TRUE(within(3, [] { return scene().hands().isEnableControl(); }));
}

TEST_F(Enemies, WhoStepsAsideInTimeIsSpared) {
    const auto farFrom = [](float x) {
        constexpr float left = 60, right = 1840;  // of the street
        qd::moveTo(hero(), {x > (left + right) / 2 ? left : right, 0, hero().getGamePosition().z});
    };
    forEachMove([&](const EnemyMove& move) {
        if (move.escape == no) return;
        std::set<const Node*> known;
        const auto watchGround = [&](const Node& place, auto& again) -> void {
            for (const auto& piece : place.getChildren()) {
                const auto* mark = dynamic_cast<const SpellObject*>(piece.get());
                if (dynamic_cast<const AlertNode*>(piece.get())) again(*piece, again);
                if (mark && mark->getReach().x > 0 && known.insert(mark).second)
                    farFrom(fighterLayer()->toLocal(mark->toWorld({})).x);
            }
        };
        provoke(move.spell);
        pass(0.4f);
        if (move.escape == away) farFrom(foe->getGamePosition().x);
        within(7, [&] {
            if (move.escape == aside)
                for (const Node* layer : {groundLayer(), fighterLayer()}) watchGround(*layer, watchGround);
            return deeds() & hurts;
        });
        EXPECT_FALSE(deeds() & hurts);
    });
}

TEST_F(Enemies, AMoveThatIsCutShortLeavesNothingBehind) {
    const Fn<> breaks[] = {
        [this] { slay(*foe); },
        [this] { qd::apply(qd::newEffect(15, &hero()), *foe); },
    };
    for (const auto& happen : breaks)
        forEachMove([&](const EnemyMove& move) {
            provoke(move.spell);
            pass(qd::getTemplate<qd::MonsterTemplate>(move.monster)->type == qd::MONSTER_BOSS ? 1.8f : 0.7f);
            raise(ev::Pause, false);
            pass(0.2f);
            raise(ev::Resume);
            if (foe->isActive()) happen();
            pass(0.5f);
            if (move.lasts && foe->isActive()) slay(*foe);
            expectQuietField();
        });
}

TEST_F(Enemies, ACopyGoesAfterItsBlowWhateverHappensMeanwhile) {
    constexpr uint32_t tailor = 25, patterns = 445;
    const Fn<qd::GameMonster&> events[] = {
        [](qd::GameMonster&) {},
        [this](qd::GameMonster&) { slay(*foe); },
        [](qd::GameMonster& copy) { qd::apply(qd::newEffect(15, &hero()), copy); },
    };
    for (const auto& happen : events) {
        SCOPED_TRACE(&happen - events);
        ASSERT_TRUE(face(tailor, 600));
        provoke(patterns);
        qd::Ref<qd::GameMonster> copy;
        ASSERT_TRUE(within(40, [&] {
            for (Enemy* enemy : scene().views().getEnemiesAroundAvatar(&heroView(), 9999))
                if (enemy != foeView() && playing(*enemy) == "backstab") copy = enemy->getGameMonster();
            return copy != nullptr;
        }));
        happen(*copy);
        EXPECT_TRUE(within(10, [&] { return !copy->isActive(); }));
    }
}

TEST_F(Enemies, AMoveSurvivesTheFallOfItsTargetAndTheEndOfTheBattle) {
    forEachMove([this](const EnemyMove& move) {
        provoke(move.spell);
        pass(1.3f);
        qd::post(new qd::NoCalBattleAttack(foe, &hero(), 1e9));
        frames.pass(1);
        leave();
        EXPECT_THAT(complaints, testing::Each(testing::Not(testing::HasSubstr("[ERROR]"))));
    });
}

// Gives all numbers among a spell's parameters one value, or takes them away, for as long as it lives.
class SpoiledSpell {
 public:
    SpoiledSpell(uint32_t tmplId, std::optional<int> value)
        : record(const_cast<qd::SpellTemplate&>(*qd::getTemplate<qd::SpellTemplate>(tmplId))), sound(record) {
        for (const std::string& name : parameterNames()) {
            const qd::value_t kind = record.getParam(name).valueType();
            if (!value) record.removeVariable(name);
            if (value && kind == qd::value_t::Int) record.setVariable(name, *value);
            if (value && kind == qd::value_t::Double) record.setVariable(name, double(*value));
        }
    }
    ~SpoiledSpell() { record = sound; }

 private:
    static const std::set<std::string>& parameterNames() {
        static const auto names = [] {
            std::ifstream file(SOURCE_DIR "/content/template/tpl_spell.json");
            std::set<std::string> words;
            for (std::string word; std::getline(file, word, '"');) words.insert(word);
            return words;
        }();
        return names;
    }

    qd::SpellTemplate& record;
    const qd::SpellTemplate sound;
};

TEST_F(Enemies, ASpellWithSpoiledNumbersHoldsNobodyForGood) {
    for (const std::optional<int> value : {std::optional<int>{}, {-7}, {0}, {2'000'000'000}}) {
        SCOPED_TRACE(value ? std::to_string(*value) : "missing");
        forEachMove([&](const EnemyMove& move) {
            if (move.spell == 435) return;  // a dance without dancers goes on, and says so in the log
            const SpoiledSpell spoiled(move.spell, value);
            provoke(move.spell);
            pass(1);
            const auto isFree = [this] {
                slayHelpers();
                return !hero().isBeExternalControl() && (!foe->isLive() || (isReady() && foeView()->isVisible()));
            };
            const bool ends = within(20, isFree);
            expectComplaintsOnlyAbout(move.spell);
            if (ends) return;
            slay(*foe);  // a move that a row makes endless ends with its caster
            EXPECT_TRUE(within(20, isFree));
            leave();
        });
    }
}

TEST_F(Enemies, ALampPostCatchesTheJumpingBoss) {
    ASSERT_TRUE(face(21, 700));
    provoke(356);
    ASSERT_TRUE(within(5, [this] { return deeds() & moves; }));
    EXPECT_FALSE(foe->isCanAttacked());
    pass(0.5f);
    const Ref<Node> layer = scene().landscape().logicLayer();
    for (const auto& node : layer->getChildren()) {
        auto* alert = dynamic_cast<AlertNode*>(node.get());
        if (!alert) continue;
        alert->showLampButton();
        const size_t pieces = layer->getChildren().size();
        Node* const field = layer->getParent();
        layer->removeFromParentAndCleanup(false);  // as for a change of the map
        field->addChild(layer);
        EXPECT_EQ(layer->getChildren().size(), pieces);
        alert->onUseLamp();
    }
    constexpr int shutTight = 361;
    qd::apply(qd::newEffect(shutTight, foe), *foe);
    ASSERT_TRUE(within(3, [this] { return playing(*foeView()) == "jumpOnLamppost"; }));
    pass(1);
    qd::forceMove(*foe, "UpDownControlLogic");  // a sting from below shakes nobody off
    qd::letGo(*foe, 0);
    foe->setHp(foe->getMaxHp() * 0.7f, true);  // he doesn't shut himself up there again
    pass(3.5f);
    EXPECT_TRUE(foe->isCanAttacked() && !foe->getFlag("damageImmune") && !isReady());
    EXPECT_TRUE(within(4, [this] { return isReady(); }));
    EXPECT_FALSE(deeds() & hurts);
}

TEST_F(Enemies, WhoHasFledIsGone) {
    constexpr uint32_t purseNipper = 32;
    ASSERT_TRUE(face(purseNipper, 300));
    foe->flee();
    EXPECT_TRUE(within(4, [this] { return !foeView() && !qd::findObject<qd::GameMonster>(foe->getId()); }));
}

TEST_F(Enemies, WhoIsPushedBackStaysThere) {
    ASSERT_TRUE(face(1, 300));
    const float before = foe->getGamePosition().x;
    auto* blow = new qd::NoCalBattleAttack(&hero(), foe, 1);
    blow->setMomentum(1000 * foe->mass);
    qd::post(blow);
    pass(0.5f);
    EXPECT_NEAR(foe->getGamePosition().x, before + 50, 1);
    EXPECT_NEAR(foeView()->getPosition().x, before + 50, 1);
}

TEST_F(Enemies, ARoarThatWasCutShortCanBeRepeated) {
    ASSERT_TRUE(face(121, 700));
    const qd::GameSpell& roar = *foe->findGameSpell(358);
    provoke(358);
    EXPECT_FALSE(roar.canCastTo(&hero()));
    foeView()->stun();
    EXPECT_TRUE(roar.canCastTo(&hero()));
}

TEST_F(Enemies, EachWayOfDyingEndsWithTheMonsterGone) {
    const struct {
        uint32_t monster;
        int type;
        const char* group;
        float thrown;
    } deaths[] = {{1, 0, "deathFly", 0}, {1, 1, "deathFly", 400}, {1, 2, "deathBurn", 0},
                  {1, 7, "deathFly", 0}, {2, 1, "deathFly", 0},   {21, 3, "deathFly", 0}};
    for (const auto& death : deaths) {
        SCOPED_TRACE(std::to_string(death.monster) + " of type " + std::to_string(death.type));
        ASSERT_TRUE(face(death.monster, 400));
        const float startX = foe->getGamePosition().x;
        foeView()->die(death.type);
        EXPECT_EQ(playing(*foeView()), death.group);
        pass(2.1f);
        EXPECT_EQ(foe->getGamePosition().x - startX, death.thrown);
        EXPECT_TRUE(foeView());
        pass(0.2f);
        EXPECT_FALSE(foeView() || qd::findObject<qd::GameMonster>(foe->getId()));
    }
}

TEST_F(Enemies, AMarchHurtsWhomItTouches) {
    ASSERT_TRUE(face(34, 20));
    foeView()->walkAnimation();
    EXPECT_TRUE(within(2, [this] { return deeds() & hurts; }));
}

TEST_F(Enemies, TheBarOfABossPeelsOffItsLayers) {
    auto* bar = make<BossHp3>();
    bar->setMaxHpCount(3);
    const std::tuple<float, int, float> levels[] = {{1.5f, 2, 1}, {0.5f, 1, 0.5f}, {0.2f, 0, 0.6f}, {0, 0, 0}};
    for (const auto& [ratio, behind, fill] : levels) {
        bar->updateHp(ratio);
        EXPECT_EQ(bar->backupHpCount(), behind);
        EXPECT_NEAR(bar->getPercent(), fill, 0.001f);
    }
}

TEST(Fans, SpreadEvenlyAndNeverBackwards) {
    const std::tuple<int, int, std::vector<int>> fans[] = {
        {5, 30, {0, 30, -30, 60, -60}}, {4, 30, {15, -15, 45, -45}}, {5, 60, {0, 60, -60}}, {3, 91, {}}, {0, 10, {}}};
    for (const auto& [count, step, angles] : fans) EXPECT_EQ(fanAngles(count, step), angles);
}

}  // namespace enemies
