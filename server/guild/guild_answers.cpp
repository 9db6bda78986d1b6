// What members, and those who would like to be, ask of a guild.
#include <algorithm>
#include <ranges>

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/names.h"
#include "base/names.h"
#include "base/text.h"
#include "frame/Feature.h"
#include "frame/dice.h"
#include "guild/guild.h"
#include "mail/mail.h"
#include "proto/guild_messages.h"
#include "shops/shops.h"

namespace server {

using namespace qd;

namespace {

constexpr size_t longestTyping = 200, longestTitle = 24, longestLetter = 200;

// --- Looking around ---

Json describeGuild(const Guild& guild) {
    return {{"gId", guild.gId},
            {"badgeId", guild.badgeId},
            {"memberCount", guild.members.size()},
            {"level", guild.level},
            {"applyMinLevel", guild.applyMinLevel},
            {"applyType", guild.applyType},
            {"name", guild.name},
            {"notice", guild.notice}};
}

Guild& askedGuild(Turn& turn, const std::string& gId) {
    Guild* guild = turn.find<Guild>(gId);
    require(guild && !isOver(*guild), Refused::noSuchGuild);
    return *guild;
}

// Those where an application waits come first, so that it can be withdrawn.
Json suggestGuilds(Turn& turn, Ask) {
    postNotices(turn);
    std::vector<std::string> ids = turn.me.state<Membership>().applications;
    std::vector<std::string> others = turn.idsOf<Guild>();
    std::erase_if(others, [&](const std::string& id) { return std::ranges::count(ids, id); });
    while (!others.empty()) {
        std::swap(others[randomBetween(0, int(others.size()) - 1)], others.back());
        ids.push_back(others.back());
        others.pop_back();
    }
    Json list = Json::array();
    for (const std::string& id : ids) {
        const Guild& guild = turn.doc<Guild>(id);
        const bool isWaiting = std::ranges::count(guild.applicants, turn.me.id);
        if (isWaiting || (!isOver(guild) && !isFull(guild) && guild.applyType != nobodyMayJoin))
            list.push_back(describeGuild(guild));
        if (std::ssize(list) == guildRules().randomListLength) break;
    }
    return {{"list", list}};
}

// A part of the name will do when no guild has just that one.
std::string guildNamed(Turn& turn, const std::string& typed) {
    constexpr size_t leastLetters = 3;
    const std::string exact = turn.store.ownerOfName(Guild::kind, typed), part = base::foldName(typed);
    if (!exact.empty() || part.size() < leastLetters) return exact;
    for (const std::string& id : turn.idsOf<Guild>()) {
        const Guild& guild = turn.doc<Guild>(id);
        if (!isOver(guild) && base::foldName(guild.name).find(part) != std::string::npos) return id;
    }
    return "";
}

// By name or number; the player's typing comes under one key or the other.
Json searchGuilds(Turn& turn, Ask ask) {
    constexpr size_t mostWords = 10;
    Json list = Json::array();
    for (const char* key : {"guildList", "guildIdList"}) {
        if (!ask.has(key)) continue;
        for (const std::string& typed : ask.ids(key, mostWords)) {
            const std::string owner = guildNamed(turn, typed);
            const Guild* guild = turn.find<Guild>(owner.empty() ? "GameGuild-1-" + typed : owner);
            if (guild && !isOver(*guild)) list.push_back(describeGuild(*guild));
        }
    }
    return {{"list", list}};
}

// --- Joining ---

// Whoever has left one by their own wish waits a while before the next.
int64_t freeTimeOf(Player& player) {
    return pastMoment(player.state<Membership>().leftTime) + guildRules().exitPunish * secondsAnHour;
}

void requireFreeToJoin(Turn& turn) {
    turn.me.requireOpen(FunctionName::guild);
    require(!guildOf(turn.me), Refused::inGuildAlready);
    require(now() >= freeTimeOf(turn.me), Refused::leftLately);
}

unsigned askedBadge(Ask ask) {
    const int badgeId = ask.number("badgeId", 1, INT32_MAX);
    return existing(seek(guildRules().badgeList, unsigned(badgeId))).badgeId;
}

// It begins with the funds to open the first raid.
Json foundGuild(Turn& turn, Ask ask) {
    requireFreeToJoin(turn);
    Guild& guild =
        makeGuild(turn, checkedName(ask.text("name", longestTyping), guildRules().nameLength), askedBadge(ask));
    turn.me.pay(FinanceName::superMoney, guildRules().goodsId);
    if (const auto* raids = getTemplate<GuildChapterTemplate>(1)) guild.active = raids->openConsume;
    join(turn.me, guild, Role::leader);
    return {};
}

Json applyToGuild(Turn& turn, Ask ask) {
    Guild& guild = askedGuild(turn, ask.id("guildId"));
    requireFreeToJoin(turn);
    const bool hasJoined = apply(turn.me, guild);
    const auto& waiting = turn.me.state<Membership>().applications;
    require(std::ssize(waiting) <= guildRules().applyCount, Refused::tooManyApplications);
    return {{"type", int(hasJoined ? MessageApplyGuild::joined : MessageApplyGuild::waiting)}};
}

Json withdrawApplication(Turn& turn, Ask ask) {
    Guild& guild = askedGuild(turn, ask.id("guildId"));
    require(std::ranges::count(guild.applicants, turn.me.id), Refused::answeredAlready);
    withdraw(turn.me, guild);
    return {};
}

Json tellApplicants(Turn& turn, Ask) {
    Guild& guild = myGuild(turn, Role::officer);
    playTownsfolk(turn, guild);
    Json list = Json::array();
    for (const std::string& id : guild.applicants) {
        const Account& account = turn.player(id).account;
        list.push_back(
            {{"accountId", id}, {"name", account.name}, {"level", account.level}, {"iconId", account.faceNow}});
    }
    return {{"applyList", list}};
}

Json answerApplicant(Turn& turn, Ask ask) {
    Guild& guild = myGuild(turn, Role::officer);
    const std::string accountId = ask.id("accountId");
    require(std::ranges::count(guild.applicants, accountId), Refused::answeredAlready);
    Player& applicant = turn.player(accountId);
    if (!ask.flag("agree")) {
        withdraw(applicant, guild);
        return {};
    }
    join(applicant, guild);
    const std::string news = base::format(getUIString("UI_GUILD_ADMITTED"), {guild.name});
    sendMail(applicant, {.from = guild.name, .title = news, .text = news, .type = Letter::guild});
    return {};
}

// --- Being in one ---

Json tellMyGuild(Turn& turn, Ask) {
    const Membership& membership = turn.me.state<Membership>();
    Guild* guild = guildOf(turn.me);
    if (!guild) return {{"data", {{"applyList", membership.applications}, {"freeTime", freeTimeOf(turn.me)}}}};
    postNotices(turn);
    playTownsfolk(turn, *guild);
    receiveOfferings(turn.me, *guild);
    const bool mayAnswer = roleIn(*guild, turn.me.id) <= Role::officer;
    return {{"data", with(describeGuild(*guild), {{"exp", guild->exp},
                                                  {"active", guild->active},
                                                  {"sendMailCount", guild->mails.get()},
                                                  {"dismissTime", guild->dismissTime},
                                                  {"dismissType", int(guild->dismissTime != 0)},
                                                  {"worshipCount", membership.offerings.get()},
                                                  {"worshipRewardGold", membership.offeredGold},
                                                  {"applicantCount", mayAnswer ? guild->applicants.size() : 0}})}};
}

Json tellMembers(Turn& turn, Ask) {
    Guild& guild = myGuild(turn);
    Json list = Json::array();
    for (const auto& [id, member] : guild.members) {
        const Player& player = turn.player(id);
        list.push_back({{"accountId", id},
                        {"name", player.account.name},
                        {"level", player.account.level},
                        {"iconId", player.account.faceNow},
                        {"authority", int(member.role)},
                        {"active", member.active},
                        {"stageActive", member.stageActive},
                        {"lastLoginTime", lastSeen(player)}});
    }
    return {{"list", list}};
}

Json tellLog(Turn& turn, Ask) {
    constexpr int most = 100;
    const Guild& guild = myGuild(turn);
    Json list = Json::array();
    const auto lines = turn.store.linesAfter(guild.gId, 0, most);
    for (const Store::Line& line : lines | std::views::reverse)
        if (line.time > now() - guildRules().logCacheDay * secondsADay)
            list.push_back(with(line.content, {{"updateTime", line.time}}));
    return {{"list", list}};
}

Json quitGuild(Turn& turn, Ask) {
    Guild& guild = myGuild(turn);
    require(roleIn(guild, turn.me.id) != Role::leader || guild.members.size() == 1, Refused::leaderMustStay);
    turn.me.state<Membership>().leftTime = now();
    if (guild.members.size() == 1) {
        endGuild(turn, guild);
    } else {
        record(turn, guild, GuildNews::left);
        leave(turn.me, guild);
    }
    return {};
}

// --- Running one ---

Json changeGuild(Turn& turn, Ask request) {
    Guild& guild = myGuild(turn, Role::officer);
    const Ask ask = request.object("data");
    if (ask.has("name"))
        if (const std::string typed = ask.text("name", longestTyping); typed != guild.name) {
            guild.name = checkedName(typed, guildRules().nameLength);
            require(turn.store.takeName(Guild::kind, guild.name, guild.gId), Refused::nameTaken);
            record(turn, guild, GuildNews::newName);
        }
    if (ask.has("badgeId"))
        if (const unsigned badgeId = askedBadge(ask); std::exchange(guild.badgeId, badgeId) != badgeId)
            record(turn, guild, GuildNews::newBadge);
    if (ask.has("applyType"))
        if (const int type = ask.number("applyType", anybodyMayJoin, nobodyMayJoin);
            std::exchange(guild.applyType, type) != type)
            record(turn, guild, GuildNews::newApplyType, {.value = std::to_string(type)});
    if (ask.has("applyMinLevel")) {
        const int highest = ServerConfigTemplate::getInstance()->accountLevelLimit;
        if (const int level = ask.number("applyMinLevel", 1, highest);
            std::exchange(guild.applyMinLevel, level) != level)
            record(turn, guild, GuildNews::newApplyLevel, {.value = std::to_string(level)});
    }
    // The settings send an empty notice along; by itself it takes the old one down.
    const std::string notice = ask.text("notice", guildRules().noticeLength);
    if (notice.empty() && ask.has("name")) return {};
    if (std::exchange(guild.notice, notice) != notice) record(turn, guild, GuildNews::newNotice);
    return {};
}

// A new leader takes over from the asker, who gets the other's role.
Json changeRole(Turn& turn, Ask ask) {
    Guild& guild = myGuild(turn, Role::leader);
    const std::string accountId = ask.id("accountId");
    Guild::Member& member = existing(seek(guild.members, accountId));
    const auto role = Role(ask.number("authority", int(Role::leader), int(Role::member)));
    require(accountId != turn.me.id && member.role != role, Refused::notNow);
    const int officers = officersIn(guild);
    require(role != Role::officer || officers < limitsOf(guild).managerCount, Refused::enoughOfficers);
    const GuildNews news = role == Role::leader    ? GuildNews::newLeader
                           : role == Role::officer ? GuildNews::newOfficer
                                                   : GuildNews::demoted;
    record(turn, guild, news, {.target = accountId});
    if (role == Role::leader) guild.members.at(turn.me.id).role = member.role;
    member.role = role;
    return {{"accountId", accountId}, {"authority", int(role)}};
}

Json expelMember(Turn& turn, Ask ask) {
    Guild& guild = myGuild(turn, Role::officer);
    const std::string accountId = ask.id("accountId");
    require(roleIn(guild, accountId) > roleIn(guild, turn.me.id), Refused::notForMembers);
    record(turn, guild, GuildNews::expelled, {.target = accountId});
    Player& expelled = turn.player(accountId);
    leave(expelled, guild);
    sendMail(expelled, {.from = guild.name,
                        .title = getUIString("UI_GUILD_EXPELLED"),
                        .text = base::format(getUIString("UI_GUILD_EXPELLED_TEXT"), {turn.me.account.name}),
                        .type = Letter::guild});
    return {};
}

Json dismissGuild(Turn& turn, Ask) {
    Guild& guild = myGuild(turn, Role::leader);
    require(guild.dismissTime == 0, Refused::notNow);
    guild.dismissTime = now() + guildRules().dismissHesitate * secondsAnHour;
    return {};
}

Json keepGuild(Turn& turn, Ask) {
    require(std::exchange(myGuild(turn, Role::leader).dismissTime, 0) != 0, Refused::notNow);
    return {};
}

Json mailMembers(Turn& turn, Ask ask) {
    Guild& guild = myGuild(turn, Role::leader);
    ask.number("tplId", 1, INT32_MAX);
    const Letter letter{.from = turn.me.account.name,
                        .title = ask.text("title", longestTitle),
                        .text = ask.text("content", longestLetter),
                        .type = Letter::guild,
                        .days = guildRules().mailCacheDay};
    require(!letter.title.empty() && !letter.text.empty(), Refused::nonsense);
    require(guild.mails.get() < guildRules().mailLimit, Refused::enoughMails);
    guild.mails.add();
    writeToMembers(turn, guild, letter);
    return {};
}

// --- Offerings ---

const VipTemplate& patronRow(Player& player) { return existing(getTemplate<VipTemplate>(player.account.vipLevel)); }

Json makeOffering(Turn& turn, Ask ask) {
    constexpr int lastPlainKind = 2;
    Guild& guild = myGuild(turn);
    const GuildWorship& offering = existing(seek(guildRules().worshipList, ask.number("type", 1, UINT8_MAX)));
    const auto& price = existing(getTemplate<GoodsTemplate>(offering.goodsId));
    const std::string accountId = ask.id("destId");
    require(guild.members.contains(accountId), Refused::noSuchThing);
    Player& mate = turn.player(accountId);
    require(mate.account.level > turn.me.account.level, Refused::tooLowToHonour);
    const VipTemplate& patron = patronRow(turn.me);
    require(turn.me.account.vipLevel >= price.vipLevel, forPatronsOnly);
    require(offering.type <= lastPlainKind || patron.luxuryWorshipOpen, forPatronsOnly);
    DailyCount& offerings = turn.me.state<Membership>().offerings;
    require(offerings.get() < patron.worshipCount, Refused::enoughForToday);
    offerings.add();
    turn.me.pay(currencyName(price.moneyType), price.moneyValue);
    turn.me.earn(FinanceName::energy, offering.energy);
    mate.state<Membership>().offeredGold += offering.gold;
    record(turn, guild, GuildNews::offering, {.value = offering.name});
    turn.did(Deed::mateHonoured);
    return {{"type", int(offering.type)}};
}

Json collectOfferings(Turn& turn, Ask) {
    const int64_t gold = std::exchange(turn.me.state<Membership>().offeredGold, 0);
    require(gold > 0, Refused::notNow);
    turn.me.earn(FinanceName::gold, gold);
    return {{"income", gold}};
}

// --- ---

void tellMembership(Player& player, Json& data) {
    const Membership& membership = player.state<Membership>();
    if (const Guild* guild = guildOf(player)) {
        data["guildId"] = guild->gId;
        data["guildName"] = guild->name;
    }
    data["worshipCount"] = membership.offerings.get();
    data["worshipRewardGold"] = membership.offeredGold;
}

void countActivity(Player& player, const Done& done) {
    if (done.deed != Deed::energySpent || player.account.isTownsfolk) return;
    if (Guild* guild = guildOf(player))
        bringActivity(player.turn, *guild, player.id, int64_t(double(done.amount) * guildRules().activeRatio));
}

}  // namespace

Feature guildFeature() {
    return {.name = "guild",
            .operations =
                {
                    tell<MessageRandomListGuild>(suggestGuilds),
                    tell<MessageGetInfoGuild>(searchGuilds),
                    tell<MessageGetMyInfoGuild>(tellMyGuild),
                    tell<MessageGetMemberGuild>(tellMembers),
                    tell<MessageGetLogGuild>(tellLog),
                    tell<MessageGetApplyMemberList>(tellApplicants),
                    answer<MessageCreateGuild>(foundGuild),
                    answer<MessageChangeInfoGuild>(changeGuild),
                    answer<MessageApplyGuild>(applyToGuild),
                    answer<MessageCancelApplyGuild>(withdrawApplication),
                    answer<MessageApprovalMember>(answerApplicant),
                    answer<MessageChangeMemberAuthorityGuild>(changeRole),
                    answer<MessageKickMemberGuild>(expelMember),
                    answer<MessageQuitGuild>(quitGuild),
                    answer<MessageDismissGuild>(dismissGuild),
                    answer<MessageCancelDismissGuild>(keepGuild),
                    answer<MessageWorship>(makeOffering),
                    answer<MessageGetWorshipRewards>(collectOfferings),
                    answer<MessageSendGuildMail>(mailMembers),
                },
            .snapshot = tellMembership,
            .onDeed = countActivity,
            .found = foundTownGuilds};
}

}  // namespace server
