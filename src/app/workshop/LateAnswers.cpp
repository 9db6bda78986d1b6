#include "app/workshop/LateAnswers.h"

using namespace engine;

LateAnswers::LateAnswers(float seconds) : seconds(seconds) {
    HttpClient::get().onAnswer = [this](HttpResponse& answer, Fn<> handOver) {
        if (toLose > 0 && toLose--) answer = {};
        held.push_back({Clock::get().steadyNs() + static_cast<int64_t>(this->seconds * 1e9), std::move(handOver)});
    };
    Scheduler::get().schedule(this, "handOver", [this](float) { handOverWhatIsDue(); });
}

LateAnswers::~LateAnswers() {
    HttpClient::get().onAnswer = nullptr;
    Scheduler::get().unscheduleAll(this);
}

void LateAnswers::handOverWhatIsDue() {
    while (!held.empty() && held.front().due <= Clock::get().steadyNs()) {
        const Fn<> handOver = std::move(held.front().handOver);
        held.pop_front();
        handOver();
    }
}
