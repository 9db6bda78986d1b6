#include "account/guild/AccountGuild.h"

#include <algorithm>

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "account/events.h"
#include "account/shops/AccountShops.h"
#include "account/upgrade.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/MessageGameInit.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

void AccountGuild::load(const MessageGameInit& snapshot) {
    setWorshipCount(uint16_t(snapshot.worshipCount));
    setWorshipRewardGold(uint32_t(snapshot.worshipRewardGold));
}

GameGuild* AccountGuild::getGameGuild() const {
    return account.guildId ? GameWorld::getInstance()->getGameObject(account.guildId).as<GameGuild>() : nullptr;
}

void AccountGuild::removeGameGuild() {
    if (account.guildId) {
        GameWorld::getInstance()->removeGameObject(account.guildId);
        account.chat().removeChannel(ChatChannel::guild);
    }
    account.guildId = 0;
    account.guildName.clear();
    authority = 0;
}

const GuildTemplate* AccountGuild::getGuildTemplate() { return qd::getTemplate<GuildTemplate>(1); }

GameShop* AccountGuild::addGuildShop() {
    const GuildTemplate* rules = getGuildTemplate();
    return rules ? account.shops().addShop(rules->traderId) : nullptr;
}

bool AccountGuild::hasApplicants() const {
    const GameGuild* guild = getGameGuild();
    return guild && guild->applicantCount > 0;
}

bool AccountGuild::hasAppliedTo(Id guild) const { return std::ranges::count(applied, guild) > 0; }

int64_t AccountGuild::getSecondsToWait() const { return std::max<int64_t>(0, freeTime - serverSeconds()); }

int AccountGuild::getWorshipLimit() const {
    const VipTemplate* patron = account.getVipTemplate();
    return patron ? patron->worshipCount : 0;
}

int AccountGuild::getLuxuryWorshipOpenLevel() {
    for (int level = 0; level <= GameAccount::getVipLevelMax(); ++level)
        if (const auto* patron = qd::getTemplate<VipTemplate>(level); patron && patron->luxuryWorshipOpen) return level;
    return 0;
}

// --- Replies ---

GameGuild* AccountGuild::openGuild(const std::string& textId) {
    const Id id = GameObject::getObjectId(textId);
    if (GameGuild* known = getGameGuild(); known && known->getId() == id) return known;
    if (account.guildId != id) removeGameGuild();  // after a login only its number is known
    if (GameObject::extractType(id) != ObjectKind::Guild) {
        ErrorLog("\"%s\" is no guild", textId.c_str());
        return nullptr;
    }
    const auto guild = GameGuild::create(id, 1);
    if (!guild) return nullptr;
    account.guildId = id;
    GameWorld::getInstance()->addGameObject(guild);
    return guild;  // the world keeps it
}

void AccountGuild::handle_getMyInfoGuild(MessageGetMyInfoGuild& reply) {
    if (reply.gId.empty()) {
        removeGameGuild();
        account.chat().removeChannel(ChatChannel::guild);  // also of one that the account has never heard of
        applied = reply.applyList;
        freeTime = reply.freeTime;
    } else if (GameGuild* guild = openGuild(reply.gId)) {
        guild->displayId = reply.gId.substr(reply.gId.rfind('-') + 1);
        guild->level = reply.level;
        guild->exp = uint32_t(reply.exp);
        guild->applyType = reply.applyType;
        guild->applyMinLevel = reply.applyMinLevel;
        guild->active = reply.active;
        guild->setBadgeIcon(reply.badgeId);
        guild->name = account.guildName = reply.name;
        guild->notice = reply.notice;
        guild->dismissTime = uint64_t(reply.dismissTime);
        guild->dismissType = reply.dismissType;
        guild->applicantCount = reply.applicantCount;
        setWorshipCount(uint16_t(reply.worshipCount));
        setWorshipRewardGold(uint32_t(reply.worshipRewardGold));
        applied.clear();
    }
    emit(account, ev::GetMyGuildInfoFinished);
}

void AccountGuild::handle_getMembersGuild(MessageGetMemberGuild& reply) {
    if (GameGuild* guild = getGameGuild()) {
        guild->clearGuildMembers();
        for (const GuildMember& member : reply.list) {
            guild->addGuildMembers(member);
            if (member.accountId == account.getId()) authority = member.authority;
        }
    }
    emit(account, ev::GetGuildMembersFinished, reply);
}

