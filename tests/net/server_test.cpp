// What the game server lets pass, and what it keeps.
#include <signal.h>
#include <sys/wait.h>

#include <thread>

#include "Road.h"
#include "base/md5.h"
#include "engine/system/net.h"
#include "net/packing.h"
#include "net/settings.h"

using namespace qd;
using testing::HasSubstr;

namespace {

struct Server : Road {
    static constexpr int eliteStage = 1103;  // beside the third stage, three battles a day

    Json post(const Json& request) {
        std::string text;
        unpackText(server.answer("/game", packText(request.dump())).substr(packedHeaderSize), text);
        return Json::parse(text);
    }

    // In the client's session.
    Json ask(int op, const Json& keys = Json::object()) {
        Json request = {{"op", op}, {"passportId", "Mara"}, {"sid", GameWorld::getInstance()->sid}};
        request.update(keys);
        return post(request);
    }

    int refusal(int op, const Json& keys = Json::object()) { return -ask(op, keys)["err"].get<int>(); }

    int win(int stage) {
        if (const int refused = refusal(204, {{"stageId", stage}})) return refused;
        return refusal(210, {{"stageId", stage}, {"isWin", true}, {"star", 3}});
    }

    std::string stored() const { return base::Files::get().readText(home.path + "players/Mara.json"); }
};

TEST_F(Server, wantsTheRightPassword) {
    enter();
    for (const char* wrong : {"", "a & b = 100"}) EXPECT_FALSE(client.logIn("Mara", wrong));
    EXPECT_FALSE(client.logIn("\xff\xfe", password));
    EXPECT_EQ(client.complaints.at(1), "Your name or password is not right.");
    EXPECT_TRUE(client.logIn("../Mara", password));  // another player, in the same folder
    EXPECT_FALSE(std::filesystem::exists(home.path + "Mara.json"));
    EXPECT_EQ(Json::parse(server.answer("/servers", "sid=guessed"))["err"], -Refused::loginAgain);
}

TEST_F(Server, wantsALoginAndItsSession) {
    const auto logIn = [&](const std::string& salt) {
        const Json passport = {{"passportId", "Mara"}, {"time", 5}, {"key", base::md5(salt + "Mara5")}};
        return -post({{"op", 201}, {"passport", passport}})["err"].get<int>();
    };
    EXPECT_EQ(logIn(NetSettings::get().loginSalt), Refused::loginAgain);  // the platform hasn't seen her
    enter();
    EXPECT_EQ(logIn("guessed"), Refused::loginAgain);
    EXPECT_EQ(refusal(1010), 0);
    EXPECT_EQ(refusal(1010, {{"sid", ""}}), Refused::loggedInElsewhere);
    EXPECT_EQ(refusal(1010, {{"passportId", "Corin"}}), Refused::loginAgain);
    EXPECT_EQ(logIn(NetSettings::get().loginSalt), 0);
    EXPECT_EQ(refusal(1010), Refused::loggedInElsewhere);
}

TEST_F(Server, refusesWhatIsNotAllowedAndKeepsNothingOfIt) {
    give({{"money", {{"energy", 5}, {"superMoney", 60}}}});
    enter();
    const std::string before = stored();
    struct Case {
        int op;
        const char* keys;
        int error;
    };
    const Case cases[] = {
        {204, R"({"stageId":101})", Refused::notEnoughEnergy},
        {204, R"({"stageId":102})", Refused::stageClosed},
        {204, R"({"stageId":1103})", Refused::stageClosed},
        {204, R"({"stageId":4711})", Refused::noSuchThing},
        {210, R"({"stageId":101,"isWin":true,"star":3})", Refused::stageClosed},  // it was never begun
        {240, R"({"type":3,"buyCount":9})", Refused::notEnoughGems},              // enough for the first
        {240, R"({"type":2,"buyCount":1})", Refused::noSuchThing},
        {248, R"({"stageId":1103})", Refused::stageClosed},
        {223, R"({"partners":[{"partnerId":"GamePartner-1-7","position":1}]})", Refused::noSuchThing},
        {266, R"({"avatarId":"GameAvatar-1-7","partnerId":[],"number":1,"chipGroupId":0})", Refused::noSuchThing},
        {204, R"({"stageId":[]})", Refused::unknown},
        {9999, "{}", Refused::unknown},
    };
    for (const auto& [op, keys, error] : cases) EXPECT_EQ(refusal(op, Json::parse(keys)), error) << op << keys;
    EXPECT_EQ(stored(), before);
    expectAgreement();
}

TEST_F(Server, outlivesRequestsThatMakeNoSense) {
    enter();
    for (int op = 200; op <= 400; ++op) EXPECT_EQ(ask(op)["op"], op);
    for (const char* text : {"[]", "7", "{}", R"({"op":201})", R"({"op":"x"})"})
        EXPECT_NE(post(Json::parse(text))["err"], 0) << text;
    for (const char* path : {"/game", "/platform", "/servers", "/update", "/"})
        for (const char* body : {"", "%", "=&=%f", "00000003abc"}) EXPECT_NE(server.answer(path, body), "");
    EXPECT_EQ(win(firstStage), 0);
}

TEST_F(Server, countsTheBattlesOfADay) {
    give({{"money", {{"energy", 500}, {"superMoney", 1000}}}});
    enter();
    for (const int stage : {101, 102, 103}) ASSERT_EQ(win(stage), 0);
    EXPECT_EQ(win(eliteStage), Refused::levelTooLow);
    for (int i = 0; i < 40 && win(eliteStage) == Refused::levelTooLow; ++i) win(firstStage);
    const auto battlesLeft = [&] {
        int left = 0;
        while (left < 9 && win(eliteStage) == 0) ++left;
        return left;
    };
    EXPECT_EQ(battlesLeft(), 2);

    enter();
    const uint64_t gems = account().getSuperMoney();
    net().reqStageCostCount(eliteStage);
    client.settle();
    EXPECT_LT(account().getSuperMoney(), gems);
    expectAgreement();
    EXPECT_EQ(battlesLeft(), 3);

    client.passTime(24 * 3600);
    EXPECT_EQ(battlesLeft(), 3);
}

TEST_F(Server, sharesItsPortWithNobody) {
    server.start();
    EXPECT_EQ(GameServer({.port = server.getPort(), .players = home.path + "others"}).getPort(), -1);
}

// The two programs, started far from their data.
struct Programs : testing::Test {
    Home home;
    pid_t server = 0;
    std::string port;

