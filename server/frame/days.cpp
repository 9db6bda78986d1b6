#include "frame/days.h"

#include <ctime>

#include "Classes/Template/ServerConfigTemplate.h"
#include "base/clock.h"

namespace server {
namespace {

tm localTime(time_t time) {
    tm local{};
    localtime_r(&time, &local);
    return local;
}

int64_t resetTime() { return qd::ServerConfigTemplate::getInstance()->resetGameTimeHourByDay * secondsAnHour; }

}  // namespace

int64_t now() { return base::Clock::get().wallMs() / 1000; }

int64_t townTime(int64_t time) { return time + localTime(time).tm_gmtoff; }

int64_t dayOf(int64_t time) { return (townTime(time) - resetTime()) / secondsADay; }

int64_t startOfDay(int64_t day) {
    const int64_t local = day * secondsADay + resetTime();
    return local - localTime(local - localTime(local).tm_gmtoff).tm_gmtoff;
}

int hourOf(int64_t time) { return localTime(time).tm_hour; }

int weekdayOf(int64_t day) {
    constexpr int thursday = 4;  // the first day of 1970
    return int((day + thursday) % 7);
}

}  // namespace server
