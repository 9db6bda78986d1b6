#pragma once

#include "Classes/UI/Screen.h"

// A fighter's bar of experience on the win screen. It counts, over new levels, from where the fighter stood before
// the battle to where he stands now, a point a step or as many as bring it there within two seconds.
class ExpCounter {
 public:
    struct Standing {
        int level = 0;
        uint64_t exp = 0;
        auto operator<=>(const Standing&) const = default;
    };

    // The pennant holds "loadingBarBg" and the two texts.
    ExpCounter(const Child<Node>& pennant, Str levelName, Str gainName);

    void start(Standing before, Standing now, unsigned expByLevelDict, Str lightAnimation);
    void explainFull(Str why);  // once the gain has faded, if the bar ends full
    bool step();                // false: it has arrived

 private:
    uint64_t neededAt(int level) const;  // 0 for a level that the table lacks
    void draw();

    Child<Text> levelText;
    Child<Text> gainText;
    Child<Node> gainLabel;
    Child<LoadingBar> bar;
    Child<Node> fullFrame;
    Child<Text> fullNote;
    Node* light = nullptr;

    Standing shown;
    Standing goal;
    unsigned expByLevel = 0;
    uint64_t pace = 1;
};

// The light that runs along a bar while it fills, named "spineNode".
Node* addBarLight(Node* bar, Str animation);
