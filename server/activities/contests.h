// Competitions: some run each day, and the best are written to when they end.
#pragma once

#include "Classes/Template/ActivityTemplate.h"
#include "frame/Feature.h"

namespace server {

// Today's. What the last ones have won is sent before the new ones begin, so ask here before anything else of them.
const std::map<uint32_t, uint32_t>& todaysContests(Turn& turn);  // by activity: the partner who brings more points

int64_t endOfContest(const qd::ActivityTemplate& contest);
// For a battle there that was begun on that day and is won: nothing once the prizes are sent. The answer is what it
// brought. The partners are those who fought, by their id.
int addContestPoints(Player& player, const qd::ActivityTemplate& contest, int64_t day, int points,
                     const std::vector<std::string>& partners);

}  // namespace server
