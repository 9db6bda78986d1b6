#include "Classes/Object/Shot/LaserBeamAction.h"

#include <cmath>

#include "Classes/Object/Spell/SpellObject.h"

namespace {

constexpr float laserStartAngle = 60;  // below the horizontal
constexpr float laserEndAngle = 15;
constexpr int laserSpotSkeleton = 5001;
constexpr int laserBeamSkeleton = 5002;

}  // namespace

LaserBeamAction* LaserBeamAction::create(AnimationObject* enemy) {
    auto* action = make<LaserBeamAction>();
    return action->initWithDuration(enemy) ? action : nullptr;
}

LaserBeamAction::~LaserBeamAction() {
    if (beam) beam->removeFromParent();
    if (spot) spot->removeFromParent();
    if (groundLine) groundLine->runAction(sequence(delay(0.6f), removeSelf()));
}

float LaserBeamAction::reachAt(float degrees) const { return boneHeight / std::tan(qd::degreesToRadians(degrees)); }

bool LaserBeamAction::initWithDuration(AnimationObject* enemy) {
    Node* layer = enemy ? enemy->getParent() : nullptr;
    if (!layer) return false;
    side = enemy->getOrientation() == -1 ? 1 : -1;
    const Vec2 bone = enemy->getBoneNodePosition("xiongyan1");
    rootX = enemy->getBonePosition("xiongyan1").x;
    boneHeight = bone.y;
    depth = enemy->getGamePosition3D().z;
    // The beam is drawn for a figure that faces left.
    Node* mount = make<Node>();
    mount->setPosition(bone);
    mount->setScaleX(-enemy->getOriginalOrientation());
    enemy->addChild(mount);
    addLoopingPiece({}, mount, laserBeamSkeleton, "effectLoop")->setName("beam");
    beam = mount;
    spot = addLoopingPiece({}, layer, laserSpotSkeleton, "effectLoop");
    spot->setLocalZOrder(static_cast<int>(-depth));
    spot->setScale(1.5f);

    groundLine = Sprite::create("laserGroundLine.png");
    lineRect = groundLine->getTextureRect();
    groundLine->setAnchorPoint({1, 0.5f});
    groundLine->setScale(ratio(reachAt(laserEndAngle) - reachAt(laserStartAngle), lineRect.width) * side, 2);
    layer->addChild(groundLine, static_cast<int>(-depth - 30));
    sweepTo(0);
    groundLine->setPosition(spot->getPosition() - Vec2(15, 15));
    return IntervalAction::initWithDuration(1.4f);
}

void LaserBeamAction::update(float t) { sweepTo(t); }

void LaserBeamAction::sweepTo(float t) {
    const float angle = std::lerp(laserStartAngle, laserEndAngle, t);
    if (Node* light = beam ? beam->getChildByName("beam") : nullptr) {
        light->setRotation(-angle);
        light->setScaleX(0.75f / std::sin(qd::degreesToRadians(angle)));
    }
    if (spot) spot->setPosition(ConvertFromGameSpaceToWorldSpace({rootX - reachAt(angle) * side, -20, depth}));
    const float first = reachAt(laserStartAngle);
    const float burnt = ratio(reachAt(angle) - first, reachAt(laserEndAngle) - first) * lineRect.width;
    if (groundLine)
        groundLine->setTextureRect({lineRect.x + lineRect.width - burnt, lineRect.y, burnt, lineRect.height});
}

void laserhit(AnimationObject* enemy) {
    if (LaserBeamAction* laser = LaserBeamAction::create(enemy)) enemy->getParent()->runAction(laser);
}
