#include "Classes/UI/MainScene/Guild/GuildMainPanelUI.h"

#include <utility>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Guild/JoinGuildPanelUI.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"

// --- A member ---

void MemberItemUI::initFields() {
    tap(worship, [this] { offerTo(accountId); });
}

void MemberItemUI::refreashData(const qd::GuildMember& member) {
    accountId = member.accountId;
    showMember(*info, member);
    showRole(role, member.authority);
    worship->setVisible(accountId != account().getId() && member.level > account().getLevel());
}

// --- A board ---

void GuildFunctionUI::initFields() {
    tap(board, [this] {
        if (event.empty()) return SystemMessageUI::showText(getUIString("STR_ADVENTURE_LOCK"));
        Events::get().dispatch(std::string(event));
    });
}

void GuildFunctionUI::setData(const qd::GuildFunction& function) {
    event = function.event;
    board->setName(event);
    for (const std::string& picture : {function.normal, function.highlight})
        SpriteFactory::getInstance()->addSpriteFrames(picture);
    board->setPictures(function.normal, function.highlight, function.normal);
    goldWaits->setVisible(event == MsgName::enterWorshipRewardPanelUI.name &&
                          guildAffairs().isCanOperationRewardGold());
}

// --- The hall ---

void GuildMainPanelUI::initFields() {
    setResourcebarShowType(ResourcebarHidden);
    chosen->setVisible(false);
    active = make<NumericLabel>(Align::right, &digits::resourceBarChars);
    active->setAnchorPoint({1, 0.5f});
    active->setScale(1.25f);
    active->setPosition(resourcePlace->getPosition());
    resource->addChild(active);

    members.before = membersUp;
    members.after = membersDown;
    members.rowPosition = {7.5f, 0};
    members.fill = [](MemberItemUI& row, const qd::GuildMember& member) { row.refreashData(member); };
    members.tapped = [](const qd::GuildMember& member) {
        if (member.accountId != account().getId()) raise(MsgName::enterMemberDetailsPanelUI, qd::GuildMember(member));
    };
    functions.before = functionsUp;
    functions.after = functionsDown;
    functions.fill = [](GuildFunctionUI& row, const qd::GuildFunction& function) { row.setData(function); };
    tap(managerButton, [] {
        if (guildAffairs().isManager()) raise(MsgName::enterGuildManageUI);
    });
    tap(resourcePlate, 1, [] {
        if (const qd::GameGuild* guild = myGuild())
            SystemMessageUI::showText(
                format(getUIString("UI_GUILD_ACTIVITY_IS"), {std::to_string(guild->getActiveDailyLimit())}));
    });
    tap(logButton, [] { raise(MsgName::enterGuildLogPanelUI); });

    on(qd::ev::GetMyGuildInfoFinished, [this] {
        infoRequestPending = false;
        if (!myGuild()) return leaveHall();
        refresh();
        if (std::exchange(followsMembers, false)) net().getMyGuildMembers(false);
    });
    on(qd::ev::GetGuildMembersFinished, [this] {
        membersRequestPending = false;
        refresh();
    });
    refreshOn(qd::ev::GetApplyMemberListFinished, qd::ev::CancelDismissGuildFinished);
    on(qd::ev::frequencyServerChatMsg, [this] {
        followsMembers = true;  // if there is still a guild
        net().getMyGuildInfo(false);
    });
    on(qd::ev::MessageError, [this] { infoRequestPending = membersRequestPending = false; });
    on(qd::ev::ExitGuildFinished, [this] { close(); });
    on(ev::EnterGuildShop, [] {
        if (const auto* rules = qd::AccountGuild::getGuildTemplate()) net().getTraderInfo(rules->traderId);
    });
}

void GuildMainPanelUI::onEnter() {
    constexpr float breath = 1.5f;
    constexpr uint8_t dim = 140;
    KLWidget::onEnter();
    lanternGlow->runAction(repeatForever(sequence(fadeTo(breath, dim), fadeTo(breath, 255))));
}

void GuildMainPanelUI::onGainFocus() {
    KLWidget::onGainFocus();
    askServer();
    if (KLWidget* joining = uiManager->findNode(className<JoinGuildPanelUI>)) uiManager->hide(joining);
}

void GuildMainPanelUI::askServer() {
    if (!std::exchange(infoRequestPending, true)) net().getMyGuildInfo(true);
    if (!std::exchange(membersRequestPending, true)) net().getMyGuildMembers(true);
}

// Removed by the others, of which a letter tells, or the guild has ended.
void GuildMainPanelUI::leaveHall() {
    account().updateMail(true);
    SystemMessageUI::showText(format(getUIString("UI_GUILD_LEFT_BEHIND"), {guildName->getString()}));
    endAtNextPress();
}

void GuildMainPanelUI::refresh() {
    qd::GameGuild* guild = myGuild();
    if (!guild) return;
    guildId->setString(guild->displayId);
    showBadge(badge, guild->getBadgeId());
    expBar->setPercent(float(percentOf(guild->exp, guild->getUpgradeExp())));
    const bool isTop = std::cmp_greater_equal(guild->exp, guild->getUpgradeExp());  // there is no next level
    expText->setString(std::to_string(guild->exp) + (isTop ? "" : "/" + std::to_string(guild->getUpgradeExp())));
    memberCount->setString(outOf(guild->getMemberCount(), guild->getMemberLimitCount()));
    memberCount->setVisible(guild->getMemberCount() > 0);  // they come after the guild
    managerButton->setVisible(guildAffairs().isManager());
    applicantsWait->setVisible(guildAffairs().hasApplicants());
    showNotice(guild->notice);
    const std::string end = endOf(*guild);
    ending->setString(end.empty() ? "" : getUIString("UI_GUILD_ENDS") + " " + end);
    active->setString(std::to_string(guild->active));
    guildName->setString(guild->name);
    level->setString(std::to_string(guild->level));

    std::vector<qd::GuildMember> listed = guild->getGuildMembers(qd::GameGuild::byAuthority);
    if (listed != members.getItems()) members.show(std::move(listed));
    functions.show(guild->getTemplate().functionList);
}

void GuildMainPanelUI::showNotice(Str text) {
    if (text == notice->getString()) return;
    notice->setString(text);
    UITools::fitScrollingText(noticeView, notice);
}
