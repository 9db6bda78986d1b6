#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <string>
#include <thread>

#include "pier/Arena.h"

namespace server {

// The pier's own connections: frames in and out, for as many players as come, on one thread.
class PierServer {
 public:
    PierServer(Town& town, Accounts& accounts) : arena(town, accounts) {}
    ~PierServer();

    // Takes the port, or else any free one, on this computer only. False when none can be had.
    bool bind(const char* address, int wish);
    int getPort() const { return arena.wire.port; }
    void start();
    void stop();

 private:
    struct Peer {
        int socket = -1;
        std::string in, out;
        std::chrono::steady_clock::time_point heardAt;
        std::chrono::steady_clock::time_point countedFrom;
        int frames = 0;          // since then
        bool isGreeted = false;  // has said what it is
        bool isLeaving = false;  // with what can be sent at once
    };

    void run();
    void accept();
    void receive(int number, Peer& peer);
    static bool isFlooding(Peer& peer);
    bool understand(int number, Peer& peer, const Json& line);
    void say(int number, const Json& line);
    void flush(Peer& peer);
    void seeOff();

    int listener = -1;
    int wakeUp[2] = {-1, -1};  // a pipe
    std::atomic<bool> isEnding = false;
    std::thread thread;
    int lastNumber = 0;
    std::map<int, Peer> peers;
    Arena arena;
};

}  // namespace server
