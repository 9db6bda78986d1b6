// Games that share one folder of players share its server.
#include <gmock/gmock.h>
#include <httplib.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include "app/LocalServer.h"
#include "engine/system/net.h"
#include "wire/server_folder.h"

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
        std::ifstream children("/proc/thread-self/children");  // those of earlier tests may be among them, long dead
        for (pid_t server = 0; children >> server;) kill(server, SIGKILL);
        waitForTheServersEnd();
    }
};

// Whoever takes over the port of a server that died hears nothing, and the game finds the next one elsewhere.
TEST_F(SharedFolder, aStrangerOnTheServersPortHearsNothing) {
    const auto game = startGame();
    const int port = game->getPort();
    killTheServer();
    httplib::Server stranger;
    std::atomic<int> heard = 0;
    stranger.Post(".*", [&](const auto&, auto&) { ++heard; });
    ASSERT_TRUE(stranger.bind_to_port("127.0.0.1", port));
    std::thread listening([&] { stranger.listen_after_bind(); });

    engine::TcpSocket line;
    EXPECT_EQ(post(port, "/platform", "user=Mara&password=secret"), "");
    EXPECT_FALSE(line.connect("127.0.0.1", port));
    game->revive();
    EXPECT_NE(game->getPort(), port);
    EXPECT_THAT(post(port, "/platform", "user=Mara&password=secret"), testing::HasSubstr("platform-"));
    EXPECT_TRUE(line.connect("127.0.0.1", port + 1));
    EXPECT_EQ(heard, 0);
    stranger.stop();
    listening.join();
}

// It neither speaks to their server nor keeps it from ending.
TEST_F(SharedFolder, aGameWaitsForThoseOfAnotherBuild) {
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(BUILD_DIR "/bin/gameserver", folder + "/older");
    const std::vector<std::string> data = {"--data", SOURCE_DIR "/content"};
    auto older = std::make_unique<LocalServer>(folder + "/older", folder, data, folder + "/log");
    EXPECT_GT(older->getPort(), 0);
    const auto game = startGame();
    EXPECT_TRUE(game->isShutOut());
    EXPECT_EQ(engine::findOwnServer().httpPort, 0);
    older.reset();
    game->revive();
    EXPECT_FALSE(game->isShutOut());
    EXPECT_GT(game->getPort(), 0);
}

TEST_F(SharedFolder, gamesThatRunDuringAnUpdateSpeakToTheNewServer) {
    std::filesystem::create_directories(folder);
    const std::string program = folder + "/gameserver";
    const std::vector<std::string> data = {"--data", SOURCE_DIR "/content"};
    const auto update = [&] {
        std::filesystem::copy_file(BUILD_DIR "/bin/gameserver", program + ".new");
        std::filesystem::rename(program + ".new", program);
    };
    update();
    LocalServer first(program, folder, data, folder + "/log"), second(program, folder, data, folder + "/log");
    update();
    EXPECT_EQ(engine::findOwnServer().httpPort, first.getPort());
    killTheServer();
    for (LocalServer* game : {&first, &second}) {
        game->revive();
        EXPECT_FALSE(game->isShutOut());
        EXPECT_GT(engine::findOwnServer().httpPort, 0);
    }
}

// As a drive that is pulled out and put in again.
TEST_F(SharedFolder, aFolderThatComesBackHasItsTown) {
    const auto game = startGame();
    std::filesystem::rename(folder, folder + "-away");
    game->revive();
    EXPECT_TRUE(game->isFolderGone());
    EXPECT_EQ(engine::findOwnServer().httpPort, 0);
    EXPECT_FALSE(std::filesystem::exists(folder)) << "an empty town would take its place";
    std::filesystem::rename(folder + "-away", folder);
    game->revive();
    EXPECT_EQ(engine::findOwnServer().httpPort, game->getPort());
}

TEST_F(SharedFolder, aPortThatCannotBeIsForgotten) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder + ServerFile::port) << 70'000;
    const auto game = startGame();
    EXPECT_THAT(post(game->getPort(), "/platform", "user=Mara&password=secret"), testing::HasSubstr("platform-"));
}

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
