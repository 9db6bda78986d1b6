#include "Classes/Object/Spell/Flying/AfterImage.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "world/events.h"

Phantom::Phantom(int skeletonId, Node* layer, Cast cast) : SpellObject(skeletonId, std::move(cast)), layer(layer) {}

void Phantom::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    scaleForDepth();
}

void Phantom::leaveAfterImage(const SkeletonEvent& cue, const qd::GamePosition& place) {
    if (cue.name != "onAfterImage") return;
    AfterImage* image = AfterImage::create(skeletonId, fighterLayer(), cast.getSpell());
    if (cue.s && !cue.s->empty()) image->animation = *cue.s;
    image->setGamePosition(place);
    image->setLocalZOrder(getLocalZOrder() - 1);
    image->setOrientation(getOrientation());
    image->start(127, 0.8f);
}

void AfterImage::start(int opacity, float fadeSeconds) {
    if (getParent()) return;
    addTo(layer);
    onEvent = nullptr;  // an image is silent
    SpellObject::start(animation);
    setOpacity(opacity);
    runAction(sequence(fadeTo(std::max(fadeSeconds, 0.f), 0), call([this] { destroy(); })));
}

AfterImageAttack* AfterImageAttack::create(int skeletonId, Node* layer, qd::GameSpell* spell) {
    return make<AfterImageAttack>(skeletonId, layer, spell);
}

void AfterImageAttack::attack() {
    if (getParent()) return;
    addTo(layer);
    startOrEnd(animation);
}

void AfterImageAttack::onAnimationEvent(int track, const SkeletonEvent& cue) {
    leaveAfterImage(cue, getGamePosition3D());
    Phantom::onAnimationEvent(track, cue);
}

void AfterImageAttack::onAttack() {
    qd::GeneralGameObject* target = activeFighter(targetId);
    if (!target || !target->isCanAttacked()) return;
    const Rect area =
        rectAround(getBoneLaunchPosition("attachHead"), cast.number("damageWidth"), cast.number("damageLength"));
    if (area.contains(groundOf(target->getGamePosition()))) cast.actOn(target);
}

AfterImageThreeAttack* AfterImageThreeAttack::create(int skeletonId, Node* layer, qd::GameSpell* spell,
                                                     Action endAction) {
    auto* attack = make<AfterImageThreeAttack>(skeletonId, layer, spell);
    attack->endAction = endAction;
    return attack;
}

void AfterImageThreeAttack::setGamePosition(const qd::GamePosition& place) {
    Phantom::setGamePosition(place);
    setLocalZOrder(static_cast<int>(-place.z - 1));
}

void AfterImageThreeAttack::attack() {
    if (getParent()) return;
    addTo(layer);
    playBlow();
    SpellObject* ring = takeAlong(addLoopingPiece(cast, groundLayer(), cast.whole("warningResourceId"),
                                                  cast.text("warningAnimation"), getPosition()));
    ring->setReach(cast.number("attackRange"));
    ring->fillFor(cast.seconds("warningTime"));
    const auto target = qd::findObject<qd::GeneralGameObject>(targetId);
    if (!target) return;
    const float distance = cast.param("attackDistance").isNull() ? 280 : cast.number("attackDistance");
    const qd::GamePosition beside = movedBy(target->getGamePosition(), {-distance * getOrientation(), 0});
    runAction(moveTo(0.05f, ConvertFromGameSpaceToWorldSpace(beside)));
}

void AfterImageThreeAttack::playBlow() {
    constexpr const char* keys[] = {"attack1Animation", "attack2Animation", "attack3Animation"};
    if (blow < std::ssize(keys) && start(cast.text(keys[blow]))) return;
    setVisible(false);
    runAction(sequence(endAction, call([this] { destroy(); })));
}

void AfterImageThreeAttack::onFinished(const std::string&, int) {
    ++blow;
    playBlow();
}

void AfterImageThreeAttack::onAnimationEvent(int track, const SkeletonEvent& cue) {
    leaveAfterImage(cue, groundUnder(getPosition()));
    Phantom::onAnimationEvent(track, cue);
}

void AfterImageThreeAttack::onAttack() {
    constexpr qd::Ev<qd::GeneralGameObject> reactions[] = {qd::ev::PlayShootFlyAnimation, qd::ev::PlayFloatingAnimation,
                                                           qd::ev::PlayFallAnimation};
    const auto target = qd::findObject<qd::GeneralGameObject>(targetId);
    if (!target || blow >= std::ssize(reactions)) return;
    if (blow == 0 && !lift(*target)) return void(blow = std::ssize(reactions));
    emit(*target, reactions[blow], *target);
    if (target->isActive()) cast.actOn(target.get());
}

// Unless it has stepped out of the ring.
bool AfterImageThreeAttack::lift(qd::GeneralGameObject& target) {
    const float away = qd::groundDistance(target.getGamePosition(), getGamePosition3D());
    hasLifted = target.isActive() && away <= cast.number("attackRange");
    if (!hasLifted) return false;
    forceMove(target, "UpDownControlLogic", {{"upSpeed", 100.0}, {"upTime", 2.15}, {"downSpeed", 300.0}},
              cast.getSpell()->getId());
    target.setOrientation(-getOrientation());
    return true;
}

void AfterImageThreeAttack::tidy() {
    const auto target = qd::findObject<qd::GeneralGameObject>(targetId);
    if (!target || !hasLifted) return;
    letGo(*target, cast.getSpell()->getId());
    if (target->isActive()) emit(*target, ev::getupEvent, target->getId());
}
