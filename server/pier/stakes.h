// What the pier takes and gives. Each call is part of its turn's transaction.
#pragma once

#include <string>

#include "frame/Feature.h"

namespace qd {
struct SurvivalChallengeTemplate;
}

namespace server {

// Who goes to the pier, and for what.
struct Contender {
    std::string account;  // of a player or one of the townsfolk
    std::string name;
    int level = 0;
    int costModel = 1;      // the stake
    uint32_t team[3] = {};  // templates of the hero and two partners; 0: nobody
    bool isFirstMatch = false;
    bool isMadeUp = false;
};

const qd::SurvivalChallengeTemplate& pierRules();
Json balancesAtThePier(Player& player);  // in the order that the game expects

// Takes the stake that the request names. Each player has one at a time.
Contender takeStake(Turn& turn, Ask ask);
void returnStake(Player& player);
void returnAllStakes(Turn& turn);  // of matches that the last server took with it

// Books a match for one side. Without a stake there has been none.
void settleMatch(Player& player, int64_t matchId, bool isWin);

// Of the townsfolk the one nearest in level.
Contender madeUpContender(Turn& turn, const Contender& against);

}  // namespace server
