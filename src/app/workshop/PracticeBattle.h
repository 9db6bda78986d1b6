#pragma once

#include <memory>
#include <string>

#include "base/event.h"
#include "rules/modes/practice.h"

// A stage in the real scene, with a team made to order and without a server. Its end is answered on the spot, and it
// can be replayed.
class PracticeBattle {
 public:
    struct Plan {
        uint32_t stage = 0;  // its id, or its number in the story
        qd::Lineup lineup;   // level 0: as strong as the stage expects
        uint32_t seed = 1;
        bool automatic = false;
    };
    struct Outcome {
        bool decided = false;
        bool won = false;
        bool shown = false;  // the result has come up
        float seconds = 0;   // of fighting
        float health = 0;    // the hero's share
        float wounds = 0;    // all that it took, as a share of its health
        int stars = 0;
        int hits = 0;
    };

    PracticeBattle();  // after the game's launch; one at a time
    ~PracticeBattle();

    bool begin(const Plan&);  // the loading scene comes next; false when stage or team can't be made
    const Outcome& outcome() const { return result; }
    std::string describeField() const;  // who stands where

 private:
    void onEntered();
    void letGo();  // where the player could first switch to automatic

    Plan plan;
    Outcome result;
    qd::GameWorld* programsWorld;
    std::unique_ptr<qd::GameWorld> world;
    base::Listeners listeners;
};
