// Rows of frames: who will be met, and what may be won. Each frame tells about itself when it is pressed.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/engine.h"

// They replace the holder's children, side by side from its origin. Those that the tables don't know are left out.
void layMonsterFrames(engine::Node* holder, const std::vector<unsigned>& monsterIds, int level);
// Answers how many there are. Those beyond so many lie in a second row below.
int layItemFrames(engine::Node* holder, const std::vector<unsigned>& itemIds, float scale = 1, int perRow = INT32_MAX,
                  float gap = 0);
