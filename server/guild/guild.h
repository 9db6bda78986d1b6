// The town's guilds. Whatever builds on them begins with the asker's own:
//
//     Guild& guild = myGuild(turn, Role::officer);  // refused unless the asker is one, or the leader
//     guild.spend(chapter.openConsume);             // refused unless it has that much activity
//     record(turn, guild, GuildNews::raidOpened, {.value = chapter.name});
//
// Members are accounts: turn.player(id), online or not, made-up people too. What else a feature keeps for a guild is a
// document of its own under the guild's id, and goes in endGuild().
#pragma once

#include "Classes/Template/GuildTemplate.h"
#include "frame/Turn.h"
#include "mail/mail.h"

namespace server {

enum class Role { leader = 1, officer = 2, member = 3 };
enum ApplyType { anybodyMayJoin = 1, officersDecide = 2, nobodyMayJoin = 3 };

struct Guild {
    static constexpr const char* kind = "guild";

    struct Member {
        Role role = Role::member;
        int64_t active = 0;       // the activity that this one has brought
        int64_t stageActive = 0;  // battles in raids
        STORED(Member, role, active, stageActive)
    };

    std::string gId;
    std::string name;
    std::string notice;
    unsigned badgeId = 1;
    int level = 1;
    int64_t exp = 0;
    int64_t active = 0;  // what raids are opened with
    int applyType = officersDecide;
    int applyMinLevel = 1;
    int64_t dismissTime = 0;                // when it ends; 0: it doesn't
    std::map<std::string, Member> members;  // by account
    std::vector<std::string> applicants;    // the longest waiting first
    DailyCount earned;                      // activity
    DailyCount mails;
    int64_t settledDay = 0;  // the last on which its made-up members did their share
    int64_t callTime = 0;    // until then the made-up people have asked to join
    STORED(Guild, gId, name, notice, badgeId, level, exp, active, applyType, applyMinLevel, dismissTime, members,
           applicants, earned, mails, settledDay, callTime)

    void spend(int64_t activity);
};

// What one player has to do with guilds.
struct Membership {
    static constexpr const char* kind = "membership";
    std::string guild;                      // empty: in none
    std::vector<std::string> applications;  // to these guilds
    int64_t leftTime = 0;                   // by the player's own wish
    DailyCount offerings;                   // made
    int64_t offeredGold = 0;                // by others, and not yet collected
    int64_t honouredDay = 0;                // when made-up mates last made one
    STORED(Membership, guild, applications, leftTime, offerings, offeredGold, honouredDay)
};

Guild* guildOf(Player& player);                                 // null in none, or in one that is over
Guild& myGuild(Turn& turn, Role least = Role::member);          // refused unless the asker is that much in it
Role roleIn(const Guild& guild, const std::string& accountId);  // of a member
std::string leaderOf(const Guild& guild);
int officersIn(const Guild& guild);  // without the leader
const qd::GuildTemplate& guildRules();
const qd::GuildLevel& limitsOf(const Guild& guild);  // by its level
inline bool isOver(const Guild& guild) { return guild.dismissTime != 0 && now() >= guild.dismissTime; }
inline bool isFull(const Guild& guild) { return int(guild.members.size()) >= limitsOf(guild).memberCount; }

// Activity, which is the guild's experience too. A day's and the store's limits follow from the guild's level.
void bringActivity(Turn& turn, Guild& guild, const std::string& accountId, int64_t activity);

// Lines of the guild's log; the number is that of tpl_guild.json's "eventList".
enum class GuildNews {
    joined = 1,
    left = 2,
    expelled = 3,
    demoted = 4,
    newNotice = 5,
    newBadge = 6,
    newName = 7,
    newApplyType = 8,
    newApplyLevel = 9,
    newLevel = 10,
    offering = 11,
    raidOpened = 12,
    prizeGiven = 13,
    newLeader = 14,
    newOfficer = 15,
};
struct NewsDetails {
    std::string target;  // the account that it happened to
    std::string value;
    std::string who;  // did it; else the asker
};
void record(Turn& turn, const Guild& guild, GuildNews news, const NewsDetails& details = {});

// Membership. Whoever joins is no applicant any more, anywhere.
bool apply(Player& player, Guild& guild);  // true when the player has joined at once, false when the officers decide
void join(Player& player, Guild& guild, Role role = Role::member);  // refused when it is full
void leave(Player& player, Guild& guild);
void endGuild(Turn& turn, Guild& guild);
void endIfOver(Turn& turn, const std::string& guildId);  // when its time has come; all its members read of it
void writeToMembers(Turn& turn, const Guild& guild, const Letter& letter);
void withdraw(Player& player, Guild& guild);  // the application

Guild& makeGuild(Turn& turn, const std::string& name, unsigned badgeId);  // without members; refused if it is taken

// The made-up people's part: they found four guilds, ask to join others, and bring activity and offerings.
void foundTownGuilds(Turn& turn);
void postNotices(Turn& turn);                                     // of these
std::vector<std::string> folkIn(Turn& turn, const Guild& guild);  // its made-up members
void playTownsfolk(Turn& turn, Guild& guild);                     // what they have done since this was last asked
void receiveOfferings(Player& player, Guild& guild);              // of today, from mates
int64_t lastSeen(const Player& player);                           // when the player was last here, or would have been

}  // namespace server
