#include "core/MessageScheduler.h"

#include <utility>

#include "core/clock.h"

namespace qd {

MessageScheduler::MessageScheduler(std::unique_ptr<GameMessageDeliverer> deliverer)
    : deliverer_(std::move(deliverer)) {}

uint64_t MessageScheduler::sendMessage(GameMessage* message, int64_t delayMs) {
    if (!message) return 0;
    const uint64_t id = firstMessageId_ + pending_.size();
    const int64_t dueTime = GetCurrentTime() + delayMs;
    pending_.push_back({dueTime, message});
    turns_.push({dueTime, id});
    return id;
}

const MessageScheduler::DelayedMessage* MessageScheduler::find(uint64_t id) const {
    const uint64_t place = id - firstMessageId_;
    return place < pending_.size() && pending_[place].gameMessage ? &pending_[place] : nullptr;
}

Ref<GameMessage> MessageScheduler::take(uint64_t id) {
    if (!find(id)) return nullptr;
    Ref<GameMessage> message = std::move(pending_[id - firstMessageId_].gameMessage);
    for (; !pending_.empty() && !pending_.front().gameMessage; ++firstMessageId_) pending_.pop_front();
    return message;
}

void MessageScheduler::sendReadyMessage(GameMessage* message) {
    if (message) ready_.emplace_back(message);
}

bool MessageScheduler::removeMessage(uint64_t id) { return take(id) != nullptr; }

bool MessageScheduler::resetMessageDelayFromNow(uint64_t id, int64_t delayMs) {
    return moveMessage(id, [&](int64_t) { return GetCurrentTime() + delayMs; });
}

bool MessageScheduler::addMessageDelayDelta(uint64_t id, int64_t deltaMs) {
    return moveMessage(id, [&](int64_t dueTime) { return dueTime + deltaMs; });
}

template <class NewTime>
bool MessageScheduler::moveMessage(uint64_t id, NewTime newTime) {
    const DelayedMessage* message = find(id);
    if (!message) return false;
    const int64_t dueTime = newTime(message->dueTime);
    if (dueTime == message->dueTime) return false;
    pending_[id - firstMessageId_].dueTime = dueTime;
    turns_.push({dueTime, id});
    return true;
}

GameMessage* MessageScheduler::getMessage(uint64_t id) const {
    const DelayedMessage* message = find(id);
    return message ? message->gameMessage.get() : nullptr;
}

void MessageScheduler::dispatch() {
    if (paused_) return;
    deliverDueMessages();
    deliverReadyMessages();
}

void MessageScheduler::deliverDueMessages() {
    const int64_t now = GetCurrentTime();
    while (!turns_.empty() && turns_.top().dueTime < now) {
        const Turn turn = turns_.top();
        turns_.pop();
        const DelayedMessage* message = find(turn.messageId);
        if (message && message->dueTime == turn.dueTime) deliverer_->deliver(take(turn.messageId));
    }
}

void MessageScheduler::deliverReadyMessages() {
    // What a receiver sends meanwhile waits for the next dispatch.
    for (const auto& message : std::exchange(ready_, {})) deliverer_->deliver(message);
}

void MessageScheduler::pause() {
    if (paused_) return;
    paused_ = true;
    pauseTime_ = GetCurrentTime();
    firstIdSincePause_ = firstMessageId_ + pending_.size();
}

void MessageScheduler::resume() {
    if (!paused_) return;
    paused_ = false;
    const int64_t span = GetCurrentTime() - pauseTime_;
    for (uint64_t id = firstMessageId_; id < firstIdSincePause_; ++id) addMessageDelayDelta(id, span);
}

}  // namespace qd
