#pragma once

#include <string>

#include "engine/engine.h"

std::string toString(auto number) { return std::to_string(number); }

// Lets a label count from one whole number to another.
class TextChangeAction : public engine::IntervalAction {
 public:
    static TextChangeAction* create(float seconds, int from, int to);
    bool initWithDuration(float seconds, int from, int to);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;

 private:
    int from = 0;
    int to = 0;
};
