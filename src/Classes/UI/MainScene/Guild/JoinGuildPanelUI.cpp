#include "Classes/UI/MainScene/Guild/JoinGuildPanelUI.h"

#include <algorithm>

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"
#include "base/names.h"
#include "net/send.h"

namespace {

// Whoever has just left a guild reads for how long.
bool mustWait() {
    const int64_t seconds = guildAffairs().getSecondsToWait();
    if (seconds > 0) SystemMessageUI::showText(format(getUIString("UI_GUILD_WAIT"), {remainingTime(seconds)}));
    return seconds > 0;
}

}  // namespace

// --- A guild ---

void GuildItemUI::initFields() {
    chosen->setVisible(false);
    joinButton->setVisible(false);
    cancelButton->setVisible(false);
    tap(joinButton, [this] {
        if (!mustWait()) net().applyGuild(guildId);
    });
    tap(cancelButton, [this] { net().cancelApplyGuild(guildId); });
}

void GuildItemUI::refreashData(const qd::GuildTmp& guild) {
    guildId = guild.guildId;
    name->setString(guild.name);
    level->setString(writtenLevel(guild.level));
    memberCount->setString(" (" + std::to_string(uint16_t(guild.memberCount)) + getUIString("STR_MAN") + ") ");
    neededLevel->setString(std::to_string(guild.applyMinLevel));
    notice->setString(guild.notice);
    layTextsInLine();
    showBadge(badge, guild.badgeId);
    const bool waits = guildAffairs().hasAppliedTo(guildId);
    joinButton->setVisible(!waits);
    joinButton->setTitleText(getUIString(guild.applyType == qd::guildDecides ? "UI_GUILD_APPLY" : "UI_GUILD_JOIN"));
    cancelButton->setVisible(waits);
}

void GuildItemUI::layTextsInLine() {
    constexpr float gap = 10;
    float x = name->getX() + name->getContentSize().width;
    const auto place = [&](Text* text, float gap) {
        text->setPosition(x + gap, name->getY());
        x = text->getX() + text->getContentSize().width;
    };
    place(level, gap);
    place(memberCount, gap);
    place(neededCaption, gap);
    place(neededLevel, 0);
}

// --- The screen ---

void JoinGuildPanelUI::initFields() {
    setResourcebarShowType(ResourcebarHidden);
    tabs.tapped = [this](int tab) {
        tab == joining ? switchJoinPanel() : tab == founding ? switchCreatePanel() : switchFindPanel();
    };
    nameField->setAlignment(Align::left, AlignV::centre);
    searchField->setAlignment(Align::left, AlignV::centre);
    foundRow->setVisible(false);

    guilds.before = up;
    guilds.after = down;
    guilds.rowPosition = {9, 0};
    guilds.fill = [](GuildItemUI& row, const qd::GuildTmp& guild) { row.refreashData(guild); };
    tap(badgeButton, [] { raise(ev::EnterChooseGuildBadgeIconPage); });
    tap(createButton, [this] { found(); });
    tap(findButton, [this] { search(); });

    on(ev::ChooseBadgeId, [this](uint32_t& id) { setBadgeId(id); });
    on(qd::ev::CreateGuildFinished, [] { raise(MsgName::enterGuildMainPanelUI); });
    on(qd::ev::GetMyGuildInfoFinished, [this] {  // the buttons follow the player's applications
        if (const qd::GameGuild* guild = myGuild()) {
            SystemMessageUI::showText(format(getUIString("UI_GUILD_ADMITTED"), {guild->name}));
            return endAtNextPress();
        }
        guilds.show(guilds.getItems());
        foundRow->refreashData(foundGuild);
    });
    on(qd::ev::ApplyGuildFinished, [](qd::MessageApplyGuild& reply) {
        if (reply.type == qd::MessageApplyGuild::joined) raise(MsgName::enterGuildMainPanelUI);
        if (reply.type == qd::MessageApplyGuild::waiting) net().getMyGuildInfo(true);
    });
    on(qd::ev::frequencyServerChatMsg, [this] {
        net().getMyGuildInfo(false);  // an application may have been answered
        if (joinPage->isVisible()) net().send<qd::MessageRandomListGuild>({.wait = false});
        if (findPage->isVisible() && foundRow->isVisible())
            net().send<qd::MessageGetInfoGuild>({.wait = false},
                                                [this](auto& request) { request.guildList = {foundGuild.name}; });
    });
    on(qd::ev::CancelApplyGuildFinished, [] { net().getMyGuildInfo(true); });
    on(qd::ev::GetRandomListGuildFinished, [this](qd::MessageRandomListGuild& reply) { showGuilds(reply); });
    on(qd::ev::GetInfoGuildFinished, [this](qd::MessageGetInfoGuild& reply) { showFound(reply); });
}

