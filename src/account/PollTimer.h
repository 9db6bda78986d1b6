#pragma once

#include "world/GameWorld.h"

namespace qd {

// One message that its owner sends to itself later, by the clock of the town; a new one replaces the last.
class PollTimer {
 public:
    PollTimer() = default;
    PollTimer(const PollTimer&) = delete;
    PollTimer& operator=(const PollTimer&) = delete;
    ~PollTimer() { cancel(); }

    void arm(GameMessage* message, int64_t delayMs) {
        cancel();
        message->keepsItsTime = true;
        pending = GameWorld::getInstance()->enqueueMessage(message, delayMs > 0 ? delayMs : 0);
    }
    void cancel() {
        if (const uint64_t id = std::exchange(pending, 0))
            if (auto* world = GameWorld::getInstance()) world->cancelMessage(id);
    }
    void fired() { pending = 0; }
    bool isPending() const { return pending != 0; }

 private:
    uint64_t pending = 0;
};

}  // namespace qd
