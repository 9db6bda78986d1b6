#pragma once

#include <cstdint>

namespace server {

// What players do that tasks, scores and rankings count. The numbers are stored, and are the "type" of
// tpl_statistics.json and the "statisticType" of a task: some also decide where a task's "go" button leads.
enum class Deed {
    // Told by Player and by the stages themselves.
    loggedIn = 1,
    stageWon = 3,       // subject: the stage, an ordinary one of the map
    eliteStageWon = 4,  // subject: the stage
    goldSpent = 5,
    starsEarned = 9,
    partnerJoined = 10,  // subject: its template; so for the next two
    heroJoined = 11,
    weaponGained = 12,
    levelGained = 13,  // of the account
    powerChanged = 14,
    gemsSpent = 15,
    energySpent = 16,
    goldBought = 8,
    energyBought = 17,

    // Told by the feature in which it happens.
    mateHonoured = 2,
    towerFloorReached = 7,  // amount: the floor
    taskClaimed = 18,
    spellUpgraded = 19,
    weaponUpgraded = 20,  // a level, a rank or a star; so for the next
    gearUpgraded = 21,
    talismanRaised = 22,
    starGained = 23,  // by a hero or a partner
    goodsBought = 24,
    luckDrawn = 31,
    gemsBought = 26,  // with real money
    errandDone = 27,
    adventureWon = 28,
    competitionPlayed = 25,
    pierHeld = 44,  // a match, won or not
    trialWon = 35,
    cashOfficePlayed = 33,
    trainingYardPlayed = 34,
    towerFloorWon = 36,
    raidFought = 41,
    signedIn = 42,
    chipSmelted = 43,

    // What counts here is the largest single amount: the rankings go by it.
    towerScored = 50,       // amount: the day's score so far
    cashOfficeScored = 51,  // amount: the gold of one run
};

struct Done {
    Deed deed;
    int64_t amount = 1;
    uint32_t subject = 0;
};

}  // namespace server
