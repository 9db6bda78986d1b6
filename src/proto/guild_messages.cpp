#include "proto/guild_messages.h"

namespace qd {

std::vector<GuildTmp> readGuilds(In list) {
    std::vector<GuildTmp> guilds;
    for (const In in : list.items()) {
        GuildTmp& guild = guilds.emplace_back();
        in.idOrZero("gId", guild.guildId);
        in.required("badgeId", guild.badgeId);
        in.required("memberCount", guild.memberCount);
        in.required("level", guild.level);
        in.required("applyMinLevel", guild.applyMinLevel);
        in.required("applyType", guild.applyType);
        guild.name = in.at("name").text();
        guild.notice = in.at("notice").text();
    }
    return guilds;
}

GuildMember readApplicant(In in) {
    GuildMember member;
    in.idOrZero("accountId", member.accountId);
    member.name = in.at("name").text();
    in.required("level", member.level);
    in.required("iconId", member.iconId);
    return member;
}

GuildMember readGuildMember(In in) {
    GuildMember member = readApplicant(in);
    in.required("authority", member.authority);
    in.required("active", member.active);
    in.required("lastLoginTime", member.lastLoginTime);
    in.required("stageActive", member.stageActive);
    return member;
}

GuildLog readGuildLog(In in) {
    GuildLog line;
    in.idOrZero("guildId", line.guildId);
    in.idOrZero("accountId", line.accountId);
    in.optionalText("name", line.name);
    in.optional("authority", line.authority);
    in.idOrZero("targetId", line.targetId);
    in.optionalText("targetName", line.targetName);
    in.optional("type", line.type);
    in.optionalText("value", line.value);
    in.optional<int64_t>("updateTime", line.updateTime);
    return line;
}

void MessageGetMyInfoGuild::read(In in) {
    const In data = in.at("data");
    if (!data.at("gId").to(gId)) {
        for (const In guild : data.items("applyList")) applyList.push_back(guild.id());
        data.optional("freeTime", freeTime);
        return;
    }
    data.optional("level", level);
    data.optional("applyType", applyType);
    data.optional("sendMailCount", sendMailCount);
    data.optional("applyMinLevel", applyMinLevel);
    data.optional("exp", exp);
    data.optional<uint64_t>("active", active);
    data.optional("dismissTime", dismissTime);
    data.optional("dismissType", dismissType);
    data.optionalText("name", name);
    data.optionalText("notice", notice);
    data.optional("badgeId", badgeId);
    data.optional("worshipCount", worshipCount);
    data.optional("worshipRewardGold", worshipRewardGold);
    data.optional("applicantCount", applicantCount);
}

void MessageChangeInfoGuild::write(Body& body) const {
    body.obj("data", [&] {
        if (!name.empty()) body.put("name", name);
        body.put("notice", notice);
        if (badgeId > 0) body.put("badgeId", badgeId);
        if (applyType > 0) body.put("applyType", applyType);
        if (applyMinLevel > 0) body.put("applyMinLevel", applyMinLevel);
    });
}

}  // namespace qd
