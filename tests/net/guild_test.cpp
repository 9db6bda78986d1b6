// The player's guild, as the game sees it.
#include "Road.h"
#include "account/guild/AccountGuild.h"
#include "account/raids/AccountRaids.h"
#include "account/terms/raids.h"
#include "core/clock.h"
#include "proto/raid_messages.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace {

using testing::ElementsAre;

struct GuildRoad : Road {
    void SetUp() override {
        give(Json::parse(R"({"account": {"level": 20}, "money": {"gold": 50000, "superMoney": 500}})"));
        enter();
    }
    static qd::AccountGuild& guild() { return account().guild(); }

    template <class M>
    static void hearOf(void (qd::AccountGuild::*handler)(M&), const Json& reply) {
        (guild().*handler)(*M::createFormJson(reply.dump().c_str()));
    }
    static void beInGuild() {
        hearOf(&qd::AccountGuild::handle_getMyInfoGuild, {{"data", {{"gId", "GameGuild-1-150"}, {"badgeId", 3}}}});
    }
};

TEST_F(GuildRoad, foundingHonouringAndLeavingCostTheSameForGameAndServer) {
    net().createGuild("Tide Turners", 3);
    net().getMyGuildInfo(true);
    net().getMyGuildMembers(true);
    client.settle();
    ASSERT_TRUE(guild().getGameGuild());
    EXPECT_EQ(guild().getGameGuild()->getMemberCount(), 1u);
    EXPECT_EQ(guild().getAuthority(), qd::guildLeader);
    expectAgreement();
    EXPECT_EQ(account().guildName, "Tide Turners");
    net().changeGuildInfo("", "Bring a lamp.", 0, 2, 15);
    net().getMyGuildInfo(true);
    client.settle();
    EXPECT_EQ(guild().getGameGuild()->notice, "Bring a lamp.");
    EXPECT_EQ(guild().getGameGuild()->applyMinLevel, 15);

    net().quitGuild();
    client.settle();
    EXPECT_EQ(account().guildId, 0u);
    expectAgreement();

    enter("Corin");
    const std::vector<std::string> typed{"old ropes"};
    listeners.on<qd::MessageGetInfoGuild>(qd::ev::GetInfoGuildFinished, [](qd::MessageGetInfoGuild* found) {
        ASSERT_EQ(found->list.size(), 1u);
        net().applyGuild(found->list[0].guildId);
    });
    net().getGuildInfo(&typed, nullptr);
    client.settle();
    net().getMyGuildInfo(true);
    net().getMyGuildMembers(true);
    client.settle();
    const auto members = guild().getGameGuild()->getGuildMembers(qd::GameGuild::byAuthority);
    net().worship(1, members.at(0).accountId);
    net().getWorshipRewards();
    client.settle();
    expectAgreement();
}

