#pragma once

#include <cstdint>
#include <vector>

#include "app/workshop/BattleWatch.h"

bool isInTower(uint32_t stageId);

// The tower without its server. Each of them tries its floors in their order, with the health that the floor before has
// left; the floors are those of the hardest list that the account's level opens.
class Climbers {
 public:
    explicit Climbers(int count = 0);
    bool haveFallen() const;     // all of them
    bool begin(size_t climber);  // the next floor; false for one who has fallen
    void end(size_t climber, const BattleWatch::Outcome&);

    static void sendFresh();  // one in full health, on any floor

 private:
    std::vector<int> health;  // in ten-thousandths
};
