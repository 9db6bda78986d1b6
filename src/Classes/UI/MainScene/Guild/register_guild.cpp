#include "Classes/UI/MainScene/Guild/GuildLogPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildMainPanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildManageUI.h"
#include "Classes/UI/MainScene/Guild/GuildMemberManagePanelUI.h"
#include "Classes/UI/MainScene/Guild/GuildSettingPanelUI.h"
#include "Classes/UI/MainScene/Guild/JoinGuildPanelUI.h"
#include "Classes/UI/MainScene/Guild/MemberDetailsPanelUI.h"
#include "Classes/UI/MainScene/Guild/WorshipPanelUI.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"

namespace {

bool isAtDoor = false;

void knock() {
    isAtDoor = true;
    net().getMyGuildInfo(true);
}

// Whoever stands at the door gets in. What a page asks for by itself opens nothing.
void enterGuildHall() {
    if (std::exchange(isAtDoor, false))
        raise(myGuild() ? MsgName::enterGuildMainPanelUI : MsgName::enterJoinGuildPanelUI);
}

}  // namespace

void registerGuildScreens() {
    registerScreen<AuthorityPanelUI>("AuthorityPanelUI", "csd/guild/authorityPanel.csb");
    registerScreen<GuildApplyPanelUI>("GuildApplyPanelUI", "csd/guild/guildApplyPanel.csb");
    registerScreen<GuildBadgeChooseUI>("GuildBadgeChooseUI", "csd/guild/iconSelector.csb");
    registerScreen<GuildBadgeRowUI>("GuildBadgeRowUI", "csd/guild/guildIconRow.csb");
    registerScreen<GuildBadgeUI>("GuildBadgeUI", "csd/guild/guildIcon.csb");
    registerScreen<GuildFunctionUI>("GuildFunctionUI", "csd/guild/guildFunction.csb");
    registerScreen<GuildItemUI>("GuildItemUI", "csd/guild/guildItem.csb");
    registerScreen<GuildLogPanelUI>("GuildLogPanelUI", "csd/guild/guildLogPanel.csb");
    registerScreen<GuildMainPanelUI>("GuildMainPanelUI", "csd/guild/guildMainPanel.csb");
    registerScreen<GuildManageUI>("GuildManageUI", "csd/guild/guildManage.csb");
    registerScreen<GuildMemberManagePanelUI>("GuildMemberManagePanelUI", "csd/guild/guildMemberManagePanel.csb");
    registerScreen<GuildSendMailPanelUI>("GuildSendMailPanelUI", "csd/guild/guildSendMailPanel.csb");
    registerScreen<GuildSettingPanelUI>("GuildSettingPanelUI", "csd/guild/guildSettingPanel.csb");
    registerScreen<JoinGuildPanelUI>("JoinGuildPanelUI", "csd/guild/joinGuildPanel.csb");
    registerScreen<MemberDetailsPanelUI>("MemberDetailsPanelUI", "csd/guild/memberDetailsPanel.csb");
    registerScreen<MemberItemUI>("MemberItemUI", "csd/guild/memberItem.csb");
    registerScreen<MemberManageItemUI>("MemberManageItemUI", "csd/guild/memberManageItem.csb", "GuildMemberManageUI");
    registerScreen<ModifyNoticePanelUI>("ModifyNoticePanelUI", "csd/guild/modifyNoticePanel.csb");
    registerScreen<WorshipItemUI>("WorshipItemUI", "csd/guild/worshipItem.csb");
    registerScreen<WorshipPanelUI>("WorshipPanelUI", "csd/guild/worshipPanel.csb");
    registerScreen<WorshipRewardConfirmUI>("WorshipRewardConfirmUI", "csd/guild/worshipRewardConfirm.csb");
    registerScreen<WorshipRewardPanelUI>("WorshipRewardPanelUI", "csd/guild/worshipRewardPanel.csb");
}

void routeGuild(Router on) {
    on(ev::EventAllianceEntrancePage).needs(qd::FunctionName::guild).run(knock);
    on(qd::ev::GetMyGuildInfoFinished).run(enterGuildHall);
    on(MsgName::enterJoinGuildPanelUI).open("JoinGuildPanelUI");
    on(MsgName::enterGuildMainPanelUI).open("GuildMainPanelUI");
    on(MsgName::enterGuildManageUI).open("GuildManageUI");
    on(MsgName::enterGuildApplyPanelUI).open("GuildApplyPanelUI");
    on(MsgName::enterGuildSettingPanelUI).open("GuildSettingPanelUI");
    on(MsgName::enterGuildSendMailPanelUI).open("GuildSendMailPanelUI");
    on(MsgName::enterGuildLogPanelUI).open("GuildLogPanelUI");
    on(MsgName::enterModifyNoticePanelUI).open(&ModifyNoticePanelUI::setData);
    on(ev::EnterChooseGuildBadgeIconPage).open("GuildBadgeChooseUI");
    on(MsgName::enterGuildMemberManagePanelUI).open("GuildMemberManagePanelUI");
    on(MsgName::enterMemberDetailsPanelUI).open<MemberDetailsPanelUI>(&MemberDetailsPanelUI::refreashData);
    on(MsgName::enterAuthorityPanelUI).open<AuthorityPanelUI>(&AuthorityPanelUI::refreashData);
    on(MsgName::enterWorshipPanelUI).open(&WorshipPanelUI::setMember);
    on(MsgName::enterWorshipRewardPanelUI).open("WorshipRewardPanelUI");
    on(MsgName::enterWorshipRewardConfirmUI).open(&WorshipRewardConfirmUI::setCount);
    on(ev::WorshipRewardConfirmUI).open(&WorshipRewardConfirmUI::setCount);
}
