#pragma once

#include <functional>

#include "base/clock.h"

// Runs the game on a clock that moves by hand, much faster than real time. No time passes while a request or a picture
// is on its way, so that a busy computer plays the same as an idle one.
class ManualFrames {
 public:
    ManualFrames();
    ~ManualFrames();
    ManualFrames(const ManualFrames&) = delete;

    float frameSeconds = 1 / 60.0f;

    void alignClock();  // to the next whole second: what follows rounds as it did last time
    void frame();
    void pass(float seconds);
    void skip(float seconds) { clock.advance(seconds); }  // without any frame
    // False when it hasn't come true within so much of the game's time.
    bool passUntil(const std::function<bool()>& done, float seconds = 120);

 private:
    base::ManualClock clock;
};
