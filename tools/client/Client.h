#pragma once

#include <optional>
#include <string>
#include <vector>

#include "account/StageEndMsg.h"
#include "base/clock.h"
#include "base/event.h"
#include "headless_director/HeadlessDirector.h"

// A player without a screen. It takes the same road as the game, from the login to a stage's reward; each call returns
// when the server has answered everything. Like the town, it asks for energy and vigour whenever the account wants to.
// One at a time: it sets the program's clock.
class Client {
 public:
    // The game's data is in the search folders. Port 0: the one that the data names.
    explicit Client(int port);
    ~Client();

    bool logIn(const std::string& user, const std::string& password);  // and learns the list of servers
    bool enterGame();                                                  // on the chosen server; then the account stands

    bool startStage(uint32_t stageId);
    bool fight();  // until the battle is over, and hands in its result; false when it came to no end
    void leaveStage();

    void settle();                  // until no request is on its way and every reply is booked
    void passTime(double seconds);  // on the client's clock; it takes no real time
    bool isWon() const { return won; }

    std::optional<qd::StageEndMsg> reward;  // of the last battle, once the server has given it
    std::vector<std::string> complaints;    // what a player would have been told

 private:
    void listen();
    void listenToTroubles();

    base::ManualClock clock;
    base::Listeners listeners;
    qd::HeadlessDirector director{clock};
    bool hasServers = false;
    bool hasAccount = false;
    bool won = false;
};
