#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Raid/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/raids/events.h"

namespace {

void enterGuildRaids() {
    if (account().guildId == 0) return SystemMessageUI::showText(getUIString("STR_NEED_GUILD"));
    showScreen("GuildStageChooseUI");
}

}  // namespace

void registerRaidScreens() {}

void routeRaid(Router on) {
    on(MsgName::enterGuildStageChooseUI).run(enterGuildRaids);
    on(MsgName::enterGuildStageInfoUI).open("GuildStageInfoUI");
    on(qd::ev::PrepareGuildStage).open("GuildStageInfoUI");
    on(MsgName::enterGuildStageRuleTipsUI).open("GuildStageRuleTipsUI");
    on(MsgName::enterGuildStageDamageListUI).open("GuildStageDamageListUI");
    on(MsgName::enterGuildOpenChapterConfirmUI).open("GuildOpenChapterConfirmUI");
    on(MsgName::enterGuildRewardItemsUI).open("GuildRewardItemsUI");
    on(MsgName::enterGuildRewardApplicantsUI).open("GuildRewardApplicantsUI");
    on(MsgName::enterGuildRewardDistributeUI).open("GuildRewardDistributeUI");
    on(MsgName::enterGuildMemberListUI).open("GuildMemberListUI");
}
