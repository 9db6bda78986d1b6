// Guilds' raids: bosses whose wounds stay until the guild has them down, and what that brings.
#include "guild/raids.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/names.h"
#include "account/terms/raids.h"
#include "basics/stages.h"
#include "frame/Feature.h"
#include "mail/mail.h"
#include "proto/raid_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int notYourTurn = 217, othersFirst = 218, beatenAlready = 219,
              isFreshAlready = 221;   // rows of tpl_error.json
constexpr int piecesWon = 2;          // of each prize
constexpr double shareOfMates = 0.1;  // of a boss's health, a day
constexpr int64_t loadingTime = 60;   // seconds that a battle's start and end may take

// Somebody's turns of this day that ended without a battle.
struct Idling {
    DailyCount turns;
    int64_t until = 0;  // others go first
    STORED(Idling, turns, until)
};

struct Chapter {
    int64_t openTime = 0;  // 0: not open
    bool isPassed = false;
    int stageIndex = 0;
    std::map<uint32_t, double> bosses;  // what is left of those that stand, by template
    std::map<std::string, double> hurts;
    std::string holder;  // who may fight now, alone
    int64_t heldUntil = 0;
    std::map<std::string, Idling> idling;
    int64_t settledDay = 0;  // the last on which made-up mates did their share
    STORED(Chapter, openTime, isPassed, stageIndex, bosses, hurts, holder, heldUntil, idling, settledDay)
};

struct Prize {
    int stack = 0;
    std::vector<std::string> applicants;  // the longest waiting first
    STORED(Prize, stack, applicants)
};

struct Raids {
    static constexpr const char* kind = "raids";
    std::map<int, Chapter> chapters;
    std::map<uint32_t, Prize> store;
    int64_t givenDay = 0;  // the last on which a made-up leader gave prizes away
    STORED(Raids, chapters, store, givenDay)
};

struct RaidBattle {
    static constexpr const char* kind = "raidBattle";
    std::map<int, DailyCount> battles;  // by chapter
    int chapter = 0;                    // of the running one; 0: none
    int64_t openTime = 0;               // of that chapter
    int stageIndex = 0;
    std::map<uint32_t, double> bosses;  // at its start
    STORED(RaidBattle, battles, chapter, openTime, stageIndex, bosses)
};

const GuildStageTemplate& stageOf(const GuildChapterTemplate& rules, int index) { return rules.stageList.at(index); }

bool isOpen(const GuildChapterTemplate& rules, const Chapter& chapter) {
    return chapter.openTime && !chapter.isPassed &&
           now() < chapter.openTime + raidRules(rules).passGroupStageDay * secondsADay;
}

double sum(const std::map<uint32_t, double>& bosses) {
    double all = 0;
    for (const auto& [id, hp] : bosses) all += hp;
    return all;
}

// Bosses that had another health when their raid was opened, by older rules, get today's: as hurt as they were.
void fitToRules(const GuildChapterTemplate& rules, Chapter& chapter) {
    constexpr double rounding = 0.01;
    double whole = 0;
    for (int index = 0; index <= chapter.stageIndex; ++index) whole += sum(raidBosses(rules, stageOf(rules, index)));
    double began = sum(chapter.bosses);
    for (const auto& [who, hurt] : chapter.hurts) began += hurt;
    if (whole <= 0 || began <= 0 || std::abs(began / whole - 1) < rounding) return;
    for (auto& [id, left] : chapter.bosses) left *= whole / began;
    for (auto& [who, hurt] : chapter.hurts) hurt *= whole / began;
}

void open(const GuildChapterTemplate& rules, Chapter& chapter) {
    chapter = {.openTime = now(), .bosses = raidBosses(rules, stageOf(rules, 0)), .settledDay = today()};
}

// --- Wounds ---

