// Battles: who may enter, what they cost and what they give. Other modes use the same steps.
#pragma once

#include "Classes/Template/StageTemplate.h"
#include "frame/Feature.h"

namespace server {

bool isOnMap(const qd::StageTemplate& stage);  // those of activities and other modes aren't

// Refuses unless the stage is open, and the player has the level, the energy and a battle of the day left for it.
void checkEntry(Player& player, const qd::StageTemplate& stage);

// Draws the loot and notes the battle as the player's running one. The answer has the keys of a stage's start.
Json beginBattle(Player& player, const qd::StageTemplate& stage);

// Takes the running battle's cost and, for a win, books it with its loot. The answer has the keys of a stage's end.
// Refused unless that is the stage which was begun, and it has not ended.
struct Outcome {
    bool isWin = false;
    int star = 0;
    int starMarks = 0;
    std::vector<int> beatenInTime;  // monsters of the stage's "limitKill"
    bool thiefCaught = false;
    Reward bonus;  // beside the loot
};
Json endBattle(Player& player, const qd::StageTemplate& stage, const Outcome& outcome);

// The team's experience; tells the power of each. What the account gains in between raises the partners' limits.
Json growFighters(Player& player, int64_t exp, int64_t accountExp = 0);

// For a win without a battle: what one would bring, without the fighters' experience, and its place in the records.
Reward drawSpoils(Player& player, const qd::StageTemplate& stage);
void recordWin(Player& player, const qd::StageTemplate& stage, int star, int starMarks = 0);

constexpr int allStarMarks = 7;
// The stars of the best win count; of equals the first one's of which it is known what they are for.
inline bool isBetterWin(int star, int best, int bestMarks) { return star > best || (star == best && bestMarks == 0); }

const std::string& currencyOf(const qd::StageTemplate& stage);

}  // namespace server
