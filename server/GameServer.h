#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "Accounts.h"

namespace httplib {
class Server;
}

// The servers that the game talks to, in one program for one computer: platform login, list of servers, notices, update
// check, and the game server itself. Any number of clients may ask at once.
class GameServer {
 public:
    struct Options {
        int port = 8600;  // 0: any free one
        std::string players;
        std::string updates;  // packages named by their version, such as "101.zip"
        std::string gifts = "server/newcomer.json";
    };

    explicit GameServer(Options options);  // takes its port at once
    ~GameServer();

    int getPort() const { return port_; }  // -1: it is taken
    void run();                            // until stop()
    void start();                          // the same in a thread of its own
    void stop();

    // The body that answers a POST, as it goes out.
    std::string answer(const std::string& path, const std::string& body);

 private:
    using Form = std::map<std::string, std::string>;

    Json platform(const Form& form);
    Json servers(const Form& form);
    Json notices();
    std::string update(const Form& form);
    std::string game(const std::string& body);
    Json play(const Json& ask);
    Json login(const Json& passport);
    Json serverRecord() const;

    const Options options_;
    std::unique_ptr<httplib::Server> http_;
    int port_ = -1;
    std::mutex mutex_;  // one request at a time
    Accounts accounts_;
    std::thread thread_;
};
