#include "account/chat/GameChatMsg.h"

#include "core/Platform.h"
#include "world/GameWorld.h"

namespace qd {
namespace {

auto isIn(uint8_t channel) {
    return [channel](const GameChatMsg* message) { return message->channel == channel; };
}

}  // namespace

GameChatMsg::GameChatMsg(Id id, const ChatMsgTmp& record)
    : GameObject(id),
      channel(record.type),
      time(static_cast<uint64_t>(record.sendTime)),
      content(record.content),
      senderInfo(record.sender),
      targetInfo(record.type == ChatChannel::personal ? record.target : ChatAccountInfo{}) {}

Ref<GameChatMsg> GameChatMsg::create(Id id, const ChatMsgTmp& record) {
    auto message = Ref<GameChatMsg>::adopt(new GameChatMsg(id, record));
    message->setEventContainer(Platform::getInstance()->createEventContainer());
    return message;
}

std::vector<Ref<GameChatMsg>> GameChatMsgContainer::getGameChatMsgList(uint8_t channel) const {
    return messages.list(isIn(channel));
}

size_t GameChatMsgContainer::getGameChatMsgsCountByType(uint8_t channel) const {
    return messages.list(isIn(channel)).size();
}

bool GameChatMsgContainer::isGameChatMsgCanResdByType(uint8_t channel) const {
    return messages.find(
        [channel](const GameChatMsg* message) { return message->channel == channel && !message->isRead; });
}

void GameChatMsgContainer::removeTheFirstGameChatMsgByType(uint8_t channel) {
    const Ref<GameChatMsg> first = messages.find(isIn(channel));
    if (!first) return;
    messages.remove(first->getId());
    GameWorld::getInstance()->removeGameObject(first->getId());
}

void GameChatMsgContainer::removeChannel(uint8_t channel) {
    while (getGameChatMsgsCountByType(channel) > 0) removeTheFirstGameChatMsgByType(channel);
}

}  // namespace qd
