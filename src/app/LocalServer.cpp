#include "app/LocalServer.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

namespace {

[[noreturn]] void becomeServer(const std::vector<char*>& words, int output, const char* logFile) {
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    dup2(output, STDOUT_FILENO);
    dup2(open(logFile, O_WRONLY | O_CREAT | O_TRUNC, 0600), STDERR_FILENO);
    execv(words[0], words.data());
    _exit(1);
}

int readPort(int input) {
    FILE* greeting = fdopen(input, "r");
    int port = 0;
    if (std::fscanf(greeting, "Listening on port %d", &port) != 1) port = 0;
    std::fclose(greeting);
    return port;
}

}  // namespace

LocalServer::LocalServer(const std::string& program, std::vector<std::string> options, const std::string& logFile) {
    options.insert(options.begin(), {program, "--port", "0"});
    std::vector<char*> words;
    for (std::string& option : options) words.push_back(option.data());
    words.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return;
    process = fork();
    if (process == 0) becomeServer(words, ends[1], logFile.c_str());
    close(ends[1]);
    port = readPort(ends[0]);
}

LocalServer::~LocalServer() {
    if (process <= 0) return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
}