// What the blow has won for the guild: a prize for each part of the way that is done, and the next stage.
Drops strike(const GuildChapterTemplate& rules, Raids& raids, Chapter& chapter, const std::string& who,
             const std::map<uint32_t, double>& blow) {
    const GuildStageTemplate& stage = stageOf(rules, chapter.stageIndex);
    const double whole = sum(raidBosses(rules, stage));
    const auto done = [&] { return whole > 0 ? 100 - sum(chapter.bosses) * 100 / whole : 100; };
    const double before = done();
    for (const auto& [id, hurt] : blow) {
        double* left = seek(chapter.bosses, id);
        if (!left || hurt <= 0) continue;
        chapter.hurts[who] += std::min(hurt, *left);
        if ((*left -= hurt) < 1) chapter.bosses.erase(id);
    }
    Drops won;
    for (const GuildStageReward& prize : stage.rewardList)
        if (before < prize.stagePlan && done() >= prize.stagePlan) won[uint32_t(prize.rewardId)] += piecesWon;
    for (const auto& [item, count] : won) raids.store[item].stack += count;
    if (!chapter.bosses.empty()) return won;
    if (std::cmp_less(++chapter.stageIndex, rules.stageList.size()))
        chapter.bosses = raidBosses(rules, stageOf(rules, chapter.stageIndex));
    else
        chapter.isPassed = true;
    return won;
}

// Whoever has wounded a boss gets the guild's thanks when the chapter is done in time.
void thank(Turn& turn, const Guild& guild, const GuildChapterTemplate& rules, const Chapter& chapter) {
    for (const auto& [who, hurt] : chapter.hurts)
        sendMail(turn.player(who), {.from = guild.name,
                                    .title = rules.name,
                                    .text = getUIString("UI_RAID_SHARE"),
                                    .gift = {.money = {{FinanceName::guildmoney, rules.extraReward}}},
                                    .type = Letter::guild});
}

// --- The made-up members ---

// Each day they take a tenth of the boss's health, together, and leave the last blow to the players.
void fightOfMates(Turn& turn, const Guild& guild, const GuildChapterTemplate& rules, Raids& raids, Chapter& chapter) {
    const int64_t days = today() - std::exchange(chapter.settledDay, today());
    const auto folk = folkIn(turn, guild);
    if (days <= 0 || folk.empty()) return;
    const double share = sum(raidBosses(rules, stageOf(rules, chapter.stageIndex))) * shareOfMates;
    std::map<uint32_t, double> all;
    for (const auto& [id, left] : chapter.bosses) all[id] = std::min(share * double(days), std::max(0., left - share));
    double levels = 0;
    for (const std::string& mate : folk) levels += turn.player(mate).account.level;
    for (const std::string& mate : folk) {
        std::map<uint32_t, double> blow = all;
        for (auto& [id, hurt] : blow) hurt *= turn.player(mate).account.level / levels;
        strike(rules, raids, chapter, mate, blow);
    }
}

void give(Player& member, const Guild& guild, uint32_t itemId, Prize& prize, const std::string& giver) {
    const std::string& name = existing(getTemplate<ItemTemplate>(itemId)).name;
    --prize.stack;
    std::erase(prize.applicants, member.id);
    sendMail(member, {.from = guild.name,
                      .title = name,
                      .text = getUIString("UI_RAID_GIVEN"),
                      .gift = {.items = {{itemId, 1}}},
                      .type = Letter::guild});
    record(member.turn, guild, GuildNews::prizeGiven, {.target = member.id, .value = name, .who = giver});
}

