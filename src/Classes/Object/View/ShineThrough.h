#pragma once

#include "Classes/Object/View/AnimationObject.h"

// Whoever stands nearer than the hero is drawn over her, and yet she is seen: her figure shines through.
class ShineThrough : public Node {
 public:
    explicit ShineThrough(AnimationObject& figure);

    void update(float seconds) override;
    void draw(Batch&) override;

 private:
    bool isCovered() const;

    Weak<AnimationObject> figure;
    float strength = 0;
};
