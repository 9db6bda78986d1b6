#pragma once

#include <map>

#include "json.h"

using Drops = std::map<uint32_t, int>;  // count by item

// Draws what a box or bag gives; nothing for 0.
void draw(uint32_t boxId, Drops& drops);
Json toList(const Drops& drops);  // [{"itemId", "count"}]
