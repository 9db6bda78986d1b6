// What a match at the pier is worth. The game and its server both ask here.
#pragma once

#include <cstdint>

namespace qd {

struct FightCostMode;
struct SurvivalChallengeTemplate;

// A player's place among those who hold the pier.
struct LadderPlace {
    int grade = 1;  // from 1
    int star = 0;
    int winStreak = 0;
    bool operator==(const LadderPlace&) const = default;
};
LadderPlace placeAfterMatch(const SurvivalChallengeTemplate& rules, LadderPlace before, bool isWin);

// What the stake's own row and that of the grade reached give together.
struct MatchPrize {
    int score = 0;
    unsigned currency = 0;  // a money template
    int amount = 0;
};
int pointsWithinLimit(const SurvivalChallengeTemplate& rules, int64_t pointsToday,
                      int points);  // that a day still pays
MatchPrize matchPrize(const SurvivalChallengeTemplate& rules, int costModel, int grade, bool isWin);

// Stakes are numbered from 1. Null for one that isn't offered.
const FightCostMode* stakeOf(const SurvivalChallengeTemplate& rules, int costModel);

}  // namespace qd
