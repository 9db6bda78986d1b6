#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

// The program `gameserver`, running beside the game on a free port. It ends with the game, however that ends.
class LocalServer {
 public:
    // Waits until it listens. What it has to say goes to the log file.
    LocalServer(const std::string& program, std::vector<std::string> options, const std::string& logFile);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    int getPort() const { return port; }  // 0: it didn't start

 private:
    pid_t process = -1;
    int port = 0;
};
