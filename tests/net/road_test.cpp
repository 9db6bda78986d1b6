// From login to reward, when all goes well.
#include "Road.h"

#include "Classes/Template/StageTemplate.h"
#include "account/terms/levels.h"
#include "account/trials/AccountTrials.h"
#include "core/GameObjectManager.h"
#include "frame/Town.h"
#include "frame/Turn.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "wire/settings.h"
#include "world/strategies.h"

using namespace qd;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

std::string head(int op) {
    return R"(/game {"op":)" + std::to_string(op) + R"(,"passportId":"Mara","sid":")" + GameWorld::getInstance()->sid +
           R"(","svrId":1)";
}

std::string envelope(int op) { return head(op) + R"(,"dest":"GameAccount-1-1")"; }

const BattleEntranceLogic& ordinaryStages() {
    return *Strategies<BattleEntranceLogic>::getInstance().getTemplate("OrdinaryBattleEntranceLogic");
}

TEST_F(Road, aLoginAsksOneThingAfterTheOther) {
    hear({"platformLogin", "login", "gameInit"});
    ASSERT_TRUE(client.logIn("Mara", password));
    const std::string servers = "/servers sid=" + ServerManager::getInstance()->sid;
    EXPECT_THAT(relay.takeRequests(),
                ElementsAre("/platform user=Mara&password=a%20%26%20b%20%3D%20100%25", "/notice type=2",
                            servers + "&list=1", servers, servers + "&my=1", servers + "&best=1"));
    EXPECT_EQ(ServerManager::getInstance()->getAccount(1)->name, "Mara");
    net().getServerList(0);
    client.settle();
    EXPECT_THAT(relay.takeRequests(), ElementsAre(servers + "&from=1&to=10"));
    EXPECT_THAT(ServerManager::getInstance()->getServerList(0), ElementsAre(1));

    ASSERT_TRUE(client.enterGame());
    EXPECT_THAT(relay.takeRequests(),
                ElementsAre(StartsWith(R"(/game {"op":201,"sid":1,"svrId":1,"dest":1,"passport":{"passportId":"Mara")"),
                            head(202) + "}", envelope(1010) + "}", envelope(1009) + "}"));
    EXPECT_THAT(heard, ElementsAre("platformLogin", "login", "gameInit"));
    EXPECT_EQ(account().name, "Mara");
}

TEST_F(Road, aClosedServerIsNotEntered) {
    relay.behave([](const Exchange& exchange) {
        Json answer = Json::parse(exchange.askServer());
        if (answer.contains("serverList")) answer["serverList"][0]["status"] = ServerManager::closed;
        return Relay::http(answer.dump());
    });
    ASSERT_TRUE(client.logIn("Mara", password));
    relay.takeRequests();
    EXPECT_FALSE(client.enterGame());
    EXPECT_THAT(relay.takeRequests(), IsEmpty());
}

TEST_F(Road, noticesAreShownAndStepsReported) {
    ev::LoginNotices notices;
    listeners.on<ev::LoginNotices>(ev::ShowLoginNotice, [&](ev::LoginNotices* told) { notices = *told; });
    std::vector<std::string> reports;
    relay.behave([&](const Exchange& exchange) {
        if (exchange.path == "/report") reports.push_back(exchange.request);
        if (exchange.path != "/notice") return Relay::passOn(exchange);
        return Relay::http(R"({"err":0,"notice":[{"title":"Fog","content":"No ferries today."}]})");
    });
    enter();
    net().sendBugReport(BugReportStep::lobbyEntered, "a&b");
    client.settle();
    EXPECT_THAT(notices, ElementsAre(testing::Pair("Fog", "No ferries today.")));
    EXPECT_THAT(reports, ElementsAre("step=21&machineId=lanternport-desktop&user=Mara&message=&sfrom=local",
                                     "step=28&machineId=lanternport-desktop&user=Mara&message=a%26b&sfrom=local"
                                     "&accountId=GameAccount-1-1&level=1"));
}

