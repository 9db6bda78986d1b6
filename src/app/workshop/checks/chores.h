#pragma once

#include <functional>
#include <string>
#include <vector>

// Something that the pages of the town let the player ask of the server just now, with the very request that they send.
struct Chore {
    std::string name;  // "hero 1: raise garment 3"
    std::function<void()> ask;

    std::string kind() const;  // the same for all garments of all heroes
};
std::vector<Chore> possibleChores();
