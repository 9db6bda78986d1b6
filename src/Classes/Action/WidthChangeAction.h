#pragma once

#include "engine/engine.h"

// Stretches a node and its companion between two whole widths. The node, anchored in its middle, keeps its left edge
// at 0.
class WidthChangeAction : public engine::IntervalAction {
 public:
    static WidthChangeAction* create(float seconds, float from, float to, engine::Node* companion);
    bool initWithDuration(float seconds, float from, float to, engine::Node* companion);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;

 private:
    int from = 0;
    int to = 0;
    engine::Size size;
    engine::Weak<engine::Node> companion;
};
