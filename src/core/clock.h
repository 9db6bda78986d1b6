#pragma once
#include <cstdint>
#include <ctime>
#include <string>

namespace qd {

// All times are milliseconds since 1970 UTC unless a name says seconds.

// The wall clock: due times of messages, log lines.
int64_t GetCurrentTime();
inline void RefreshCurrentTime() {}

// The wall clock without the pauses of battles: cool-downs, ends of effects, every timer of a fight.
int64_t GetBattleTime();
void HoldBattleTime(bool held, int64_t now = GetCurrentTime());

// The running server clock: set by replies, advanced by the world with each frame. Every daily reset
// and deadline goes by it.
void SetServerTime(int64_t ms);
int64_t AddServerTime(int64_t ms);
int64_t GetCurrentServerTime();
// After time without frames, as when the computer has slept: moves the server clock on by what it has missed, and tells
// how much that is. 0 when it is next to nothing.
int64_t catchUpServerTime();
inline int64_t serverSeconds() { return GetCurrentServerTime() / 1000; }

// The wall clock, shifted by the difference to the server that was measured at login.
int64_t setDeltaServerTime(int64_t seconds);
int64_t getServerTime();

// When this game server was opened.
void setOpenServerTime(int64_t ms);
int64_t getOpenServerTime();

// One time stamp kept while the application is in the background.
void SetRecordTime(int64_t ms);
int64_t GetRecordTime();

enum class ExpireTimeType { DailyReset };

// The game's days are numbered, and begin at resetHour o'clock, local time.
int64_t dayNumber(int64_t seconds, int resetHour);

// Whether the daily reset at resetHour o'clock, local time, has passed since the stored time.
bool checkExpireTime(uint64_t storedSeconds, int resetHour, ExpireTimeType type = ExpireTimeType::DailyReset);

// Reads year, month, day, hour, minute and second, in this order, as local time; gives seconds.
// Only formats of the program itself may be passed, never texts from data.
time_t strToTime(const std::string& text, const std::string& format = "%d-%d-%d %d:%d:%d");

// "01:02:03" gives 3723.
int64_t TimeFormatToSecond(const std::string& text, char separator = ':');

// Local time in a strftime format.
std::string getTimeString(int64_t seconds, const char* format);

}  // namespace qd
