#pragma once

#include <functional>

// A step of the tutorial, handed to the screen that carries it out. The screen calls onComplete() when it has.
struct GuideEvent {
    std::function<void()> onComplete = [] {};
};
