// Guilds' raids: claiming a boss, wounding it together, and what it leaves.
#include "InTown.h"
#include "guild/guild.h"
#include "proto/raid_messages.h"
#include "wire.h"

namespace server {
namespace {

constexpr int fightBoss = 2029, chapters = 2030, endFight = 2031, queueFor = 2032, store = 2033, leaveQueue = 2034;
constexpr int give = 2035, openChapter = 2036, claim = 2037, damageRank = 2038, mails = 245;
constexpr int captainsLog = 5003;

// Both players in one guild, the other an officer, and the first raid open.
class InRaid : public InTown {
 public:
    InRaid() { enter(*this); }

    static void gather(InTown& town) {
        town.act([&](Turn& turn) {
            Guild& guild = makeGuild(turn, "Dry Socks", 1);
            guild.active = 5000;
            join(turn.me, guild, Role::leader);
            join(turn.player(town.other), guild, Role::officer);
        });
    }
    static void enter(InTown& town) {
        gather(town);
        EXPECT_EQ(town.refusal(openChapter, keys(town, R"({"chapterId": 1})")), 0);
    }
    static std::string keys(InTown& town, const char* more) {
        Json all = Json::parse(more);
        town.act([&](Turn& turn) { all["guildId"] = guildOf(turn.me)->gId; });
        return all.dump();
    }
    static std::string stage(InTown& town) {
        return keys(town, R"({"chapterId": 1, "stageIndex": 0, "stageId": 931})");
    }
    Json askWith(int op, const char* more) { return ask(op, keys(*this, more)); }

