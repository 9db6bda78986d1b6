#include "core/MessageScheduler.h"

#include <utility>

#include "core/clock.h"

namespace qd {

MessageScheduler::MessageScheduler(std::unique_ptr<GameMessageDeliverer> deliverer)
    : deliverer_(std::move(deliverer)) {}

uint64_t MessageScheduler::sendMessage(GameMessage* message, int64_t delayMs) {
    if (!message) return 0;
    const uint64_t id = ++lastMessageId_;
    const int64_t dueTime = GetCurrentTime() + delayMs;
    pending_.emplace(id, DelayedMessage{dueTime, message});
    turns_.push({dueTime, id});
    return id;
}

void MessageScheduler::sendReadyMessage(GameMessage* message) {
    if (message) ready_.emplace_back(message);
}

bool MessageScheduler::removeMessage(uint64_t id) { return pending_.erase(id) != 0; }

bool MessageScheduler::resetMessageDelayFromNow(uint64_t id, int64_t delayMs) {
    return moveMessage(id, [&](int64_t) { return GetCurrentTime() + delayMs; });
}

bool MessageScheduler::addMessageDelayDelta(uint64_t id, int64_t deltaMs) {
    return moveMessage(id, [&](int64_t dueTime) { return dueTime + deltaMs; });
}

template <class NewTime>
bool MessageScheduler::moveMessage(uint64_t id, NewTime newTime) {
    const auto found = pending_.find(id);
    if (found == pending_.end()) return false;
    const int64_t dueTime = newTime(found->second.dueTime);
    if (dueTime == found->second.dueTime) return false;
    found->second.dueTime = dueTime;
    turns_.push({dueTime, id});
    return true;
}

GameMessage* MessageScheduler::getMessage(uint64_t id) const {
    const auto found = pending_.find(id);
    return found == pending_.end() ? nullptr : found->second.gameMessage.get();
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
        const auto found = pending_.find(turn.messageId);
        if (found == pending_.end() || found->second.dueTime != turn.dueTime) continue;
        const Ref<GameMessage> message = std::move(found->second.gameMessage);
        pending_.erase(found);
        deliverer_->deliver(message);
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
    for (const auto& [id, message] : pending_) pausedIds_.push_back(id);
}

void MessageScheduler::resume() {
    if (!paused_) return;
    paused_ = false;
    const int64_t span = GetCurrentTime() - pauseTime_;
    for (uint64_t id : std::exchange(pausedIds_, {})) addMessageDelayDelta(id, span);
}

}  // namespace qd