// A made-up leader keeps all raids open for which the asker has won enough, and each day gives a prize of each kind to
// whoever waits first.
void leadRaids(Turn& turn, Guild& guild, Raids& raids) {
    if (!turn.player(leaderOf(guild)).account.isTownsfolk) return;
    for (const auto& [id, rules] : *TemplateManager<GuildChapterTemplate>::getInstance()) {
        Chapter& chapter = raids.chapters[rules->tmplId];
        if (isOpen(*rules, chapter) || !turn.me.hasWon(uint32_t(rules->openStageId))) continue;
        const bool isFirstEver = chapter.openTime == 0;
        open(*rules, chapter);
        if (isFirstEver) {  // they have begun without the player
            constexpr int days = 3;
            chapter.settledDay -= days;
            chapter.openTime -= days * secondsADay;
        } else {
            guild.active -= std::min<int64_t>(guild.active, rules->openConsume);
            record(turn, guild, GuildNews::raidOpened, {.value = rules->name, .who = leaderOf(guild)});
        }
    }
    if (std::exchange(raids.givenDay, today()) == today()) return;
    for (auto& [itemId, prize] : raids.store)
        if (prize.stack > 0 && !prize.applicants.empty())
            give(turn.player(std::string(prize.applicants.front())), guild, itemId, prize, leaderOf(guild));
}

// Nobody holds a stage, or waits for one, as long as a day: that was the computer's clock.
void releaseStage(Chapter& chapter) {
    const auto isWrong = [](int64_t end) { return end > now() + secondsADay; };
    if (isWrong(chapter.heldUntil)) chapter.heldUntil = 0;
    std::erase_if(chapter.idling, [&](const auto& entry) { return isWrong(entry.second.until); });
}

// --- The asker's guild ---

struct Raiding {
    Guild& guild;
    Raids& raids;
};

Raiding raidsOf(Turn& turn, Ask ask, Role least = Role::member) {
    Guild& guild = myGuild(turn, least);
    require(ask.id("guildId") == guild.gId, Refused::noSuchGuild);
    auto& raids = turn.doc<Raids>(guild.gId);
    for (auto& [id, prize] : raids.store)
        std::erase_if(prize.applicants, [&](const std::string& who) { return !guild.members.contains(who); });
    leadRaids(turn, guild, raids);
    for (auto& [id, chapter] : raids.chapters) releaseStage(chapter);
    for (auto& [id, chapter] : raids.chapters)
        if (const auto* rules = getTemplate<GuildChapterTemplate>(id); rules && isOpen(*rules, chapter)) {
            fitToRules(*rules, chapter);
            fightOfMates(turn, guild, *rules, raids, chapter);
        }
    return {guild, raids};
}

Json listBosses(const std::map<uint32_t, double>& bosses) {
    Json list = Json::array();
    for (const auto& [id, left] : bosses) list.push_back({{"monsterId", id}, {"monsterHp", int64_t(std::ceil(left))}});
    return list;
}

// Who may fight alone, or last did.
Json describeClaim(Turn& turn, const Chapter& chapter) {
    if (chapter.holder.empty()) return {};
    const Account& holder = turn.player(chapter.holder).account;
    return {{"endPrepareTime", chapter.heldUntil},
            {"currentAccountId", holder.gId},
            {"currentAccName", holder.name},
            {"iconId", holder.faceNow},
            {"currentAccLevel", holder.level}};
}

Json describe(Player& player, const GuildChapterTemplate& rules, const Chapter& chapter) {
    if (!isOpen(rules, chapter))
        return {{"chapterId", rules.tmplId},
                {"chapterStatus", int(chapter.isPassed ? MsgGuildChapterInfo::passed : MsgGuildChapterInfo::closed)}};
    return {{"chapterId", rules.tmplId},
            {"chapterStatus", int(MsgGuildChapterInfo::open)},
            {"createTime", chapter.openTime},
            {"count", player.state<RaidBattle>().battles[rules.tmplId].get()},
            {"stage", with({{"stageIndex", chapter.stageIndex}, {"monsterList", listBosses(chapter.bosses)}},
                           describeClaim(player.turn, chapter))}};
}

Json tellChapters(Turn& turn, Ask ask) {
    const auto [guild, raids] = raidsOf(turn, ask);
    const int wanted = ask.number("chapterId", 0, INT32_MAX);  // 0: all
    Json list = Json::array();
    for (const auto& [id, rules] : *TemplateManager<GuildChapterTemplate>::getInstance())
        if (wanted == 0 || std::cmp_equal(wanted, id))
            list.push_back(describe(turn.me, *rules, raids.chapters[rules->tmplId]));
    require(!list.empty(), Refused::noSuchThing);
    return {{"guildId", guild.gId}, {"chapterList", list}};
}

