#include "Classes/Object/Spell/Control/AllCityHotDance.h"

#include <algorithm>

#include "Classes/Utils/listening.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

AllCityHotDance::AllCityHotDance(qd::GameSpell* spell) : SpellNode(spell), bossId(cast.casterId()) {}

void AllCityHotDance::run() {
    qd::GeneralGameObject* boss = cast.caster();
    if (!boss || !sceneOnField()) return destroy();
    callDancers(*boss);
    raiseShield(*boss);
    constexpr float fading = 0.6f;  // a wave strikes as it fades
    after(fading, [this] {
        if (const qd::GeneralGameObject* boss = activeFighter(bossId)) markReach(*boss);
    });
    listen(listeners, qd::ev::MonsterDie, [this](qd::GameMonster& dead) {
        std::erase(dancers, dead.getId());
        if (dancers.empty()) destroy();
    });
    scheduleUpdate();
}

void AllCityHotDance::callDancers(const qd::GeneralGameObject& boss) {
    const float distance = cast.number("searchLampDistanceRange");
    for (const Vec2 corner : {Vec2(-1, 1), Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1)}) {
        qd::MonsterSequence row;
        row.monsterTmplId = cast.whole(corner.x < 0 ? "leftMonsterId" : "rightMonsterId");
        row.emergeMode = cast.text("emergeMode");
        Vec2 place = groundOf(boss.getGamePosition()) + corner * distance;
        place.y = std::clamp(place.y, sceneOnField()->getGroudDown(), sceneOnField()->getGroudUp());
        if (const qd::Id id = spawnBeside(bossId, row, place)) dancers.push_back(id);
    }
    if (dancers.empty()) cast.complain("no dancer came, so nothing ends the dance");
}

void AllCityHotDance::raiseShield(qd::GeneralGameObject& boss) {
    shield = takeAlong(SpellObject::create(cast.whole("shieldResourceId"), cast.getSpell()));
    shield->setGamePosition(boss.getGamePosition());
    shield->scaleForDepth();
    fighterLayer()->addChild(shield);
    if (shield->start(cast.text("shieldStart"))) shield->addAnimation(0, cast.text("shieldLoop"), true);
    bossEffects = {cast.putEffect(cast.whole("damageIncreasingEffectId"), boss,
                                  {{"damageMultiple", double(cast.number("damageMultiple"))}}),
                   cast.putEffect(cast.whole("damageImmuneEffectId"), boss)};
}

// The ground that the waves reach, which fills from beat to beat. Without "duangRadius" nobody is out of their reach.
void AllCityHotDance::markReach(const qd::GeneralGameObject& boss) {
    const auto radius = cast.findReal("duangRadius");
    if (!radius) return;
    reach =
        takeAlong(addLoopingPiece(cast, groundLayer(), cast.whole("warningResourceId"), cast.text("warningAnimation"),
                                  ConvertFromGameSpaceToWorldSpace(boss.getGamePosition())));
    reach->setReach(*radius);
    reach->timeScale = 1000 / std::max(1.f, cast.number("duangCD", 1000));
}

void AllCityHotDance::advance(float dt) {
    const qd::GeneralGameObject* boss = activeFighter(bossId);
    if (!boss) return destroy();
    for (const auto& around : {shield, reach})
        if (around) around->setGamePosition(boss->getGamePosition());  // a blow may have moved the boss
    sinceBeat += dt * 1000;
    if (sinceBeat < cast.number("duangCD", 1000)) return;
    sinceBeat = 0;
    for (int i = 0; i < cast.count("duangCount"); ++i)
        after(i * cast.seconds("duangInterval"),
              [this, i, place = boss->getGamePosition()] { sendWave(place, i == 0); });
}

void AllCityHotDance::sendWave(const qd::GamePosition& place, bool hits) {
    auto* wave = make<OneShotObject>(cast.whole("duangResourceId"), cast.getSpell());
    wave->setGamePosition(place);
    if (groundLayer()) groundLayer()->addChild(wave);
    wave->whenFinished = [dance = Weak(this), hits, place](const std::string&) {
        if (!hits || !dance || dance->isOver() || !dance->cast.scene()) return;
        const auto radius = dance->cast.findReal("duangRadius");
        qd::Fighters enemies = radius ? dance->cast.enemiesAround(place, *radius) : dance->cast.enemies();
        std::erase_if(enemies, [](const auto& enemy) { return !enemy->isActive(); });
        dance->cast.strike(enemies);
        if (qd::GeneralGameObject* boss = dance->cast.caster()) emit(*boss, qd::ev::DamageIncreasingEvent);
    };
    wave->startOrEnd(cast.text("duangAnimation"));
}

void AllCityHotDance::tidy() {
    constexpr int blownAway = 4;
    qd::DebugLog("AllCityHotDance-removeEventListener: MonsterDie");
    for (const qd::Id id : bossEffects) cancelEffect(id);
    for (const qd::Id id : dancers) dismissMonster(id, blownAway);
    keepCasting(bossId, false);
    if (qd::GeneralGameObject* boss = activeFighter(bossId)) cast.putEffect(cast.whole("stunEffectId"), *boss);
}
