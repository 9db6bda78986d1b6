#include "proto/guild_messages.h"

namespace qd {

std::vector<GuildTmp> readGuilds(In list) {
    std::vector<GuildTmp> guilds;
    for (const In in : list.items()) {
        GuildTmp& guild = guilds.emplace_back();
        in.idOrZero("gId", guild.guildId);
        in.REQUIRED(guild.badgeId, guild.memberCount, guild.level, guild.applyMinLevel, guild.applyType);
        guild.name = in.at("name").text();
        guild.notice = in.at("notice").text();
    }
    return guilds;
}

GuildMember readApplicant(In in) {
    GuildMember member;
    in.idOrZero("accountId", member.accountId);
    member.name = in.at("name").text();
    in.REQUIRED(member.level, member.iconId);
    return member;
}

GuildMember readGuildMember(In in) {
    GuildMember member = readApplicant(in);
    in.REQUIRED(member.authority, member.active, member.lastLoginTime, member.stageActive);
    return member;
}

GuildLog readGuildLog(In in) {
    GuildLog line;
    in.idOrZero("guildId", line.guildId);
    in.idOrZero("accountId", line.accountId);
    in.OPTIONAL(line.name, line.authority);
    in.idOrZero("targetId", line.targetId);
    in.OPTIONAL(line.targetName, line.type, line.value);
    in.optional<int64_t>("updateTime", line.updateTime);
    return line;
}

void MessageGetMyInfoGuild::read(In in) {
    const In data = in.at("data");
    if (!data.at("gId").to(gId)) {
        for (const In guild : data.items("applyList")) applyList.push_back(guild.id());
        data.OPTIONAL(freeTime);
        return;
    }
    data.OPTIONAL(level, applyType, sendMailCount, applyMinLevel, exp);
    data.optional<uint64_t>("active", active);
    data.OPTIONAL(dismissTime, dismissType, name, notice, badgeId, worshipCount, worshipRewardGold, applicantCount);
}

void MessageChangeInfoGuild::write(Body& body) const {
    body.obj("data", [&] {
        if (!name.empty()) body.put("name", name);
        body.FIELDS(notice);
        if (badgeId > 0) body.put("badgeId", badgeId);
        if (applyType > 0) body.put("applyType", applyType);
        if (applyMinLevel > 0) body.put("applyMinLevel", applyMinLevel);
    });
}

}  // namespace qd
