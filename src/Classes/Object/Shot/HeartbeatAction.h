// Pulses of a tenth of a second, with which the battle field throbs.
#pragma once

#include "engine/engine.h"

// Swells by a factor during the first half, then snaps back.
class HeartbeatAction : public engine::IntervalAction {
 public:
    static HeartbeatAction* create(float factor);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;
    IntervalAction* clone() const override { return create(factor); }

 private:
    float factor = 1;
    float startScale = 1;
};

// Stands aside during the first half.
class HeartbeatByXYAction : public engine::IntervalAction {
 public:
    static HeartbeatByXYAction* create(float dx, float dy);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;
    IntervalAction* clone() const override { return create(offset.x, offset.y); }

 private:
    engine::Vec2 offset;
    engine::Vec2 startPosition;
};