TEST_F(Road, requestsSayExactlyThis) {
    expectedErrors = {"packing key", "without an account"};
    net().getEnergy();  // nobody is logged in
    client.settle();
    EXPECT_THAT(relay.takeRequests(), IsEmpty());

    enter();
    relay.behave([](const Exchange&) { return Relay::packed(R"({"err":-1})"); });
    const std::string hero = R"("avatarId":")" + account().getCurrentGameAvatar()->getStringId() + '"';
    const std::string sweep = envelope(255) + "," + hero;
    account().wish = {5, 2001};
    struct Case {
        std::function<void()> ask;
        std::string text;
        bool waits;
    };
    const Case cases[] = {
        {[] { net().getEnergy(); }, envelope(1010) + "}", false},
        {[] { net().getVigour(); }, envelope(1009) + "}", false},
        {[] { net().sendFightHeartBeat(); }, head(12345) + R"(,"dest":""})", false},
        {[] { net().reqCostFinace(3, 2); }, envelope(240) + R"(,"type":3,"buyCount":2})", true},
        {[] { net().reqStageCostCount(5); }, envelope(248) + R"(,"stageId":5})", true},
        {[] { ordinaryStages().enterInstance({.stageId = 5, .actId = 7}); },
         head(204) + R"(,"stageId":5,"dest":"GameAccount-1-1",)" + hero + "}", true},
        {[] { net().startStage(5, 7, 1); },
         head(204) + R"(,"stageId":5,"dest":"GameAccount-1-1",)" + hero + R"(,"actId":7,"context":{"actType":1}})",
         true},
        {[] { net().setBattleFormation("A", {"", "P2"}, 0); },
         envelope(223) + R"(,"avatarId":"A","partners":[{"partnerId":"P2","position":2}],"chipGroupId":0})", true},
        {[] { net().exBattleFormation(3, "A", {"", "P2"}, -1); },
         envelope(266) + R"(,"avatarId":"A","partnerId":["","P2"],"number":3,"chipGroupId":-1})", true},
        {[] { net().sweepStage(5, 1, false); }, sweep + R"(,"stageId":5,"type":1,"isCost":false,"wishItemId":2001})",
         true},
        {[] { net().sweepStage(6, 2, true); }, sweep + R"(,"stageId":6,"type":2,"isCost":true,"wishItemId":0})", true},
        {[] { net().sweepStage(5, 1, false); }, sweep + R"(,"stageId":5,"type":1,"isCost":false,"wishItemId":0})",
         true},
        {[] { net().sendChatMsg(4, "Ahoy", GameObject::getObjectId("GameAccount-1-2")); },
         envelope(7001) + R"(,"destAccountId":"GameAccount-1-2","type":4,"content":"Ahoy"})", true},
    };
    hear({"ShowNetWait"});
    for (const auto& [ask, text, waits] : cases) {
        heard.clear();
        ask();
        client.settle();
        EXPECT_THAT(relay.takeRequests(), ElementsAre(text));
        EXPECT_EQ(heard.size(), waits) << text;
    }
}

TEST_F(Road, aBattleThatIsLeftCostsLittleAndGivesNothing) {
    enter();
    const uint64_t gold = account().getGold();
    const uint64_t energy = account().getEnergy();
    account().wish = {firstStage, 2001};
    ASSERT_TRUE(client.startStage(firstStage));
    relay.takeRequests();
    const Id battle = GameWorld::getInstance()->getRunningInstance()->getId();
    ordinaryStages().exitInstance(
        {.stageId = firstStage, .actId = 7, .instanceId = battle, .score = 9, .localCount = 2});
    client.settle();
    EXPECT_THAT(
        relay.takeRequests(),
        ElementsAre(head(210) + R"(,"stageId":101,"avatarId":")" + account().getCurrentGameAvatar()->getStringId() +
                        R"(","isWin":false,"cancel":true,"star":0,"localCount":2,"dest":"GameAccount-1-1",)"
                        R"("limit":[],"partnerId":[],"wishItemId":2001,"monsterList":[]})",
                    envelope(1010) + "}"));
    EXPECT_FALSE(client.reward);
    EXPECT_EQ(account().getGold(), gold);
    EXPECT_EQ(account().getEnergy(), energy - getTemplate<StageTemplate>(firstStage)->failConsumeResourceAmount);

    client.leaveStage();
    ordinaryStages().exitInstance({.stageId = firstStage, .instanceId = battle});  // it is gone
    client.settle();
    EXPECT_THAT(relay.takeRequests(), IsEmpty());
    expectAgreement();
}

TEST_F(Road, aWinWithoutAnyConditionMetIsOneStarWhereThereAreMore) {
    enter();
    for (const auto& [stage, stars] : {std::pair(firstStage, 3), std::pair(firstStage + 1, 1)}) {
        ASSERT_TRUE(client.startStage(stage));
        const Id battle = GameWorld::getInstance()->getRunningInstance()->getId();
        ordinaryStages().exitInstance({.stageId = stage, .instanceId = battle, .isWin = true, .cancel = false});
        client.settle();
        ASSERT_TRUE(client.reward);
        EXPECT_EQ(client.reward->reward.star, stars) << stage;
        client.leaveStage();
    }
}

