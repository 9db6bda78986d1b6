// The server's luck. The game's own generator is left to its battles.
#pragma once

#include <cstdint>
#include <iterator>

namespace server {

int randomBetween(int first, int last);  // both may come
void seedDice(uint32_t seed);
void loadDice(bool always);  // for rehearsals: every die shows its first number, so whatever may happen happens

// An entry of a list by its `weight`; null when nothing has any.
auto drawByWeight(const auto& list) -> decltype(&*std::begin(list)) {
    int weights = 0;
    for (const auto& entry : list) weights += entry.weight;
    if (weights <= 0) return nullptr;
    int ticket = randomBetween(1, weights);
    for (const auto& entry : list)
        if ((ticket -= entry.weight) <= 0) return &entry;
    return nullptr;
}

}  // namespace server
