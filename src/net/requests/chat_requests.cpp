// Chat, and comments on stages.
#include "net/send.h"
#include "proto/chat_messages.h"

using namespace qd;

void NetHandler::sendChatMsg(uint8_t type, const std::string& content, uint64_t destAccountId) {
    send<MessageChatSendMsg>({}, [&](auto& m) {
        m.type = type;
        m.content = content;
        m.destAccountId = destAccountId;
    });
}

void NetHandler::getChatMsg() { send<MessageChatGetMsgList>({.wait = false}); }

void NetHandler::chatAddBlacklist(uint64_t destAccountId) {
    send<MessageChatAddBlacklist>({}, [&](auto& m) { m.destAccountId = destAccountId; });
}

void NetHandler::chatDeleteBlacklist(uint64_t destAccountId) {
    send<MessageChatDeleteBlacklist>({}, [&](auto& m) { m.destAccountId = destAccountId; });
}

void NetHandler::barrageSend(const std::string& words, int color) {
    send<MessageBarrageSend>({.wait = false}, [&](auto& m) {
        m.words = words;
        m.color = color;
    });
}

void NetHandler::barrageGet(int stageId) {
    send<MessageBarrageGet>({.wait = false}, [&](auto& m) { m.stageId = stageId; });
}
