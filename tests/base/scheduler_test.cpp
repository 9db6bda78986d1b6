/*
 * Drives the process-wide Scheduler with made-up frames, mostly of 0.1 s, and checks when timers
 * call, what they are handed and how they may change each other. A timer is known by its target's
 * address and a name, so the address of a local variable will do as a target. The scheduler
 * outlives the tests and the callbacks refer to locals, so no timer may be left when a test ends.
 * The last test covers the separate queue for the main thread.
 */
#include "base/scheduler.h"

#include <gmock/gmock.h>

using namespace base;
using testing::ElementsAre;
using testing::FloatNear;

// The frames of 0.1 s, counted from 1, in which a timer calls.
static std::vector<int> framesOf(Every every, int frames) {
    std::vector<int> calls;
    int frame = 0;
    Scheduler::get().schedule(&calls, "t", [&](float) { calls.push_back(frame); }, every);
    for (frame = 1; frame <= frames; ++frame) Scheduler::get().step(0.1f);
    Scheduler::get().unscheduleAll(&calls);
    return calls;
}

TEST(Scheduler, CallsWhenDue) {
    EXPECT_THAT(framesOf({}, 3), ElementsAre(1, 2, 3));
    EXPECT_THAT(framesOf({.calls = 1}, 3), ElementsAre(1));
    EXPECT_THAT(framesOf({.interval = 1}, 21), ElementsAre(10, 20));
    EXPECT_THAT(framesOf({.interval = 1, .calls = 2, .first = .1f}, 30), ElementsAre(1, 11));
    EXPECT_THAT(framesOf({.interval = .01f}, 3), ElementsAre(1, 2, 3));
    // Due times stay on multiples of the interval: 0.25, 0.5, 0.75 and 1 s fall into frames 3, 5,
    // 8 and 10. Counting anew from each late call would give 3, 6 and 9.
    EXPECT_THAT(framesOf({.interval = .25f}, 10), ElementsAre(3, 5, 8, 10));
}

TEST(Scheduler, AfterALongFrameNothingIsMadeUpFor) {
    int calls = 0;
    Scheduler::get().schedule(&calls, "t", [&](float) { ++calls; }, {.interval = 1});
    Scheduler::get().step(30);
    for (int i = 0; i < 9; ++i) Scheduler::get().step(0.1f);
    // Catching up would take 30 calls. Two are allowed: one for the long frame and one in the 0.9
    // s after it.
    EXPECT_LE(calls, 2);
    Scheduler::get().unscheduleAll(&calls);
}

TEST(Scheduler, HandsOverTheSecondsSinceTheLastCall) {
    std::vector<float> seconds;
    const int target = 0;
    Scheduler::get().schedule(&target, "t", [&](float dt) { seconds.push_back(dt); }, {.interval = .2f});
    for (int i = 0; i < 4; ++i) Scheduler::get().step(0.1f);
    // Each call gets the 0.2 s since the one before, not the 0.1 s of its frame.
    EXPECT_THAT(seconds, ElementsAre(FloatNear(.2f, 1e-4f), FloatNear(.2f, 1e-4f)));
    Scheduler::get().unschedule(&target, "t");
    EXPECT_FALSE(Scheduler::get().isScheduled(&target, "t"));
}

TEST(Scheduler, TimersMayChangeEachOther) {
    std::string calls;
    auto* target = new int;
    const int other = 0;
    Scheduler& scheduler = Scheduler::get();
    scheduler.schedule(target, "a", [&, target](float) {
        calls += 'a';
        // Takes away both timers, the running one too, so "b" stays silent although it was due in
        // this step. The callback still uses its captures below, so the scheduler must keep it
        // alive until it returns.
        scheduler.unscheduleAll(target);
        scheduler.schedule(&other, "new", [&](float) { calls += 'n'; }, {.calls = 1});
        delete target;
    });
    scheduler.schedule(target, "b", [&](float) { calls += 'b'; });
    scheduler.step(0.1f);
    // The timer added during the step has to wait for the next one, and with calls = 1 it adds a
    // single 'n' over the two steps that follow.
    EXPECT_EQ(calls, "a");
    scheduler.step(0.1f);
    scheduler.step(0.1f);
    EXPECT_EQ(calls, "an");
}

TEST(MainThreadQueue, WhatItQueuesWaitsAFrame) {
    std::string calls;
    runOnMainThread([&] {
        calls += '1';
        runOnMainThread([&] { calls += '2'; });
    });
    // Runs only what was queued before it began, so work that queues more work can't keep a frame
    // from ending.
    runMainThreadQueue();
    EXPECT_EQ(calls, "1");
    runMainThreadQueue();
    EXPECT_EQ(calls, "12");
}
