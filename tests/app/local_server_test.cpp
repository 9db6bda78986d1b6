// Games that share one folder of players share its server.
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "app/LocalServer.h"
#include "engine/system/net.h"
#include "net/server_folder.h"

namespace {

struct SharedFolder : testing::Test {
    const std::string folder = testing::TempDir() + "shared-folder" + std::to_string(getpid());

    ~SharedFolder() override { std::filesystem::remove_all(folder); }

    std::unique_ptr<LocalServer> startGame() const {
        return std::make_unique<LocalServer>(BUILD_DIR "/bin/gameserver", folder, std::vector<std::string>(),
                                             folder + "/log");
    }

    static std::string post(int port, const std::string& path, const std::string& body) {
        return engine::HttpClient::perform({.url = "http://127.0.0.1:" + std::to_string(port) + path, .body = body})
            .body;
    }

    void waitForTheServersEnd() const { base::FileLock(folder + ServerFile::owner).waitFor(base::FileLock::shared); }

    void killTheServer() const {
        pid_t server = 0;
        std::ifstream("/proc/thread-self/children") >> server;
        ASSERT_GT(server, 0);
        kill(server, SIGKILL);
        waitForTheServersEnd();
    }
};

TEST_F(SharedFolder, aSecondGameJoinsEitherRevivesItAndItEndsWithTheLast) {
    auto first = startGame(), second = startGame();
    const int port = first->getPort();
    ASSERT_GT(port, 0);
    EXPECT_EQ(second->getPort(), port);
    const std::string login = post(port, "/platform", "user=Mara&password=secret");
    const std::string session = "sid=" + login.substr(login.find("platform-"), 41);
    const auto knowsTheSession = [&] {
        return post(port, "/servers", session).find("serverList") != std::string::npos;
    };

    killTheServer();
    EXPECT_FALSE(knowsTheSession());
    second->revive();
    first->revive();
    EXPECT_TRUE(knowsTheSession());

    second.reset();  // which has started it
    EXPECT_TRUE(knowsTheSession());
    first.reset();
    waitForTheServersEnd();
    EXPECT_FALSE(knowsTheSession());
}

}  // namespace
