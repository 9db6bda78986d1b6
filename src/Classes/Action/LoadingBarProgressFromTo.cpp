#include "Classes/Action/LoadingBarProgressFromTo.h"

using namespace engine;

LoadingBarProgressFromTo* LoadingBarProgressFromTo::create(float seconds, int from, int to, Node* marker) {
    auto* action = make<LoadingBarProgressFromTo>();
    action->marker = marker;
    return action->initWithDuration(seconds, from, to) ? action : nullptr;
}

void LoadingBarProgressFromTo::startWithTarget(Node* node) {
    if (!dynamic_cast<LoadingBar*>(node)) return;
    ProgressAction::startWithTarget(node);
    barWidth = node->getContentSize().width;
    placeMarker(from);
}

void LoadingBarProgressFromTo::update(float t) {
    auto* bar = dynamic_cast<LoadingBar*>(getTarget());
    if (!bar) return;
    const float percent = from + (to - from) * t;
    bar->setPercent(percent);
    placeMarker(percent);
}

void LoadingBarProgressFromTo::placeMarker(float percent) {
    if (!marker) return;
    marker->setVisible(percent > 5 && percent < 95);
    if (marker->isVisible()) marker->setX(barWidth * percent * 0.01f);
}
