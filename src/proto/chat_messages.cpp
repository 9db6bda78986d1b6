/*
 * Reads a chat message and the players named in it.
 */
#include "proto/chat_messages.h"

namespace qd {
namespace {

ChatAccountInfo readChatter(In in) {
    ChatAccountInfo person;
    in.idOrZero("accountId", person.accountId);
    person.name = in.at("name").text();
    in.REQUIRED(person.level, person.icon, person.vip);
    person.guildName = in.at("guildName").text();
    return person;
}

}  // namespace

ChatMsgTmp readChatMsg(In in, uint8_t channel) {
    // The entry itself is not asked for its channel; the caller passes it in.
    ChatMsgTmp message{.type = channel};
    in.REQUIRED(message.sendTime);
    message.content = in.at("content").text();
    message.sender = readChatter(in.at("sender"));
    // In the other channels guildAuthority stays at 0, which stands for not told.
    if (channel == ChatChannel::guild) in.at("sender").required("guildAuthority", message.sender.guildAuthority);
    if (channel == ChatChannel::personal) message.target = readChatter(in.at("target"));
    return message;
}

}  // namespace qd