    double left() {
        const Json bosses = askWith(chapters, R"({"chapterId": 1})")["chapterList"][0]["stage"]["monsterList"];
        return bosses.empty() ? 0 : bosses[0]["monsterHp"].get<double>();
    }
    void begin(const std::string& who) {
        EXPECT_EQ(askAs(who, claim, stage(*this))["currentAccountId"], who);
        EXPECT_EQ(askAs(who, fightBoss, stage(*this))["err"], 0);
    }
    // A whole battle, which leaves the boss that much.
    Json battle(const std::string& who, double hp) {
        begin(who);
        return end(who, hp);
    }
    Json end(const std::string& who, double hp) {
        Json end = Json::parse(stage(*this));
        end.update(
            {{"isEnd", hp == 0}, {"localCount", 0}, {"monsterObj", {{"monsterId", 421}, {"monsterHp", int64_t(hp)}}}});
        return askAs(who, endFight, end.dump());
    }
};

Json guildsId(InTown& town) { return Json::parse(InRaid::keys(town, "{}")); }
void claimStage(InTown& town) {
    InRaid::enter(town);
    EXPECT_EQ(town.refusal(claim, InRaid::stage(town)), 0);
}
void beginRaid(InTown& town) {
    claimStage(town);
    EXPECT_EQ(town.refusal(fightBoss, InRaid::stage(town)), 0);
}
void wound(InTown& town) {
    beginRaid(town);
    const Json hurt = {{"isEnd", false}, {"localCount", 0}, {"monsterObj", {{"monsterId", 421}, {"monsterHp", 10}}}};
    EXPECT_EQ(town.refusal(endFight, with(Json::parse(InRaid::stage(town)), hurt).dump()), 0);
}
void joinQueue(InTown& town) {
    InRaid::enter(town);
    EXPECT_EQ(town.refusal(queueFor, InRaid::keys(town, R"({"chapterId": 1, "itemId": 5003})")), 0);
}

constexpr const char* stageKeys = R"({"chapterId": 1, "stageIndex": 0, "stageId": 931})";
INSTANTIATE_TEST_SUITE_P(
    Raids, Spoilt,
    testing::Values(
        Good{openChapter, R"({"chapterId": 1})", {}, InRaid::gather, guildsId},
        Good{chapters, R"({"chapterId": 1})", {}, InRaid::enter, guildsId},
        Good{claim, stageKeys, {}, InRaid::enter, guildsId}, Good{fightBoss, stageKeys, {}, claimStage, guildsId},
        Good{endFight, R"({"chapterId": 1, "stageIndex": 0, "stageId": 931, "isEnd": false})", {}, beginRaid, guildsId},
        Good{damageRank, R"({"chapterId": 1})", {}, InRaid::enter, guildsId},
        Good{queueFor, R"({"chapterId": 1, "itemId": 5003})", {}, InRaid::enter, guildsId},
        Good{leaveQueue, R"({"chapterId": 1, "itemId": 5003})", {"chapterId"}, joinQueue, guildsId},
        Good{store, R"({"chapterId": 0})", {"chapterId"}, wound, guildsId},
        Good{give, R"({"itemId": 5003, "accountId": "$other"})", {"accountId"}, wound, guildsId}));

TEST_F(InRaid, aBossIsFoughtByOneAtATimeAndKeepsItsWounds) {
    const double whole = left();
    EXPECT_GT(whole, 1000);
    EXPECT_EQ(ask(claim, stage(*this))["currentAccName"], "Mara");
    EXPECT_EQ(askAs(other, claim, stage(*this))["currentAccName"], "Mara");  // the first has it
    const auto seen = [this] {
        return askAs(other, chapters, keys(*this, R"({"chapterId": 1})"))["chapterList"][0]["stage"];
    };
    EXPECT_EQ(seen()["currentAccName"], "Mara");  // also for who only looks
    EXPECT_GT(seen()["endPrepareTime"], now());
    EXPECT_NE(askAs(other, fightBoss, stage(*this))["err"], 0);
    passHours(0.1);

    const Json first = battle(me, whole * 0.9);
    EXPECT_NEAR(first["hurt"].get<double>(), whole * 0.1, 2);
    EXPECT_GT(money("guildmoney"), 0);
    EXPECT_NEAR(battle(other, whole * 0.7)["hurt"].get<double>(), whole * 0.2, 2);
    EXPECT_NEAR(left(), whole * 0.7, 2);
    const Json places = askWith(damageRank, R"({"chapterId": 1})")["rankList"];
    EXPECT_EQ(places[0]["name"], "Corin");
    EXPECT_EQ(places[1]["name"], "Mara");

    EXPECT_EQ(battle(me, whole * 0.65)["rewardList"], Json::array()) << "the first quarter has been paid";
    EXPECT_EQ(refusal(claim, stage(*this)), Refused::enoughForToday);
    const Json last = battle(other, 0);
    EXPECT_EQ(last["hasNextStage"], false);
    EXPECT_EQ(last["moneyValue"], 300 + 640) << "200 of it for the last blow";
    for (const std::string& fighter : {me, other})
        EXPECT_EQ(askAs(fighter, mails)["mails"].back()["finance"][0]["value"], 300) << "the guild's thanks";
    EXPECT_EQ(askWith(chapters, R"({"chapterId": 1})")["chapterList"][0]["chapterStatus"], 2);
}

TEST_F(InRaid, whoLetsTurnsPassCannotKeepABoss) {
    int held = 0;
    for (int minute = 0; minute < 60; ++minute) {
        held += refusal(claim, stage(*this)) == 0;
        passHours(1.01 / 60);
    }
    EXPECT_LT(held, 10);
    EXPECT_GT(battle(other, 10)["hurt"].get<double>(), 0);
}

TEST_F(InRaid, eachBossOfABattleIsHeardOf) {
    const double whole = left();
    EXPECT_EQ(refusal(claim, stage(*this)), 0);
    EXPECT_EQ(refusal(fightBoss, stage(*this)), 0);
    qd::MessageEndGuildStage end;
    for (const uint32_t boss : {7, 421, 8}) end.stage.monsters[boss].hp = float(whole / 2);
    Json told = parseJson(end.toJsonString());
    ASSERT_TRUE(told.contains("monsterObj3"));
    told.update(Json::parse(stage(*this)));
    EXPECT_NEAR(ask(endFight, told.dump())["hurt"].get<double>(), whole / 2, 2);
}

TEST_F(InRaid, ofTwoOfficersOneOpensAChapter) {
    const std::string first = keys(*this, R"({"chapterId": 1})");
    EXPECT_EQ(askAs(other, openChapter, first)["err"], -221);  // it has just been opened
    battle(other, left() / 2);
    begin(me);
    passHours(0.01);
    EXPECT_EQ(askAs(other, openChapter, first)["err"], 0);
    EXPECT_EQ(end(me, 10)["hurt"], 0);  // its raid is over, and nobody has fought in the new one
    EXPECT_EQ(refusal(openChapter, first), 221);
}

TEST_F(InRaid, ofTwoOfficersOneGivesTheLastPieceAway) {
    const Json won = battle(me, left() * 0.7)["rewardList"];
    ASSERT_EQ(won[0]["itemId"], captainsLog);
    EXPECT_EQ(askWith(queueFor, R"({"chapterId": 1, "itemId": 5003})")["itemList"][0]["applicants"][0], me);
    const std::string gift = keys(*this, (R"({"itemId": 5003, "accountId": ")" + me + "\"}").c_str());
    for (int piece = won[0]["count"]; piece > 0; --piece) EXPECT_EQ(askAs(other, give, gift)["err"], 0);
    EXPECT_EQ(refusal(give, gift), 216);
    EXPECT_EQ(askWith(store, R"({"chapterId": 0})")["itemList"][0]["stack"], 0);
    EXPECT_EQ(ask(mails)["mails"].back()["items"][0]["itemId"], captainsLog);
}

TEST_F(InRaid, aBossOpenedUnderOlderRulesIsAsHurtAsBefore) {
    battle(me, left() * 0.9);
    auto& rules = *qd::getTemplate<qd::GuildChapterTemplate>(1);
    rules.hpDifficultRatio *= 3;
    const double now = left();
    const Json won = battle(other, now / 0.9 * 0.7)["rewardList"];
    rules.hpDifficultRatio /= 3;
    ASSERT_EQ(won.size(), 1u);
    EXPECT_EQ(won[0]["itemId"], captainsLog);  // for the first quarter
}

TEST_F(InRaid, madeUpMatesTakeATenthADayAndNeverTheLastBlow) {
    const double whole = left();
    act([](Turn& turn) {
        Guild& guild = *guildOf(turn.me);
        for (int i = 0, joined = 0; joined < 3; ++i)
            if (Player& mate = turn.player(turn.townsfolk()[i]); !guildOf(mate)) ++joined, join(mate, guild);
    });
    passHours(24);
    EXPECT_NEAR(left(), whole * 0.9, 3);
    passHours(24 * 5);
    EXPECT_NEAR(left(), whole * 0.4, 9);
}

TEST_F(InTown, aMadeUpGuildHasEachRaidOpenForWhichTheStoryIsWon) {
    act([](Turn& turn) {
        for (const std::string& id : turn.townsfolk())
            if (Guild* guild = guildOf(turn.player(id)); guild && !guildOf(turn.me)) join(turn.me, *guild);
    });
    const auto open = [this] {
        const Json told = ask(chapters, InRaid::keys(*this, R"({"chapterId": 0})"))["chapterList"];
        return std::ranges::count_if(told, [](const Json& chapter) { return chapter["chapterStatus"] == 1; });
    };
    EXPECT_EQ(open(), 1);
    act([](Turn& turn) { turn.me.stage(208).totalTimes = 1; });
    EXPECT_EQ(open(), 2);
}

}  // namespace
}  // namespace server
