/*
 * Checks when and in which order MessageScheduler hands out messages, using a clock that moves
 * only when told. A test sends messages, and dispatch() sets the time, runs the scheduler once and
 * returns what arrived as "type@time" pieces. Delayed messages come first, by due time and then by
 * id, and the ready ones follow. The tests also cover messages that are sent, moved or removed on
 * the way, and what a pause does to them.
 */
#include <gtest/gtest.h>

#include "base/clock.h"
#include "core/MessageScheduler.h"

namespace qd {
namespace {

// Runs a scheduler on a clock of its own and writes down which message arrived when.
class Scheduler : public testing::Test {
 protected:
    struct Deliverer : GameMessageDeliverer {
        Scheduler* test;
        explicit Deliverer(Scheduler* test) : test(test) {}
        void deliver(GameMessage* message) override {
            test->arrived += std::to_string(message->type) + "@" + std::to_string(test->clock.wallMs()) + " ";
            // Called after the arrival is written down, so a test can send more messages in the
            // middle of a dispatch.
            if (test->react) test->react(message->type);
        }
    };

    Scheduler() { base::Clock::set(&clock); }
    ~Scheduler() override { base::Clock::set(nullptr); }

    uint64_t send(int type, int64_t delay) { return scheduler.sendMessage(message(type), delay); }
    void sendReady(int type) { scheduler.sendReadyMessage(message(type)); }
    static Ref<GameMessage> message(int type) { return Ref<GameMessage>::adopt(new GameMessage(type, 0, 0)); }

    // Sets the time outright instead of adding to it, so the numbers in a test are milliseconds
    // since its start.
    void at(int64_t ms) { clock.ns = ms * 1'000'000; }
    std::string dispatch(int64_t ms) {
        at(ms);
        // Keeps only what this one run delivers.
        arrived.clear();
        scheduler.dispatch();
        return arrived;
    }

    base::ManualClock clock;
    std::string arrived;
    std::function<void(int)> react;
    // Comes last so that it is destroyed first, while the clock and the text its deliverer writes
    // to still exist.
    MessageScheduler scheduler{std::make_unique<Deliverer>(this)};
};

TEST_F(Scheduler, DeliversByDueTimeThenIdThenTheReadyOnes) {
    // Null is refused with 0 and uses up no id, so the first real message gets 1.
    EXPECT_EQ(scheduler.sendMessage(nullptr, 5), 0u);
    EXPECT_EQ(send(1, 100), 1u);
    send(2, 50);
    send(3, 100);
    send(4, 0);
    sendReady(5);
    // A message is delivered only once the time is past its due time. The one due at 0 is
    // therefore held back at 0 and comes at 1.
    EXPECT_EQ(dispatch(0), "5@0 ") << "due now waits for the next time";
    EXPECT_EQ(dispatch(1), "4@1 ");
    // Message 2 was due at 50. Messages 1 and 3 were both due at 100, so the lower id goes first.
    EXPECT_EQ(dispatch(101), "2@101 1@101 3@101 ");
    EXPECT_EQ(dispatch(200), "");
}

TEST_F(Scheduler, WhatAReceiverSendsWaits) {
    react = [&](int type) {
        if (type == 1) send(2, 0), send(3, -1), sendReady(4);
        if (type == 4) sendReady(5);
    };
    send(1, 0);
    // Message 2 is due at 10 and has to wait, while message 3 is due at 9 and still goes out in
    // this run. Message 4 makes it too, because ready messages are taken after the delayed ones.
    // Message 5 is sent while those are handed out, so it waits.
    EXPECT_EQ(dispatch(10), "1@10 3@10 4@10 ");
    EXPECT_EQ(dispatch(11), "2@11 5@11 ");
}

TEST_F(Scheduler, MovedAndRemovedMessages) {
    const auto removed = send(1, 100);
    const auto later = send(2, 100);
    const auto earlier = send(3, 100);
    const auto back = send(4, 100);
    EXPECT_TRUE(scheduler.removeMessage(removed));
    EXPECT_FALSE(scheduler.removeMessage(removed));
    EXPECT_TRUE(scheduler.addMessageDelayDelta(later, 500));
    // False also means that nothing changed: a shift by 0 here, and below a reset to the due time
    // the message already has.
    EXPECT_FALSE(scheduler.addMessageDelayDelta(later, 0));
    EXPECT_TRUE(scheduler.addMessageDelayDelta(earlier, -60));
    EXPECT_FALSE(scheduler.resetMessageDelayFromNow(back, 100));
    EXPECT_TRUE(scheduler.resetMessageDelayFromNow(back, 200));
    // Moves the message from 100 to 200 and back. It must still arrive only once, as the run at
    // 300 shows.
    EXPECT_TRUE(scheduler.resetMessageDelayFromNow(back, 100));
    EXPECT_EQ(scheduler.getMessage(later)->type, 2);
    EXPECT_EQ(scheduler.getDelayedMessage(later)->dueTime, 600);

    EXPECT_EQ(dispatch(50), "3@50 ");
    EXPECT_EQ(dispatch(300), "4@300 ");
    EXPECT_EQ(dispatch(601), "2@601 ");
    // Once delivered, a message is forgotten, and its id finds nothing.
    EXPECT_FALSE(scheduler.addMessageDelayDelta(later, 1));
    EXPECT_EQ(scheduler.getMessage(later), nullptr);
    EXPECT_EQ(scheduler.getDelayedMessage(later), nullptr);
}

TEST_F(Scheduler, APauseMovesWhatWasPending) {
    send(1, 1000);
    const auto cancelled = send(2, 1000);
    const Ref<GameMessage> clock = message(5);
    // A message marked like this stays due at 1000 and doesn't move with the pause.
    clock->keepsItsTime = true;
    scheduler.sendMessage(clock, 1000);
    scheduler.pause();
    at(500);
    // Pausing again must not restart the pause. Counted from 500, it would be 1500 ms long, and
    // message 1 would arrive at 3000 already.
    scheduler.pause();
    send(3, 100);
    sendReady(4);
    scheduler.removeMessage(cancelled);
    EXPECT_EQ(dispatch(1500), "");
    at(2000);
    scheduler.resume();
    // A second resume must not move the messages again.
    scheduler.resume();
    // Message 3 was sent during the pause and keeps its due time of 600, so it comes before
    // message 5, due at 1000. The ready message waited through the pause and comes last.
    EXPECT_EQ(dispatch(2000), "3@2000 5@2000 4@2000 ");
    EXPECT_EQ(dispatch(3000), "");
    // The pause lasted 2000 ms, which moves message 1 from 1000 to 3000, so it arrives just after
    // that. The cancelled message never comes, although it was removed during the pause.
    EXPECT_EQ(dispatch(3001), "1@3001 ");
}

}  // namespace
}  // namespace qd
