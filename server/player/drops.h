#pragma once

#include <map>

#include "frame/json.h"

namespace server {

using Drops = std::map<uint32_t, int>;  // count by item

// Adds what a box or bag gives: a bag all it lists, a box one entry by weight. Nothing for 0.
void draw(uint32_t boxId, Drops& drops);
Json toList(const Drops& drops);  // [{"itemId", "count"}]

}  // namespace server
