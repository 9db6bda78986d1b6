/*
 * Holds one guild in memory and answers lookups, rankings and limits from it. Members, log lines
 * and raid booty are stored as they are handed in, while badges, offerings and level limits are
 * looked up in the template, which create() insists on, so the other methods use it unchecked.
 * Sorting and adding work on the stored members themselves, so a pointer from getGuildMember() may
 * show another member, or none, after either.
 */
#include "account/guild/GameGuild.h"

#include <algorithm>

#include "base/seek.h"
#include "core/Platform.h"
#include "core/clock.h"

namespace qd {
namespace {

// Swapping a and b inside a tuple turns that key to descending: authority 1 comes before 3, but
// level 40 before level 20. An unknown sort type makes no member come before another, so the
// stable sort keeps the present order.
bool isBefore(const GuildMember& a, const GuildMember& b, int sortType) {
    const auto last = [](const GuildMember& member) { return uint64_t(member.lastLoginTime); };
    switch (sortType) {
        case GameGuild::byAuthority:
            return std::tuple(a.authority, b.level, last(b)) < std::tuple(b.authority, a.level, last(a));
        case GameGuild::byActivity:
            return std::tuple(b.active, last(b)) < std::tuple(a.active, last(a));
        case GameGuild::byLastLogin:
            return last(b) < last(a);
        case GameGuild::byRaids:
            return std::tuple(b.stageActive, last(b)) < std::tuple(a.stageActive, last(a));
    }
    return false;
}

std::string calendarDay(int64_t seconds) { return getTimeString(seconds, "%Y-%m-%d"); }

}  // namespace

Ref<GameGuild> GameGuild::create(Id id, uint32_t tmplId) {
    const auto* tmpl = qd::getTemplate<GuildTemplate>(tmplId);
    if (!tmpl) return nullptr;
    auto guild = Ref<GameGuild>::adopt(new GameGuild(id, tmpl));
    guild->setEventContainer(Platform::getInstance()->createEventContainer());
    return guild;
}

void GameGuild::setBadgeIcon(uint32_t badgeId) {
    // An id that the template lacks leaves the former badge in place.
    if (tmpl->badgeList.contains(badgeId)) this->badgeId = badgeId;
}

std::string GameGuild::getBadgeIcon(uint32_t badgeId) const {
    const GuildBadge* badge = base::seek(tmpl->badgeList, badgeId);
    return badge ? badge->icon : "";
}

std::vector<GuildMember> GameGuild::getGuildMembers(int sortType) {
    std::ranges::stable_sort(members, [&](const auto& a, const auto& b) { return isBefore(a, b, sortType); });
    return members;
}

const GuildMember* GameGuild::getGuildMember(Id account) const {
    const auto member = std::ranges::find(members, account, &GuildMember::accountId);
    return member == members.end() ? nullptr : &*member;
}

size_t GameGuild::getManagerCount() const { return std::ranges::count(members, guildOfficer, &GuildMember::authority); }

void GameGuild::addGuildMembers(const GuildMember& member) {
    const auto known = std::ranges::find(members, member.accountId, &GuildMember::accountId);
    if (known != members.end())
        *known = member;
    else
        members.push_back(member);
}

void GameGuild::changeMemberAuthority(Id account, uint8_t authority) {
    for (GuildMember& member : members)
        if (member.accountId == account) member.authority = authority;
}

void GameGuild::setGuildLogs(std::vector<GuildLog> lines) {
    logs.clear();
    const auto time = [](const GuildLog& line) { return uint64_t(line.updateTime); };
    std::ranges::stable_sort(lines, std::greater(), time);
    // As the lines are already sorted, the first one of a day is its newest, and try_emplace keeps
    // that time for the rest. Lines at 18:00 and 10:00 of one day both land under the key of
    // 18:00.
    std::map<std::string, uint64_t> days;  // each with the time of its newest line
    for (const GuildLog& line : lines)
        logs[days.try_emplace(calendarDay(line.updateTime), time(line)).first->second].push_back(line);
}

const GuildRewardItem* GameGuild::getRewardItem(uint32_t itemId) const { return base::seek(rewardItems, itemId); }

const GuildRewardItem* GameGuild::getAppliedItem(Id account) {
    for (auto& [itemId, item] : rewardItems) {
        const auto place = std::ranges::find(item.applicants, account);
        if (place == item.applicants.end()) continue;
        // The place counts from 0 and is worked out anew on each call, which is why this lookup
        // cannot be const.
        item.position = int16_t(place - item.applicants.begin());
        return &item;
    }
    return nullptr;
}

const GuildWorship* GameGuild::getGuildWorship(uint8_t type) const { return base::seek(tmpl->worshipList, type); }

const GuildLevel& GameGuild::levelRow() const {
    // Stands in for a level without a record, so the getters for limits need no null check.
    static const GuildLevel none;
    const GuildLevel* row = base::seek(tmpl->levelList, level);
    return row ? *row : none;
}

}  // namespace qd
