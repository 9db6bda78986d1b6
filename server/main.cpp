// The local game server.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "Classes/Template/loaders.h"
#include "GameServer.h"
#include "base/files.h"
#include "base/program.h"
#include "net/settings.h"

namespace {

constexpr const char* usage =
    "gameserver                   listens on this computer, port 8600\n"
    "gameserver --port N          another port; 0: any free one\n"
    "gameserver --players FOLDER  where the players' progress is kept\n"
    "gameserver --updates FOLDER  packages to offer, such as 101.zip\n"
    "gameserver --gifts FILE      what new players begin with (default: server/newcomer.json of the data)\n"
    "gameserver --data FOLDER     the game's data\n"
    "gameserver --rehearsal       for tours: always the same luck, and a POST of hours=N to /clock moves time on\n";

GameServer* running = nullptr;

}  // namespace

int main(int count, char** words) {
    GameServer::Options options;
    std::string data = base::findFolderAboveProgram("content/net.json") + "content";
    options.players = base::Files::get().getWritablePath() + "players";
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const char* value = word != "--rehearsal" && ++i < count ? words[i] : nullptr;
        if (word == "--rehearsal") {
options.isRehearsal = true;
} else if (word == "--port" && value) {
            options.port = std::atoi(value);
        } else if (word == "--players" && value) {
            options.players = value;
        } else if (word == "--updates" && value) {
            options.updates = value;
        } else if (word == "--gifts" && value) {
            options.gifts = value;
        } else if (word == "--data" && value) {
            data = value;
        } else {
            std::fputs(usage, stderr);
            return 2;
        }
    }
    base::Files::get().setSearchPaths({data});
    if (!NetSettings::load()) return 1;
    loadAllTemplates();
    loadTexts();

    GameServer server(options);
    if (server.getPort() < 0) {
        std::fprintf(stderr, "Port %d is taken: end the other server, or choose another with --port.\n", options.port);
        return 1;
    }
    running = &server;
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { running->stop(); });
    std::printf("Listening on port %d\n", server.getPort());
    std::fflush(stdout);
    server.run();
}
