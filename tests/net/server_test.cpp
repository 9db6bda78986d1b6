// What the game server lets pass, and what it keeps.
#include <httplib.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/wait.h>

#include <deque>

#include "../server/FullDisk.h"
#include "Road.h"
#include "base/md5.h"
#include "frame/Town.h"
#include "net/ServerManager.h"
#include "wire.h"
#include "wire/packing.h"
#include "wire/settings.h"

using namespace qd;
using server::Refused;
using testing::HasSubstr;

namespace {

struct Server : Road {
    Json post(const std::string& request, const std::string& platformSid = "") {
        std::string text;
        unpackText(server.answer("/game", packTextLoosely(request), {platformSid}).substr(packedHeaderSize), text);
        return Json::parse(text);
    }

    // In the client's session.
    Json ask(int op, const Json& keys = Json::object()) {
        Json request = {{"op", op}, {"passportId", "Mara"}, {"sid", GameWorld::getInstance()->sid}};
        request.update(keys);
        return post(request.dump());
    }

    int refusal(int op, const Json& keys = Json::object()) { return -ask(op, keys)["err"].get<int>(); }

    int win(int stage) {
        if (const int refused = refusal(204, {{"stageId", stage}})) return refused;
        return refusal(210, {{"stageId", stage}, {"isWin", true}, {"star", 3}});
    }
};

TEST_F(Server, wantsTheRightPassword) {
    expectedErrors = {"invalid UTF-8"};
    enter();
    for (const char* wrong : {"", "a & b = 100"}) EXPECT_FALSE(client.logIn("Mara", wrong));
    EXPECT_FALSE(client.logIn("\xff\xfe", password));
    EXPECT_EQ(client.complaints.at(1), "Your name or password is not right.");
    EXPECT_TRUE(client.logIn("Mara' OR '1", "another"));  // another player
    EXPECT_EQ(ServerManager::getInstance()->getAccount(1)->name, "Mara' OR '1");
    EXPECT_EQ(Json::parse(server.answer("/servers", "sid=guessed"))["err"], -Refused::loginAgain);
}

TEST_F(Server, wantsALoginAndItsSession) {
    const std::string salt = NetSettings::get().loginSalt;
    const auto logIn = [&](const std::string& salt, const std::string& platformSid) {
        const Json passport = {{"passportId", "Mara"}, {"time", 5}, {"key", base::md5(salt + "Mara5")}};
        return -post(Json{{"op", 201}, {"passport", passport}}.dump(), platformSid)["err"].get<int>();
    };
    enter("Corin");
    const std::string corins = ServerManager::getInstance()->sid;
    enter();
    const std::string maras = ServerManager::getInstance()->sid;
    EXPECT_EQ(logIn("guessed", maras), Refused::loginAgain);
    EXPECT_EQ(logIn(salt, ""), Refused::loginAgain);
    EXPECT_EQ(logIn(salt, corins), Refused::loginAgain);
    EXPECT_EQ(refusal(1010), 0);
    EXPECT_EQ(refusal(1010, {{"sid", ""}}), Refused::loggedInElsewhere);
    EXPECT_EQ(refusal(1010, {{"passportId", "Pearl"}}), Refused::loginAgain);
    EXPECT_EQ(logIn(salt, maras), 0);
    EXPECT_EQ(refusal(1010), Refused::loggedInElsewhere);
}

TEST_F(Server, outlivesRequestsThatMakeNoSense) {
    enter();
    for (int op = 200; op <= 400; ++op) EXPECT_EQ(ask(op)["op"], op);
    std::string manyKeys = "{";
    for (int key = 0; key < 100'000; ++key) manyKeys += '"' + std::to_string(key) + "\":0,";
    const std::string deep = std::string(60'000, '[') + std::string(60'000, ']');
    for (const std::string& text :
         std::initializer_list<std::string>{"[]", "7", "{}", R"({"op":201})", R"({"op":"x"})", deep,
                                            R"({"op":201,"passport":)" + deep + "}", manyKeys + R"("op":1010})"})
        EXPECT_NE(post(text)["err"], 0) << text.substr(0, 50);
    for (const char* path : {"/game", "/platform", "/servers", "/update", "/"})
        for (const char* body : {"", "%", "=&=%f", "00000003abc"}) EXPECT_NE(server.answer(path, body), "");
    EXPECT_EQ(win(firstStage), 0);
}

// A connection to the server that has said this much.
struct Caller {
    const int line = socket(AF_INET, SOCK_STREAM, 0);

    Caller(int port, const std::string& said = "") {
        const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        send(line, said.data(), said.size(), MSG_NOSIGNAL);
    }
    ~Caller() { close(line); }

    std::string status() const {
        char head[12] = "";
        return recv(line, head, sizeof head, MSG_WAITALL) == sizeof head ? std::string(head + 9, 3) : "none";
    }
    bool isStillHeard() const {
        char byte;
        return recv(line, &byte, 1, MSG_DONTWAIT) < 0;
    }
};

// What a caller who then says no more hears.
std::string statusOf(const GameServer& server, const std::string& asked, const std::string& rest = "\r\n") {
    const Caller caller(server.getPort(), asked + " HTTP/1.1\r\nHost: here\r\n" + rest);
    shutdown(caller.line, SHUT_WR);
    return caller.status();
}

TEST_F(Server, isHeldUpByNoStranger) {
    server.start();
    std::deque<Caller> silent;
    for (int i = 0; i < 20; ++i) {
        silent.emplace_back(server.getPort());
        EXPECT_EQ(statusOf(server, "POST /notice", "Content-Length: 0\r\n\r\n"), "200");
    }
    EXPECT_TRUE(silent.front().isStillHeard());  // nobody had to wait for its end
    const std::string tooLong(server::longestBody + 1, 'x');
    EXPECT_EQ(statusOf(server, "POST /game", "Content-Length: 999999\r\n\r\n" + tooLong), "none");
    EXPECT_EQ(statusOf(server, "POST /game", "X-Endless: " + tooLong), "431");
    EXPECT_EQ(statusOf(server, "PUT /game", "Content-Length: 9999\r\n\r\n"), "400");
}

TEST_F(Server, givesAwayNothingButPackages) {
    const std::string folder = home.path + "updates/";
    std::filesystem::create_directories(folder);
    for (const char* file : {"updates/101.zip", "updates/notes.txt", "secret.zip"})
        base::Files::get().write(home.path + file, "text");
    GameServer other{{.port = 0, .players = home.path + "others", .updates = folder}};
    other.start();
    const std::pair<const char*, const char*> cases[] = {{"GET /packages/101.zip", "200"},
                                                         {"HEAD /packages/101.zip", "400"},
                                                         {"GET /packages/notes.txt", "404"},
                                                         {"GET /packages/../secret.zip", "404"},
                                                         {"GET /packages/%2e%2e%2fsecret.zip", "404"},
                                                         {"GET /packages/101.zip/", "404"},
                                                         {"GET /packages/", "404"},
                                                         {"GET /", "404"}};
    for (const auto& [asked, status] : cases) EXPECT_EQ(statusOf(other, asked), status) << asked;
}

// Bytes that come one at a time, passwords that are guessed, and the players in between. How busy the computer is tells
// a server without that crowd, asked by the same players.
TEST_F(Server, letsNoPlayerWaitForGuessersOrSlowLines) {
    using Time = std::chrono::steady_clock;
    enter();
    server.start();
    GameServer quietServer{{.port = 0, .players = home.path + "quiet"}};
    quietServer.start();
    const auto ask = [](GameServer& asked, const char* path, const std::string& body) {
        httplib::Client client("127.0.0.1", asked.getPort());
        return bool(client.Post(path, body, "text/plain"));
    };
    const std::string poll =
        packText(Json{{"op", 1010}, {"passportId", "Mara"}, {"sid", GameWorld::getInstance()->sid}}.dump());
    const auto areHeldUp = [&] {
        std::mutex lock;
        Time::duration crowded{}, quiet{};  // the slowest answers
        std::deque<std::thread> players;
        for (int i = 0; i < 64; ++i)
            players.emplace_back([&] {
                for (int request = 0; request < 5; ++request) {
                    std::this_thread::sleep_for(std::chrono::milliseconds(500));  // more than any game asks
                    const auto began = Time::now();
                    EXPECT_TRUE(ask(server, "/game", poll));
                    const auto between = Time::now();
                    EXPECT_TRUE(ask(quietServer, "/game", poll));
                    const std::lock_guard guard(lock);
                    crowded = std::max(crowded, between - began);
                    quiet = std::max(quiet, Time::now() - between);
                }
            });
        for (std::thread& player : players) player.join();
        return crowded > std::chrono::milliseconds(500) + 2 * quiet;
    };

    std::atomic<bool> isOver = false;
    std::deque<std::thread> others;
    others.emplace_back([&] {
        std::deque<Caller> slow;
        for (int i = 0; i < 260; ++i) slow.emplace_back(server.getPort(), "POST /game HTTP/1.1\r\nX-Slow: ");
        for (; !isOver; std::this_thread::sleep_for(std::chrono::milliseconds(100)))
            for (const Caller& line : slow) send(line.line, "x", 1, MSG_NOSIGNAL);
    });
    for (int i = 0; i < 64; ++i)
        others.emplace_back([&] {
            while (!isOver) ask(server, "/platform", "user=Mara&password=guessed");
        });
    const auto began = Time::now();
    EXPECT_FALSE(areHeldUp() && areHeldUp() && areHeldUp());

    const auto asked = Time::now();
    server.stop();
    EXPECT_LT(Time::now() - asked, asked - began);  // it waits for none of the slow lines
    isOver = true;
    for (std::thread& other : others) other.join();
}

// Damaged books stay shut until there is room for their good copy. An open stake comes back when it can.
TEST_F(Server, tellsOfAFullDiskAndOpensWhenThereIsRoom) {
    expectedErrors = {"the store: ", "is damaged", "the pier can't book"};
    const std::string folder = home.path + "others", form = "user=Mara&password=secret";
    const auto refusal = [&](GameServer& other) {
        return -Json::parse(other.answer("/platform", form))["err"].get<int>();
    };
    {
        GameServer other({.port = 0, .players = folder});
        EXPECT_EQ(refusal(other), 0);
        other.getTown().transact([](server::Store& store) {
            store.write("stakes", "", R"({"byAccount":{"GameAccount-1-1":{"currency":"gold","amount":5}}})");
        });
    }
    for (const bool isDamaged : {false, true}) {
        if (isDamaged) std::filesystem::resize_file(folder + "/town.db", 10'000);
        std::optional<FullDisk> fullDisk(std::in_place);
        GameServer other({.port = 0, .players = folder});
        EXPECT_EQ(refusal(other), isDamaged ? Refused::noRoomToOpen : Refused::cannotSave);
        fullDisk.reset();
        EXPECT_EQ(refusal(other), 0);
        EXPECT_EQ(other.answer("/notice", "").find("damaged") != std::string::npos, isDamaged);
    }
}

TEST_F(Server, sharesItsPortWithNobodyAndLeavesItAtOnce) {
    const auto portOfNext = [this] {
        return GameServer({.port = server.getPort(), .players = home.path + "others"}).getPort();
    };
    server.start();
    EXPECT_EQ(statusOf(server, "GET /"), "404");
    EXPECT_EQ(portOfNext(), -1);
    server.stop();
    EXPECT_EQ(portOfNext(), server.getPort());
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
        output = run("echo $$; exec '" BUILD_DIR "/bin/gameserver' --port 0 2>/dev/null");
        char number[16] = "";
        ASSERT_EQ(std::fscanf(output, "%d Listening on port %15s", &server, number), 2);
        port = number;
    }

    void killServer() {
        if (server > 0) kill(std::exchange(server, 0), SIGKILL);
        if (output) pclose(std::exchange(output, nullptr));
    }

    std::string client(const std::string& options) const {
        FILE* printed = run("'" BUILD_DIR "/bin/client' --port " + port + " " + options + " 2>&1");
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

}  // namespace
