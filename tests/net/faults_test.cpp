// A server that misbehaves: nothing falls over, no balance is wrong afterwards, and the player can try again.
#include <atomic>
#include <future>

#include "Road.h"
#include "engine/system/net.h"
#include "net/HttpManager.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "wire/packing.h"

using namespace qd;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int gameLogin = 201, snapshot = 202, startStage = 204, endStage = 210, formation = 266, energy = 1010;

struct Faults : Road {
    // Fights the first stage, whose result meets a fault.
    void loseTheReward(Relay::Behaviour fault, int patience = 30) {
        enter();
        before = belongings();
        relay.misbehaveAt(endStage, std::move(fault));
        engine::HttpClient::get().setReadTimeout(patience);
        playFirstStage();
        engine::HttpClient::get().setReadTimeout(30);
        expectTroubleOnly();
    }

    void expectTroubleOnly() {
        EXPECT_EQ(std::exchange(client.complaints, {}).size(), 1u);
        EXPECT_FALSE(client.reward);
        EXPECT_EQ(Json::diff(before, belongings()), Json::array());
    }

    void expectTheRewardOnce() {
        relay.behave();
        net().reSendMessage();
        net().reSendMessage();  // an impatient player
        client.settle();
        resend();
        EXPECT_THAT(client.complaints, IsEmpty());
        ASSERT_TRUE(client.reward);
        EXPECT_EQ(account().getGameStageByTmplId(firstStage)->totalTimes, 1u);
        client.leaveStage();
        expectAgreement();
    }

    Json before;
};

