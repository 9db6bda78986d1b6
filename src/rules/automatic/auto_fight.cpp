/*
 * Gives an avatar two fresh trees over its one blackboard: the first decides, the second acts on
 * what it reads there. Both old trees go before the board is cleared, and each new tree is
 * awakened as soon as it is built.
 */
#include "rules/automatic/auto_fight.h"

#include "rules/automatic/auto_fight_trees.h"

namespace qd {

namespace {

struct AutoFight : AvatarBehaviorLogic {
    void init(GameAvatar* avatar) override {
        avatar->decisionTree = nullptr;
        avatar->executeTree = nullptr;
        if (!avatar->blackBoard) avatar->blackBoard = std::make_unique<bt::BlackBoard>();
        auto* board = avatar->blackBoard.get();
        board->clear();
        avatar->decisionTree = std::make_unique<AvatarDecisionAI>(avatar, board);
        avatar->decisionTree->awake();
        avatar->executeTree = std::make_unique<AvatarExecuteTree>(avatar, board);
        avatar->executeTree->awake();
    }
};

}  // namespace

void giveAutomaticFighting(GameAvatar& avatar) {
    AutoFight logic;
    avatar.setAvatarBehaviorLogic(&logic);
}

}  // namespace qd
