#pragma once
#include <cstdint>
#include <deque>
#include <memory>
#include <queue>
#include <vector>

#include "core/GameMessage.h"
#include "core/clock.h"

namespace qd {

// Delivers messages when they are due: the earliest first, then in the order of sending. Senders keep the id.
class MessageScheduler {
 public:
    explicit MessageScheduler(std::unique_ptr<GameMessageDeliverer> deliverer);

    uint64_t sendMessage(GameMessage* message, int64_t delayMs);  // 0 for a null message
    void sendReadyMessage(GameMessage* message);                  // for the next dispatch, after the due ones

    // False when the message was delivered or removed before.
    bool removeMessage(uint64_t id);
    bool resetMessageDelayFromNow(uint64_t id, int64_t delayMs);  // false too when it is due then already
    bool addMessageDelayDelta(uint64_t id, int64_t deltaMs);

    struct DelayedMessage {
        int64_t dueTime;
        Ref<GameMessage> gameMessage;  // null once delivered or removed
    };
    const DelayedMessage* getDelayedMessage(uint64_t id) const;  // null unless pending
    GameMessage* getMessage(uint64_t id) const;                  // likewise

    // Once a frame: all that was due before now, then the ready ones. Nothing while paused.
    void dispatch();

    // What was pending when the pause began comes later by its length, unless it keeps its time.
    void pause(int64_t now = GetCurrentTime());
    void resume();

 private:
    // A removed or moved message leaves its old turn behind; it is passed over.
    struct Turn {
        int64_t dueTime;
        uint64_t messageId;
        bool operator>(const Turn& other) const {
            return dueTime != other.dueTime ? dueTime > other.dueTime : messageId > other.messageId;
        }
    };

    Ref<GameMessage> take(uint64_t id);
    void deliverDueMessages();
    void deliverReadyMessages();
    bool moveMessage(uint64_t id, auto newTime);

    std::unique_ptr<GameMessageDeliverer> deliverer;
    uint64_t firstMessageId = 1;  // of `pending`, which has a place for every id since
    std::deque<DelayedMessage> pending;
    std::priority_queue<Turn, std::vector<Turn>, std::greater<>> turns;
    std::vector<Ref<GameMessage>> ready;
    bool paused = false;
    int64_t pauseTime = 0;
    uint64_t firstIdSincePause = 0;
};

}  // namespace qd
