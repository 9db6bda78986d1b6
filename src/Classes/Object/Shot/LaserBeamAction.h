#pragma once

#include "engine/engine.h"

class AnimationObject;

// A laser from a fighter's bone "xiongyan1" that sweeps outwards over the ground and leaves a burnt line for a moment.
// Its nodes are there from its creation on.
class LaserBeamAction : public engine::IntervalAction {
 public:
    static LaserBeamAction* create(AnimationObject* enemy);  // null for one without a parent
    ~LaserBeamAction() override;
    bool initWithDuration(AnimationObject* enemy);

    void update(float t) override;

 private:
    float reachAt(float degrees) const;
    void sweepTo(float t);

    float rootX = 0;
    float boneHeight = 0;
    float depth = 0;
    float side = 1;  // 1: towards the left
    engine::Weak<engine::Node> beam;
    engine::Weak<engine::Node> spot;
    engine::Weak<engine::Sprite> groundLine;
    engine::Rect lineRect;
};

void laserhit(AnimationObject* enemy);
