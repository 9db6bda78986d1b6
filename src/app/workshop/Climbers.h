#pragma once

#include <cstdint>
#include <vector>

#include "app/workshop/BattleWatch.h"

bool isInTower(uint32_t stageId);

// The tower without its server. Each of them tries its floors in their order, with the health that the floor before has
// left.
class Climbers {
 public:
    explicit Climbers(int count = 0);
    bool haveFallen() const;  // all of them
    // The next floor, of the hardest list for that level, or for the account's own at 0. False for one who has fallen.
    bool begin(size_t climber, int level);
    void end(size_t climber, const BattleWatch::Outcome&);

    static void sendFresh();  // one in full health, on any floor

 private:
    std::vector<int> health;  // in ten-thousandths
};
