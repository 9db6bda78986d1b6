#pragma once

#include <deque>

#include "engine/engine.h"

// Holds back each answer of the server for some seconds, while the game goes on. Some get lost.
class LateAnswers {
 public:
    explicit LateAnswers(float seconds);
    ~LateAnswers();
    LateAnswers(const LateAnswers&) = delete;

    float seconds;   // for those that come from now on
    int toLose = 0;  // of those
    bool isHolding() const { return !held.empty(); }

 private:
    struct Answer {
        int64_t due;
        engine::Fn<> handOver;
    };

    void handOverWhatIsDue();

    std::deque<Answer> held;
};
