// What creatures bring down on a piece of ground.
#include <sstream>

#include "Classes/Object/Handler/Enemy/EnemyCaster.h"
#include "Classes/Object/Handler/shared_moves.h"
#include "Classes/Object/Spell/Falling/StormBlood.h"
#include "Classes/Object/Spell/Ground/LastingObject.h"
#include "Classes/Object/Spell/Ground/NoteBomb.h"
#include "Classes/Object/Spell/SimpleAnimationObject.h"
#include "Classes/Utils/UITools.h"
#include "core/random.h"

namespace {

void callThunderRow(const Caster& caster) {
    const qd::GamePosition from = caster.position();
    const int facing = caster.facing();
    caster.series(caster.count("count"), caster.seconds("interval"), [from, facing](const Caster& caster, int i) {
        auto* thunder = SimpleAnimationObject::create(caster.whole("resourceId"), &caster.spell);
        const float radius = caster.number("radius");
        thunder->setRadius(radius);
        thunder->setGamePosition({from.x + facing * ((i + 0.5f) * radius + caster.number("offset")), 0, from.z});
        thunder->start(caster.text("animation"));
        caster.logic.addChild(thunder);
    });
}

void callBloodStorm(const Caster& caster) {
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    auto* storm = StormBlood::create(&caster.spell, target->getId());
    storm->setRadius(caster.number("radius"));
    storm->setInterval(caster.seconds("interval"));
    storm->setNumber(caster.count("number"));
    storm->setSpeed(caster.number("randomWidth"), caster.number("randomHeight"));
    storm->setCircleInfo(&caster.under, caster.whole("circleResourceId"), caster.text("circleAnimation"));
    storm->setBloodInfo(&caster.logic, caster.whole("bloodResourceId"), caster.text("bloodAnimation"));
    caster.logic.addChild(storm);
    storm->run();
}

void imprison(const Caster& caster) { caster.spell.actOn(&caster.self); }

// --- Poison ---

void spreadPoison(const Caster& caster, const qd::GamePosition& place) {
    auto* region = RandomRegionDot::create(caster.whole("regionResId"), &caster.spell, qd::newStep(caster.spell),
                                           caster.whole("regionType"));
    caster.under.addChild(region);
    region->setGamePosition(place);
    region->playEnter();
}

void poisonTarget(const Caster& caster) {
    spreadPoison(caster, caster.target() ? caster.target()->getGamePosition() : caster.randomFreePlace());
}

void poisonOwnGround(const Caster& caster) { spreadPoison(caster, caster.position()); }

// --- Note bombs ---

// The parameters "0", "1" … are tunes, played in turn.
std::string nextTune(const Caster& caster) {
    const auto tune = [&](int number) { return qd::text(caster.spell, std::to_string(number)); };
    int number = caster.recall("showCount").getIntValue();
    if (tune(number).empty()) number = 0;
    caster.remember("showCount", number + 1);
    return tune(number);
}

void layNote(const Caster& caster, const std::string& note, float wait) {
    const auto ofNote = [&](const char* key) { return base::format(qd::text(caster.spell, key), {note}); };
    auto* bomb = NoteBomb::create(caster.whole("bombResourceId"), qd::newStep(caster.spell), ofNote("bombEnter"),
                                  ofNote("bombNormal"), ofNote("bombReady"), ofNote("bombBang"));
    const float x = qd::frandom_between(caster.land.getSceneLeftX(), caster.land.getSceneRightX());
    const float z = qd::frandom_between(caster.scene.getGroudDown(), caster.scene.getGroudUp());
    bomb->soundEffect = ofNote("soundEffect");
    bomb->setGamePosition({x, 0, z});
    caster.logic.addChild(bomb);
    bomb->after(wait, [bomb] { bomb->show(); });
}

void layNoteBombs(const Caster& caster) {
    const float interval = std::max(0.f, caster.number("showInterval")) / 1000;
    std::istringstream tune(nextTune(caster));
    int laid = 0;
    for (std::string note; std::getline(tune, note, ',');) layNote(caster, note, interval * laid++);
}

}  // namespace

void registerEnemyAreas(HandlerTable<Enemy>& enemy) {
    enemy.event("EnemyAnimationEvent_onSequenceThunders", withSpell(callThunderRow));
    enemy.event("EnemyAnimationEvent_onBloodStorm", withSpell(callBloodStorm));
    enemy.event("EnemyAnimationEvent_onAttackImprison", withSpell(imprison));

    enemy.event("EnemyAnimationEvent_onAttackMult", withSpell(cutEarth));
    enemy.group("EnemyAnimationGroup_attackMult", standWhenDone<Enemy>);

    enemy.event("EnemyAnimationEvent_onAttackRegionPoison", withSpell(poisonTarget));
    enemy.animation("EnemyAnimation_onDeathCastPoison", withSpell(poisonOwnGround));
    enemy.group("EnemyAnimationGroup_onDeathCastPoisonGroup", doNothing);

    enemy.start("EnemyAnimationStart_noteBombStart", withSpell(layNoteBombs));
    enemy.group("EnemyAnimationGroup_noteBomb", standWhenDone<Enemy>);
}
