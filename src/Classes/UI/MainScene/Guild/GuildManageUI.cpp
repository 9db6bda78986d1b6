#include "Classes/UI/MainScene/Guild/GuildManageUI.h"

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Raid/events.h"
#include "Classes/UI/player.h"
#include "account/guild/AccountGuild.h"

void GuildManageUI::initFields() {
    body->setTouchEnabled(true);  // a tap on it doesn't close the menu
    tap(backdrop, 1, [this] { popup.close(); });
    tap(applicationsButton, [] { raise(MsgName::enterGuildApplyPanelUI); });
    tap(membersButton, [] { raise(MsgName::enterGuildMemberManagePanelUI); });
    tap(noticeButton, [] {
        const auto* guild = myGuild();
        raise(MsgName::enterModifyNoticePanelUI, GuildNotice{GuildNotice::guildNotice, guild ? guild->notice : ""});
    });
    tap(settingsButton, [] { raise(MsgName::enterGuildSettingPanelUI); });
    tap(rewardButton, [] { raise(MsgName::enterGuildRewardDistributeUI); });
    tapForLeader(mailButton, [] { raise(MsgName::enterGuildSendMailPanelUI); });
    tapForLeader(dismissButton, [this] { askToDismiss(); });
    tapForLeader(cancelButton, [] { net().cancelDismissGuild(); });
    refreshOn(qd::ev::DismissGuildFinished, qd::ev::CancelDismissGuildFinished, qd::ev::GetMyGuildInfoFinished,
              qd::ev::GetApplyMemberListFinished);
    on(qd::ev::DismissGuildFinished, [] { net().getMyGuildInfo(true); });  // which tells when it ends
    on(qd::ev::GetGuildMembersFinished, [this] {  // the leader may have thought better of this officer
        if (!myGuild() || guildAffairs().isManager()) return;
        SystemMessageUI::showText(getErrorString(ErrorRow::notForMembers));
        endAtNextPress();
    });
}

void GuildManageUI::tapForLeader(Button* button, Fn<> act) {
    tap(button, [act = std::move(act)] {
        if (guildAffairs().getAuthority() != qd::guildLeader)
            return SystemMessageUI::showText(getErrorString(ErrorRow::onlyForLeader));
        act();
    });
}

void GuildManageUI::askToDismiss() {
    const auto* rules = qd::AccountGuild::getGuildTemplate();
    PromptUI::showWithCallback(format(getUIString("STR_GUILD_DISMISS_DESC"), {rules ? rules->dismissHesitate : 0}),
                               [] { net().dismissGuild(); });
}

void GuildManageUI::refresh() {
    enum { stays = 0, ends = 1 };
    const auto* guild = myGuild();
    if (!guild) return;
    applicantsWait->setVisible(guildAffairs().hasApplicants());
    dismissButton->setVisible(guild->dismissType == stays);
    cancelButton->setVisible(guild->dismissType == ends);
    const std::string end = endOf(*guild);
    timeCaption->setVisible(!end.empty());
    time->setString(end);
}
