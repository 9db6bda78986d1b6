#include "Classes/UI/MainScene/Activity/count_down.h"

#include <algorithm>
#include <ctime>

#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "core/clock.h"

std::string remainingTime(int64_t seconds) {
    const time_t left = std::max<int64_t>(0, seconds);
    tm parts{};
    gmtime_r(&left, &parts);
    const auto part = [](int number, const char* unit) { return std::to_string(number) + getUIString(unit); };
    return part(parts.tm_yday, "STR_TIME_DAY") + part(parts.tm_hour, "STR_TIME_HOUR") +
           part(parts.tm_min, "STR_TIME_MINUTE") + part(parts.tm_sec, "STR_TIME_SECOND");
}

int gameWeekday() {
    constexpr int thursday = 4;  // the first day of 1970
    const int resetHour = qd::ServerConfigTemplate::getInstance()->resetGameTimeHourByDay;
    return int((qd::dayNumber(qd::serverSeconds(), resetHour) + thursday) % 7);
}
