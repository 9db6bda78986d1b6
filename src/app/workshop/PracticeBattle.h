#pragma once

#include <memory>

#include "app/workshop/BattleWatch.h"
#include "rules/modes/practice.h"

// An entrance that asks no server and gives nothing.
extern const char* const practiceEntrance;
void openPracticeEntrance();
void beginPractice(uint32_t stageId, int level);  // at the difficulty for that level; 0: for the hero's own

// A stage in the real scene, with a team made to order and without a server. Its end is answered on the spot, and it
// can be replayed.
class PracticeBattle : public BattleWatch {
 public:
    struct Plan {
        uint32_t stage = 0;  // its id, or its number in the story
        qd::Lineup lineup;   // level 0: as strong as the stage expects
        uint32_t seed = 1;
        bool automatic = false;
    };
    PracticeBattle();  // after the game's launch; one at a time
    ~PracticeBattle();

    bool begin(const Plan&);  // the loading scene comes next; false when stage or team can't be made

 private:
    Plan plan;
    qd::GameWorld* programsWorld;
    std::unique_ptr<qd::GameWorld> world;
};
