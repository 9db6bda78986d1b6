#pragma once

#include <string>
#include <vector>

#include "core/GameObject.h"
#include "proto/chat_messages.h"
#include "world/IdContainer.h"

namespace qd {

// Something that a player has said.
class GameChatMsg : public GameObject {
 public:
    static Ref<GameChatMsg> create(Id id, const ChatMsgTmp& record);
    const char* getObjectTypeString() const override { return "GameChatMsg"; }

    bool isPrivate() const { return channel == ChatChannel::personal; }
    bool isPrivateFrom(Id account) const { return isPrivate() && senderInfo.accountId == account; }
    // Whom the account hears, or has written to.
    const ChatAccountInfo& partnerOf(Id account) const { return isPrivateFrom(account) ? targetInfo : senderInfo; }

    const uint8_t channel;
    const uint64_t time;  // milliseconds
    const std::string content;
    const ChatAccountInfo senderInfo;
    const ChatAccountInfo targetInfo;  // of a private message; else of nobody
    bool isRead = false;

 private:
    GameChatMsg(Id id, const ChatMsgTmp& record);
};

// The messages by their ids, which count up: the first is the oldest.
class GameChatMsgContainer {
 public:
    bool addGameChatMsg(GameChatMsg* message) { return messages.add(message); }
    std::vector<Ref<GameChatMsg>> getGameChatMsgList(uint8_t channel) const;
    size_t getGameChatMsgsCountByType(uint8_t channel) const;
    bool isGameChatMsgCanResdByType(uint8_t channel) const;  // one is unread
    void removeTheFirstGameChatMsgByType(uint8_t channel);   // from the world too
    void removeChannel(uint8_t channel);
    void clearGameChatMsgs() { messages.clear(); }

    // --- Kept for other callers ---
    GameChatMsg* getGameChatMsg(Id id) const { return messages.get(id); }
    bool removeGameChatMsg(Id id) { return messages.remove(id); }

 private:
    IdContainer<GameChatMsg> messages;
};

}  // namespace qd
