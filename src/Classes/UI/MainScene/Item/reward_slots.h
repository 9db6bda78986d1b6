// What a reward gives, laid into the slots that a layout has for it: things first, then money.
#pragma once

#include <vector>

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

struct RewardPiece {
    uint32_t tmplId = 0;
    int amount = 0;
    bool isMoney = false;
};
using RewardPieces = std::vector<RewardPiece>;

RewardPieces piecesOfReward(int rewardId);  // a row of tpl_reward.json; nothing for an unknown one

// Each filled slot tells about its piece when it is pressed. Hides those left over, and gives how many are filled.
template <size_t count>
size_t fillSlots(const Child<ItemButtonUI> (&slots)[count], const RewardPieces& pieces) {
    size_t filled = 0;
    for (ItemButtonUI* slot : slots) {
        slot->setVisible(filled < pieces.size());
        if (!slot->isVisible()) continue;
        const RewardPiece& piece = pieces[filled++];
        piece.isMoney ? slot->setMoney(piece.tmplId, piece.amount) : slot->setItem(piece.tmplId, piece.amount);
    }
    return filled;
}
