#include "world/combat/BattleActionManager.h"

namespace qd {

BattleActionManager* BattleActionManager::getInstance() {
    static auto* const manager = new BattleActionManager;
    return manager;
}

void BattleActionManager::addAction(BattleAction* action) {
    actions.emplace_back(action);
    if (actions.size() == 1) runAction();
}

// The running action stays in the queue, so that one added meanwhile does not start a second run.
void BattleActionManager::runAction() {
    while (!actions.empty()) {
        actions.front()->run();
        actions.pop_front();
    }
}

}  // namespace qd