// Levels rise, stages open and energy comes back on the way.
TEST_F(Road, clientAndServerAgreeAfterEveryBattle) {
    give({{"account", {{"level", 9}}}, {"fighterLevel", 5}});  // with room to grow
    enter();
    const uint64_t gold = account().getGold();
    uint32_t stage = firstStage, furthest = firstStage;
    const auto hasGrown = [this] { return account().getCurrentGameAvatar()->getLevel() > 5; };
    for (int battle = 0; battle < 8 || (!hasGrown() && battle < 40); ++battle) {  // who wins is luck
        SCOPED_TRACE("stage " + std::to_string(stage));
        ASSERT_TRUE(client.startStage(stage));
        ASSERT_TRUE(client.fight());
        EXPECT_EQ(client.reward.has_value(), client.isWon());
        client.leaveStage();
        expectAgreement();
        const auto* next = getTemplate<StageTemplate>(getTemplate<StageTemplate>(stage)->lockStageId);
        if (client.isWon() && next && next->minLevel <= account().getLevel()) stage = next->tmplId;
        if (!client.isWon()) stage = firstStage;
        furthest = std::max(furthest, stage);
    }
    EXPECT_THAT(client.complaints, IsEmpty());
    EXPECT_GT(furthest, firstStage + 1);
    EXPECT_GT(account().getGold(), gold);
    EXPECT_TRUE(hasGrown());
}

// A partner who has stood full at his limit rises by a trial that raises the account.
TEST_F(Road, theAccountGrowsBeforeThePartnersInATrial) {
    give({{"account", {{"level", 20}}}});
    enter();
    server.getTown().act(account().getStringId(), [](server::Turn& turn) {
        turn.me.addExp(*turn.me.fightingPartners().at(0), 100'000'000);
        turn.me.account.exp = accountLevelRow(20)->needExp - 1;
    });
    enter();
    const int before = account().getSelectedPartner(1)->getLevel();
    net().getElementInstance();
    client.settle();
    GameElementInstance& trials = account().trials().getElementInstance();
    uint32_t element = 1;
    while (!trials.isInstanceOpen(element)) ASSERT_LT(++element, 10u);
    int& exp = getTemplate<StageTemplate>(GameElementInstance::getStage(element, 0)->stageId)->rewardAllExp;
    const int usual = std::exchange(exp, 1);
    net().startElementInstance(element, 0);
    client.settle();
    net().endElementInstance({.isWin = true, .star = 3});
    client.settle();
    client.leaveStage();
    exp = usual;
    EXPECT_EQ(account().getLevel(), 21);
    EXPECT_GT(account().getSelectedPartner(1)->getLevel(), before);
    expectAgreement();
}

TEST_F(Road, energyIsFetchedAsItComesBack) {
    give({{"money", {{"energy", 100}}}});  // two short
    enter();
    const int interval = account().getTemplate()->energyRecoveryInterval;
    client.passTime(interval - 5);
    EXPECT_THAT(relay.takeRequests(), IsEmpty());
    for (const uint64_t energy : {101, 102}) {
        client.passTime(energy == 101 ? 6 : interval + 1);
        EXPECT_EQ(account().getEnergy(), energy);
    }
    relay.takeRequests();
    client.passTime(10 * interval);
    EXPECT_THAT(relay.takeRequests(), IsEmpty());
}

TEST_F(Road, aTaskToClaimIsKnownByItsOwnKind) {
    give({{"account", {{"level", 30}}}});
    enter();
    for (const uint8_t type : {1, 2, 3}) net().getTaskInfo(type);
    client.settle();
    const std::map<uint8_t, bool> listed = std::exchange(account().taskCanOperation, {});
    EXPECT_TRUE(listed.at(1)) << "growing is one";
    net().getTasksIsFinished();
    client.settle();
    EXPECT_EQ(listed, account().taskCanOperation);
}

TEST_F(Road, aFormationIsKept) {
    enter();
    const std::string hero = account().getCurrentGameAvatar()->getStringId();
    const Id second = account().getSelectedPartner(2)->getId();
    const std::vector<std::string> partners = {GameObject::getStringId(second)};
    net().setBattleFormation(hero, partners, -1);
    net().exBattleFormation(1, hero, partners, -1);
    client.settle();
    for (const bool isNextTime : {false, true}) {
        if (isNextTime) enter();
        EXPECT_EQ(account().getSelectedPartnerSize(), 1);
        EXPECT_EQ(account().getSelectedPartner(1)->getId(), second);
        EXPECT_THAT(account().getBattleFormation(1).partnerIds, ElementsAre(second));
    }
}