Json openChapter(Turn& turn, Ask ask) {
    const auto [guild, raids] = raidsOf(turn, ask, Role::officer);
    const auto& rules = ask.row<GuildChapterTemplate>("chapterId");
    require(turn.me.hasWon(uint32_t(rules.openStageId)), Refused::stageClosed);
    Chapter& chapter = raids.chapters[rules.tmplId];
    const bool isFresh = isOpen(rules, chapter) && chapter.stageIndex == 0 && chapter.hurts.empty();
    require(!isFresh, isFreshAlready);  // of two officers the second would pay for nothing
    guild.spend(isOpen(rules, chapter) || chapter.isPassed ? rules.resetStageConsume : rules.openConsume);
    open(rules, chapter);
    record(turn, guild, GuildNews::raidOpened, {.value = rules.name});
    return {{"guildId", guild.gId}, {"active", guild.active}, {"chapterInfo", describe(turn.me, rules, chapter)}};
}

// --- Battles ---

struct AskedStage {
    const GuildChapterTemplate& rules;
    Chapter& chapter;
    Json names;  // as every reply repeats them
};

AskedStage askedStage(Raiding raiding, Ask ask) {
    const auto& rules = ask.row<GuildChapterTemplate>("chapterId");
    Chapter& chapter = raiding.raids.chapters[rules.tmplId];
    const int asked = ask.number("stageIndex", 0, UINT8_MAX);
    require(!chapter.isPassed && asked >= chapter.stageIndex, beatenAlready);
    require(isOpen(rules, chapter) && asked == chapter.stageIndex, Refused::stageClosed);
    const int stageId = stageOf(rules, chapter.stageIndex).stageId;
    require(ask.number("stageId", 0, INT32_MAX) == stageId, Refused::stageClosed);
    return {rules,
            chapter,
            {{"guildId", raiding.guild.gId},
             {"chapterId", rules.tmplId},
             {"stageIndex", chapter.stageIndex},
             {"stageId", stageId}}};
}

void requireBattleLeft(Player& player, const GuildChapterTemplate& rules) {
    require(player.state<RaidBattle>().battles[rules.tmplId].get() < raidRules(rules).count, Refused::enoughForToday);
}

// Who lets turn after turn pass waits longer each time, so that nobody can keep a boss from the others.
void takeTurn(Chapter& chapter, const std::string& who, int64_t length) {
    constexpr int64_t longestRow = 10;
    Idling& idling = chapter.idling[who];
    require(now() >= idling.until, othersFirst);
    chapter.holder = who;
    chapter.heldUntil = now() + length;
    idling.until = chapter.heldUntil + length * ((1 << std::min(idling.turns.get(), longestRow)) - 1);
    idling.turns.add();
}

// Whoever is there first has the stage for a while; all others are told who that is.
Json claimStage(Turn& turn, Ask ask) {
    const AskedStage asked = askedStage(raidsOf(turn, ask), ask);
    Chapter& chapter = asked.chapter;
    if (now() >= chapter.heldUntil) {
        requireBattleLeft(turn.me, asked.rules);
        takeTurn(chapter, turn.me.id, raidRules(asked.rules).prepareTime);
    }
    return with(asked.names, describeClaim(turn, chapter));
}

