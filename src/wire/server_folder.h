// The files by which games and the local server find each other in the folder of the store.
#pragma once

#include <string>

#include "base/FileLock.h"

namespace ServerFile {
inline constexpr const char* owner = "/server.lock";    // the running server holds it alone
inline constexpr const char* port = "/server.port";     // of that server, or of the last one
inline constexpr const char* guests = "/games.lock";    // each running game has a share of it
inline constexpr const char* clock = "/clock";          // how far a rehearsal has moved it
inline constexpr const char* starting = "/start.lock";  // a game holds it while it looks for the server or starts it
}  // namespace ServerFile

// What a server says of itself in its folder.
struct ServerSign {
    int port = 0;  // 0: there is none
    int pierPort = 0;
    std::string key;        // only who may read the folder knows it
    std::string program{};  // which it is: markOf() its file

    static ServerSign ofLast(const std::string& folder);
    static ServerSign ofRunning(const std::string& folder);  // empty when it has ended, however that came
};

// Whether a server can keep the folder: 0, or else the system's error number.
int obstacleIn(const std::string& folder);

// Another one after each build.
std::string markOf(const std::string& program);

// The server holds its sign's file alone for as long as it listens, so nobody who takes over a port can pass for it.
class HungSign {
 public:
    HungSign(const std::string& folder, ServerSign sign);

 private:
    base::FileLock held;
};
