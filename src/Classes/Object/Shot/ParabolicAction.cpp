#include "Classes/Object/Shot/ParabolicAction.h"

#include <cmath>

#include "Classes/Object/Shot/Cache.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "world/fighter/targets.h"

using namespace engine;
using qd::GamePosition;

ParabolicAction* ParabolicAction::create(const GamePosition& velocity, const GamePosition& start, bool spin) {
    return create(1, velocity, start, spin);
}

ParabolicAction* ParabolicAction::create(float speedScale, const GamePosition& velocity, const GamePosition& start,
                                         bool spin) {
    return make<ParabolicAction>(speedScale, velocity, start, spin);
}

ParabolicAction::ParabolicAction(float speedScale, const GamePosition& given, const GamePosition& start, bool spin)
    : velocity{given.x * speedScale, given.y * speedScale, given.z * speedScale}, start(start), spin(spin) {
    const float seconds = (velocity.y + std::sqrt(velocity.y * velocity.y + 2 * _g * start.y)) / _g;
    initWithDuration(std::isfinite(seconds) && seconds > 0 ? seconds : 0);
}

GamePosition ParabolicAction::positionAt(float t) const {
    const float s = t * getDuration();
    return {start.x + velocity.x * s, t < 1 ? start.y + (velocity.y - _g / 2 * s) * s : 0, start.z + velocity.z * s};
}

GamePosition ParabolicAction::speedAt(float t) const {
    return {velocity.x, velocity.y - _g * t * getDuration(), velocity.z};
}

GamePosition ParabolicAction::getEndPosition() const { return positionAt(1); }

void ParabolicAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    if (spin) node->setRotation(RandomFloat(0, 359));
    node->setPosition(ConvertFromGameSpaceToWorldSpace(start));
}

void ParabolicAction::update(float t) { place(positionAt(t)); }

void ParabolicAction::place(const GamePosition& position) {
    Node* node = getTarget();
    if (spin) node->setRotation(node->getRotation() + 10);
    node->setPosition(ConvertFromGameSpaceToWorldSpace(position));
    node->setLocalZOrder(static_cast<int>(-position.z));
}

ParabolicNoRotationAction* ParabolicNoRotationAction::create(const GamePosition& velocity, const GamePosition& start,
                                                             Node* streak) {
    return create(1, velocity, start, streak);
}

ParabolicNoRotationAction* ParabolicNoRotationAction::create(float speedScale, const GamePosition& velocity,
                                                             const GamePosition& start, Node* streak) {
    auto* action = make<ParabolicNoRotationAction>(speedScale, velocity, start, false);
    action->streak = streak;
    return action;
}

void ParabolicNoRotationAction::update(float t) {
    const Vec2 point = ConvertFromGameSpaceToWorldSpace(positionAt(t));
    getTarget()->setPosition(point);
    if (streak) streak->setPosition(point);
}

ParabolicUpdatePos3DAction* ParabolicUpdatePos3DAction::create(const GamePosition& velocity, const GamePosition& start,
                                                               bool spin) {
    return create(1, velocity, start, spin);
}

ParabolicUpdatePos3DAction* ParabolicUpdatePos3DAction::create(float speedScale, const GamePosition& velocity,
                                                               const GamePosition& start, bool spin) {
    return make<ParabolicUpdatePos3DAction>(speedScale, velocity, start, spin);
}

void ParabolicUpdatePos3DAction::setGameObject(qd::GeneralGameObject* object) {
    objectId = object ? object->getId() : 0;
}

void ParabolicUpdatePos3DAction::update(float t) {
    GamePosition position = positionAt(t);
    qd::GeneralGameObject* object = qd::findFighter(objectId);
    if (object && BattleField::running && !BattleField::running->landscape().checkMovable({position.x, position.z}))
        blocked = true;
    if (!blocked) lastFreeTime = t;
    position.x = positionAt(lastFreeTime).x;
    position.z = positionAt(lastFreeTime).z;
    place(position);
    if (object) object->setGamePosition(position);
}

ShadowParabolicAction* ShadowParabolicAction::create(const GamePosition& velocity, const GamePosition& start) {
    return make<ShadowParabolicAction>(1, velocity, start, false);
}

void ShadowParabolicAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    update(0);
}

void ShadowParabolicAction::update(float t) {
    const GamePosition above = positionAt(t);
    place({above.x, 0, above.z});
}

void parabolicAction3(const std::string& picture, const std::string& sound, float speedScale,
                      const GamePosition& velocity, const GamePosition& start, Node* beside) {
    constexpr int bounces = 3;
    constexpr float kept = 0.8f;
    if (picture.empty() || !beside || !beside->getParent()) return;
    Ref<Sprite> shell = cacheBulletShell.take();
    if (!shell) shell = make<Sprite>();
    shell->setPicture(picture);  // the hero's and the partners' shells share the pool
    shell->setPosition(-1000, -1000);
    beside->getParent()->addChild(shell, beside->getLocalZOrder());

    ParabolicAction* arc = ParabolicAction::create(speedScale, velocity, start, true);
    std::vector<Action> steps{arc, call([sound] { OptionManager::playEffect(sound.c_str(), false, 1, 0, 0.3f); })};
    for (int i = 0; i < bounces; ++i) {
        const GamePosition landing = arc->getEndSpeed();
        arc = ParabolicAction::create(kept, {landing.x, -landing.y, landing.z}, arc->getEndPosition(), true);
        steps.push_back(arc);
    }
    steps.push_back(call([done = shell.get()] { cacheBulletShell.setElement(done); }));
    shell->runAction(sequence(steps));
}
