/*
 * Keeps several clocks side by side in variables of this file. The wall clock is the base clock
 * less the lag of the frame steps, and battle time is that clock less all held spans. The running
 * server clock is a stored number that moves only when it is set, added to or caught up, while
 * getServerTime() follows the wall clock with a fixed shift. The rest converts between seconds,
 * local calendar time and text.
 */
#include "core/clock.h"

#include <cstdio>
#include <cstdlib>
#include <optional>
#include <vector>

#include "base/clock.h"
#include "base/frame_steps.h"
#include "core/log.h"
#include "core/text.h"

namespace qd {
namespace {

int64_t serverTime = 0;
std::optional<int64_t> aheadOfWallClock;  // the server's, when it was last set
int64_t deltaServerTime = 0;
int64_t openServerTime = 0;
int64_t recordTime = 0;
// The sum of all finished holds; heldSince is the start of the current one and empty while battle
// time runs.
int64_t heldBefore = 0;
std::optional<int64_t> heldSince;

// The latest full resetHour, local time, that is not after now.
time_t latestReset(tm now, int resetHour) {
    // On the 1st this gives day 0, which mktime turns into the last day of the month before.
    if (now.tm_hour < resetHour) --now.tm_mday;
    now.tm_hour = resetHour;
    now.tm_min = now.tm_sec = 0;
    // Lets mktime find out whether summer time applies on that day, which may differ from now.
    now.tm_isdst = -1;
    return mktime(&now);
}

}  // namespace

int64_t GetCurrentTime() { return base::Clock::get().wallMs() - base::FrameSteps::behindMs; }

// With a hold from 1000 to 1600, battle time stays at 1000 meanwhile, and at 2000 it is 1400.
int64_t GetBattleTime() { return (heldSince ? *heldSince : GetCurrentTime()) - heldBefore; }

void HoldBattleTime(bool held, int64_t now) {
    // A repeated call with the same state changes nothing, so a second hold can't move the start
    // of the first.
    if (held == heldSince.has_value()) return;
    if (!held) heldBefore += now - *heldSince;
    heldSince = held ? std::optional(now) : std::nullopt;
}

void SetServerTime(int64_t ms) {
    serverTime = ms;
    aheadOfWallClock = ms - GetCurrentTime();
}
int64_t AddServerTime(int64_t ms) { return serverTime += ms; }
int64_t GetCurrentServerTime() { return serverTime; }

int64_t catchUpServerTime() {
    constexpr int64_t noticeable = 5000;
    // Set to 10000 at wall time 4000, the server is 6000 ahead. At wall time 12000 with serverTime
    // at 11000, 7000 were missed.
    const int64_t missed = aheadOfWallClock ? GetCurrentTime() + *aheadOfWallClock - serverTime : 0;
    // A negative difference ends here too, so catching up never turns the clock back.
    if (missed < noticeable) return 0;
    serverTime += missed;
    return missed;
}

int64_t setDeltaServerTime(int64_t seconds) { return deltaServerTime = seconds * 1000 - GetCurrentTime(); }
int64_t getServerTime() { return GetCurrentTime() + deltaServerTime; }

void setOpenServerTime(int64_t ms) { openServerTime = ms; }
int64_t getOpenServerTime() { return openServerTime; }

void SetRecordTime(int64_t ms) { recordTime = ms; }
int64_t GetRecordTime() { return recordTime; }

int64_t dayNumber(int64_t seconds, int resetHour) {
    constexpr int64_t secondsADay = 86400;
    const time_t time = seconds;
    tm local{};
    localtime_r(&time, &local);
    // At UTC+1 with resetHour 5, second 100800 is 05:00 local time and gives (100800 + 3600 -
    // 18000) / 86400 = 1; one second earlier gives 0.
    return (seconds + local.tm_gmtoff - resetHour * 3600) / secondsADay;
}

bool checkExpireTime(uint64_t storedSeconds, int resetHour, ExpireTimeType type) {
    const time_t stored = static_cast<time_t>(storedSeconds);
    const time_t seconds = serverSeconds();
    tm then{};
    tm now{};
    if (!localtime_r(&stored, &then)) {
        DebugLog("!tm_expire");
        return false;
    }
    if (!localtime_r(&seconds, &now)) {
        DebugLog("!tm_now");
        return false;
    }
    DebugLog("tm_expire_tmp year:%d mon %d, mday %d hour %d", then.tm_year, then.tm_mon, then.tm_mday, then.tm_hour);
    DebugLog("time_now year:%d mon %d, mday %d hour %d", now.tm_year, now.tm_mon, now.tm_mday, now.tm_hour);
    DebugLog("qd::ServerConfigTemplate::getInstance()->resetGameTimeHourByDay %d", resetHour);
    if (type != ExpireTimeType::DailyReset) return false;

    // With resetHour 5 and now 04:00 on the 10th, the latest reset was 05:00 on the 9th. A time
    // stored exactly at the reset has not expired.
    const bool expired = stored < latestReset(now, resetHour);
    DebugLog("checkExpireTime  ret = %d", expired);
    return expired;
}

time_t strToTime(const std::string& text, const std::string& format) {
    int year = 0, month = 0, day = 0;
    tm t{};
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wformat-nonliteral"
    std::sscanf(text.c_str(), format.c_str(), &year, &month, &day, &t.tm_hour, &t.tm_min, &t.tm_sec);
#pragma GCC diagnostic pop
    // tm counts years from 1900 and months from 0. Time fields that the text lacks stay 0, so a
    // bare date means midnight.
    t.tm_year = year - 1900;
    t.tm_mon = month - 1;
    t.tm_mday = day;
    t.tm_isdst = -1;
    return mktime(&t);
}

int64_t TimeFormatToSecond(const std::string& text, char separator) {
    if (text.empty()) return 0;
    std::vector<std::string> parts;
    split(text, std::string(1, separator), parts);
    // Missing parts become empty strings, which atoi reads as 0: "1:30" gives 5400.
    parts.resize(3);
    return std::atoi(parts[0].c_str()) * int64_t{3600} + std::atoi(parts[1].c_str()) * int64_t{60} +
           std::atoi(parts[2].c_str());
}

std::string getTimeString(int64_t seconds, const char* format) {
    const time_t time = seconds;
    tm t{};
    localtime_r(&time, &t);
    char text[256];
    // strftime returns 0 when the result doesn't fit, which makes the string empty.
    return std::string(text, std::strftime(text, sizeof text, format, &t));
}

}  // namespace qd
