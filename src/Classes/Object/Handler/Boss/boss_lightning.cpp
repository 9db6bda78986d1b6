// Lightning, and the other bonds between a boss and what stands far from it.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Spell/Chain/ChannelObject.h"
#include "Classes/Object/Spell/Chain/Lightning.h"
#include "core/clock.h"
#include "core/random.h"
#include "world/events.h"

namespace {

// --- The shock: points are marked, then arcs leap to them ---

// To one side within the cast range, at the near or the far edge of the ground.
qd::GamePosition drawShockPoint(const Caster& caster) {
    const int nearest = int(caster.spell.getCastRangeXMin());
    const int away = qd::random_between(nearest, std::max(nearest, int(caster.spell.getCastRangeX())));
    const float x = caster.position().x + (qd::dice(0.5) ? -away : away);
    const int inwards = qd::random_between(0, int(0.2f * (caster.scene.getGroudUp() - caster.scene.getGroudDown())));
    return {x, 0, qd::dice(0.5) ? caster.scene.getGroudUp() - inwards : caster.scene.getGroudDown() + inwards};
}

std::vector<qd::GamePosition> drawShockPoints(const Caster& caster) {
    constexpr float apart = 200;
    std::vector<qd::GamePosition> points;
    int outOfSight = 0;
    int crowded = 0;
    while (std::ssize(points) < caster.count("shockCount") && outOfSight < 200 && crowded < 20) {
        const qd::GamePosition point = drawShockPoint(caster);
        const auto isNear = [&](const qd::GamePosition& other) { return qd::groundDistance(point, other) < apart; };
        if (point.x < caster.land.getSceneLeftX() || point.x > caster.land.getSceneRightX()) {
            ++outOfSight;
        } else if (std::ranges::any_of(points, isNear)) {
            ++crowded;
        } else {
            points.push_back(point);
            crowded = 0;
        }
    }
    return points;
}

void markShockPoints(const Caster& caster) {
    qd::AnyArray tags;
    int tag = 100;
    for (const qd::GamePosition& point : drawShockPoints(caster)) {
        while (caster.logic.getChildByTag(tag)) ++tag;
        SpellObject* marker = addLoopingPiece(caster, &caster.logic, caster.whole("targetPointResId"), "hit");
        marker->setGamePosition(point);
        marker->setTag(tag);
        tags.pushBack(tag);
    }
    caster.remember("aniPointList", tags);
    caster.remember("startTime", qd::GetBattleTime());
}

int aimShock(const Caster& caster) {
    const int64_t aimed = qd::GetBattleTime() - caster.recall("startTime").getLongValue();
    return aimed >= caster.seconds("aimingTime") * 1000 ? ANIMATION_NEXT : ANIMATION_AGAIN;
}

std::vector<Node*> takeShockMarkers(const Caster& caster) {
    std::vector<Node*> markers;
    for (const auto tag : qd::idsOf(caster.recall("aniPointList")))
        if (Node* marker = caster.logic.getChildByTag(int(tag))) markers.push_back(marker);
    caster.forget({"aniPointList", "startTime"});
    return markers;
}

void shock(const Caster& caster) {
    for (Node* marker : takeShockMarkers(caster)) {
        auto* arc = ElectricArc::create(qd::newStep(caster.spell));
        caster.under.addChild(arc);
        arc->drawLightning(marker);
    }
}

void removeShockMarkers(const Caster& caster) {
    for (Node* marker : takeShockMarkers(caster)) marker->removeFromParent();
}

// --- A net between the monsters that the spell's effect is about to summon ---

void linkSummoned(const Caster& caster) {
    const auto summoning = qd::named<qd::GameEffect>(caster.spell, "effectId");
    if (!summoning) return;
    auto* net = ElectricBallArc::create(qd::newStep(caster.spell));
    caster.under.addChild(net);
    summoning->watchTarget(summoning, qd::ev::CreateSunmonMonster,
                           [net = Weak<ElectricBallArc>(net), id = summoning->getId()](qd::Summoned& summoned) {
                               if (net && summoned.effectId == id) net->drawLightning(*summoned.monsters);
                           });
}

void channelIntoAll(const Caster& caster) {
    for (const auto& enemy : caster.enemies()) {
        auto* channel = ChannelObject::create(qd::newStep(caster.spell));
        caster.under.addChild(channel);
        channel->run(enemy);
    }
}

void enchantTarget(const Caster& caster) {
    if (const auto* target = caster.defaultTarget()) enchant(caster, target->getGamePosition());
}

}  // namespace

void registerBossLightning(BossTable& boss) {
    boss.event("EnemyAnimationEvent_forkLightning", withSpell(forkLightning));
    boss.event("EnemyAnimationEvent_electricBallRing", withSpell(throwRing));
    boss.start("EnemyAnimationStart_electricBallStart", withSpell(linkSummoned));

    boss.animation("EnemyAnimation_electricShockStart", withSpell(markShockPoints));
    boss.animation("EnemyAnimation_electricShockLoop", withSpell(aimShock));
    boss.animation("EnemyAnimation_electricShockEnd", withSpell(shock));
    boss.group("EnemyAnimationGroup_electricShock", tidyAndStand(removeShockMarkers));

    boss.event("EnemyAnimationEvent_onChannel", withSpell(channelIntoAll));
    boss.event("EnemyAnimationEvent_onEnchantment", withSpell(enchantTarget));
}
