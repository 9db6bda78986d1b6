#pragma once

#include <functional>

#include "app/workshop/LateAnswers.h"
#include "base/RehearsalTime.h"
#include "base/clock.h"

// Runs the game on a clock that moves by hand, much faster than real time. No time passes while a request or a picture
// is on its way, so that a busy computer plays the same as an idle one; it also does when answers are late.
// A server that goes by the same file keeps this clock, too.
class ManualFrames {
 public:
    explicit ManualFrames(const std::string& clockFile = "");
    ~ManualFrames();
    ManualFrames(const ManualFrames&) = delete;

    float frameSeconds = 1 / 60.0f;

    // Time passes while answers are on their way, and each comes so many seconds later. 0: as soon as the server has
    // it, at real pace meanwhile, which no run repeats.
    void setLate(float seconds);
    void loseAnswers(int count);  // the next ones
    void settle();                // until no answer is missing
    void alignClock();            // to the next whole second: what follows rounds as it did last time
    void frame();
    void pass(float seconds);
    void skip(float seconds) { move(int64_t(seconds * 1e9)); }  // without any frame
    // False when it hasn't come true within so much of the game's time.
    bool passUntil(const std::function<bool()>& done, float seconds = 120);

 private:
    void move(int64_t ns);
    void waitForAnswers();

    base::ManualClock clock;
    std::optional<base::RehearsalTime> shown;
    std::optional<LateAnswers> late;
};
