#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/names.h"

namespace {

void enterGuildHall() {
    raise(account().guildId != 0 ? MsgName::enterGuildMainPanelUI : MsgName::enterJoinGuildPanelUI);
}

}  // namespace

void registerGuildScreens() {}

void routeGuild(Router on) {
    on(ev::EventAllianceEntrancePage).needs(qd::FunctionName::guild).run(enterGuildHall);
    on(MsgName::enterJoinGuildPanelUI).open("JoinGuildPanelUI");
    on(MsgName::enterGuildMainPanelUI).open("GuildMainPanelUI");
    on(MsgName::enterGuildManageUI).open("GuildManageUI");
    on(MsgName::enterGuildApplyPanelUI).open("GuildApplyPanelUI");
    on(MsgName::enterGuildSettingPanelUI).open("GuildSettingPanelUI");
    on(MsgName::enterGuildSendMailPanelUI).open("GuildSendMailPanelUI");
    on(MsgName::enterGuildLogPanelUI).open("GuildLogPanelUI");
    on(MsgName::enterModifyNoticePanelUI).open("ModifyNoticePanelUI");
    on(ev::EnterChooseGuildBadgeIconPage).open("GuildBadgeChooseUI");
    on(MsgName::enterGuildMemberManagePanelUI).open("GuildMemberManagePanelUI");
    on(MsgName::enterMemberDetailsPanelUI).open("MemberDetailsPanelUI");
    on(MsgName::enterAuthorityPanelUI).open("AuthorityPanelUI");
    on(MsgName::enterWorshipPanelUI).open("WorshipPanelUI");
    on(MsgName::enterWorshipRewardPanelUI).open("WorshipRewardPanelUI");
    on(MsgName::enterWorshipRewardConfirmUI).open("WorshipRewardConfirmUI");
    on(ev::WorshipRewardConfirmUI).open("WorshipRewardConfirmUI");
}
