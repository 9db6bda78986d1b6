#pragma once

#include <string>
#include <vector>

#include "base/event.h"

// Follows the battle that runs in the real scene, and lets its hero fight by himself.
class BattleWatch {
 public:
    struct Outcome {
        bool decided = false;
        bool won = false;
        bool shown = false;  // the result has come up
        float seconds = 0;   // of fighting
        float health = 0;    // the hero's share
        float wounds = 0;    // all that it took, as a share of its health
        int stars = 0;
        std::vector<std::string> wishes;  // those of its stars that were met, by their words
        int points = 0;                   // where they are what counts
        int hits = 0;
    };

    BattleWatch();

    const Outcome& outcome() const { return result; }  // of the last one that was entered
    static std::string describeField();                // who stands where

    bool automatic = false;

 protected:
    base::Listeners listeners;

 private:
    void letGo();  // where the player could first switch to automatic

    Outcome result;
};
