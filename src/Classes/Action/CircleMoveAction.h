#pragma once

#include "engine/engine.h"

// Carries a node round a fixed centre; positive degrees go counter-clockwise.
class CircleMoveAction : public engine::IntervalAction {
 public:
    static CircleMoveAction* create(float seconds, engine::Vec2 centre, float degrees);
    bool initWithDuration(float seconds, engine::Vec2 centre, float degrees);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;

 private:
    engine::Vec2 centre;
    engine::Vec2 startPosition;
    float angle = 0;
};
