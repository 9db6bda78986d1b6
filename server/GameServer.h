#pragma once

#include <atomic>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "frame/json.h"
#include "wire/server_folder.h"

class HttpDoor;
namespace server {
class Accounts;
class PierServer;
class Town;
}  // namespace server

// The servers that the game talks to, in one program for one computer: platform login, list of servers, notices, update
// check, and the game server itself. Any number of clients may ask at once.
class GameServer {
 public:
    struct Options {
        int port = 8600;      // 0: any free one
        std::string players;  // the folder of the store
        std::string updates;  // packages named by their version, such as "101.zip"
        std::string gifts = "server/newcomer.json";
        bool isRehearsal = false;  // for tours: luck is always the same
    };

    // What a request says beside its body.
    struct Headers {
        std::string platformSid;
        int64_t number = 0;
        std::string folderKey;
    };

    // Takes its port and its store at once. When the store can't be opened, whoever asks is told why, and it is tried
    // again.
    explicit GameServer(Options options);
    ~GameServer();

    int getPort() const { return port; }  // -1: it cannot be had
    void start();                         // in threads of its own
    void stop();

    // The body that answers a POST, as it goes out.
    std::string answer(const std::string& path, const std::string& body) { return answer(path, body, {"", 0, ""}); }
    std::string answer(const std::string& path, const std::string& body, const Headers& headers);

    server::Town& getTown() { return *town; }

 private:
    using Form = std::map<std::string, std::string>;

    void openTown();  // if it isn't; refused when it can't be
    void showPorts();
    Json platform(const Form& form, const Headers& headers);
    Json servers(const Form& form);
    Json serverRecord() const;
    Json notices(const std::string& platformSid);
    std::string update(const Form& form);
    std::map<int, std::filesystem::path> packages() const;  // by their versions
    Json sell(const Form& form);
    Json loadDice(const Form& form);
    Json game(const std::string& body, const Headers& headers);
    Json enter(const Json& request, const std::string& platformSid);

    const Options settings;
    std::unique_ptr<server::Town> town;
    std::unique_ptr<server::Accounts> accounts;
    std::unique_ptr<server::PierServer> pier;  // matches between players, on a port of its own
    std::unique_ptr<HttpDoor> http;
    int port = -1;
    std::optional<HungSign> sign;
    const std::string folderKey;
    std::mutex opening;
    std::atomic<bool> isOpen = false;
};
