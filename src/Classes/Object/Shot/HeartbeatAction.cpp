#include "Classes/Object/Shot/HeartbeatAction.h"

using namespace engine;

namespace {
constexpr float heartbeatSeconds = 0.1f;
}

HeartbeatAction* HeartbeatAction::create(float factor) {
    auto* action = make<HeartbeatAction>();
    action->factor = factor;
    action->initWithDuration(heartbeatSeconds);
    return action;
}

void HeartbeatAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    startScale = node->getScale();
}

void HeartbeatAction::update(float t) {
    getTarget()->setScale(t < 0.5f ? startScale * (1 + 2 * t * (factor - 1)) : startScale);
}

HeartbeatByXYAction* HeartbeatByXYAction::create(float dx, float dy) {
    auto* action = make<HeartbeatByXYAction>();
    action->offset = {dx, dy};
    action->initWithDuration(heartbeatSeconds);
    return action;
}

void HeartbeatByXYAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    startPosition = node->getPosition();
}

void HeartbeatByXYAction::update(float t) {
    getTarget()->setPosition(t < 0.5f ? startPosition + offset : startPosition);
}
