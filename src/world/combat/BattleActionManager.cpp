#include "world/combat/BattleActionManager.h"

namespace qd {

BattleActionManager* BattleActionManager::getInstance() {
    static auto* const manager = new BattleActionManager;
    return manager;
}

void BattleActionManager::addAction(BattleAction* action) {
    actions_.emplace_back(action);
    if (actions_.size() == 1) runAction();
}

// The running action stays in the queue, so that one added meanwhile does not start a second run.
void BattleActionManager::runAction() {
    while (!actions_.empty()) {
        actions_.front()->run();
        actions_.pop_front();
    }
}

}  // namespace qd
