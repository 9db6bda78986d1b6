#pragma once

#include "base/object.h"

namespace base {

struct Every {
    static constexpr int forever = -1;
    float interval = 0;  // seconds; 0: each frame
    int calls = forever;
    float first = interval;  // seconds until the first call
};

// Timers in the order they were scheduled, never more than one call a frame each. Any pointer
// may be a target. A timer may unschedule itself and delete its target.
class Scheduler {
 public:
    static Scheduler& get();

    // Calls f with the seconds since its last call; the same target and key: replaced.
    void schedule(const void* target, Str key, Fn<float> f, Every every = {});
    void unschedule(const void* target, Str key);
    void unscheduleAll(const void* target);
    bool isScheduled(const void* target, Str key) const;

    void setTimeScale(float);  // of timers, actions and skeletons; not of the clock
    float getTimeScale() const;

    // For the layer itself.
    void setPaused(const void* target, bool paused);  // the timers that the target has now
    void step(float seconds);                         // one frame, the time scale already counted in
};

// From any thread: runs before the timers of the next frame.
void runOnMainThread(Fn<> f);
void runMainThreadQueue();  // for the layer; what these functions queue waits for the next call

}  // namespace base
