#pragma once

#include <map>
#include <memory>
#include <string>

#include "Player.h"

// Who may play: names with their passwords, and who is logged in. Each player's progress is one file of the folder, and
// always a whole one, whenever the server ends.
class Accounts {
 public:
    Accounts(std::string folder, std::string giftsFile);

    // A new name becomes a new player. Gives the platform's session; refused for a wrong password.
    std::string login(const std::string& user, const std::string& password);
    const std::string& userOf(const std::string& platformSid) const;

    // Into the game; an older session of the same player ends.
    std::string enter(const std::string& user);
    Player& check(const std::string& user, const std::string& gameSid);  // refused unless it is the present one

    Player& load(const std::string& user);
    void save(const std::string& user);
    void forget(const std::string& user);  // what changed since it was saved

 private:
    struct Session {
        std::string platformSid, gameSid;
        std::unique_ptr<Player> player;
    };

    std::string fileOf(const std::string& user) const;
    Session& session(const std::string& user);

    const std::string folder_;
    const std::string giftsFile_;              // what new players begin with
    std::map<std::string, Session> sessions_;  // by user
};
