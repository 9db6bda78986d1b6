// A game world without a player: data from a folder, a clock moved by hand, a seed, and an
// account with the fighters one asks for. Battles run on it as fast as the machine can.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/clock.h"
#include "headless_director/HeadlessDirector.h"
#include "rules/modes/practice.h"

namespace qd {

class GameAccount;
class GameWorld;

class HeadlessWorld {
 public:
    // One at a time: it sets the program's clock and files.
    explicit HeadlessWorld(std::vector<std::string> folders, uint32_t seed = 1);
    ~HeadlessWorld();

    void seed(uint32_t seed);
    GameAvatar* recruit(const Lineup& lineup);  // in place of those before; null when a record is missing
    bool start(uint32_t stageTmplId);           // the stage's story run; false when it is refused
    void fightAlone();                          // the avatar decides for itself, whatever the mode says
    // Plays on until the run is over; false when the time was not enough.
    bool play(int seconds, int frameMs = 16);
    void finish();  // dismantles the run

    GameAccount* account() const;
    GameAvatar* avatar() const;

    base::ManualClock clock{1'000'000'000'000};
    std::unique_ptr<HeadlessDirector> director;

 private:
    void dismiss();

    GameWorld* programsWorld = nullptr;
    std::unique_ptr<GameWorld> ownWorld;
    Id player = 0;
    Id hero = 0;
};

}  // namespace qd