TEST_F(Road, anotherPlayerLeavesNothingOfTheFirst) {
    enter("Mara");
    const Id first = account().getId();
    enter("Corin");
    EXPECT_EQ(account().name, "Corin");
    EXPECT_FALSE(GameWorld::getInstance()->getGameObject(first));
    EXPECT_TRUE(account().getCurrentGameAvatar());
    EXPECT_EQ(GameObjectManager::getInstance()->getGameObjectsByType(ObjectKind::Avatar).size(), 1u);
}

TEST_F(Road, theIndicatorShowsUntilTheLastAnswer) {
    enter();
    hear({"ShowNetWait", "HideNetWait", "costFinaceFinished"});
    net().reqCostFinace(3, 1);
    net().reqCostFinace(3, 1);
    client.settle();
    EXPECT_THAT(heard,
                ElementsAre("ShowNetWait", "ShowNetWait", "HideNetWait", "costFinaceFinished", "costFinaceFinished"));

    heard.clear();  // the server may answer with news of its own
    relay.behave([](const Exchange&) {
        return Relay::packed(R"({"err":0,"op":1003,"accountId":"GameAccount-1-1","vipLevel":2,"vipPoints":70})");
    });
    net().reqCostFinace(3, 1);
    client.settle();
    EXPECT_THAT(heard, ElementsAre("ShowNetWait", "HideNetWait"));
    EXPECT_EQ(account().getVipLevel(), 2);
}

TEST_F(Road, someErrorsHaveAReactionOfTheirOwn) {
    enter();
    hear({"MessageError", "ExitInstance", "CheckChipCapacity", "ShowSysMsg", "ShowNotSaved"});
    const std::pair<const char*, const char*> cases[] = {
        {R"({"err":-27,"op":205})", "ShowSysMsg"},
        {R"({"err":-471,"op":210})", "ExitInstance"},
        {R"({"err":-27,"op":234})", "ExitInstance"},
        {R"({"err":-27,"op":260})", "ExitInstance"},
        {R"({"err":-27,"op":272})", "ExitInstance"},
        {R"({"err":-27,"op":2031})", "ExitInstance"},
        {R"({"err":-475,"op":205})", "CheckChipCapacity"},
        {R"({"err":-5,"op":205})", "ShowNotSaved"},  // which offers to send it again
    };
    for (const auto& [reply, reaction] : cases) {
        heard.clear();
        relay.behave([reply](const Exchange&) { return Relay::packed(reply); });
        net().chipBagExpand();
        client.settle();
        EXPECT_THAT(heard, ElementsAre("MessageError", reaction));
    }
    EXPECT_EQ(client.complaints.front(), "Not enough gold.");
}

TEST_F(Road, noSecretIsInAnyLogOrFile) {
    SetLoggingLevel(3);
    net().platformLogin("Mara", "channel", "game", "a-token-of-the-platform");
    client.settle();
    ASSERT_TRUE(client.logIn("Mara", "a-password-in-plain-letters"));
    relay.misbehaveAt(201, [](const Exchange&) { return ""; });
    EXPECT_FALSE(client.enterGame());
    relay.behave();
    resend();
    playFirstStage();
    SetLoggingLevel(2);

    std::vector<std::string> secrets = {"a-password-in-plain-letters",     "a-token-of-the-platform",
                                        ServerManager::getInstance()->sid, GameWorld::getInstance()->sid,
                                        NetSettings::get().packingKey,     NetSettings::get().loginSalt};
    for (const std::string& request : relay.takeRequests())
        if (request.starts_with(R"(/game {"op":201)"))
            secrets.push_back(Json::parse(request.substr(6))["passport"]["key"]);
    ASSERT_EQ(secrets.size(), 8u);
    std::string written = base::Files::get().readText(home.path + "players/town.db") +
                          base::Files::get().readText(home.path + "players/town.db-wal");
    EXPECT_THAT(written, HasSubstr("GameAccount-1-1"));
    for (const std::string& line : log.all) written += line;
    EXPECT_THAT(written, testing::AllOf(HasSubstr("reSendMessage"), HasSubstr("stageEnd")));
    for (const std::string& secret : secrets) EXPECT_EQ(written.find(secret), written.npos) << secret;
}

}  // namespace
