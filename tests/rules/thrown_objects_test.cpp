// How what a spell throws flies.
#include "duel.h"
#include "world/combat/GameSpellThrowObject.h"

using namespace qd;

namespace {

struct ThrownObjects : Duel {
    struct Flight {
        int ms = 0;
        float furthest = 0;
        float highest = 0;
        GamePosition end;
    };

    ~ThrownObjects() override { TemplateManager<SpellThrowObjectTemplate>::getInstance()->removeTemplate(made); }

    // From the hero at x 500 to the right, for ten seconds at most.
    Flight fly(const char* logic, GeneralGameObject* target = nullptr) {
        auto record = std::make_unique<SpellThrowObjectTemplate>();
        record->tmplId = made;
        record->logicType = logic;
        record->speed = 1000;
        record->distance = 300;
        TemplateManager<SpellThrowObjectTemplate>::getInstance()->removeTemplate(made);
        TemplateManager<SpellThrowObjectTemplate>::getInstance()->addTemplate(made, std::move(record));
        const auto object =
            GameWorld::getInstance()->createGameSpellThrowObject(made, learn(hero(), "GeneralAttackLogic"));
        object->initParam(hero().getGamePosition(), 1, 0);
        object->targetPosition = {1100, 0, 300};
        object->setTarget(target);
        object->setScene(&place());
        Flight flight;
        for (; object->getScene() && flight.ms < 10'000; flight.ms += 20) {
            flight.end = object->getGamePosition();
            flight.furthest = std::max(flight.furthest, flight.end.x);
            flight.highest = std::max(flight.highest, flight.end.y);
            wait(20);
        }
        return flight;
    }
};

TEST_F(ThrownObjects, FlyAsTheirRuleSays) {
    const struct {
        const char* logic;
        int ms;
        float furthest;
        float highest;
        float end;
    } cases[] = {
        {"StraightLineMoveLogic", 300, 800, 0, 800},
        {"HorizontalMoveLogic", 2500, 3000, 0, 3000},
        {"CyclotronMoveLogic", 620, 820, 0, 520},
        {"ParabolaMoveLogic", 1000, 1100, 500, 1100},
    };
    for (const auto& wanted : cases) {
        SCOPED_TRACE(wanted.logic);
        const Flight flight = fly(wanted.logic);
        EXPECT_NEAR(flight.ms, wanted.ms, 20);
        EXPECT_NEAR(flight.furthest, wanted.furthest, 20);
        EXPECT_NEAR(flight.highest, wanted.highest, 1);
        EXPECT_NEAR(flight.end.x, wanted.end, 20);
    }
}

TEST_F(ThrownObjects, HomeInOnTheirTarget) {
    GameMonster& monster = enemy(1100);
    EXPECT_LT(fly("TrackMoveLogic", &monster).ms, 5000);
    EXPECT_LT(monster.getHp(), monster.getMaxHp());
}

}  // namespace
