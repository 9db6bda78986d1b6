#include "Classes/UI/MainScene/Guild/MemberDetailsPanelUI.h"

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Guild/GuildMemberManagePanelUI.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"

namespace {

const qd::GuildMember* memberOf(uint64_t accountId) {
    const auto* guild = myGuild();
    return guild ? guild->getGuildMember(accountId) : nullptr;
}

}  // namespace

// --- Who it is ---

void MemberDetailsPanelUI::initFields() {
    unused->setVisible(false);
    tap(closeButton, [this] { popup.close(); });
    tap(worshipButton, 1, [this] { honour(); });
    tap(chatButton, 1, [this] { chat(); });
    on(qd::ev::GetGuildMembersFinished, [this] {
        const auto* member = memberOf(accountId);
        member ? void(refreashData(*member)) : popup.close();
    });
}

bool MemberDetailsPanelUI::refreashData(const qd::GuildMember& member) {
    accountId = member.accountId;
    if (!memberOf(accountId)) return false;
    showMember(*info, member);
    showRole(role, member.authority);
    active->setString(std::to_string(uint32_t(member.active)));
    time->setString(MemberManageItemUI::getTimeStr(member.lastLoginTime));
    const bool mayHonour = member.level > account().getLevel();  // else there is only one button
    worshipButton->setVisible(mayHonour);
    const float width = body->getContentSize().width;
    chatButton->setX(mayHonour ? width - worshipButton->getX() : width / 2);
    return true;
}

void MemberDetailsPanelUI::honour() const {
    const auto* member = memberOf(accountId);
    if (guildAffairs().getWorshipCount() >= guildAffairs().getWorshipLimit()) return tellOfferingLimit();
    if (!member || account().getLevel() >= member->level)
        return SystemMessageUI::showText(getErrorString(ErrorRow::tooLowToHonour));
    offerTo(accountId);
}

void MemberDetailsPanelUI::chat() {
    const auto* member = memberOf(accountId);
    if (!member) return popup.close();
    ChatRequest partner{qd::ChatChannel::personal, accountId, member->name};
    close();
    raise(MsgName::enterChatPanelUI, partner);
}

// --- The role ---

namespace {

constexpr uint8_t removed = 0;  // in place of a role

// What keeps the player from giving the member that role; "" when nothing does.
std::string whyNot(const qd::GuildMember& member, uint8_t newRole) {
    const uint8_t own = guildAffairs().getAuthority();
    if (newRole == removed)
        return guildAffairs().isManager() && own < member.authority ? "" : getErrorString(ErrorRow::notForMembers);
    if (own != qd::guildLeader) return getErrorString(ErrorRow::onlyForLeader);
    if (newRole == qd::guildLeader && member.authority == qd::guildMember) return getUIString("UI_GUILD_OFFICER_FIRST");
    const auto* guild = myGuild();
    const bool isRoom = guild && int(guild->getManagerCount()) < guild->getManagerLimitCount();
    return newRole == qd::guildOfficer && !isRoom ? getErrorString(ErrorRow::enoughOfficers) : "";
}

}  // namespace

void AuthorityPanelUI::initFields() {
    tap(closeButton, [this] { popup.close(); });
    const auto change = [](uint8_t newRole) {
        return [newRole](uint64_t member) { net().changeMemberAuthorityGuild(member, newRole); };
    };
    tapFor(appointButton, qd::guildOfficer, change(qd::guildOfficer));
    tapFor(demoteButton, qd::guildMember, change(qd::guildMember));
    tapFor(handOverButton, qd::guildLeader, change(qd::guildLeader), "UI_GUILD_ASK_HAND_OVER");
    tapFor(expelButton, removed, [](uint64_t member) { net().kickMemberGuild(member); }, "UI_GUILD_ASK_EXPEL");
    on(qd::ev::ChangeMemberAuthorityFinished, [this] {
        refreshMember();
        net().getMyGuildMembers(false);  // whoever has handed the guild over has another role, too
    });
    on(qd::ev::GetGuildMembersFinished, [this] { refreshMember(); });
    on(qd::ev::KickMemberGuildFinished, [this] { popup.close(); });
}

void AuthorityPanelUI::tapFor(Button* button, uint8_t newRole, Fn<uint64_t> act, const char* question) {
    tap(button, 1, [this, newRole, act = std::move(act), question] {
        const auto* member = memberOf(accountId);
        if (!member) return popup.close();
        if (const std::string obstacle = whyNot(*member, newRole); !obstacle.empty())
            return SystemMessageUI::showText(obstacle);
        if (!question) return act(accountId);
        PromptUI::showWithCallback(format(getUIString(question), {member->name}), [act, id = accountId] { act(id); });
    });
}

void AuthorityPanelUI::refreshMember() {
    const auto* member = memberOf(accountId);
    member ? void(refreashData(*member)) : popup.close();
}

bool AuthorityPanelUI::refreashData(const qd::GuildMember& member) {
    accountId = member.accountId;
    if (!memberOf(accountId)) return false;
    showMember(*info, member);
    showRole(role, member.authority);
    demoteButton->setVisible(member.authority == qd::guildOfficer);
    appointButton->setVisible(member.authority != qd::guildOfficer);  // they share a place

    // One that can't be used is grey and looks pressed; a tap on it says why.
    const auto show = [&member](Button* button, uint8_t newRole) {
        constexpr Color3 plain{200, 100, 60}, grey{128, 128, 128};
        const bool isFree = whyNot(member, newRole).empty();
        button->setHighlighted(!isFree);
        button->getChild<Text>("txt")->setTextColor(isFree ? plain : grey);
    };
    show(appointButton, qd::guildOfficer);
    show(demoteButton, qd::guildMember);
    show(handOverButton, qd::guildLeader);
    show(expelButton, removed);
    return true;
}
