#include "Classes/Action/CircleMoveAction.h"

#include <cmath>

#include "core/geometry.h"

using namespace engine;

CircleMoveAction* CircleMoveAction::create(float seconds, Vec2 centre, float degrees) {
    auto* action = make<CircleMoveAction>();
    action->initWithDuration(seconds, centre, degrees);
    return action;
}

bool CircleMoveAction::initWithDuration(float seconds, Vec2 pivot, float degrees) {
    centre = pivot;
    angle = degrees;
    return IntervalAction::initWithDuration(seconds);
}

void CircleMoveAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    startPosition = node->getPosition();
}

void CircleMoveAction::update(float t) {
    const float sweep = qd::degreesToRadians(t * angle);
    const Vec2 arm = startPosition - centre;
    getTarget()->setPosition(centre + arm * std::cos(sweep) + Vec2(-arm.y, arm.x) * std::sin(sweep));
}
