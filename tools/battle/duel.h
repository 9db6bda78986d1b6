#pragma once

#include <string>

namespace qd {

class PracticeGround;
struct Lineup;

// Two fighters, such as "avatar:1" and "monster:3", hit each other in turn until one falls.
int duel(PracticeGround& ground, const std::string& first, const std::string& second, const Lineup& lineup);

}  // namespace qd
