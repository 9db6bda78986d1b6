// Plays against the game server without a screen.
#include <unistd.h>

#include <cstdio>
#include <iostream>
#include <random>

#include "base/files.h"
#include "base/log.h"
#include "base/program.h"
#include "client/Client.h"
#include "client/printing.h"
#include "engine/system/settings.h"
#include "headless_director/HeadlessWorld.h"

namespace {

constexpr const char* usage = R"(client               logs in, lists the servers and prints the account
client --play N      then fights a stage (1: the first; or its id) and prints the reward

  --port N                    of the game server, when it isn't the usual one
  --user NAME                 asks for the password, or takes it from a pipe; a new name is a new player
                              (default: this computer's guest)
  --data FOLDER               the game's data
  --log                       every request and reply
)";

struct Options {
    int port = 0;
    uint32_t stage = 0;
    bool log = false;
    std::string user;
    std::string password;
    std::string data = base::findFolderAboveProgram("content/net.json") + "content";
};

// Made up at the first run, and remembered.
void useGuest(Options& options) {
    auto& secrets = engine::Secrets::get();
    if (secrets.read("guestPassword").empty()) {
        std::random_device random;
        secrets.store("guestName", "Guest" + std::to_string(100'000 + random() % 900'000));
        secrets.store("guestPassword", std::to_string(random()) + std::to_string(random()) + std::to_string(random()));
    }
    options.user = secrets.read("guestName");
    options.password = secrets.read("guestPassword");
}

// Never from the command line, which everybody on this computer can see.
std::string askForPassword() {
    if (isatty(STDIN_FILENO)) return getpass("Password: ");
    std::string line;
    std::getline(std::cin, line);
    return line;
}

int giveUp(const Client& client, const char* what) {
    std::fflush(stdout);
    std::fprintf(stderr, "%s\n", what);
    for (const std::string& complaint : client.complaints) std::fprintf(stderr, "  %s\n", complaint.c_str());
    return 1;
}

int play(Client& client, uint32_t number) {
    const uint32_t stageId = qd::storyStage(number);
    if (stageId == 0) return giveUp(client, "There is no such stage.");
    if (!client.startStage(stageId)) return giveUp(client, "The stage can't be entered.");
    if (!client.fight()) return giveUp(client, "The battle came to no end.");
    if (!client.complaints.empty()) return giveUp(client, "The result could not be handed in.");
    client.leaveStage();
    printResult(stageId, client.reward);
    printAccount();
    return 0;
}

}  // namespace

int main(int count, char** words) {
    Options options;
    if (!base::readOptions(count, words,
                           {{"--port", {&options.port}},
                            {"--play", {&options.stage}},
                            {"--user", {&options.user}},
                            {"--data", {&options.data}},
                            {"--log", {&options.log}}})) {
        std::fputs(usage, stderr);
        return 2;
    }
    if (!options.log) base::setLogSink([](const char*) {});
    base::Files::get().setSearchPaths({options.data});
    if (!base::Files::get().exists("net.json")) {
        std::fprintf(stderr, "The game's data is not in %s.\n", options.data.c_str());
        return 1;
    }
    if (options.user.empty())
        useGuest(options);
    else
        options.password = askForPassword();

    Client client(options.port);
    if (!client.logIn(options.user, options.password)) return giveUp(client, "No login. Does gameserver run?");
    printServers();
    if (!client.enterGame()) return giveUp(client, "The game server doesn't let us in.");
    printAccount();
    return options.stage ? play(client, options.stage) : 0;
}