TEST_F(GuildRoad, repliesAreReadAsTheyCome) {
    beInGuild();
    qd::GameGuild& mine = *guild().getGameGuild();
    EXPECT_EQ(mine.displayId, "150");
    mine.setBadgeIcon(99);
    EXPECT_EQ(mine.getBadgeId(), 3u);
    EXPECT_EQ(mine.getBadgeIcon(99), "");

    // By role, then by level, then by the latest login. Without the player among them the own role stays.
    const auto member = [](int number, int role, int level, int64_t login) {
        return Json{{"accountId", "GameAccount-1-" + std::to_string(number)},
                    {"name", ""},
                    {"authority", role},
                    {"level", level},
                    {"active", number},
                    {"stageActive", 0},
                    {"lastLoginTime", login},
                    {"iconId", 1}};
    };
    hearOf(&qd::AccountGuild::handle_getMembersGuild,
           {{"list", {member(11, 3, 9, 5), member(12, 2, 4, 5), member(13, 3, 9, 6), member(14, 1, 1, 1)}}});
    const auto order = [&](int sortType) {
        std::vector<uint64_t> numbers;
        for (const auto& sorted : mine.getGuildMembers(sortType))
            numbers.push_back(qd::GameObject::extractSequence(sorted.accountId));
        return numbers;
    };
    EXPECT_THAT(order(qd::GameGuild::byAuthority), ElementsAre(14, 12, 13, 11));
    EXPECT_THAT(order(qd::GameGuild::byActivity), ElementsAre(14, 13, 12, 11));
    EXPECT_EQ(guild().getAuthority(), 0);

    // Each day under the time of its newest line.
    const int64_t noon = qd::strToTime("2027-1-6 12:0:0"), nextDay = noon + 13 * 3600;
    const auto line = [](int64_t time) { return Json{{"type", 1}, {"updateTime", time}}; };
    hearOf(&qd::AccountGuild::handle_getLogGuild, {{"list", {line(noon), line(nextDay), line(noon + 60)}}});
    const auto times = [&](const auto& day) {
        std::vector<int64_t> all{int64_t(day.first)};
        for (const auto& log : day.second) all.push_back(log.updateTime);
        return all;
    };
    ASSERT_EQ(mine.getGuildLogs().size(), 2u);
    EXPECT_THAT(times(*mine.getGuildLogs().begin()), ElementsAre(noon + 60, noon + 60, noon));

    mine.setRewardItems({{5, {.itemId = 5, .applicants = {7, 8}}}});
    EXPECT_EQ(mine.getAppliedItem(8)->position, 1);
    EXPECT_EQ(mine.getAppliedItem(9), nullptr);

    // An empty id is no guild, whatever else the reply says.
    hearOf(&qd::AccountGuild::handle_getMyInfoGuild, {{"data", {{"gId", ""}, {"applyList", {"GameGuild-1-7"}}}}});
    EXPECT_EQ(guild().getGameGuild(), nullptr);
    EXPECT_THAT(guild().getApplyGuildList(), ElementsAre());
    hearOf(&qd::AccountGuild::handle_getMyInfoGuild, {{"data", {{"applyList", {"GameGuild-1-7"}}}}});
    EXPECT_TRUE(guild().hasAppliedTo(qd::GameObject::getObjectId("GameGuild-1-7")));
}

TEST_F(GuildRoad, raidBossesKeepTheirWoundsAndBeatenOnesStayAway) {
    constexpr uint32_t boss = 421, common = 1;
    beInGuild();
    qd::GameGuildStage& stage = *guild().getGameGuild()->findStage(1, 0);
    guild().getGameGuild()->setFightingStage(stage);
    account().raids().handle_challengeGuildStage(*qd::MessageChallengeGuildStage::createFormJson(
        R"({"guildId": "GameGuild-1-150", "chapterId": 1, "stageIndex": 0, "stageId": 931,
            "monsters": [{"monsterId": 421, "monsterHp": 1000}]})"));
    auto* world = qd::GameWorld::getInstance();
    ASSERT_TRUE(world->getRunningInstance());
    const auto section = world->getRunningInstance()->getCurrentScene()->getGameSectionList().front();
    const auto hpOf = [&](uint32_t tmplId) {
        const qd::MonsterSequence row{.monsterTmplId = tmplId, .amount = 1};
        const auto* monster = section->spawnMonster(world->newId(qd::ObjectKind::Monster), row, {900, 300}, 0);
        return monster ? monster->getHp() : -1;
    };
    EXPECT_EQ(hpOf(boss), 1000);
    EXPECT_TRUE(stage.monsters[boss].spawned);
    EXPECT_GT(hpOf(common), 0);
    stage.monsters[boss].hp = 1e9f;  // more than he ever has: he comes unhurt
    const auto& rules = *qd::getTemplate<qd::GuildChapterTemplate>(1);
    EXPECT_NEAR(hpOf(boss), qd::raidBosses(rules, stage.getTemplate())[boss], 1);
    stage.monsters.clear();
    EXPECT_EQ(hpOf(boss), -1);
}

}  // namespace
