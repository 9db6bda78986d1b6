#pragma once

#include <sys/types.h>

#include <optional>
#include <string>
#include <vector>

#include "base/FileLock.h"

// The program `gameserver` of one folder of players. The first game starts it, further ones join it, and it ends when
// the last of them has, however that ends. Whatever the game has to say to this computer, it says to that server only.
class LocalServer {
 public:
    // Waits until it listens. What it has to say goes to the log file.
    LocalServer(const std::string& program, const std::string& folder, std::vector<std::string> options,
                std::string logFile);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    int getPort() const { return port; }  // 0: it didn't start
    void revive();                        // if it has died: anew, on the same port if that is free

 private:
    void start();

    const std::string folder, logFile;
    std::vector<std::string> command;
    std::optional<base::FileLock> guest;
    pid_t process = -1;  // if this game has started it
    int port = 0;
};