void AccountGuild::handle_getLogGuild(MessageGetLogGuild& reply) {
    if (GameGuild* guild = getGameGuild()) guild->setGuildLogs(reply.list);
    emit(account, ev::GetLogGuildFinished, reply);
}

void AccountGuild::handle_getApplyMemberList(MessageGetApplyMemberList& reply) {
    if (GameGuild* guild = getGameGuild()) {
        guild->applicants = reply.applyList;
        guild->applicantCount = guild->applicants.size();
    }
    emit(account, ev::GetApplyMemberListFinished);
}

void AccountGuild::handle_changeAuthorityGuild(MessageChangeMemberAuthorityGuild& reply) {
    if (GameGuild* guild = getGameGuild())
        guild->changeMemberAuthority(GameObject::getObjectId(reply.accountId), uint8_t(reply.authority));
    emit(account, ev::ChangeMemberAuthorityFinished);
}

void AccountGuild::handle_dismissGuild(MessageDismissGuild&) {
    if (GameGuild* guild = getGameGuild()) guild->dismissType = 1;
    emit(account, ev::DismissGuildFinished);
}

void AccountGuild::handle_cancelDismissGuild(MessageCancelDismissGuild&) {
    if (GameGuild* guild = getGameGuild()) {
        guild->dismissType = 0;
        guild->dismissTime = uint64_t(serverSeconds());
    }
    emit(account, ev::CancelDismissGuildFinished);
}

void AccountGuild::handle_quitGuild(MessageQuitGuild&) {
    removeGameGuild();
    applied.clear();
    emit(account, ev::ExitGuildFinished);
}

void AccountGuild::handle_createGuild(MessageCreateGuild&) {
    if (const GuildTemplate* rules = getGuildTemplate())
        account.setSuperMoney(left(account.getSuperMoney(), uint64_t(rules->goodsId)));
    emit(account, ev::CreateGuildFinished);
}

void AccountGuild::handle_worship(MessageWorship& reply) {
    if (const GameGuild* guild = getGameGuild()) {
        const GuildWorship* worship = guild->getGuildWorship(reply.type);
        const auto* price = worship ? qd::getTemplate<GoodsTemplate>(worship->goodsId) : nullptr;
        if (!price) ErrorLog("offering %d has no price", reply.type);
        account.shops().pay(price);
        account.updateEnergy(true);
    }
    emit(account, ev::WorshipFinished, reply);
}

void AccountGuild::handle_getWorshipRewards(MessageGetWorshipRewards& reply) {
    account.setGold(account.getGold() + uint64_t(std::max(0, reply.income)));
    emit(account, ev::GetWorshipRewardsFinished);
}

void AccountGuild::addReplies(Replies& replies) {
    replies.on(&AccountGuild::handle_getMyInfoGuild);
    replies.on(&AccountGuild::handle_getMembersGuild);
    replies.on(&AccountGuild::handle_getLogGuild);
    replies.on(&AccountGuild::handle_getApplyMemberList);
    replies.on(&AccountGuild::handle_changeAuthorityGuild);
    replies.on(&AccountGuild::handle_dismissGuild);
    replies.on(&AccountGuild::handle_cancelDismissGuild);
    replies.on(&AccountGuild::handle_quitGuild);
    replies.on(&AccountGuild::handle_createGuild);
    replies.on(&AccountGuild::handle_worship);
    replies.on(&AccountGuild::handle_getWorshipRewards);
    // These change nothing here: the screens ask the server again.
    replies.say<MessageRandomListGuild>(ev::GetRandomListGuildFinished);
    replies.say<MessageGetInfoGuild>(ev::GetInfoGuildFinished);
    replies.say<MessageChangeInfoGuild>(ev::ChangeGuildInfoFinished);
    replies.say<MessageApplyGuild>(ev::ApplyGuildFinished);
    replies.say<MessageCancelApplyGuild>(ev::CancelApplyGuildFinished);
    replies.say<MessageApprovalMember>(ev::MemberOperationFinished);
    replies.say<MessageKickMemberGuild>(ev::KickMemberGuildFinished);
    replies.say<MessageSendGuildMail>(ev::SendGuildMailFinished);
}

}  // namespace qd
