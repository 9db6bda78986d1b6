#include "guild/guild.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "chat/chat.h"
#include "guild/raids.h"
#include "mail/mail.h"
#include "player/townsfolk.h"

namespace server {

using namespace qd;

namespace {

constexpr int mostNews = 200;
constexpr size_t mostApplicants = 50;

}  // namespace

const GuildTemplate& guildRules() { return existing(getTemplate<GuildTemplate>(1)); }

const GuildLevel& limitsOf(const Guild& guild) { return existing(seek(guildRules().levelList, guild.level)); }

std::string leaderOf(const Guild& guild) {
    for (const auto& [accountId, member] : guild.members)
        if (member.role == Role::leader) return accountId;
    throw Refused{Refused::noSuchGuild};
}

int officersIn(const Guild& guild) {
    return int(
        std::ranges::count_if(guild.members, [](const auto& entry) { return entry.second.role == Role::officer; }));
}

void Guild::spend(int64_t activity) {
    require(activity >= 0 && active >= activity, Refused::noActivityLeft);
    active -= activity;
}

// One that doesn't count her among its members, as after damage to the store, isn't hers.
Guild* guildOf(Player& player) {
    Guild* guild = player.turn.find<Guild>(player.state<Membership>().guild);
    return guild && guild->members.contains(player.id) && !isOver(*guild) ? guild : nullptr;
}

void endIfOver(Turn& turn, const std::string& guildId) {
    Guild* guild = turn.find<Guild>(guildId);
    if (!guild || !isOver(*guild)) return;
    writeToMembers(turn, *guild,
                   {.from = guild->name,
                    .title = getUIString("UI_GUILD_ENDED"),
                    .text = getUIString("UI_GUILD_ENDED_TEXT"),
                    .type = Letter::guild});
    endGuild(turn, *guild);
}

void writeToMembers(Turn& turn, const Guild& guild, const Letter& letter) {
    for (const auto& [id, member] : guild.members) sendMail(turn.player(id), letter);
}

Role roleIn(const Guild& guild, const std::string& accountId) { return existing(seek(guild.members, accountId)).role; }

Guild& myGuild(Turn& turn, Role least) {
    Guild* guild = guildOf(turn.me);
    require(guild, Refused::inNoGuild);
    const int error = least == Role::leader ? Refused::onlyForLeader : Refused::notForMembers;
    require(roleIn(*guild, turn.me.id) <= least, error);
    return *guild;
}

void bringActivity(Turn& turn, Guild& guild, const std::string& accountId, int64_t activity) {
    const GuildLevel& limits = limitsOf(guild);
    activity = std::min(activity, std::max<int64_t>(0, limits.activeLimit - guild.earned.get()));
    if (activity <= 0) return;
    guild.earned.add(activity);
    guild.members.at(accountId).active += activity;
    guild.active = std::max(guild.active, std::min(guild.active + activity, limits.activeMax));
    guild.exp += int64_t(double(activity) * guildRules().expRatio);
    while (guild.exp >= limitsOf(guild).exp && seek(guildRules().levelList, guild.level + 1)) {
        ++guild.level;
        record(turn, guild, GuildNews::newLevel, {.value = std::to_string(guild.level)});
    }
}

void record(Turn& turn, const Guild& guild, GuildNews news, const NewsDetails& details) {
    Player& who = details.who.empty() ? turn.me : turn.player(details.who);
    noteDoing(who);
    const Guild::Member* member = news == GuildNews::newLevel ? nullptr : seek(guild.members, who.id);  // all did it
    Json line = {{"type", int(news)},
                 {"guildId", guild.gId},
                 {"accountId", who.id},
                 {"name", who.account.name},
                 {"authority", member ? int(member->role) : 0},
                 {"value", details.value}};
    if (!details.target.empty()) {
        line["targetId"] = details.target;
        line["targetName"] = turn.player(details.target).account.name;
    }
    turn.store.addLine(guild.gId, line, mostNews);
}

bool apply(Player& player, Guild& guild) {
    require(guild.applyType != nobodyMayJoin, Refused::takesNobody);
    require(player.account.level >= guild.applyMinLevel, Refused::levelTooLow);
    require(!isFull(guild), Refused::guildIsFull);
    if (guild.applyType == anybodyMayJoin) {
        join(player, guild);
        return true;
    }
    withdraw(player, guild);
    require(guild.applicants.size() < mostApplicants, Refused::takesNobody);
    guild.applicants.push_back(player.id);
    player.state<Membership>().applications.push_back(guild.gId);
    return false;
}

void withdraw(Player& player, Guild& guild) {
    std::erase(player.state<Membership>().applications, guild.gId);
    std::erase(guild.applicants, player.id);
}

void join(Player& player, Guild& guild, Role role) {
    Membership& membership = player.state<Membership>();
    endIfOver(player.turn, membership.guild);
    require(!guildOf(player), Refused::inGuildAlready);
    require(!isFull(guild), Refused::guildIsFull);
    for (const std::string& id : std::vector(membership.applications))
        if (Guild* other = player.turn.find<Guild>(id)) withdraw(player, *other);
    membership.applications.clear();
    membership.guild = guild.gId;
    guild.members[player.id] = {.role = role};
    record(player.turn, guild, GuildNews::joined, {.who = player.id});
    welcomeToTalk(player, guild);
}

void leave(Player& player, Guild& guild) {
    player.state<Membership>().guild.clear();
    guild.members.erase(player.id);
}

void endGuild(Turn& turn, Guild& guild) {
    for (const auto& [accountId, member] : guild.members) turn.player(accountId).state<Membership>().guild.clear();
    for (const std::string& accountId : guild.applicants)
        std::erase(turn.player(accountId).state<Membership>().applications, guild.gId);
    turn.store.freeName(Guild::kind, guild.gId);
    turn.store.eraseLines(guild.gId);
    endTalk(turn, guild);
    endRaids(turn, guild);
    turn.erase<Guild>(std::string(guild.gId));
}

Guild& makeGuild(Turn& turn, const std::string& name, unsigned badgeId) {
    const std::string id = turn.newId("GameGuild");
    endIfOver(turn, turn.store.ownerOfName(Guild::kind, name));
    require(turn.store.takeName(Guild::kind, name, id), Refused::nameTaken);
    Guild& guild = turn.doc<Guild>(id);
    guild.gId = id;
    guild.name = name;
    guild.badgeId = badgeId;
    guild.settledDay = today();
    return guild;
}

}  // namespace server
