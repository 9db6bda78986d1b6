/*
 * Hands delayed messages to the deliverer in order of due time. Ids are consecutive, so id minus
 * firstMessageId is the index into pending, which holds the valid due time; turns is a heap that
 * only says what to look at next. A heap entry can't be changed in place, so a move pushes a new
 * turn, and dispatch drops a turn whose time no longer matches pending.
 */
#include "core/MessageScheduler.h"

#include <utility>

namespace qd {

MessageScheduler::MessageScheduler(std::unique_ptr<GameMessageDeliverer> deliverer) : deliverer(std::move(deliverer)) {}

uint64_t MessageScheduler::sendMessage(GameMessage* message, int64_t delayMs) {
    if (!message) return 0;
    const uint64_t id = firstMessageId + pending.size();
    const int64_t dueTime = GetCurrentTime() + delayMs;
    pending.push_back({dueTime, message});
    turns.push({dueTime, id});
    return id;
}

const MessageScheduler::DelayedMessage* MessageScheduler::getDelayedMessage(uint64_t id) const {
    // An id below firstMessageId, such as 0, wraps to a huge unsigned number and fails the size
    // test.
    const uint64_t place = id - firstMessageId;
    return place < pending.size() && pending[place].gameMessage ? &pending[place] : nullptr;
}

Ref<GameMessage> MessageScheduler::take(uint64_t id) {
    if (!getDelayedMessage(id)) return nullptr;
    Ref<GameMessage> message = std::move(pending[id - firstMessageId].gameMessage);
    // Only empty places at the front go, as the rest must keep their index: of 5, 6, 7, taking 6
    // moves nothing, then taking 5 makes 7 the first.
    for (; !pending.empty() && !pending.front().gameMessage; ++firstMessageId) pending.pop_front();
    return message;
}

void MessageScheduler::sendReadyMessage(GameMessage* message) {
    if (message) ready.emplace_back(message);
}

bool MessageScheduler::removeMessage(uint64_t id) { return take(id) != nullptr; }

bool MessageScheduler::resetMessageDelayFromNow(uint64_t id, int64_t delayMs) {
    return moveMessage(id, [&](int64_t) { return GetCurrentTime() + delayMs; });
}

bool MessageScheduler::addMessageDelayDelta(uint64_t id, int64_t deltaMs) {
    return moveMessage(id, [&](int64_t dueTime) { return dueTime + deltaMs; });
}

bool MessageScheduler::moveMessage(uint64_t id, auto newTime) {
    const DelayedMessage* message = getDelayedMessage(id);
    if (!message) return false;
    const int64_t dueTime = newTime(message->dueTime);
    if (dueTime == message->dueTime) return false;
    pending[id - firstMessageId].dueTime = dueTime;
    turns.push({dueTime, id});
    return true;
}

GameMessage* MessageScheduler::getMessage(uint64_t id) const {
    const DelayedMessage* message = getDelayedMessage(id);
    return message ? message->gameMessage.get() : nullptr;
}

void MessageScheduler::dispatch() {
    if (paused) return;
    deliverDueMessages();
    deliverReadyMessages();
}

void MessageScheduler::deliverDueMessages() {
    const int64_t now = GetCurrentTime();
    // Strictly earlier: a message due exactly now waits, so a receiver sending with delay 0 can't
    // prolong this loop while the clock stands at now.
    while (!turns.empty() && turns.top().dueTime < now) {
        const Turn turn = turns.top();
        // Popped before delivery, because the receiver may push turns of its own.
        turns.pop();
        const DelayedMessage* message = getDelayedMessage(turn.messageId);
        // take() empties the place before the receiver runs, so the receiver already finds the id
        // gone.
        if (message && message->dueTime == turn.dueTime) deliverer->deliver(take(turn.messageId));
    }
}

void MessageScheduler::deliverReadyMessages() {
    // What a receiver sends meanwhile waits for the next dispatch.
    for (const auto& message : std::exchange(ready, {})) deliverer->deliver(message);
}

void MessageScheduler::pause(int64_t now) {
    if (paused) return;
    paused = true;
    pauseTime = now;
    // Ids from here on are given during the pause, and resume() doesn't shift them.
    firstIdSincePause = firstMessageId + pending.size();
}

void MessageScheduler::resume() {
    if (!paused) return;
    paused = false;
    const int64_t span = GetCurrentTime() - pauseTime;
    // Paused at 1000 and resumed at 1500, a message due at 1200 moves to 1700.
    for (uint64_t id = firstMessageId; id < firstIdSincePause; ++id)
        if (const GameMessage* message = getMessage(id); message && !message->keepsItsTime)
            addMessageDelayDelta(id, span);
}

}  // namespace qd
