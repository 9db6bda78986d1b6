#pragma once

#include <optional>
#include <string>

#include "app/LocalServer.h"
#include "app/command_line.h"
#include "base/event.h"
#include "engine/engine.h"

// What a start of the game stands in: its content, a home for what it writes, and a server to talk to.
class Surroundings {
 public:
    enum class Guest {
        player,    // whose home stays
        newcomer,  // of a tour: nothing is there before, nothing stays
        veteran,   // the same with the sample account
        nobody     // no account, and no server
    };

    Surroundings(const CommandLine& line, Guest guest);
    ~Surroundings();

    int getPort() const { return port; }  // 0: no server could be started
    std::string getClockFile() const;     // by which the server goes in a rehearsal; or none

    static std::string buildFolder();  // wherever the program was started from; ends in "/"

 private:
    void chooseHome(const std::string& wanted, Guest guest);
    void startServer(Guest guest, const std::string& account);
    struct NoServer {
        const char* textKey;  // for the player; "" when nobody knows more
        std::string logged;
    };
    NoServer whyNoServer() const;

    std::string temporaryHome;
    std::optional<LocalServer> server;
    base::Listeners listeners;
    int port = 0;
};

// The game's window, or with Surface::offscreen the sheet for its pictures.
bool openWindow(engine::Surface, const CommandLine&);
