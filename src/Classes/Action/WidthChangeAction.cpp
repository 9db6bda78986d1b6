#include "Classes/Action/WidthChangeAction.h"

using namespace engine;

WidthChangeAction* WidthChangeAction::create(float seconds, float from, float to, Node* companion) {
    auto* action = make<WidthChangeAction>();
    action->initWithDuration(seconds, from, to, companion);
    return action;
}

bool WidthChangeAction::initWithDuration(float seconds, float first, float last, Node* other) {
    from = static_cast<int>(first);
    to = static_cast<int>(last);
    companion = other;
    return IntervalAction::initWithDuration(seconds);
}

void WidthChangeAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    size = node->getContentSize();
}

void WidthChangeAction::update(float t) {
    size.width = from + (to - from) * t;
    getTarget()->setContentSize(size);
    getTarget()->setX(size.width * 0.5f);
    if (companion) companion->setContentSize(size);
}
