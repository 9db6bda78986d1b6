#pragma once

#include <string>

namespace qd {

class HeadlessWorld;
struct Lineup;

// Two fighters, such as "avatar:1" and "monster:3", hit each other in turn until one falls.
int duel(HeadlessWorld& headless, const std::string& first, const std::string& second, const Lineup& lineup);

}  // namespace qd
