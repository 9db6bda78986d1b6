/*
 * Calls timed functions frame by frame, and runs on the main thread what other threads hand over.
 * A timer stands in two lists: step walks one in order of scheduling, lookups by target use the
 * other. Unscheduling takes it from the lookup at once but merely marks it in the ordered list,
 * which tidyUp cleans when no step is under way. The queue has a lock; the timers have none, so
 * they belong to one thread.
 */
#include "base/scheduler.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

namespace base {
namespace {

struct Timer {
    const void* target;
    std::string key;
    Fn<float> f;
    Every every;
    double sinceLast = 0;  // seconds since the last call
    double wait;           // seconds left until the next
    int left;
    bool paused = false;
    bool removed = false;
};

using TimerList = std::vector<std::shared_ptr<Timer>>;

struct Timers {
    TimerList inOrder;
    std::unordered_map<const void*, TimerList> byTarget;
    float timeScale = 1;
    // A count, not a flag: a step started from within a timer's function must not let tidyUp
    // shrink the list under the outer one.
    int stepping = 0;
    bool anyRemoved = false;

    static Timers& get() {
        static auto* only = new Timers;
        return *only;
    }

    Timer* find(const void* target, Str key) const {
        const auto found = byTarget.find(target);
        if (found == byTarget.end()) return nullptr;
        for (const auto& timer : found->second) {
            if (timer->key == key) return timer.get();
        }
        return nullptr;
    }

    void tidyUp() {
        if (stepping || !anyRemoved) return;
        // Cleared before the closures go: one of them may unschedule more, which sets it again and
        // comes back here.
        anyRemoved = false;
        // Closures are freed after the lists are whole again: they may own what unschedules more.
        TimerList removed;
        std::erase_if(inOrder, [&removed](const auto& timer) {
            if (timer->removed) removed.push_back(timer);
            return timer->removed;
        });
    }
};

struct Queue {
    std::mutex mutex;
    std::vector<Fn<>> waiting;

    static Queue& get() {
        static auto* only = new Queue;
        return *only;
    }
};

}  // namespace

Scheduler& Scheduler::get() {
    static Scheduler only;
    return only;
}

void Scheduler::schedule(const void* target, Str key, Fn<float> f, Every every) {
    unschedule(target, key);
    // Comes after the unscheduling, so zero calls still cancel an earlier timer of this key.
    if (every.calls == 0) return;
    auto timer = std::make_shared<Timer>();
    timer->target = target;
    timer->key = key;
    timer->f = std::move(f);
    timer->every = every;
    timer->wait = every.first;
    timer->left = every.calls;
    Timers::get().inOrder.push_back(timer);
    Timers::get().byTarget[target].push_back(timer);
}

void Scheduler::unschedule(const void* target, Str key) {
    Timers& timers = Timers::get();
    const auto found = timers.byTarget.find(target);
    if (found == timers.byTarget.end()) return;
    TimerList& list = found->second;
    const auto place = std::find_if(list.begin(), list.end(), [&key](const auto& timer) { return timer->key == key; });
    if (place == list.end()) return;
    (*place)->removed = true;
    timers.anyRemoved = true;
    // The ordered list still holds the timer, so no closure is freed here and the list stays
    // valid.
    list.erase(place);
    if (list.empty()) timers.byTarget.erase(found);
    timers.tidyUp();
}

void Scheduler::unscheduleAll(const void* target) {
    Timers& timers = Timers::get();
    const auto found = timers.byTarget.find(target);
    if (found == timers.byTarget.end()) return;
    for (const auto& timer : found->second) timer->removed = true;
    timers.anyRemoved = true;
    timers.byTarget.erase(found);
    timers.tidyUp();
}

bool Scheduler::isScheduled(const void* target, Str key) const { return Timers::get().find(target, key); }

void Scheduler::setTimeScale(float scale) { Timers::get().timeScale = scale; }
float Scheduler::getTimeScale() const { return Timers::get().timeScale; }

void Scheduler::setPaused(const void* target, bool paused) {
    const auto found = Timers::get().byTarget.find(target);
    if (found == Timers::get().byTarget.end()) return;
    for (const auto& timer : found->second) timer->paused = paused;
}

void Scheduler::step(float seconds) {
    Timers& timers = Timers::get();
    ++timers.stepping;
    const size_t present = timers.inOrder.size();  // one that is added now starts next frame
    for (size_t i = 0; i < present; ++i) {
        // A copy, since a function that schedules may make the vector move its elements. The index
        // stays good because nothing is erased during a step.
        const std::shared_ptr<Timer> timer = timers.inOrder[i];
        if (timer->removed || timer->paused) continue;
        timer->sinceLast += seconds;
        timer->wait -= seconds;
        if (timer->wait > 1e-6) continue;
        // With an interval of 0.1 and frames of 0.04, the wait falls to -0.02 in the third frame
        // and becomes 0.08, so the rhythm holds. After a single frame of 0.35 it would be -0.15
        // and is raised to 0: the next call comes one frame later.
        timer->wait =
            std::max(timer->wait + timer->every.interval, 0.0);  // what a slow frame missed is not made up for
        const float elapsed = static_cast<float>(timer->sinceLast);
        timer->sinceLast = 0;
        // Done before the call, so that a function in its last call can schedule the same key
        // again without losing the new timer.
        if (timer->left > 0 && --timer->left == 0) unschedule(timer->target, timer->key);
        timer->f(elapsed);
    }
    --timers.stepping;
    timers.tidyUp();
}

void runOnMainThread(Fn<> f) {
    std::lock_guard lock(Queue::get().mutex);
    Queue::get().waiting.push_back(std::move(f));
}

void runMainThreadQueue() {
    std::vector<Fn<>> now;
    {
        std::lock_guard lock(Queue::get().mutex);
        // Swapped out under the lock and run without it; a queued function that queues another
        // would otherwise lock itself out.
        now.swap(Queue::get().waiting);
    }
    for (const Fn<>& f : now) f();
}

}  // namespace base
