#include "Classes/Object/Spell/Chain/Lightning.h"

#include <algorithm>

#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace {

Vec2 frontOf(const qd::GeneralGameObject& fighter) {
    AnimationObject* view = viewOfFighter(fighter.getId());
    return view ? view->getBonePosition("attachFront") : pointOn(fighter, 0.5f);
}

// Also those that can't be hit now.
qd::Fighters hostileTo(const Cast& cast) {
    return cast.scene() ? cast.scene()->getBattleObjectListWithType(cast.caster(), qd::TARGET_ENEMY) : qd::Fighters{};
}

}  // namespace

void Lightning::drawLightning(qd::GeneralGameObject* source, qd::GeneralGameObject* target) {
    constexpr int hitTag = 1234;
    AnimationObject* targetView = target ? viewOfFighter(target->getId()) : nullptr;
    if (!source || !targetView) return destroy();
    sourceId = source->getId();
    targetId = target->getId();
    const float width = cast.number("lightningWidth");
    // One more than it needs now: its ends may walk apart.
    build(cast.whole("chainResourceId"), "stand", width,
          ratio((frontOf(*target) - frontOf(*source)).length(), width) + 1);
    hitEffect = takeAlong(addLoopingPiece(cast, targetView, cast.whole("hitResourceId"), "hit"));
    hitEffect->setTag(hitTag);
    endAfter(cast.seconds("lightningTime"));
    scheduleUpdate();
    autoDrawLightning();
}

void Lightning::autoDrawLightning() {
    const qd::GeneralGameObject* source = activeFighter(sourceId);
    qd::GeneralGameObject* target = activeFighter(targetId);
    AnimationObject* targetView = viewOfFighter(targetId);
    if (!source || !target || !targetView || !hitEffect) return destroy();
    hitEffect->setPosition(targetView->getBoneNodePosition("attachFront"));
    stretch(frontOf(*source), frontOf(*target));
    if (age > 0.55f * cast.seconds("lightningTime") && !std::exchange(hitDone, true))
        Cast(cast.getSpell()).actOn(target);
}

void ElectricArc::drawLightning(Node* point) {
    pointNode = takeAlong(point);
    if (!point || !cast.caster()) return destroy();
    const float width = cast.number("lightningWidth");
    const float length = (point->getPosition() - pointOn(*cast.caster(), 0.5f)).length();
    build(cast.whole("lightningResId"), "stand", width, ratio(length, width) + 1);
    endAfter(cast.seconds("lightningTime"));
    scheduleUpdate();
    autoDrawLightning(0);
}

void ElectricArc::autoDrawLightning(float dt) {
    const qd::GeneralGameObject* caster = activeFighter(cast.casterId());
    if (!caster) return destroy();
    const Vec2 from = pointOn(*caster, 0.5f);
    const Vec2 to = pointNode->getPosition();
    stretch(from, to);
    sinceShock += dt * 1000;
    if (sinceShock <= cast.number("damageInterval")) return;
    sinceShock = 0;
    const auto plain = [](Vec2 point) { return qd::Point2D{point.x, point.y}; };
    for (const auto& enemy : hostileTo(cast)) {
        if (!qd::checkPointInFourSides(plain(from), plain(to), plain(pointOn(*enemy, 0)), cast.number("damageZ")))
            continue;
        cast.putBuff(cast.whole("effectInfoTmplId"), *enemy);
        cast.strike({enemy});
    }
}

LightningArc* LightningArc::create(int skeletonId, float segmentLength) {
    return make<LightningArc>(skeletonId, segmentLength);
}

LightningArc::LightningArc(int skeletonId, float segmentLength) : ChainView(Cast()), segmentLength(segmentLength) {
    build(skeletonId, "stand", segmentLength, 1);
}

void LightningArc::drawLightning(qd::GeneralGameObject* a, qd::GeneralGameObject* b) {
    ends[0] = a->getId();
    ends[1] = b->getId();
    autoDrawLightning();
}

// One that is still coming in counts.
const qd::GeneralGameObject* LightningArc::endOf(int which) const {
    const auto monster = qd::findObject<qd::GameMonster>(ends[which]);
    return monster && monster->isLive() ? monster.get() : nullptr;
}

bool LightningArc::joins(qd::Id a, qd::Id b) const {
    return (ends[0] == a && ends[1] == b) || (ends[0] == b && ends[1] == a);
}

bool LightningArc::isEnoughLong() const {
    return isActive() && (pointOn(*endOf(1), 0.5f) - pointOn(*endOf(0), 0.5f)).length() < 2 * segmentLength;
}

void LightningArc::autoDrawLightning() {
    setVisible(isEnoughLong());
    if (isVisible()) stretch(pointOn(*endOf(0), 0.5f), pointOn(*endOf(1), 0.5f));
}

bool ElectricBallArc::isConnected(qd::Id a, qd::Id b) const {
    return std::ranges::any_of(arcs, [=](const auto& arc) { return arc->joins(a, b); });
}

void ElectricBallArc::drawLightning(const std::vector<qd::Id>& ids) {
    std::vector<Ref<qd::GameMonster>> balls;
    for (const qd::Id id : ids)
        if (const auto ball = qd::findObject<qd::GameMonster>(id); ball && ball->isLive()) balls.push_back(ball);
    for (const auto& a : balls) {
        for (const auto& b : balls) {
            if (a == b || isConnected(a->getId(), b->getId())) continue;
            arcs.emplace_back(LightningArc::create(cast.whole("lightningResId"), cast.number("lightningWidth")));
            arcs.back()->drawLightning(a, b);
            addChild(arcs.back());
        }
    }
    scheduleUpdate();
}

void ElectricBallArc::advance(float dt) {
    sinceShock += dt * 1000;
    const bool shocks = sinceShock > cast.number("damageInterval");
    if (shocks) sinceShock = 0;
    for (const Ref<LightningArc>& arc : std::vector(arcs)) {
        if (!arc->isActive()) arc->destroy();
        arc->autoDrawLightning();
        if (shocks && arc->isVisible()) onAttack(*arc);
    }
    std::erase_if(arcs, [](const auto& arc) { return arc->isOver(); });
    const auto summoning = cast.getSpell() ? qd::named<qd::GameEffect>(*cast.getSpell(), "effectId") : nullptr;
    if (arcs.empty() && !summoning) destroy();
}

void ElectricBallArc::onAttack(const LightningArc& arc) {
    const qd::GamePosition from = arc.endOf(0)->getGamePosition();
    const qd::GamePosition to = arc.endOf(1)->getGamePosition();
    for (const auto& enemy : hostileTo(cast))
        if (qd::checkPointInFourSides(from, to, enemy->getGamePosition(), cast.number("damageZ"))) cast.strike({enemy});
}
