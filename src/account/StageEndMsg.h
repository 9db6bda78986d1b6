#pragma once

#include <map>
#include <utility>

#include "proto/records.h"

namespace qd {

// What the screens show at the end of a battle: the gains, and where everyone stood before them.
struct StageEndMsg {
    bool won = false;
    bool avatarLevelUp = false;
    bool accountLevelUp = false;
    int accountEnergy = 0;
    int energyAfter = 0;  // with what a new level has given
    int accountLevel = 0;
    uint64_t avatarExp = 0;
    int avatarLevel = 0;
    std::map<int, std::pair<int, uint64_t>> partners;  // level and experience by slot, from 0
    StageEndReward reward;
};

}  // namespace qd
