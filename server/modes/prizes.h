// What tower, trials and patrols share.
#pragma once

#include "frame/Feature.h"

namespace server {

// Between a battle's start and the last blow, when the game tells of it, lies also the way in.
inline constexpr int64_t secondsAroundFight = 5;

// Adds a row of tpl_reward.json, with its boxes opened. Nothing for an unknown one.
void addPrize(Reward& reward, int rewardId);
// Gives it. The answer has "item" and "finance", the gems among them.
Json givePrize(Player& player, const Reward& reward);
// A pass for each patrol, or its price in gems; more than one at once are a privilege. The answer is that of pay().
Json payPatrols(Player& player, int count, bool withGems);

}  // namespace server
