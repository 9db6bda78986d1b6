#include "app/LocalServer.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/system/net.h"
#include "wire/headers.h"
#include "wire/server_folder.h"

using base::FileLock;

namespace {

[[noreturn]] void becomeServer(const std::vector<char*>& words, int output, const char* logFile, int logMode) {
    setsid();  // what ends this game from its terminal is not meant for the others
    dup2(output, STDOUT_FILENO);
    dup2(open(logFile, O_WRONLY | O_CREAT | O_CLOEXEC | logMode, 0600), STDERR_FILENO);
    execv(words[0], words.data());
    _exit(1);
}

// Empty when another build's server is there. `mark` is that of the program when this game began; since then an update
// may have replaced it, and the next server is the new one.
ServerSign signOf(const std::string& folder, const std::string& program, const std::string& mark) {
    const ServerSign sign = ServerSign::ofRunning(folder);
    return sign.program == mark || sign.program == markOf(program) ? sign : ServerSign();
}

int readPort(int input) {
    FILE* greeting = fdopen(input, "r");
    int port = 0;
    if (std::fscanf(greeting, "Listening on port %d", &port) != 1) port = 0;
    std::fclose(greeting);
    return port;
}

}  // namespace

LocalServer::LocalServer(const std::string& program, const std::string& folder, std::vector<std::string> options,
                         std::string logFile)
    : folder(folder), logFile(std::move(logFile)), mark(markOf(program)), command(std::move(options)) {
    command.insert(command.begin(), {program, "--players", folder, "--for-games"});
    engine::findOwnServer = [folder, program, mark = mark] {
        const ServerSign sign = signOf(folder, program, mark);
        return engine::OwnServer{sign.port, sign.pierPort, std::string(HeaderName::folderKey) + ": " + sign.key};
    };
    revive();
}

// The last game waits until the server has put its store away.
LocalServer::~LocalServer() {
    engine::findOwnServer = nullptr;
    const bool isLast = guest && (guest->tryToTake(FileLock::alone) || !guest->tryToTake(FileLock::shared));
    guest.reset();
    if (isLast && process > 0) waitpid(process, nullptr, 0);
}

bool LocalServer::isFolderGone() const { return port != 0 && !std::filesystem::exists(folder); }

// What was in the folder's way may be gone by now. But where it was already, an empty one would be a lost town.
void LocalServer::revive() {
    if (isFolderGone()) return;
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    FileLock starting(folder + ServerFile::starting);
    starting.waitFor(FileLock::alone);
    for (int tries = 0; tries < 10; ++tries) {
        auto lock = std::make_unique<FileLock>(folder + ServerFile::guests);
        lock->waitFor(FileLock::shared);
        guest = std::move(lock);
        if (FileLock(folder + ServerFile::owner).tryToTake(FileLock::shared)) return start();
        if (const int found = signOf(folder, command[0], mark).port; found != 0) {
            port = found;
            return;
        }
        guest.reset();
        std::this_thread::sleep_for(std::chrono::milliseconds(100));  // in which it may end
    }
}

void LocalServer::start() {
    if (process > 0) waitpid(process, nullptr, 0);
    std::vector<char*> words;
    for (std::string& word : command) words.push_back(word.data());
    words.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return;
    process = fork();
    if (process == 0) becomeServer(words, ends[1], logFile.c_str(), port == 0 ? O_TRUNC : O_APPEND);
    close(ends[1]);
    port = readPort(ends[0]);
}
