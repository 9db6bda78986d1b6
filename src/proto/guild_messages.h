// Joining and running a guild. An authority is 1 for the leader, 2 for an officer, 3 for everybody else; an apply type
// is 1 for anybody, 2 when the guild decides, 3 for nobody.
#pragma once
#include "core/GameObject.h"
#include "proto/message.h"

namespace qd {

// A guild as others see it.
struct GuildTmp {
    Id guildId = 0;
    uint32_t badgeId = 0;
    uint32_t memberCount = 0;
    uint16_t level = 0;
    uint16_t applyMinLevel = 0;
    uint16_t applyType = 0;
    std::string name;
    std::string notice;
};

// A line of the guild's log. Its type says which of the other fields count.
struct GuildLog {
    uint8_t type = 0;
    uint8_t authority = 0;  // of the one who acts
    Id guildId = 0;
    Id accountId = 0;
    Id targetId = 0;
    std::string value;
    int64_t updateTime = 0;  // server seconds
    std::string name;
    std::string targetName;

    bool operator==(const GuildLog&) const = default;
};

// A member, or somebody who would like to be one: then only account, name, level and portrait are known.
struct GuildMember {
    uint8_t authority = 0;
    uint16_t level = 0;
    uint32_t iconId = 0;
    uint64_t active = 0;       // what the member has brought the guild
    uint32_t stageActive = 0;  // likewise, in raids
    Id accountId = 0;
    int64_t lastLoginTime = 0;  // server seconds
    std::string name;

    bool operator==(const GuildMember&) const = default;
};

std::vector<GuildTmp> readGuilds(In list);
GuildMember readApplicant(In member);
GuildMember readGuildMember(In member);
GuildLog readGuildLog(In line);

struct MessageRandomListGuild : Message<MessageRandomListGuild, 2004> {
    std::vector<GuildTmp> list;

    void read(In in) { list = readGuilds(in.at("list")); }
};

struct MessageGetInfoGuild : Message<MessageGetInfoGuild, 2005> {
    std::vector<GuildTmp> list;
    std::vector<std::string> guildList;  // what the player typed
    std::vector<std::string> guildIdList;

    void write(Body& body) const {
        body.list("guildList", guildList);
        body.list("guildIdList", guildIdList);
    }
    void read(In in) { list = readGuilds(in.at("list")); }
};

// The player's guild; or, for a player without one, where an application waits.
struct MessageGetMyInfoGuild : Message<MessageGetMyInfoGuild, 2007> {
    std::string gId;  // empty: in none
    uint8_t applyType = 0;
    uint16_t level = 0;
    uint16_t sendMailCount = 0;
    uint16_t applyMinLevel = 0;
    int32_t exp = 0;
    uint64_t active = 0;
    int64_t dismissTime = 0;  // server seconds
    uint8_t dismissType = 0;  // 1: it will end then
    uint32_t badgeId = 0;
    int32_t worshipCount = 0;  // offerings made today
    int32_t worshipRewardGold = 0;
    uint16_t applicantCount = 0;  // told to those who answer them
    std::string name;
    std::string notice;
    std::vector<Id> applyList;
    int64_t freeTime = 0;  // server seconds, from which whoever has left one may join another

    void read(In in);
};

struct MessageGetMemberGuild : Message<MessageGetMemberGuild, 2008> {
    std::vector<GuildMember> list;

    void read(In in) {
        for (const In member : in.items("list")) list.push_back(readGuildMember(member));
    }
};

struct MessageGetLogGuild : Message<MessageGetLogGuild, 2009> {
    std::vector<GuildLog> list;

    void read(In in) {
        for (const In line : in.items("list")) list.push_back(readGuildLog(line));
    }
};

struct MessageGetApplyMemberList : Message<MessageGetApplyMemberList, 2020> {
    std::vector<GuildMember> applyList;

    void read(In in) {
        for (const In applicant : in.items("applyList")) applyList.push_back(readApplicant(applicant));
    }
};

struct MessageCreateGuild : Message<MessageCreateGuild, 2003> {
    uint32_t badgeId = 0;
    std::string name;

    void write(Body& body) const { body.FIELDS(name, badgeId); }
};

// Says only what is to change; but the notice always goes along.
struct MessageChangeInfoGuild : Message<MessageChangeInfoGuild, 2006> {
    std::string name;
    std::string notice;
    int32_t badgeId = -1;
    int32_t applyType = -1;
    int32_t applyMinLevel = -1;

    void write(Body& body) const;
};

struct MessageApplyGuild : Message<MessageApplyGuild, 2010> {
    enum Outcome { joined = 1, waiting = 2 };
    int32_t type = 0;
    std::string guildId;

    void write(Body& body) const { body.FIELDS(guildId); }
    void read(In in) { in.REQUIRED(type); }
};

struct MessageCancelApplyGuild : Message<MessageCancelApplyGuild, 2011> {
    std::string guildId;

    void write(Body& body) const { body.FIELDS(guildId); }
};

struct MessageApprovalMember : Message<MessageApprovalMember, 2012> {
    bool agree = false;
    std::string accountId;

    void write(Body& body) const { body.FIELDS(accountId, agree); }
};

struct MessageChangeMemberAuthorityGuild : Message<MessageChangeMemberAuthorityGuild, 2013> {
    uint16_t authority = 0;
    std::string accountId;

    void write(Body& body) const {
        body.FIELDS(accountId);
        body.put("authority", uint32_t(authority));
    }
    void read(In in) {
        in.OPTIONAL(accountId);
        in.REQUIRED(authority);
    }
};

struct MessageKickMemberGuild : Message<MessageKickMemberGuild, 2014> {
    std::string accountId;

    void write(Body& body) const { body.FIELDS(accountId); }
};

struct MessageQuitGuild : Message<MessageQuitGuild, 2015> {};

struct MessageDismissGuild : Message<MessageDismissGuild, 2016> {};

struct MessageCancelDismissGuild : Message<MessageCancelDismissGuild, 2017> {};

// An offering that honours another member.
struct MessageWorship : Message<MessageWorship, 2018> {
    uint8_t type = 0;
    Id destId = 0;

    void write(Body& body) const {
        body.put("type", int32_t(type));
        body.id("destId", destId);
    }
    void read(In in) { in.REQUIRED(type); }
};

struct MessageGetWorshipRewards : Message<MessageGetWorshipRewards, 2019> {
    int32_t income = 0;

    void read(In in) { in.REQUIRED(income); }
};

struct MessageSendGuildMail : Message<MessageSendGuildMail, 2021> {
    uint32_t tplId = 0;
    std::string title;
    std::string content;

    void write(Body& body) const { body.FIELDS(tplId, title, content); }
};

}  // namespace qd