Json beginRaid(Turn& turn, Ask ask) {
    const AskedStage asked = askedStage(raidsOf(turn, ask), ask);
    Chapter& chapter = asked.chapter;
    require(chapter.holder == turn.me.id && now() < chapter.heldUntil + loadingTime, notYourTurn);
    requireBattleLeft(turn.me, asked.rules);
    const auto& stage = existing(getTemplate<StageTemplate>(stageOf(asked.rules, chapter.stageIndex).stageId));
    turn.me.pay(currencyOf(stage), stage.consumeResourceAmount);
    auto& battle = turn.me.state<RaidBattle>();
    battle.battles[asked.rules.tmplId].add();
    battle.chapter = asked.rules.tmplId;
    battle.openTime = chapter.openTime;
    battle.stageIndex = chapter.stageIndex;
    battle.bosses = chapter.bosses;
    const int64_t end = now() + raidRules(asked.rules).battleTime;
    chapter.heldUntil = end + loadingTime;
    chapter.idling.erase(turn.me.id);
    return with(asked.names, {{"endStageTime", end}, {"monsters", listBosses(chapter.bosses)}});
}

// How much less is left of the bosses than at the battle's start. One that the game doesn't name is unhurt.
std::map<uint32_t, double> blowOf(const RaidBattle& battle, Ask ask) {
    std::map<uint32_t, double> blow;
    std::string key = "monsterObj";
    for (int next = 2; ask.has(key.c_str()); key = "monsterObj" + std::to_string(next++)) {
        const Ask told = ask.object(key.c_str());
        const int id = told.number("monsterId", 0, INT32_MAX);
        const auto left = double(told.bigNumber("monsterHp", 0, UINT32_MAX));
        if (const double* before = seek(battle.bosses, uint32_t(id))) blow[uint32_t(id)] = std::max(0., *before - left);
    }
    return blow;
}

// The wounds count even if the chapter has gone on meanwhile: as far as there is something left to wound.
Json endRaid(Turn& turn, Ask ask) {
    const auto [guild, raids] = raidsOf(turn, ask);
    const auto& rules = ask.row<GuildChapterTemplate>("chapterId");
    const int index = ask.number("stageIndex", 0, UINT8_MAX);
    ask.flag("isEnd");
    auto& battle = turn.me.state<RaidBattle>();
    require(std::exchange(battle.chapter, 0) == rules.tmplId && battle.stageIndex == index, Refused::stageClosed);
    require(ask.number("stageId", 0, INT32_MAX) == stageOf(rules, index).stageId, Refused::stageClosed);

    Chapter& chapter = raids.chapters[rules.tmplId];
    const bool isSameFight =
        chapter.openTime == battle.openTime && isOpen(rules, chapter) && chapter.stageIndex == index;
    const auto dealt = [&] {
        const double* hurt = seek(chapter.hurts, turn.me.id);
        return hurt ? *hurt : 0;
    };
    const double before = dealt();
    Drops won;
    if (isSameFight) won = strike(rules, raids, chapter, turn.me.id, blowOf(battle, ask));
    const double hurt = dealt() - before;
    if (chapter.holder == turn.me.id) chapter.heldUntil = 0;
    const bool isLastBlow = isSameFight && (chapter.isPassed || chapter.stageIndex != index);
    if (isLastBlow && chapter.isPassed) thank(turn, guild, rules, chapter);

    const int64_t pay = raidPay(raidRules(rules), turn.me.account.level, hurt, isLastBlow);
    turn.me.earn(FinanceName::guildmoney, pay);
    ++guild.members.at(turn.me.id).stageActive;
    turn.did(Deed::raidFought);
    return {{"guildId", guild.gId},
            {"chapterId", rules.tmplId},
            {"stageIndex", index},
            {"stageId", stageOf(rules, index).stageId},
            {"count", battle.battles[rules.tmplId].get()},
            {"hurt", int64_t(hurt)},
            {"moneyType", getMoneyTmplIdByTypeName(FinanceName::guildmoney)},
            {"moneyValue", pay},
            {"rewardList", toList(won)},
            {"hasNextStage", !chapter.isPassed}};
}

