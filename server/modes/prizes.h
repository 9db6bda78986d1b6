// What tower, trials and patrols share.
#pragma once

#include "frame/Feature.h"

namespace server {

// By the clock of the fight itself, which only the game knows; never more than have passed since it was begun.
int secondsFought(Ask end, int64_t begun);

// Adds a row of tpl_reward.json, with its boxes opened. Nothing for an unknown one.
void addPrize(Reward& reward, int rewardId);
// Gives it. The answer has "item" and "finance", the gems among them.
Json givePrize(Player& player, const Reward& reward);
// A pass for each patrol, or its price in gems; more than one at once are a privilege. The answer is that of pay().
Json payPatrols(Player& player, int count, bool withGems);

}  // namespace server
