// The server's time. Nothing runs on a timer: what time brings is worked out when it is next asked for.
#pragma once

#include <cstdint>

#include "frame/json.h"

namespace server {

inline constexpr int64_t secondsAnHour = 3600, secondsADay = 24 * secondsAnHour;

int64_t now();                   // seconds since 1970
int64_t townTime(int64_t time);  // by the town's clocks: there each day has 24 hours, also when they change

// The game's days are numbered, and begin at its reset hour in local time.
int64_t dayOf(int64_t time);
int64_t startOfDay(int64_t day);
inline int64_t today() { return dayOf(now()); }
int hourOf(int64_t time);    // on the town's clock: 0 to 23
int weekdayOf(int64_t day);  // 0 is Sunday

// What was kept while the computer's clock was wrong may lie far ahead. Such a day is over, and such a moment 0.
inline bool isPast(int64_t day) { return day < today() || day > today() + 1; }
inline int64_t pastMoment(int64_t time) { return time > now() ? 0 : time; }

// A count that is 0 again each day.
struct DailyCount {
    int64_t get() const { return isPast(day) ? 0 : count; }
    void set(int64_t value) { *this = {today(), value}; }
    void add(int64_t more = 1) { set(get() + more); }

    int64_t day = 0;
    int64_t count = 0;
    STORED(DailyCount, day, count)
};

}  // namespace server
