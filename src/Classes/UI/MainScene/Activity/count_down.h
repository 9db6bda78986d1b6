#pragma once

#include <cstdint>
#include <string>

// "1 d 2 h", its two largest units. Less than nothing counts as nothing.
std::string remainingTime(int64_t seconds);

int gameWeekday();            // 0 is Sunday; the game's day begins at its reset hour
std::string againTomorrow();  // on the button of what is used up for today: when the day begins
