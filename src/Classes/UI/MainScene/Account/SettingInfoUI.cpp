#include "Classes/UI/MainScene/Account/SettingInfoUI.h"

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/GuildTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"
#include "guide/GuideEvent.h"
#include "net/NetHandler.h"

namespace {

void askToQuitGuild() {
    const auto* rules = qd::getTemplate<qd::GuildTemplate>(1);
    const auto& affairs = account().guild();
    const auto* guild = affairs.getGameGuild();
    const bool isLast = guild && guild->getMemberCount() == 1;
    if (affairs.getAuthority() == qd::guildLeader && !isLast)
        return SystemMessageUI::showText(getErrorString(ErrorRow::leaderMustStay));
    const std::string question = format(getUIString(isLast ? "UI_GUILD_ASK_LEAVE_LAST" : "STR_GUILD_QUIT_DESC"),
                                        {std::to_string(rules ? rules->exitPunish : 0)});
    PromptUI::showWithCallback(question, [] { net().quitGuild(); });
}

}  // namespace

void SettingInfoUI::initFields() {
    createCircleIcon(portrait);
    tap(closeButton, [this] { body.close(); });
    tap(changePortrait, [] { net().getAccountIconInfo(); });
    tap(changeName, [] { showScreen("NameChangeUI"); });
    tap(joinGuild, [] { raise(MsgName::enterJoinGuildPanelUI); });
    tap(quitGuild, askToQuitGuild);
    tap(statistics, [] { net().getStatisticsInfo(); });
    tap(settings, [] { raise(MsgName::showSettingUI); });
    on(qd::ev::GetStatisticsFinished, [] { showScreen("StatisticsUI"); });
    refreshOn(qd::ev::ChangeNameSuccess, qd::ev::AccountIconHasChanged, qd::ev::ExitGuildFinished,
              qd::ev::GetMyGuildInfoFinished);
    const auto isMember = [] { return account().guildId != 0; };
    on(qd::ev::GetMyGuildInfoFinished, [isMember] {
        if (isMember()) net().getMyGuildMembers(false);  // whoever is alone ends the guild by leaving
    });
    if (isMember()) net().getMyGuildInfo(false);  // the others may have removed her, or the guild has ended
}

void SettingInfoUI::refresh() {
    SpriteFactory::getInstance()->loadTexture(portrait, account().getIcon());
    name->setString(account().name);
    level->setString(std::to_string(account().getLevel()));
    const auto needed = account().getUpgradeExp();
    experience->setString(needed == 0 ? getUIString("STR_MAX_LEVEL")
                                      : std::to_string(account().getExp()) + "/" + std::to_string(needed));
    avatarLevelLimit->setString(std::to_string(account().getAvatarLevelLimit()));
    accountNumber->setString(account().shortId);
    showGuild(account());
}

void SettingInfoUI::showGuild(const qd::GameAccount& account) {
    const bool isMember = account.guildId != 0;
    guildName->setString(account.guildName);
    guildNumber->setString(std::to_string(qd::GameObject::extractSequence(account.guildId)));
    guildName->setVisible(isMember);
    guildNumber->setVisible(isMember);
    noGuild->setVisible(!isMember);
    quitGuild->setVisible(isMember);
    joinGuild->setVisible(!isMember && account.isOpenByFunctionName(qd::FunctionName::guild));
}

void SettingInfoUI::onEnter() {
    KLWidget::onEnter();
    raise(ev::showFunctionButton);
}

void SettingInfoUI::guideChangeNameButtonClick(GuideEvent* step) {
    showScreen("NameChangeUI");
    step->onComplete();
}
