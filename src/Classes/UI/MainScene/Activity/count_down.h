#pragma once

#include <cstdint>
#include <string>

// "1d 2h 3min 4s"; the days within a year. Less than nothing counts as nothing.
std::string remainingTime(int64_t seconds);

int gameWeekday();  // 0 is Sunday; the game's day begins at its reset hour
