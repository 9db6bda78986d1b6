#include "Classes/UI/MainScene/Item/reward_slots.h"

#include "Classes/Template/ActivityTemplate.h"

RewardPieces piecesOfReward(int rewardId) {
    RewardPieces pieces;
    const auto* reward = qd::getTemplate<qd::ActivityRewardTemplate>(rewardId);
    if (!reward) return pieces;
    for (const auto& item : reward->itemList) pieces.push_back({uint32_t(item.itemId), item.count});
    for (const auto& money : reward->financeList) pieces.push_back({uint32_t(money.type), money.value, true});
    return pieces;
}
