#include "Classes/UI/MainScene/Guild/guild_widgets.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/Widget/AccountInfoUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "core/clock.h"

GuildTitle::GuildTitle(KLWidget* screen, Str label, Str shadow) : label(screen, label), shadow(screen, shadow) {
    screen->atBind([this] { setStandardLabelString(this->shadow, this->label, this->label->getString()); });
}

qd::AccountGuild& guildAffairs() { return account().guild(); }
qd::GameGuild* myGuild() { return guildAffairs().getGameGuild(); }

std::string roleName(uint8_t authority) {
    if (authority == qd::guildLeader) return getUIString("GUILD_AUTHORITY_TYPE_SPEAKER");
    if (authority == qd::guildOfficer) return getUIString("GUILD_AUTHORITY_TYPE_DIRECTOR");
    return "";
}

void showRole(Text* label, uint8_t authority) {
    label->setString(roleName(authority));
    label->setVisible(!label->getString().empty());
}

void showMember(AccountInfoUI& info, const qd::GuildMember& member) {
    info.refreashData(member.iconId, member.name, member.level);
}

void showBadge(ImageView* badge, uint32_t badgeId) {
    const auto* rules = qd::AccountGuild::getGuildTemplate();
    const auto known = rules ? rules->badgeList.find(badgeId) : decltype(rules->badgeList.end())();
    if (rules && known != rules->badgeList.end()) SpriteFactory::getInstance()->loadTexture(badge, known->second.icon);
}

std::string applyTypeName(int type) {
    constexpr const char* words[] = {"GUILD_APPLY_TYPE_ANYBODY", "GUILD_APPLY_TYPE_APPROVAL", "UI_GUILD_NOBODY"};
    return type >= 1 && type <= std::ssize(words) ? getUIString(words[type - 1]) : "";
}

std::string outOf(size_t count, int limit) { return std::to_string(count) + "/" + std::to_string(limit); }

std::string endOf(const qd::GameGuild& guild) {
    const auto end = int64_t(guild.dismissTime);
    return guild.dismissType != 0 && end > qd::serverSeconds() ? qd::getTimeString(end, "%m/%d %H:%M") : "";
}

void offerTo(uint64_t account) {
    if (guildAffairs().getWorshipCount() >= guildAffairs().getWorshipLimit()) return tellOfferingLimit();
    raise(MsgName::enterWorshipPanelUI, account);
}

void tellOfferingLimit() {
    tellUsedUp("STR_VIP_WORSHIP_COUNT_LIMIT", {std::to_string(guildAffairs().getWorshipCount())},
               [](const qd::VipTemplate& patron) { return int(patron.worshipCount); });
}
