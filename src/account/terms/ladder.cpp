/*
 * Reckons a player's place after a match and the prize for it, purely from the rules and the
 * values passed in. Grades and stakes are both numbered from 1 and looked up through rowAt, which
 * turns a number outside the table into null.
 */
#include "account/terms/ladder.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "Classes/Template/SurvivalChallengeTemplate.h"

namespace qd {

namespace {

template <class Row>
const Row* rowAt(const std::vector<Row>& rows, int number) {
    return number >= 1 && number <= std::ssize(rows) ? &rows[number - 1] : nullptr;
}

int mostStars(const SurvivalChallengeTemplate& rules, int grade) {
    const PhasePlace* row = rowAt(rules.phasePlaceVec, grade);
    return row ? row->maxStarCount : 0;
}

void gainStar(const SurvivalChallengeTemplate& rules, LadderPlace& place) {
    // A full grade passes the star on to the next: 4 of 4 stars in grade 2 become 1 star in grade
    // 3. In the last grade, when full, the star is lost.
    if (place.star < mostStars(rules, place.grade)) {
        ++place.star;
    } else if (place.grade < std::ssize(rules.phasePlaceVec)) {
        ++place.grade;
        place.star = 1;
    }
}

void loseStar(const SurvivalChallengeTemplate& rules, LadderPlace& place) {
    // Without stars the player drops a grade and lands one below its maximum: grade 3 with 0 stars
    // becomes grade 2 with 3 of 4. Grade 1 with 0 stars stays.
    if (place.star > 0)
        --place.star;
    else if (place.grade > 1)
        place.star = mostStars(rules, --place.grade) - 1;
}

}  // namespace

LadderPlace placeAfterMatch(const SurvivalChallengeTemplate& rules, LadderPlace place, bool isWin) {
    if (!isWin) {
        place.winStreak = 0;
        loseStar(rules, place);
        return place;
    }
    ++place.winStreak;
    const bool isOnARun = place.winStreak >= rules.continuousWinCount;
    // The streak already includes this win. With a run of 3 needed and 1 extra star, the third win
    // in a row gives 2 stars, added singly so that they can cross into the next grade.
    for (int stars = isOnARun ? rules.continuousGetStarCount + 1 : 1; stars > 0; --stars) gainStar(rules, place);
    return place;
}

int pointsWithinLimit(const SurvivalChallengeTemplate& rules, int64_t pointsToday, int points) {
    // With a limit of 100, 90 points today and 20 more, 10 count; past the limit none do. Points
    // mustn't be negative, as clamp needs its bounds in order.
    return int(std::clamp<int64_t>(rules.dailyMaxScore - pointsToday, 0, points));
}

MatchPrize matchPrize(const SurvivalChallengeTemplate& rules, int costModel, int grade, bool isWin) {
    MatchPrize prize;
    if (const PhasePlace* place = rowAt(rules.phasePlaceVec, grade))
        prize.score = isWin ? place->winGetScore : place->failGetScore;
    if (const FightCostMode* stake = stakeOf(rules, costModel)) {
        // Added to the grade's score, while currency and amount come from the stake alone and stay
        // 0 without one.
        prize.score += isWin ? stake->winGetScore : stake->failGetScore;
        prize.currency = stake->financeType;
        prize.amount = isWin ? stake->winGetCount : stake->failGetCount;
    }
    return prize;
}

const FightCostMode* stakeOf(const SurvivalChallengeTemplate& rules, int costModel) {
    return rowAt(rules.fightCostModeVec, costModel);
}

}  // namespace qd
