#pragma once

#include <set>
#include <string>

#include "app/workshop/BattleWatch.h"
#include "app/workshop/Climbers.h"
#include "app/workshop/ManualFrames.h"
#include "app/workshop/Steward.h"

namespace qd {
struct StageTemplate;
}

// Plays a new account through the story: the real battles, fought automatically, and in between what a sensible player
// does in town. Prints a line a stage.
class Campaign {
 public:
    struct Rules {
        int chapters = 0;  // 0: all
        uint32_t seed = 1;
        bool isIdle = false;  // the team grows by its battles only
        std::string player;   // who tries each stage first, for nothing; see ScriptedPlayer
        int trials = 1;       // so many times
        // Once the account has this level, these stages are tried, by all players if none is named, and it ends.
        int level = 0;
        std::vector<uint32_t> elsewhere;
        int difficulty = 0;  // of those that are played at several; 0: the one for the account's level
    };

    Campaign(ManualFrames& frames, Rules rules);
    bool play();  // false when the story can't be finished

 private:
    bool pass(const qd::StageTemplate&);
    void tryOut(uint32_t stageId, const std::string& player);
    void playBeyondStory();
    void tryElsewhere();
    bool fight(uint32_t stageId);
    void enter(uint32_t stageId, uint32_t seed);
    void leave(const BattleWatch::Outcome&);
    void lookAfterTeam();
    void waitForEnergy(int amount);
    void print(const qd::StageTemplate&, int tries);

    base::Listeners listeners;
    ManualFrames& frames;
    const Rules rules;
    Steward steward;
    int64_t begin;
    float waited = 0;  // seconds, for energy and for those who tried out
    int fights = 0;
    BattleWatch::Outcome fought;  // the last battle
    Climbers climbers;            // one a trial
    bool isInTown = false;
    const char* entranceName;     // by which battles begin
    std::set<std::string> known;  // what has opened or joined
};
