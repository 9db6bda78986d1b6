// Chat, the blacklist, and comments on stages.
#pragma once
#include "proto/account_records.h"
#include "proto/message.h"

namespace qd {

struct BarrageTmp {
    int color = 0;  // 0xRRGGBB
    std::string word;
};

// A player as others see them in the chat.
struct ChatAccountInfo {
    Id accountId = 0;
    uint8_t vip = 0;
    uint8_t guildAuthority = 0;  // 0: not told
    uint16_t level = 0;
    int icon = 0;
    std::string name;
    std::string guildName;
};

namespace ChatChannel {
enum : uint8_t { world = 1, guild = 2, personal = 3 };
}

struct ChatMsgTmp {
    uint8_t type = 0;      // a ChatChannel
    int64_t sendTime = 0;  // milliseconds
    std::string content;
    ChatAccountInfo sender;
    ChatAccountInfo target;  // only in the personal channel
};

// Expects a single message object and the ChatChannel it belongs to; the channel decides whether a
// guild authority or a target is read as well.
ChatMsgTmp readChatMsg(In in, uint8_t channel);

struct MessageBarrageSend : Message<MessageBarrageSend, 301> {
    std::string words;
    int color = 0;
    // Comes from the reply and is kept apart from the words that were sent; empty when none are
    // told.
    std::string backWords;

    void write(Body& body) const { body.FIELDS(words, color); }
    void read(In in) { in.OPTIONAL(backWords); }
};

struct MessageBarrageGet : Message<MessageBarrageGet, 2027> {
    int stageId = 0;
    std::vector<BarrageTmp> barrage;
    int curPos = 0;

    void write(Body& body) const { body.FIELDS(stageId); }
    void read(In in) {
        const In told = in.at("barrage");
        // Without a barrage object the list stays empty and curPos stays 0.
        if (!told.isObject()) return;
        told.OPTIONAL(curPos);
        for (const In entry : told.items("word"))
            barrage.push_back({entry.at("color").num<int>(), entry.at("word").text()});
    }
};

struct MessageChatSendMsg : Message<MessageChatSendMsg, 7001> {
    uint8_t type = 0;
    Id destAccountId = 0;
    std::string content;

    void write(Body& body) const {
        // An id of 0 stands for nobody and is left out of the request.
        if (destAccountId != 0) body.id("destAccountId", destAccountId);
        body.FIELDS(type, content);
    }
    void read(In in) { in.REQUIRED(type); }
};

struct MessageChatGetMsgList : Message<MessageChatGetMsgList, 7002> {
    int sysCount = 0;  // world messages that the player has sent today
    std::vector<ChatMsgTmp> messages;

    void read(In in) {
        const In told = in.at("messages");
        told.REQUIRED(sysCount);
        // The lists are keyed by the channel number as text, "1" to "3". They are joined in that
        // order, world first and personal last, so the messages are grouped by channel and not
        // sorted by sendTime across them.
        for (const uint8_t channel : {ChatChannel::world, ChatChannel::guild, ChatChannel::personal})
            for (const In entry : told.items(std::to_string(channel).c_str()))
                messages.push_back(readChatMsg(entry, channel));
    }
};

struct MessageChatAddBlacklist : Message<MessageChatAddBlacklist, 7003> {
    Id destAccountId = 0;
    BlacklistTmp blacklist;

    void write(Body& body) const {
        if (destAccountId != 0) body.id("destAccountId", destAccountId);
    }
    // Fills the blacklist entry, its accountId included, from the reply and does not touch
    // destAccountId.
    void read(In in) {
        in.idOrZero("destAccountId", blacklist.accountId);
        blacklist.name = in.at("name").text();
        in.REQUIRED(blacklist.level, blacklist.vip, blacklist.iconId);
    }
};

struct MessageChatDeleteBlacklist : Message<MessageChatDeleteBlacklist, 7004> {
    Id destAccountId = 0;

    void write(Body& body) const {
        if (destAccountId != 0) body.id("destAccountId", destAccountId);
    }
    // Unlike the reply to an addition, this one puts the id into destAccountId itself, over the
    // value that was there.
    void read(In in) { in.idOrZero("destAccountId", destAccountId); }
};

}  // namespace qd
