#pragma once
#include <unordered_map>
#include <vector>

namespace qd {

// All draws come from base::Random::get(), so a run can be repeated from its seed.

double frandom();                                // [0, 1)
double frandom_between(double from, double to);  // [from, to)
int random_between(int from, int to);            // both ends included
bool dice(double probability);

std::vector<int> RandomIntN(int from, int to, unsigned count);

// Distinct numbers, each mapped to itself; empty when the range holds fewer than count.
std::unordered_map<int, int> RandomIntNWithoutRepeat(int from, int to, unsigned count);

}  // namespace qd
