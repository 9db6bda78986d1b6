#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "GameServer.h"

// One request on its way through the relay.
struct Exchange {
    std::string path;
    std::string request;  // unpacked
    int op = 0;           // of a request to the game server

    std::function<std::string()> askServer;  // the body of its answer; a server that isn't asked books nothing
    std::function<void()> waitForHangUp;     // until the client has given up
};

// Stands before a game server on a port of its own, notes what is asked, and sends whatever bytes a test wants.
class Relay {
 public:
    using Behaviour = std::function<std::string(const Exchange&)>;

    explicit Relay(GameServer& server);
    ~Relay();

    static std::string http(const std::string& body, int status = 200);
    static std::string packed(const std::string& json);  // a whole answer of the game server
    static std::string passOn(const Exchange& exchange) { return http(exchange.askServer()); }

    int getPort() const { return port; }
    void behave(Behaviour behaviour = passOn);
    void misbehaveAt(int op, Behaviour behaviour);  // and pass on all else
    std::vector<std::string> takeRequests();        // "path text" of each since the last call; no step reports

 private:
    void serve(int connection);
    std::string askServer(const std::string& path, const std::string& body, const GameServer::Headers& headers);

    GameServer& server;
    int socket = -1;
    int port = 0;
    std::mutex mutex;
    Behaviour behaviour = passOn;
    std::vector<std::string> requests;
    std::thread listener;
};
