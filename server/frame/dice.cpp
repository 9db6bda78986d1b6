#include "frame/dice.h"

#include <algorithm>
#include <random>

namespace server {
namespace {

std::mt19937& dice() {
    static std::mt19937 generator(std::random_device{}());
    return generator;
}

bool areLoaded = false;

}  // namespace

int randomBetween(int first, int last) {
    return areLoaded ? first : std::uniform_int_distribution(first, std::max(first, last))(dice());
}
void seedDice(uint32_t seed) { dice().seed(seed); }
void loadDice(bool always) { areLoaded = always; }

}  // namespace server
