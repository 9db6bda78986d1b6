#pragma once

#include <map>

#include "Classes/Template/GuildTemplate.h"
#include "account/raids/GameGuildChapter.h"
#include "core/GameObject.h"
#include "proto/guild_messages.h"

namespace qd {

enum GuildAuthority : uint8_t { guildLeader = 1, guildOfficer = 2, guildMember = 3 };
enum GuildApplyType : uint8_t { anybodyMayJoin = 1, guildDecides = 2, nobodyMayJoin = 3 };

// The player's guild, as the server last told of it: AccountGuild::getGameGuild() gives it, or null. Each reply
// replaces what it tells of, members included. So keep a member's account id, never a pointer, and look it up on use.
class GameGuild : public GameObject, public GameGuildChapterManager {
 public:
    static Ref<GameGuild> create(Id id, uint32_t tmplId);  // null without its rules
    const char* getObjectTypeString() const override { return "GameGuild"; }

    const GuildTemplate& getTemplate() const { return *tmpl; }

    std::string displayId;  // the number that players tell each other
    uint16_t level = 1;
    uint32_t exp = 0;
    std::string name;
    uint64_t active = 0;  // what raids are opened with
    std::string notice;
    uint16_t applyMinLevel = 1;
    uint8_t applyType = anybodyMayJoin;
    uint8_t dismissType = 0;   // 1: it ends
    uint64_t dismissTime = 0;  // then, in server seconds

    uint32_t getBadgeId() const { return badgeId; }
    void setBadgeIcon(uint32_t badgeId);  // nothing for one that there isn't
    std::string getBadgeIcon(uint32_t badgeId) const;

    // The members.
    enum GuildMembersSortType { byAuthority = 1, byActivity = 2, byLastLogin = 3, byRaids = 4 };
    std::vector<GuildMember> getGuildMembers(int sortType);  // copies, in that order
    const GuildMember* getGuildMember(Id account) const;     // null for a stranger
    size_t getMemberCount() const { return members.size(); }
    size_t getManagerCount() const;  // officers, without the leader
    void clearGuildMembers() { members.clear(); }
    void addGuildMembers(const GuildMember& member);  // one who is here already takes the record's values
    void changeMemberAuthority(Id account, uint8_t authority);

    std::vector<GuildMember> applicants;
    size_t applicantCount = 0;  // known without them

    // The log: the lines of each calendar day, the newest first, by the time of the day's newest.
    using LogsByDay = std::map<uint64_t, std::vector<GuildLog>>;
    const LogsByDay& getGuildLogs() const { return logs; }
    void setGuildLogs(std::vector<GuildLog> lines);

    // The booty of the raids, by item.
    void setRewardItems(const GuildRewardItems& items) { rewardItems = items; }
    const GuildRewardItems& getRewardItems() const { return rewardItems; }
    const GuildRewardItem* getRewardItem(uint32_t itemId) const;
    const GuildRewardItem* getAppliedItem(Id account);  // the one that the account waits for, or null

    const GuildWorship* getGuildWorship(uint8_t type) const;  // null for an offering that there isn't

    // What the guild's level gives; 0 for a level without a record.
    int getMemberLimitCount() const { return levelRow().memberCount; }
    int getManagerLimitCount() const { return levelRow().managerCount; }
    int getUpgradeExp() const { return levelRow().exp; }
    int64_t getActiveDailyLimit() const { return levelRow().activeLimit; }

    // --- Kept for other callers ---
    uint32_t getGuildTemplateId() const { return tmpl->tmplId; }
    int64_t getActiveMax() const { return levelRow().activeMax; }

 private:
    GameGuild(Id id, const GuildTemplate* tmpl) : GameObject(id), tmpl(tmpl) {}
    const GuildLevel& levelRow() const;

    const GuildTemplate* tmpl;
    uint32_t badgeId = 0;
    std::vector<GuildMember> members;
    LogsByDay logs;
    GuildRewardItems rewardItems;
};

}  // namespace qd
