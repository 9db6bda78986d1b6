#pragma once

#include <fstream>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "app/workshop/Tour.h"

// Plays at random: taps what can be touched, swipes, types, fights; taps twice, turns back while a page opens, and has
// the server's answers come late. Each step is a line of a tour, written down before it is taken, so that the file
// repeats whatever went wrong, even a crash.
class Monkey {
 public:
    // Begins where a written tour ends, if there is one.
    Monkey(Tour& tour, uint32_t seed, const std::string& file, const std::string& account, std::string writtenTour);

    int pace = 20;            // frames a second: thrice as fast as with 60
    bool doesChores = false;  // in the town it asks for what the pages offer, instead of tapping its way there

    // False after an error line, at a screen with no way on, and when the account differs from the server's.
    bool play(int steps);

 private:
    bool begin();
    bool take(const std::string& lines);
    bool findWayOn();  // fills `open`
    bool lookAtWhatIsNew();
    void tellWhatWasNeverSeen() const;
    std::string chooseStep();
    std::string chooseBattleStep();
    std::string chooseChore();
    bool lookRound();
    engine::Widget* leastTapped();
    std::string anyPoint();
    int below(int limit) { return int(luck.next() % limit); }
    template <size_t count>
    std::string anyOf(const char* const (&choices)[count]) {
        return choices[below(count)];
    }

    Tour& tour;
    base::Random luck;
    std::ofstream written;
    const bool isNewcomer;
    const std::string writtenTour;
    std::vector<engine::Widget*> open;  // what can be touched now
    std::map<std::string, int> taps;    // by place
    std::set<std::string> unseen;       // of the registered screens
    std::string lastChore;              // until it is asked again
};
