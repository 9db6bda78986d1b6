#pragma once

#include <string>

#include "engine/engine.h"

// The game as its host sees it: launched once, then sent to the background and back any number of times. The launch
// ties the scenes together and runs the first: start pictures, update, login, loading, town.
//
// The search folders and the writable path are set before the launch.
class AppDelegate : public engine::Application {
 public:
    bool onLaunch() override;
    void onBackground() override;  // stops the frames and notes the time
    void onForeground() override;  // notes how long the player was away, and asks for the energy
    void onEnd() override;         // what couldn't be said so far is said once more, and how a raid stands

    // Not 0: all servers are the one on this port of this computer, whatever the tables say.
    int localPort = 0;

 private:
    void connect() const;
    std::string address(const std::string& url) const;
};

// Says which scene follows the update and the loading. Part of the launch; also for whoever starts in mid-game.
void connectScenes();
