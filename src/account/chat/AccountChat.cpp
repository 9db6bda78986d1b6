/*
 * Keeps the account's chat messages, its blacklist and the number of free world messages left, and
 * applies the replies that change them. Each message told by the server passes through addChatMsg,
 * which filters and trims before it makes a world object. Limits and prices come from a single
 * ChatTemplate row. Barrage replies are handled by free functions that leave the state of
 * AccountChat alone.
 */
#include "account/chat/AccountChat.h"

#include <algorithm>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/GameAccount.h"
#include "account/chat/GameBarrageManager.h"
#include "account/chat/events.h"
#include "account/upgrade.h"
#include "proto/MessageGameInit.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

const ChatTemplate* AccountChat::getChatTemplate() { return getTemplate<ChatTemplate>(1); }

void AccountChat::addChatMsg(const ChatMsgTmp& record) {
    // Tested first, so that a blocked sender can't push an older message out of a full channel.
    if (isInBlacklist(record.sender.accountId)) return;
    const ChatTemplate* rules = getChatTemplate();
    // The limit holds for each type by itself. With a messageMax of 50 and 50 stored, the first
    // one goes and the new one makes it 50 again. Without the row nothing is trimmed.
    if (rules && std::cmp_greater_equal(getGameChatMsgsCountByType(record.type), rules->messageMax))
        removeTheFirstGameChatMsgByType(record.type);
    auto& world = *GameWorld::getInstance();
    const auto message = GameChatMsg::create(world.newId(ObjectKind::ChatMsg), record);
    // The player's own messages come back in the list too, and must not count as unread.
    message->isRead = record.sender.accountId == account.getId();
    world.addGameObject(message);
    addGameChatMsg(message);
}

void AccountChat::removeBlacklist(Id accountId) {
    const auto found = std::ranges::find(blacklist, accountId, &BlacklistTmp::accountId);
    if (found != blacklist.end()) blacklist.erase(found);
}

bool AccountChat::isInBlacklist(Id accountId) const {
    return std::ranges::find(blacklist, accountId, &BlacklistTmp::accountId) != blacklist.end();
}

int AccountChat::worldMessagePrice() {
    const ChatTemplate* rules = getChatTemplate();
    const auto* goods = rules ? getTemplate<GoodsTemplate>(rules->worldCostGoodsId) : nullptr;
    // Without the row or its goods the price is 0.
    return goods ? goods->moneyValue : 0;
}

void AccountChat::countWorldMessages(int sentToday) {
    const ChatTemplate* rules = getChatTemplate();
    // With 5 free and 3 sent, 2 are left; with 7 sent, the bound makes it 0 instead of -2.
    worldChatFreeCount = rules ? std::max(0, rules->worldFreeCount - sentToday) : 0;
}

void AccountChat::load(const MessageGameInit& snapshot) {
    blacklist = snapshot.blacklist;
    countWorldMessages(snapshot.chatSystemCount);
}

void AccountChat::onClean() {
    clearGameChatMsgs();
    blacklist.clear();
}

// --- Replies ---

void AccountChat::handle_getChatMsg(MessageChatGetMsgList& reply) {
    for (const ChatMsgTmp& record : reply.messages) addChatMsg(record);
    // The server's count replaces the one that handle_sendChatMsg keeps between such replies.
    countWorldMessages(reply.sysCount);
    account.updateChatMsg(false);
    emit(account, ev::ChatGetMsgListFinished);
}

void AccountChat::handle_sendChatMsg(MessageChatSendMsg& reply) {
    if (reply.type == ChatChannel::world) {
        // Tested before the count drops: with 1 left this message is free and leaves 0, and the
        // next one is paid for.
        if (worldChatFreeCount <= 0) account.setSuperMoney(left(account.getSuperMoney(), worldMessagePrice()));
        worldChatFreeCount = std::max(0, worldChatFreeCount - 1);
    }
    begun.erase(reply.type);
    emit(account, ev::ChatSendMsgFinished, reply);
}

void AccountChat::handle_addBlackList(MessageChatAddBlacklist& reply) {
    addBlacklist(reply.blacklist);
    emit(account, ev::ChatAddBlacklistFinished);
}

void AccountChat::handle_deleteBlackList(MessageChatDeleteBlacklist& reply) {
    removeBlacklist(reply.destAccountId);
    emit(account, ev::ChatDeleteBlacklistFinished);
}

static void handle_barrage_get(GameAccount& account, MessageBarrageGet& reply) {
    GameBarrageManager::getInstance()->setBarrages(reply);
    // The manager is given an empty list as well, but only a list with entries is announced.
    if (!reply.barrage.empty()) emit(account, ev::GetBarrageFinished);
}

static void handle_barrage_send(GameAccount& account, MessageBarrageSend& reply) {
    // Goes out on success too, with code 0, so a listener has to look at the code. The second
    // event follows only for 0.
    emit(account, ev::sendBarrageError, reply.errorCode);
    if (reply.errorCode == 0) emit(account, ev::sendBarrageFinished, reply.backWords);
}

void AccountChat::addReplies(Replies& replies) {
    replies.on(&AccountChat::handle_getChatMsg);
    replies.on(&AccountChat::handle_sendChatMsg);
    replies.on(&AccountChat::handle_addBlackList);
    replies.on(&AccountChat::handle_deleteBlackList);
    replies.on(handle_barrage_get);
    replies.on(handle_barrage_send);
}

}  // namespace qd
