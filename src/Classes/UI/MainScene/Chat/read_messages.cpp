#include "Classes/UI/MainScene/Chat/read_messages.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "engine/system/settings.h"

namespace {

constexpr uint8_t channels[] = {qd::ChatChannel::guild, qd::ChatChannel::personal};

// Holds the time, in seconds, of the last message that was read.
std::string keyOf(uint8_t channel) {
    return "chatRead/" + std::to_string(account().getId()) + "/" + std::to_string(channel);
}

int secondsOf(const qd::GameChatMsg& message) { return int(message.time / 1000); }

}  // namespace

void noteRead(qd::GameChatMsg& message) {
    if (std::exchange(message.isRead, true) || message.channel == qd::ChatChannel::world) return;
    const std::string key = keyOf(message.channel);
    if (secondsOf(message) > engine::Settings::get().getInt(key)) engine::Settings::get().set(key, secondsOf(message));
}

void recallRead() {
    for (const uint8_t channel : channels) {
        const int last = engine::Settings::get().getInt(keyOf(channel));
        for (const auto& message : account().chat().getGameChatMsgList(channel))
            if (secondsOf(*message) <= last) message->isRead = true;
    }
}

bool isChatWaiting() {
    return std::ranges::any_of(channels,
                               [](uint8_t channel) { return account().chat().isGameChatMsgCanResdByType(channel); });
}
