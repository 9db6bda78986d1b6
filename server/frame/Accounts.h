#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>

#include "frame/Town.h"

namespace server {

std::string randomSecret();

// Who may play: names with their passwords, and who is logged in. Passwords and sessions are stored as hashes, so a
// session outlives the server. Whatever doesn't fit is refused.
class Accounts {
 public:
    explicit Accounts(Town& town) : town(town) {}

    // A new name becomes a new player; one that looks like a known name is that. Gives a session of the platform; a
    // player may have a few. Each wrong guess of a name makes the next ones wait longer; but strangers' guesses never
    // those who are at home in the store's folder. Nor do strangers fill the disk with new players: a few are welcome
    // until the server ends.
    std::string logIn(const std::string& typed, const std::string& password, bool isAtHome = false);
    std::string accountOfPlatformSession(const std::string& sid) { return holderOf(sid)[1]; }
    std::string userOfPlatformSession(const std::string& sid) { return holderOf(sid)[0]; }  // as it is spelled here

    // Into the game; an older session of the same player ends.
    std::string enter(const std::string& user, const std::string& platformSid);
    std::string accountOf(const std::string& user, const std::string& gameSid);  // unless it is an older session

    bool isInGame(const std::string& account, const std::string& gameSid);

 private:
    struct Guesses {
        int count = 0;
        int64_t pauseEnd = 0;
    };

    void takeTurn(const std::string& user, bool isAtHome);
    Database::Row holderOf(const std::string& platformSid);  // name and account

    Town& town;
    std::mutex guessing;
    std::map<std::pair<std::string, bool>, Guesses> guesses;  // since the last right one, by name and home
    std::atomic<int> newStrangers = 0;
};

}  // namespace server
