#pragma once

#include "app/workshop/ManualFrames.h"
#include "base/event.h"

namespace qd {
class GamePartner;
class GameWeapon;
}  // namespace qd

// Looks after the account between two battles as a sensible player would, by the screens' own requests: takes what is
// free, and puts it into the team. It buys nothing and pays no gems.
class Steward {
 public:
    explicit Steward(ManualFrames& frames);

    void collect();    // tasks, mails, free turns of the luck draw
    void formTeam();   // calls who can be called, and chooses who fights with what
    void raiseTeam();  // as far as gold and bag reach

 private:
    // Waits for the answer. A player needs a moment for each.
    void ask(auto request);

    void claimTasks();
    void drawForFree();

    void openBags();
    void callThoseWaiting();  // by badges, buttons or plans
    void choosePartners();
    void chooseSecondWeapon();
    void fitChips();

    void readLogs();
    bool raiseAllOnce();
    void raiseWeapon(const qd::GameWeapon&);
    void raiseWeapon(const qd::GamePartner&);
    void raiseFighter(uint64_t id);

    ManualFrames& frames;
    base::Listeners listeners;
    int asked = 0;
    bool isRefused = false;  // the game thought something possible that isn't
};
