#pragma once

#include "account/AccountFeature.h"
#include "account/chat/GameChatMsg.h"
#include "proto/account_records.h"

namespace qd {

struct ChatTemplate;

// What other players say, and whom this one doesn't want to hear.
class AccountChat : public AccountFeature, public GameChatMsgContainer {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    static const ChatTemplate* getChatTemplate();  // the rules of chatting; null without any

    void addChatMsg(const ChatMsgTmp& record);  // nothing from somebody on the blacklist

    const std::vector<BlacklistTmp>& getBlacklist() const { return blacklist; }  // in order of addition
    void addBlacklist(const BlacklistTmp& entry) { blacklist.push_back(entry); }
    void removeBlacklist(Id accountId);
    bool isInBlacklist(Id accountId) const;

    std::map<int, std::string> begun;  // lines that are yet to be said, by channel

    int getWorldChatFreeCount() const { return worldChatFreeCount; }  // left today
    static int worldMessagePrice();                                   // in gems, beyond the free ones

    void load(const MessageGameInit& snapshot) override;
    void onClean() override;

    void handle_sendChatMsg(MessageChatSendMsg& reply);
    void handle_getChatMsg(MessageChatGetMsgList& reply);
    void handle_addBlackList(MessageChatAddBlacklist& reply);
    void handle_deleteBlackList(MessageChatDeleteBlacklist& reply);

 private:
    void countWorldMessages(int sentToday);

    std::vector<BlacklistTmp> blacklist;
    int worldChatFreeCount = 0;
};

}  // namespace qd
