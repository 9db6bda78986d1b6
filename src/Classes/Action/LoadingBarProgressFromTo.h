#pragma once

#include "engine/engine.h"

// Fills a loading bar from one percentage to another. A marker may ride on the edge of the filling; it hides near
// both ends. Any other target is left alone.
class LoadingBarProgressFromTo : public engine::ProgressAction {
 public:
    static LoadingBarProgressFromTo* create(float seconds, int from, int to, engine::Node* marker = nullptr);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;

 private:
    void placeMarker(float percent);

    engine::Weak<engine::Node> marker;
    float barWidth = 0;
};
