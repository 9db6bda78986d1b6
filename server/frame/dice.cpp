#include "frame/dice.h"

#include <algorithm>
#include <random>

namespace server {
namespace {

std::mt19937& dice() {
    static std::mt19937 generator(std::random_device{}());
    return generator;
}

}  // namespace

int randomBetween(int first, int last) { return std::uniform_int_distribution(first, std::max(first, last))(dice()); }
void seedDice(uint32_t seed) { dice().seed(seed); }

}  // namespace server
