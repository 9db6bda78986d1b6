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
    KLWidget::initFields();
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
    constexpr int notAboveYou = 263;
    const auto* member = memberOf(accountId);
    if (guildAffairs().getWorshipCount() >= guildAffairs().getWorshipLimit()) return tellOfferingLimit();
    if (!member || account().getLevel() >= member->level) return SystemMessageUI::showText(getErrorString(notAboveYou));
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

void AuthorityPanelUI::initFields() {
    KLWidget::initFields();
    tap(closeButton, [this] { popup.close(); });
    tapForLeader(appointButton, qd::guildOfficer);
    tapForLeader(handOverButton, qd::guildLeader, "UI_GUILD_ASK_HAND_OVER");
    tapForLeader(demoteButton, qd::guildMember);
    tap(expelButton, 1, [this] { expel(); });
    on(qd::ev::ChangeMemberAuthorityFinished, [this] { refreshMember(); });
    on(qd::ev::GetGuildMembersFinished, [this] { refreshMember(); });
    on(qd::ev::KickMemberGuildFinished, [this] { popup.close(); });
}

void AuthorityPanelUI::tapForLeader(Button* button, uint8_t newRole, const char* question) {
    constexpr int onlyForLeader = 215;
    tap(button, 1, [this, newRole, question] {
        if (guildAffairs().getAuthority() != qd::guildLeader)
            return SystemMessageUI::showText(getErrorString(onlyForLeader));
        const auto change = [id = accountId, newRole] { net().changeMemberAuthorityGuild(id, newRole); };
        question ? ask(question, change) : change();
    });
}

// What one tap beside the right button must not do.
void AuthorityPanelUI::ask(Str questionKey, Fn<> act) {
    const auto* member = memberOf(accountId);
    if (!member) return popup.close();
    PromptUI::showWithCallback(format(getUIString(questionKey), {member->name}), std::move(act));
}

void AuthorityPanelUI::expel() {
    constexpr int notForMembers = 210;
    if (!guildAffairs().isManager()) return SystemMessageUI::showText(getErrorString(notForMembers));
    ask("UI_GUILD_ASK_EXPEL", [id = accountId] { net().kickMemberGuild(id); });
}

void AuthorityPanelUI::refreshMember() {
    const auto* member = memberOf(accountId);
    member ? void(refreashData(*member)) : popup.close();
}

bool AuthorityPanelUI::refreashData(const qd::GuildMember& member) {
    accountId = member.accountId;
    if (!memberOf(accountId)) return false;
    showMember(*info, member);
    setAuthority(member.authority);
    return true;
}

// A button that can't be used is grey and looks pressed. An officer's appointment keeps the look that it had.
void AuthorityPanelUI::setAuthority(uint8_t authority) {
    const auto enable = [](Button* button, bool on) {
        constexpr Color3 plain{200, 100, 60}, grey{128, 128, 128};
        button->setTouchEnabled(on);
        button->setHighlighted(!on);
        button->getChild<Text>("txt")->setTextColor(on ? plain : grey);
    };
    if (authority < qd::guildLeader || authority > qd::guildMember) return;
    const bool isLeader = guildAffairs().getAuthority() == qd::guildLeader;
    showRole(role, authority);
    demoteButton->setVisible(authority == qd::guildOfficer);
    appointButton->setVisible(authority != qd::guildOfficer);  // they share a place
    enable(demoteButton, isLeader);
    enable(handOverButton, authority == qd::guildOfficer && isLeader);
    enable(expelButton, authority == qd::guildMember || (authority == qd::guildOfficer && isLeader));
    if (authority == qd::guildLeader) enable(appointButton, false);
    if (const auto* guild = myGuild(); guild && authority == qd::guildMember) {
        const bool isRoom = int(guild->getManagerCount()) < guild->getManagerLimitCount();
        appointButton->setTouchEnabled(isRoom);
        appointButton->setHighlighted(!isRoom);
    }
}