// What comes back in place of a good answer to an op.
std::vector<std::string> nonsenseFor(int op) {
    const std::string head = R"({"err":0,"op":)" + std::to_string(op);
    const std::string page = "<html><h1>Bad Gateway</h1></html>";
    std::vector<std::string> answers = {
        "",
        "no web server at all\r\n\r\n",
        Relay::http(page, 502),
        Relay::http(page),
        Relay::http(""),
        Relay::http(head + "}"),  // not packed
        Relay::http("-0000005hello"),
        Relay::http("00102400" + std::string(102400, 'x')),
        Relay::http(packText(head + R"(,"stageId":101,"isWin":true})")),  // the line has no end
    };
    for (const std::string& json : std::initializer_list<std::string>{
             "null", "7", "[]", "{}", R"({"err":0})", R"({"op":204})", R"({"err":"0","op":[]})",
             R"({"err":0,"op":9999})", head + "}", std::string(500'000, '['),
             head + R"(,"data":[],"passport":7,"stageId":"101","isWin":1,"energy":"full","fightFormation":[]})"})
        answers.push_back(Relay::packed(json));
    return answers;
}

TEST_F(Faults, noAnswer) {
    hear({"ShowNoNetwork"});
    loseTheReward([](const Exchange&) { return ""; });
    EXPECT_THAT(heard, ElementsAre("ShowNoNetwork"));
    expectTheRewardOnce();
}

// Whoever starts it anew hears of it, and nobody else.
TEST_F(Faults, theGamesOwnServerIsBackBeforeAnybodyMissesIt) {
    enter();
    engine::findOwnServer = [this] { return engine::OwnServer{.httpPort = relay.getPort()}; };
    listeners.add(ev::SendingAgain, [this](base::Event&) { relay.behave(); });
    relay.misbehaveAt(endStage, [](const Exchange&) { return ""; });
    playFirstStage();
    engine::findOwnServer = nullptr;
    EXPECT_THAT(client.complaints, IsEmpty());
    EXPECT_TRUE(client.reward);
}

TEST_F(Faults, anAnswerAfterTheTimeOut) {
    const auto answerTooLate = [](const Exchange& exchange) {
        const std::string answer = Relay::passOn(exchange);
        exchange.waitForHangUp();
        return answer;
    };
    loseTheReward(answerTooLate, 1);
    expectTheRewardOnce();
}

TEST_F(Faults, anErrorPage) {
    hear({"ShowNetWait", "HideNetWait", "MessageError", "ShowTimeOut"});
    loseTheReward([](const Exchange&) { return Relay::http("<html>Try later</html>", 503); });
    EXPECT_THAT(std::vector(heard.end() - 4, heard.end()),
                ElementsAre("ShowNetWait", "HideNetWait", "MessageError", "ShowTimeOut"));
    expectTheRewardOnce();
}

// Once on the wire, and once by a proxy that passes the rest on as if it were all.
TEST_F(Faults, aRewardCutOffAtAnyByte) {
    std::string body;
    loseTheReward([&](const Exchange& exchange) { return body = exchange.askServer(), ""; });
    const std::string wire = Relay::http(body);
    for (size_t size = 0; size < wire.size() + body.size() && !HasFailure(); ++size) {
        SCOPED_TRACE(size);
        const std::string cut =
            size < wire.size() ? wire.substr(0, size) : Relay::http(body.substr(0, size - wire.size()));
        relay.behave([cut](const Exchange&) { return cut; });
        resend();
        expectTroubleOnly();
    }
    expectTheRewardOnce();
}

TEST_F(Faults, aLoginCutOffAtAnyByte) {
    std::atomic<size_t> size = 0;
    std::string body;
    relay.behave([&](const Exchange& exchange) {
        if (!exchange.request.ends_with("&my=1") && exchange.op != snapshot) return Relay::passOn(exchange);
        if (size == 0) body = exchange.askServer();
        return Relay::http(body.substr(0, size));
    });
    hear({"platformLogin", "gameInit"});
    client.logIn("Mara", password);
    for (; heard.empty() && size < 1000; resend()) ++size;
    EXPECT_EQ(ServerManager::getInstance()->getAccountCount(), 1u);
    EXPECT_EQ(std::exchange(client.complaints, {}).size(), size.exchange(0));

    client.enterGame();
    for (; heard.size() == 1 && size < 10'000; resend()) ++size;
    EXPECT_EQ(client.complaints.size(), size);
    ASSERT_THAT(heard, ElementsAre("platformLogin", "gameInit"));
    expectAgreement();
}

TEST_F(Faults, nonsenseForAReward) {
    expectedErrors = {"] reply "};
    loseTheReward([](const Exchange& exchange) { return exchange.askServer(), ""; });
    for (const std::string& nonsense : nonsenseFor(endStage)) {
        SCOPED_TRACE(nonsense.substr(0, 80));
        relay.behave([nonsense](const Exchange&) { return nonsense; });
        resend();
        expectTroubleOnly();
    }
    expectTheRewardOnce();
}

TEST_F(Faults, anAnswerThatIsBrokenOnceIsAskedForAgain) {
    enter();
    std::atomic<bool> wasBroken = false;
    relay.behave([&](const Exchange& exchange) {
        const std::string answer = exchange.askServer();
        return Relay::http(exchange.op == endStage && !wasBroken.exchange(true) ? "nonsense" : answer);
    });
    playFirstStage();
    EXPECT_TRUE(client.reward);
    EXPECT_THAT(client.complaints, IsEmpty());
    client.leaveStage();
    expectAgreement();
}

TEST_F(Faults, nonsenseAtEveryOtherStep) {
    expectedErrors = {"] reply ", "names no account"};
    enter();
    const std::string hero = account().getCurrentGameAvatar()->getStringId();
    const std::pair<int, std::function<void()>> steps[] = {
        {gameLogin, [&] { client.enterGame(); }},
        {snapshot, [] { net().gameInit(); }},
        {energy, [] { net().getEnergy(); }},
        {formation, [&] { net().exBattleFormation(1, hero, {}, -1); }},
        {startStage, [&] { client.startStage(firstStage); }},
    };
    before = belongings();
    for (const auto& [op, ask] : steps)
        for (const std::string& nonsense : nonsenseFor(op)) {
            SCOPED_TRACE(std::to_string(op) + ": " + nonsense.substr(0, 80));
            relay.misbehaveAt(op, [nonsense](const Exchange&) { return nonsense; });
            ask();
            client.settle();
            expectTroubleOnly();
        }
    EXPECT_EQ(account().getSelectedPartnerSize(), 2);
    relay.behave();
    playFirstStage();
    EXPECT_TRUE(client.reward);
}

// Each key of what the login's steps bring is missing, of another type or huge. Whoever isn't let in can try again.
TEST_F(Faults, loginsWithSpoiltAnswers) {
    expectedErrors = {"] reply "};
    for (const std::string step : {"/platform", "/servers", "/notice", "/game"}) {
        const auto isHere = [step](const Exchange& exchange) {
            return exchange.path == step && (step != "/game" || exchange.op == gameLogin);
        };
        const auto write = step == "/game" ? Relay::packed : [](const std::string& json) { return Relay::http(json); };
        std::string good;
        relay.behave([&](const Exchange& exchange) {
            const std::string answer = exchange.askServer();
            if (isHere(exchange) && (step != "/game" || !unpackText(answer.substr(packedHeaderSize), good)))
                good = answer;
            return Relay::http(answer);
        });
        enter();
        const Json whole = Json::parse(good);
        const Json leaves = whole.flatten();
        for (const auto& [key, value] : leaves.items()) {
            const Json::json_pointer place(key);
            const bool isText = value.is_string();
            for (const Json& other : {Json(), Json(isText ? Json(7) : Json("7")),
                                      isText ? Json(std::string(5000, 'x')) : Json(UINT64_MAX)}) {
                SCOPED_TRACE(step + " " + key + " " + other.dump().substr(0, 20));
                Json spoilt = whole;
                spoilt[place] = other;
                if (other.is_null() && spoilt[place.parent_pointer()].is_object())
                    spoilt[place.parent_pointer()].erase(place.back());
                relay.behave([=](const Exchange& exchange) {
                    return isHere(exchange) ? write(spoilt.dump()) : Relay::passOn(exchange);
                });
                if (client.logIn("Mara", password)) client.enterGame();
            }
        }
        relay.behave();
        enter();
        expectAgreement();
    }
}

TEST_F(Faults, aBattleOfAStageThatNobodyKnows) {
    expectedErrors = {"can't begin"};
    enter();
    hear({"MessageError"});
    relay.misbehaveAt(startStage,
                      [](const Exchange&) { return Relay::packed(R"({"err":0,"op":204,"stageId":4711})"); });
    EXPECT_FALSE(client.startStage(firstStage));
    EXPECT_THAT(heard, ElementsAre("MessageError"));
    EXPECT_THAT(client.complaints, ElementsAre("This stage is not open yet."));
}

// In one body, on one connection, and in place of the next answer.
TEST_F(Faults, aRewardThatComesTwice) {
    enter();
    std::string reward;
    relay.behave([&](const Exchange& exchange) {
        if (!reward.empty()) return Relay::http(reward);
        if (exchange.op != endStage) return Relay::passOn(exchange);
        reward = exchange.askServer();
        return Relay::http(reward + reward) + Relay::http(reward);
    });
    playFirstStage();
    EXPECT_THAT(std::exchange(client.complaints, {}), SizeIs(1));  // of the energy poll
    expectTheRewardOnce();
}

TEST_F(Faults, answersThatChangePlaces) {
    enter();
    GameWorld::getInstance()->setBattleEntranceData(
        {.logicName = "OrdinaryBattleEntranceLogic", .stageId = firstStage});
    std::string held = Relay::http("");
    relay.behave([&](const Exchange& exchange) { return std::exchange(held, Relay::passOn(exchange)); });
    net().getStatisticsInfo();
    net().getAccountIconInfo();
    net().startStage(firstStage, 0, -1);
    client.settle();
    EXPECT_THAT(client.complaints, IsEmpty());  // each is asked once more, and gets its own
    relay.behave();
    win();
    EXPECT_TRUE(client.reward);
}

// The purchase doesn't wait for it, and the old balance doesn't wipe out what was bought.
TEST_F(Faults, aStalledPollHoldsUpNoTap) {
    enter();
    const uint64_t had = account().getEnergy();
    std::promise<void> polled, bought;
    std::atomic<int> polls = 0;
    const auto isPolled = polled.get_future().share(), isBought = bought.get_future().share();
    relay.behave([&](const Exchange& exchange) {
        if (exchange.op != energy) isPolled.wait();
        const std::string answer = Relay::passOn(exchange);
        if (exchange.op == energy && ++polls == 1) {
            polled.set_value();
            EXPECT_EQ(isBought.wait_for(std::chrono::seconds(20)), std::future_status::ready);
        }
        return answer;
    });
    listeners.add("HideNetWait", [&, isFirst = true](base::Event&) mutable {
        if (std::exchange(isFirst, false)) bought.set_value();
    });
    net().getEnergy();
    net().reqCostFinace(3, 1);
    client.settle();
    EXPECT_GT(account().getEnergy(), had);
    expectAgreement();
}

TEST_F(Faults, aQuestionThatWaitsIsNotAskedTwice) {
    enter();
    for (int times = 0; times < 5; ++times) net().getEnergy();
    client.settle();
    EXPECT_THAT(relay.takeRequests(), SizeIs(2));  // the first was on its way
}

TEST_F(Faults, aPollThatIsOvertakenByANewLoginIsForgotten) {
    enter();
    net().getEnergy();
    net().reqCostFinace(3, 1);  // would have it asked again
    GameWorld::getInstance()->sid = "that of the next login";
    client.settle();
    EXPECT_THAT(relay.takeRequests(), SizeIs(2));
}

// Its answer would bring back yesterday, and the new day would begin once more.
TEST_F(Faults, aPollThatSleptWithTheComputerIsAskedAgain) {
    struct : base::Clock {
        base::Clock& before = base::Clock::get();
        std::atomic<int64_t> slept = 0;
        int64_t wallMs() const override { return before.wallMs() + slept; }
        int64_t steadyNs() const override { return before.steadyNs(); }
    } clock;
    enter();
    base::Clock::set(&clock);
    hear({"NewDay"});
    relay.behave([&](const Exchange& exchange) {
        const std::string answer = Relay::passOn(exchange);
        clock.slept = 86'400'000;
        return answer;
    });
    net().getEnergy();
    client.settle();
    EXPECT_THAT(heard, ElementsAre("NewDay"));
    base::Clock::set(&clock.before);
}

TEST_F(Faults, aPurchaseWhoseAnswerIsLostIsMadeOnce) {
    enter();
    relay.behave([](const Exchange& exchange) { return exchange.askServer().substr(0, 0); });
    net().reqCostFinace(3, 1);
    client.settle();
    relay.behave();
    net().getMail(true);  // by a page behind the dialog, at the turn of the day
    client.settle();
    resend();
    EXPECT_EQ(account().getFinanceCostCount("energy"), 1);
    expectAgreement();
}

// It may rely on that, as a battle does on its team. Two quick steps behind it are two.
TEST_F(Faults, whatIsAskedNextDoesNotOvertakeWhatGotLost) {
    enter();
    const std::string hero = account().getCurrentGameAvatar()->getStringId();
    const std::function<void()> waysOn[] = {
        [] { net().reSendMessage(); }, [] { net().resendUnasked(); },  // the dialog has gone with its scene
    };
    for (const auto& goOn : waysOn) {
        relay.misbehaveAt(formation, [](const Exchange&) { return ""; });
        net().exBattleFormation(1, hero, {}, -1);
        for (int step = 0; step < 2; ++step) net().reqCostFinace(3, 1);
        client.settle();
        EXPECT_THAT(relay.takeRequests(), SizeIs(1));
        relay.behave();
        goOn();
        client.settle();
        EXPECT_THAT(relay.takeRequests(), SizeIs(3));
    }
    EXPECT_EQ(account().getFinanceCostCount("energy"), 2);  // more aren't for sale in a day
    expectAgreement();
}

TEST_F(Faults, aPollThatGotLostAsABattleLoadedDoesNotCoverIt) {
    enter();
    hear({"ShowNetWait"});
    relay.misbehaveAt(energy, [](const Exchange&) { return ""; });
    net().getEnergy();
    client.settle();
    relay.behave();
    net().resendUnasked();
    client.settle();
    EXPECT_THAT(relay.takeRequests(), SizeIs(2));
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(Faults, anUnreadableEndOfABattleThatWasLeftIsNotAskedForInTheNext) {
    enter();
    hear({"ExitInstance"});
    relay.misbehaveAt(endStage, [](const Exchange&) { return Relay::http(""); });
    net().endStage({.stageId = firstStage});
    client.settle();
    EXPECT_THAT(relay.takeRequests(), SizeIs(2));  // it is repeated once
    relay.behave();
    net().resendUnasked();
    client.settle();
    EXPECT_THAT(relay.takeRequests(), IsEmpty());
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(Faults, plainAnswersFindTheirCallbacksInAnyOrder) {
    std::promise<void> secondIsBack;
    relay.behave([first = secondIsBack.get_future().share()](const Exchange& exchange) {
        if (exchange.request == "first") first.wait();
        return Relay::http(exchange.request);
    });
    HttpManager http;
    http.setUrl("http://127.0.0.1:" + std::to_string(relay.getPort()) + "/echo");
    hear({"HideNetWait"});
    http.sendMessage("first", [&](const char* text) { heard.push_back(std::string("1 ") + text); }, true);
    http.sendMessage(
        "second",
        [&](const char* text) {
            heard.push_back(std::string("2 ") + text);
            secondIsBack.set_value();
        },
        true);
    client.settle();
    EXPECT_THAT(heard, ElementsAre("2 second", "1 first", "HideNetWait"));
}

TEST_F(Faults, aResendRepeatsTheLoginAndNotTheReportBehindIt) {
    ASSERT_TRUE(client.logIn("Mara", password));
    relay.misbehaveAt(gameLogin, [](const Exchange&) { return ""; });
    net().login(1, "", "", "", "");
    net().sendBugReport(BugReportStep::gameLoginSent);
    client.settle();
    EXPECT_THAT(client.complaints, ElementsAre("server no start"));
    relay.behave();
    resend();
    EXPECT_TRUE(getCurrentGameAccount());
}

TEST_F(Faults, aLoginGoesOnAfterLostOrBrokenNotices) {
    hear({"platformLogin", "ShowLoginNotice"});
    relay.behave([](const Exchange& exchange) { return exchange.path == "/notice" ? "" : Relay::passOn(exchange); });
    EXPECT_FALSE(client.logIn("Mara", password));
    relay.behave([](const Exchange& exchange) {
        return exchange.path == "/notice" ? Relay::http("<html>") : Relay::passOn(exchange);
    });
    resend();
    EXPECT_THAT(heard, ElementsAre("platformLogin"));
}

}  // namespace
