// What the made-up people do in guilds. Nobody watches them: it is worked out when somebody asks.
#include <algorithm>

#include "frame/dice.h"
#include "guild/guild.h"

namespace server {

using namespace qd;

namespace {

constexpr int64_t activityADay = 20;
constexpr int64_t secondsBetweenCallers = 300;
constexpr int offeringsADay = 3;

// One of those who could ask this guild; null when nobody is left.
Player* nextCaller(Turn& turn, const Guild& guild) {
    std::vector<Player*> free;
    for (const std::string& id : turn.townsfolk()) {
        Player& person = turn.player(id);
        if (person.account.level >= guild.applyMinLevel && person.state<Membership>().guild.empty() &&
            !std::ranges::count(guild.applicants, id))
            free.push_back(&person);
    }
    return free.empty() ? nullptr : free[randomBetween(0, int(free.size()) - 1)];
}

void receiveCallers(Turn& turn, Guild& guild) {
    if (turn.player(leaderOf(guild)).account.isTownsfolk) return;             // these have all they want
    if (guild.callTime == 0) guild.callTime = now() - secondsBetweenCallers;  // the first comes at once
    int64_t callers = (now() - guild.callTime) / secondsBetweenCallers;
    guild.callTime += callers * secondsBetweenCallers;
    for (; callers > 0 && guild.applyType != nobodyMayJoin && !isFull(guild); --callers) {
        Player* caller = nextCaller(turn, guild);
        if (!caller) return;
        apply(*caller, guild);
    }
}

}  // namespace

std::vector<std::string> folkIn(Turn& turn, const Guild& guild) {
    std::vector<std::string> folk;
    for (const std::string& id : turn.townsfolk())
        if (guild.members.contains(id)) folk.push_back(id);
    return folk;
}

void playTownsfolk(Turn& turn, Guild& guild) {
    if (std::exchange(guild.settledDay, today()) != today())
        for (const std::string& id : folkIn(turn, guild)) bringActivity(turn, guild, id, activityADay);
    receiveCallers(turn, guild);
}

void receiveOfferings(Player& player, Guild& guild) {
    Membership& membership = player.state<Membership>();
    if (!isPast(membership.honouredDay)) return;
    membership.honouredDay = today();
    const GuildWorship& offering = guildRules().worshipList.begin()->second;
    int left = offeringsADay;
    for (const std::string& id : folkIn(player.turn, guild)) {
        if (player.turn.player(id).account.level >= player.account.level) continue;
        if (left-- == 0) return;
        membership.offeredGold += offering.gold;
        record(player.turn, guild, GuildNews::offering, {.value = offering.name, .who = id});
    }
}

int64_t lastSeen(const Player& player) {
    if (!player.account.isTownsfolk) return player.account.loginTime;
    constexpr int64_t daytime = 16 * secondsAnHour;
    const int64_t time = startOfDay(today()) + int64_t(std::hash<std::string>()(player.id) % daytime);
    return std::max(player.account.loginTime, time <= now() ? time : time - secondsADay);
}

// Their notices stand in a file that a newer game may have changed.
void postNotices(Turn& turn) {
    for (const Json& entry : readServerFile("guilds.json")) {
        Guild* guild = turn.find<Guild>(turn.store.ownerOfName(Guild::kind, entry.at("name")));
        if (guild && turn.player(leaderOf(*guild)).account.isTownsfolk) guild->notice = entry.at("notice");
    }
}

// Every fifth of the sixty stays free, for guilds of players.
void foundTownGuilds(Turn& turn) {
    const Json written = readServerFile("guilds.json");
    const int count = int(written.size());
    for (int place = 0; place < count; ++place) {
        const Json& entry = written[place];
        Guild& guild = makeGuild(turn, entry.at("name"), entry.at("badge"));
        guild.notice = entry.at("notice");
        guild.level = entry.at("level");
        guild.exp = entry.at("exp");
        guild.active = entry.at("active");
        guild.applyType = anybodyMayJoin;
        guild.applyMinLevel = entry.value("applyMinLevel", 1);
        const auto& people = turn.townsfolk();
        for (int number = int(people.size()) - 1 - place; number >= 0; number -= count + 1) {
            const size_t seniority = guild.members.size();
            join(turn.player(people[number]), guild,
                 seniority == 0   ? Role::leader
                 : seniority <= 2 ? Role::officer
                                  : Role::member);
            guild.members.at(people[number]).active = 30 * turn.player(people[number]).account.level;
        }
        turn.store.eraseLines(guild.gId);  // nobody remembers how it began
    }
}

}  // namespace server