void JoinGuildPanelUI::onEnter() {
    KLWidget::onEnter();
    switchJoinPanel();
}

void JoinGuildPanelUI::openPage(Page open) {
    tabs.open(open);
    for (int number = 0; Node * page : std::initializer_list<Node*>{joinPage, createPage, findPage})
        page->setVisible(number++ == open);
}

void JoinGuildPanelUI::switchJoinPanel() {
    const bool asksForOthers = joinPage->isVisible();  // who only comes back finds each row in its place
    openPage(joining);
    if (!account().isOpenByFunctionName(qd::FunctionName::guild)) return;
    net().getMyGuildInfo(true);
    drawsAnew = asksForOthers;
    net().getGuildRandomList();
}

void JoinGuildPanelUI::switchCreatePanel() {
    openPage(founding);
    if (const auto* rules = qd::AccountGuild::getGuildTemplate()) price->setString(std::to_string(rules->goodsId));
    setBadgeId(badgeId);
}

void JoinGuildPanelUI::switchFindPanel() {
    openPage(finding);
    if (searchField->getString().empty()) foundRow->setVisible(false);
}

void JoinGuildPanelUI::setBadgeId(uint32_t id) {
    badgeId = id;
    showBadge(badge, id);
}

void JoinGuildPanelUI::found() {
    const auto* rules = qd::AccountGuild::getGuildTemplate();
    if (rules && account().getSuperMoney() < uint64_t(rules->goodsId))
        return SystemMessageUI::showText(getErrorString(ErrorRow::gemsForGuild));
    if (foldName(nameField->getString()).empty()) return SystemMessageUI::showText(getErrorString(ErrorRow::noName));
    if (!mustWait()) net().createGuild(nameField->getString(), badgeId);
}

void JoinGuildPanelUI::search() {
    if (searchField->getString().empty()) return foundRow->setVisible(false);
    const std::vector<std::string> typed{searchField->getString()};
    net().getGuildInfo(&typed, nullptr);
}

// The server draws them by chance. A list that is being read keeps its order: those known tell their news, new ones
// follow, and one that the server has had room for but didn't name takes nobody any more.
void JoinGuildPanelUI::showGuilds(const qd::MessageRandomListGuild& reply) {
    if (std::exchange(drawsAnew, false)) guilds.show({});
    const auto* rules = qd::AccountGuild::getGuildTemplate();
    const size_t most = rules ? size_t(rules->randomListLength) : reply.list.size();
    std::vector<qd::GuildTmp> fresh = reply.list, list;
    for (const qd::GuildTmp& known : guilds.getItems()) {
        const auto news = std::ranges::find(fresh, known.guildId, &qd::GuildTmp::guildId);
        if (news != fresh.end()) {
            list.push_back(*news);
            fresh.erase(news);
        } else if (reply.list.size() >= most) {
            list.push_back(known);
        }
    }
    std::ranges::copy(fresh, std::back_inserter(list));
    list.resize(std::min(list.size(), most));
    guilds.show(std::move(list));
}

void JoinGuildPanelUI::showFound(const qd::MessageGetInfoGuild& reply) {
    foundRow->setVisible(!reply.list.empty());
    if (reply.list.empty()) return SystemMessageUI::showText(getErrorString(ErrorRow::noSuchGuild));
    foundGuild = reply.list.front();
    foundRow->refreashData(foundGuild);
}
