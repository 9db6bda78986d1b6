// Boards on which real and made-up players stand side by side.
#pragma once

#include <functional>

#include "base/clock.h"
#include "frame/Turn.h"

namespace server {

// Places as replies tell them: "rank", "name", "iconId", "level", "vipLevel", and the score under a key of the reply's.
Json tellPlaces(Turn& turn, const std::string& board, const char* scoreKey, int firstRank = 1, int count = 50);

void keepBest(Player& player, const std::string& board, int64_t score);  // unless the player had a better one

// What a townsperson has on a board at that time; 0: nothing. The luck is the same whenever it is asked for.
using FolkScore = std::function<int64_t(Player& person, int64_t time, base::Random& luck)>;
// Enters the townsfolk's scores, as they were on the hour or, after that, at the board's end.
void countTownsfolk(Turn& turn, const std::string& board, const FolkScore& score, int64_t end = INT64_MAX);

}  // namespace server
