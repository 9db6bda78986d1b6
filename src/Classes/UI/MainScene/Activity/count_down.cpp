#include "Classes/UI/MainScene/Activity/count_down.h"

#include <algorithm>

#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "base/text.h"
#include "core/clock.h"

std::string remainingTime(int64_t seconds) {
    const int64_t left = std::max<int64_t>(0, seconds);
    const int64_t days = left / 86400, hours = left / 3600 % 24, minutes = left / 60 % 60;
    const auto part = [](int64_t number, const char* unit) { return std::to_string(number) + getUIString(unit); };
    if (days > 0) return part(days, "STR_TIME_DAY") + part(hours, "STR_TIME_HOUR");
    if (hours > 0) return part(hours, "STR_TIME_HOUR") + part(minutes, "STR_TIME_MINUTE");
    return part(minutes, "STR_TIME_MINUTE") + part(left % 60, "STR_TIME_SECOND");
}

static int resetHour() { return qd::ServerConfigTemplate::getInstance()->resetGameTimeHourByDay; }

int gameWeekday() {
    constexpr int thursday = 4;  // the first day of 1970
    return int((qd::dayNumber(qd::serverSeconds(), resetHour()) + thursday) % 7);
}

std::string againTomorrow() { return base::format(getUIString("UI_AGAIN_AT"), {resetHour()}); }
