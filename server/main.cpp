// The local game server.
#include <malloc.h>

#include <csignal>
#include <cstdio>
#include <cstring>
#include <memory>
#include <optional>
#include <thread>

#include "Classes/Template/loaders.h"
#include "GameServer.h"
#include "base/FileLock.h"
#include "base/RehearsalTime.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/program.h"
#include "wire/server_folder.h"
#include "wire/settings.h"

namespace {

constexpr const char* usage =
    "gameserver                   listens on this computer, port 8600\n"
    "gameserver --port N          another port; 0: any free one\n"
    "gameserver --players FOLDER  where the players' progress is kept\n"
    "gameserver --updates FOLDER  packages to offer, such as 101.zip\n"
    "gameserver --gifts FILE      what new players begin with (default: server/newcomer.json of the data)\n"
    "gameserver --data FOLDER     the game's data\n"
    "gameserver --for-games       as a game starts it: on the folder's last port or any, until no game is left\n"
    "gameserver --rehearsal       for tours: the game's own time, and always the same luck; a POST of is=kind to\n"
    "                             /luck lets all happen that may\n";

struct Wishes : GameServer::Options {
    std::string data = base::findFolderAboveProgram("content/net.json") + "content";
    bool isForGames = false;
};

// Goes by itself for a game that doesn't move its own by hand.
struct RehearsalClock : base::Clock {
    explicit RehearsalClock(const std::string& folder) : time(folder + ServerFile::clock) {}
    int64_t wallMs() const override {
        const int64_t moved = time.getMoved();
        return time.beginningMs() + moved / 1'000'000 + (moved == before ? Clock::wallMs() - started : 0);
    }

    const base::RehearsalTime time;
    const int64_t before = time.getMoved(), started = Clock::wallMs();
};

// The lock stays to the program's end, so that a game that comes now waits and starts a new server.
void endWithTheLastGame(const std::string& folder) {
    std::thread([guests = std::make_unique<base::FileLock>(folder + ServerFile::guests)] {
        guests->waitFor(base::FileLock::alone);
        kill(getpid(), SIGTERM);
        for (;;) pause();
    }).detach();
}

sigset_t blockEndingSignals() {
    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    return signals;
}

int serve(Wishes wishes) {
    const sigset_t ending = blockEndingSignals();
    if (wishes.isForGames) wishes.port = ServerSign::ofLast(wishes.players).port;
    std::optional<GameServer> server(wishes);
    if (server->getPort() < 0 && wishes.isForGames) {
        wishes.port = 0;
        server.emplace(wishes);
    }
    if (server->getPort() < 0) {
        std::fprintf(stderr, "Port %d cannot be had: choose another with --port.\n", wishes.port);
        return 1;
    }
    server->start();
    if (wishes.isForGames) endWithTheLastGame(wishes.players);  // once greeted, they may take the folder away
    std::printf("Listening on port %d\n", server->getPort());
    std::fflush(stdout);
    int signal = 0;
    return sigwait(&ending, &signal);
}

}  // namespace

int main(int count, char** words) {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);  // the 16 MB of a password's check go back at once, whichever thread took them
    Wishes wishes;
    wishes.players = base::Files::get().getWritablePath() + "players";
    if (!base::readOptions(count, words,
                           {{"--port", {&wishes.port}},
                            {"--players", {&wishes.players}},
                            {"--updates", {&wishes.updates}},
                            {"--gifts", {&wishes.gifts}},
                            {"--data", {&wishes.data}},
                            {"--for-games", {&wishes.isForGames}},
                            {"--rehearsal", {&wishes.isRehearsal}}})) {
        std::fputs(usage, stderr);
        return 2;
    }
    base::Files::get().createDirectory(wishes.players);
    base::FileLock owner(wishes.players + ServerFile::owner);
    if (!owner.tryToTake(base::FileLock::alone)) {
        const int obstacle = obstacleIn(wishes.players);
        const char* problem = obstacle ? std::strerror(obstacle) : "another server keeps it";
        std::fprintf(stderr, "%s can't be used: %s. Mend that, or choose another folder with --players.\n",
                     wishes.players.c_str(), problem);
        return 1;
    }
    base::Files::get().setSearchPaths({wishes.data});
    if (!NetSettings::load()) return 1;
    loadAllTemplates();
    loadTexts();
    if (wishes.isRehearsal) base::Clock::set(new RehearsalClock(wishes.players));
    return serve(wishes);
}