    ~Programs() override { killServer(); }

    FILE* run(const std::string& command) const {
        return popen(("cd /; export XDG_DATA_HOME=" + home.path + "; " + command).c_str(), "r");
    }

    void startServer() {
        output = run("echo $$; exec " BUILD_DIR "/bin/gameserver --port 0 2>/dev/null");
        char number[16] = "";
        ASSERT_EQ(std::fscanf(output, "%d Listening on port %15s", &server, number), 2);
        port = number;
    }

    void killServer() {
        if (server > 0) kill(std::exchange(server, 0), SIGKILL);
        if (output) pclose(std::exchange(output, nullptr));
    }

    std::string client(const std::string& options) const {
        FILE* printed = run(BUILD_DIR "/bin/client --port " + port + " " + options + " 2>&1");
        std::string text;
        for (int c; (c = std::fgetc(printed)) != EOF;) text += char(c);
        return pclose(printed) == 0 ? text : "failed: " + text;
    }

 private:
    FILE* output = nullptr;
};

TEST_F(Programs, theNextRunShowsTheAccountRicher) {
    startServer();
    const std::string played = client("--play 1");
    EXPECT_THAT(played, testing::AllOf(HasSubstr("1 Lanternport at 127.0.0.1:" + port), HasSubstr("2000 gold"),
                                       HasSubstr("First lamp: won"), HasSubstr("reward: ")));
    killServer();
    EXPECT_THAT(client(""), HasSubstr("failed: No login."));
    startServer();
    const std::string next = client("");
    const std::string money = next.substr(next.find("money: "), 40);
    EXPECT_THAT(played.substr(played.rfind("money: ")), testing::StartsWith(money));
    EXPECT_GT(std::stoi(money.substr(7)), 2000);
}

// In each round a copy of the server books wins without pause, from the same start, and is killed a little later.
TEST_F(Server, aKillAtAnyMomentLeavesAWholeFile) {
    give({{"money", {{"energy", 1'000'000}}}});
    enter();
    engine::HttpClient::get().shutDown();  // no thread may hold a lock across a fork
    for (int round = 0; round < 20; ++round) {
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        const pid_t child = fork();
        if (child == 0) {
            while (win(firstStage) == 0 && write(told[1], "+", 1) == 1) {
            }
            _exit(1);
        }
        close(told[1]);
        char wins[4096];
        ASSERT_EQ(read(told[0], wins, 1), 1);
        std::this_thread::sleep_for(std::chrono::microseconds(round * 370));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const int answered = 1 + int(read(told[0], wins, sizeof wins));
        close(told[0]);

        const Json file = Json::parse(stored(), nullptr, false);
        ASSERT_FALSE(file.is_discarded());
        const int booked = file["data"]["stages"][0]["totalTimes"];
        EXPECT_THAT(booked - answered, testing::AnyOf(0, 1));  // the last may not have been told any more
    }
}

}  // namespace