Json rankDamage(Turn& turn, Ask ask) {
    const auto [guild, raids] = raidsOf(turn, ask);
    const auto& rules = ask.row<GuildChapterTemplate>("chapterId");
    std::vector<std::pair<double, std::string>> places;
    for (const auto& [who, hurt] : raids.chapters[rules.tmplId].hurts)
        if (hurt >= 1 && guild.members.contains(who)) places.emplace_back(-hurt, who);
    std::ranges::sort(places);
    Json list = Json::array();
    for (const auto& [hurt, who] : places) {
        const Account& account = turn.player(who).account;
        list.push_back({{"rank", list.size() + 1},
                        {"totalHurt", -hurt},
                        {"accountId", who},
                        {"iconId", account.faceNow},
                        {"level", account.level},
                        {"name", account.name}});
    }
    return {{"guildId", guild.gId}, {"chapterId", rules.tmplId}, {"rankList", list}};
}

// --- The store of prizes ---

Json describeStore(const Raiding& raiding) {
    Json items = Json::array();
    for (const auto& [itemId, prize] : raiding.raids.store)
        items.push_back({{"itemId", itemId}, {"stack", prize.stack}, {"applicants", prize.applicants}});
    return {{"guildId", raiding.guild.gId}, {"itemList", items}};
}

Json tellStore(Turn& turn, Ask ask) {
    ask.number("chapterId", 0, INT32_MAX);
    return describeStore(raidsOf(turn, ask));
}

void leaveQueues(Raids& raids, const std::string& who) {
    for (auto& [itemId, prize] : raids.store) std::erase(prize.applicants, who);
}

bool canWin(const GuildChapterTemplate& rules, int itemId) {
    return std::ranges::any_of(rules.stageList, [itemId](const GuildStageTemplate& stage) {
        return std::ranges::count(stage.rewardList, itemId, &GuildStageReward::rewardId) != 0;
    });
}

// One queue a member.
Json queueFor(Turn& turn, Ask ask) {
    const Raiding raiding = raidsOf(turn, ask);
    const int itemId = ask.number("itemId", 0, INT32_MAX);
    require(canWin(ask.row<GuildChapterTemplate>("chapterId"), itemId), Refused::noSuchThing);
    leaveQueues(raiding.raids, turn.me.id);
    raiding.raids.store[uint32_t(itemId)].applicants.push_back(turn.me.id);
    return describeStore(raiding);
}

Json leaveQueue(Turn& turn, Ask ask) {
    const Raiding raiding = raidsOf(turn, ask);
    ask.number("chapterId", 0, INT32_MAX);
    const Prize* prize = seek(raiding.raids.store, uint32_t(ask.number("itemId", 0, INT32_MAX)));
    require(prize && std::ranges::count(prize->applicants, turn.me.id), Refused::noSuchThing);
    leaveQueues(raiding.raids, turn.me.id);
    return describeStore(raiding);
}

Json givePrize(Turn& turn, Ask ask) {
    const Raiding raiding = raidsOf(turn, ask, Role::officer);
    const auto itemId = uint32_t(ask.number("itemId", 0, INT32_MAX));
    const std::string who = ask.id("accountId");
    require(raiding.guild.members.contains(who), Refused::noSuchThing);
    Prize* prize = seek(raiding.raids.store, itemId);
    require(prize && prize->stack > 0, Refused::noneLeft);
    give(turn.player(who), raiding.guild, itemId, *prize, turn.me.id);
    return describeStore(raiding);
}

}  // namespace

void endRaids(Turn& turn, const Guild& guild) { turn.erase<Raids>(std::string(guild.gId)); }

Feature raidsFeature() {
    return {.name = "raids",
            .operations = {
                answer<MessageGetGuildChapterInfo>(tellChapters),
                answer<MessageOpenGuildChapter>(openChapter),
                answer<MessagePrepareGuildStage>(claimStage),
                answer<MessageChallengeGuildStage>(beginRaid),
                answer<MessageEndGuildStage>(endRaid),
                answer<MessageGuildChapterDamageRank>(rankDamage),
                answer<MessageGetGuildRewardItemInfo>(tellStore),
                answer<MessageApplyGuildRewardItem>(queueFor),
                answer<MessageCancelGuildRewardItem>(leaveQueue),
                answer<MessageDistributeRewardItem>(givePrize),
            }};
}

}  // namespace server
