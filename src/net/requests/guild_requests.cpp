// Joining, running and honouring a guild.
#include "net/send.h"
#include "proto/guild_messages.h"

using namespace qd;

void NetHandler::createGuild(const std::string& name, uint32_t badgeId) {
    send<MessageCreateGuild>({}, [&](auto& request) {
        request.name = name;
        request.badgeId = badgeId;
    });
}

void NetHandler::getGuildRandomList() { send<MessageRandomListGuild>({}); }

void NetHandler::getGuildInfo(const std::vector<std::string>* guildList, const std::vector<std::string>* guildIdList) {
    send<MessageGetInfoGuild>({}, [&](auto& request) {
        if (guildList) request.guildList = *guildList;
        if (guildIdList) request.guildIdList = *guildIdList;
    });
}

void NetHandler::changeGuildInfo(const std::string& name, const std::string& notice, int badgeId, int applyType,
                                 int applyMinLevel) {
    send<MessageChangeInfoGuild>({}, [&](auto& request) {
        request.name = name;
        request.notice = notice;
        request.badgeId = badgeId;
        request.applyType = applyType;
        request.applyMinLevel = applyMinLevel;
    });
}

void NetHandler::getMyGuildInfo(bool wait) { send<MessageGetMyInfoGuild>({.wait = wait}); }
void NetHandler::getMyGuildMembers(bool wait) { send<MessageGetMemberGuild>({.wait = wait}); }
void NetHandler::getGuildLog(bool wait) { send<MessageGetLogGuild>({.wait = wait}); }

void NetHandler::applyGuild(uint64_t guildId) {
    send<MessageApplyGuild>({}, [&](auto& request) { request.guildId = GameObject::getStringId(guildId); });
}

void NetHandler::cancelApplyGuild(uint64_t guildId) {
    send<MessageCancelApplyGuild>({}, [&](auto& request) { request.guildId = GameObject::getStringId(guildId); });
}

void NetHandler::agreeOrRefuseApplyGuild(uint64_t accountId, bool agree) {
    send<MessageApprovalMember>({}, [&](auto& request) {
        request.accountId = GameObject::getStringId(accountId);
        request.agree = agree;
    });
}

void NetHandler::changeMemberAuthorityGuild(uint64_t accountId, uint8_t authority) {
    send<MessageChangeMemberAuthorityGuild>({}, [&](auto& request) {
        request.accountId = GameObject::getStringId(accountId);
        request.authority = authority;
    });
}

void NetHandler::kickMemberGuild(uint64_t accountId) {
    send<MessageKickMemberGuild>({}, [&](auto& request) { request.accountId = GameObject::getStringId(accountId); });
}

void NetHandler::quitGuild() { send<MessageQuitGuild>({}); }
void NetHandler::dismissGuild() { send<MessageDismissGuild>({}); }
void NetHandler::cancelDismissGuild() { send<MessageCancelDismissGuild>({}); }

void NetHandler::worship(uint8_t type, uint64_t destId) {
    send<MessageWorship>({}, [&](auto& request) {
        request.type = type;
        request.destId = destId;
    });
}

void NetHandler::getWorshipRewards() { send<MessageGetWorshipRewards>({}); }
void NetHandler::getApplyMembers(bool wait) { send<MessageGetApplyMemberList>({.wait = wait}); }

void NetHandler::senGuildMail(uint32_t tplId, const std::string& title, const std::string& content) {
    send<MessageSendGuildMail>({}, [&](auto& request) {
        request.tplId = tplId;
        request.title = title;
        request.content = content;
    });
}
