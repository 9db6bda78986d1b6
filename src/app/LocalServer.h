#pragma once

#include <sys/types.h>

#include <memory>
#include <string>
#include <vector>

#include "base/FileLock.h"

// The program `gameserver` of one folder of players. The first game starts it, further ones join it, and it ends when
// the last of them has, however that ends. Whatever the game has to say to this computer, it says to that server only.
// One that another build's games have started is none of ours, and shuts this game out until it has ended with them.
class LocalServer {
 public:
    // Waits until it listens. What it has to say goes to the log file.
    LocalServer(const std::string& program, const std::string& folder, std::vector<std::string> options,
                std::string logFile);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    int getPort() const { return port; }  // 0: it didn't start
    bool isShutOut() const { return !guest; }
    bool isFolderGone() const;  // during the game; nothing is lost if it comes back
    void revive();              // if it has died: anew, on the same port if that is free

 private:
    void start();

    const std::string folder, logFile, mark;
    std::vector<std::string> command;
    std::unique_ptr<base::FileLock> guest;  // none while it is shut out: each guest keeps the server running
    pid_t process = -1;                     // if this game has started it
    int port = 0;
};
