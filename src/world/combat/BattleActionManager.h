// The one queue of hits, first in, first out.
#pragma once

#include <deque>
#include <memory>

#include "world/combat/BattleAttack.h"

namespace qd {

class BattleActionManager {
 public:
    static BattleActionManager* getInstance();

    // Takes the action over and runs it at once; one added while another runs waits its turn.
    void addAction(BattleAction* action);
    void runAction();

 private:
    std::deque<std::unique_ptr<BattleAction>> actions;
};

}  // namespace qd
