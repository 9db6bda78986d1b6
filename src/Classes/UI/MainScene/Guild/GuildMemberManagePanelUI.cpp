#include "Classes/UI/MainScene/Guild/GuildMemberManagePanelUI.h"

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "core/clock.h"

namespace {

// Of each tab, and what it sorts by.
constexpr std::pair<MemberMngItemUIType, int> columns[] = {
    {MemberMngItemUIType::lastLogin, qd::GameGuild::byLastLogin},
    {MemberMngItemUIType::activity, qd::GameGuild::byActivity},
    {MemberMngItemUIType::stageActivity, qd::GameGuild::byRaids}};

}  // namespace

// --- A person ---

void MemberManageItemUI::initFields() {
    tap(agreeButton, [this] { net().agreeOrRefuseApplyGuild(accountId, true); });
    tap(refuseButton, [this] { net().agreeOrRefuseApplyGuild(accountId, false); });
}

void MemberManageItemUI::Count::show(uint64_t value) {
    number->setString(std::to_string(value));
    unit->setVisible(value != 1);  // it names several
    unit->setPosition(number->getX() + number->getContentSize().width, number->getY());
}

void MemberManageItemUI::refreashData(const qd::GuildMember& member, MemberMngItemUIType type) {
    accountId = member.accountId;
    managePanel->setVisible(type == MemberMngItemUIType::application);
    lastLoginPanel->setVisible(type == MemberMngItemUIType::lastLogin);
    activity.panel->setVisible(type == MemberMngItemUIType::activity);
    stageActivity.panel->setVisible(type == MemberMngItemUIType::stageActivity);
    lastLogin->setString(getTimeStr(member.lastLoginTime));
    activity.show(member.active);
    stageActivity.show(member.stageActive);
    showMember(*info, member);
    showRole(role, member.authority);
}

std::string MemberManageItemUI::getTimeStr(int64_t seconds) {
    constexpr int secondsADay = 86'400;
    const int64_t days = (qd::serverSeconds() - seconds) / secondsADay;
    const bool isToday = qd::getTimeString(seconds, "%d") == qd::getTimeString(qd::serverSeconds(), "%d");
    if (days < 1)
        return getUIString(isToday ? "GUILD_MEMBER_LAST_LOGIN_TODAY" : "UI_GUILD_YESTERDAY") +
               qd::getTimeString(seconds, "%H:%M");
    return std::to_string(days) + getUIString("GUILD_MEMBER_LAST_LOGIN_DAY");
}

// --- The members ---

void GuildMemberManagePanelUI::initFields() {
    sheet->setTouchEnabled(true);  // a tap on it doesn't close the list
    tap(backdrop, 1, [this] { popup.close(); });
    tabs.tapped = [this](int tab) { setMemberManageUIType(columns[tab].first); };
    members.before = up;
    members.after = down;
    members.rowPosition = {22.5f, 0};
    members.fill = [this](MemberManageItemUI& row, const qd::GuildMember& member) {
        row.refreashData(member, columns[tabs.getOpen()].first);
    };
    if (guildAffairs().getAuthority() != qd::guildMember) {
        members.tapped = [](const qd::GuildMember& member) {
            if (member.accountId != account().getId()) raise(MsgName::enterAuthorityPanelUI, qd::GuildMember(member));
        };
    }
    refreshOn(qd::ev::GetGuildMembersFinished);
}

void GuildMemberManagePanelUI::onGainFocus() {
    KLWidget::onGainFocus();
    net().getMyGuildMembers(true);
}

void GuildMemberManagePanelUI::setMemberManageUIType(MemberMngItemUIType type) {
    tabs.open(int(type) - int(MemberMngItemUIType::lastLogin));
    members.show({});
    refresh();
}

void GuildMemberManagePanelUI::refresh() {
    auto* guild = myGuild();
    if (!guild) return;
    memberCount->setString(outOf(guild->getMemberCount(), guild->getMemberLimitCount()));
    if (inOrder(*guild) != members.getItems()) members.show(inOrder(*guild));
}

std::vector<qd::GuildMember> GuildMemberManagePanelUI::inOrder(qd::GameGuild& guild) const {
    return guild.getGuildMembers(columns[tabs.getOpen()].second);
}

// --- The applicants ---

void GuildApplyPanelUI::initFields() {
    body->setTouchEnabled(true);
    tap(backdrop, 1, [this] { popup.close(); });
    applicants.before = up;
    applicants.after = down;
    applicants.rowPosition = {21.5f, 3};
    applicants.fill = [](MemberManageItemUI& row, const qd::GuildMember& applicant) {
        row.refreashData(applicant, MemberMngItemUIType::application);
    };
    refreshOn(qd::ev::GetApplyMemberListFinished, qd::ev::GetGuildMembersFinished);
    on(qd::ev::frequencyServerChatMsg, [] {  // whoever isn't an officer any more would be refused each time
        if (guildAffairs().isManager()) net().getApplyMembers(false);
    });
    on(qd::ev::MemberOperationFinished, [] {
        net().getApplyMembers();
        net().getMyGuildMembers(false);
    });
    on(qd::ev::MessageError, [](qd::ServerMessage& refused) {  // another officer was faster
        if (refused.errorCode == -ErrorRow::answeredAlready) net().getApplyMembers();
    });
}

void GuildApplyPanelUI::onEnter() {
    KLWidget::onEnter();
    net().getApplyMembers();
}

void GuildApplyPanelUI::refresh() {
    const auto* guild = myGuild();
    if (!guild) return;
    memberCount->setString(outOf(guild->getMemberCount(), guild->getMemberLimitCount()));
    nobody->setVisible(guild->applicants.empty());
    if (guild->applicants != applicants.getItems()) applicants.show(guild->applicants);
}
