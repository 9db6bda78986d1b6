#pragma once

namespace qd {

// One line each, written when the logging level is at least that of the function. A FATAL line only
// reports; the caller decides what follows.
void TraceLog(const char* format, ...) __attribute__((format(printf, 1, 2)));  // level 3
void DebugLog(const char* format, ...) __attribute__((format(printf, 1, 2)));  // level 2
void InfoLog(const char* format, ...) __attribute__((format(printf, 1, 2)));   // level 1
void ErrorLog(const char* format, ...) __attribute__((format(printf, 1, 2)));  // level 0
void FatalLog(const char* format, ...) __attribute__((format(printf, 1, 2)));  // level -1

// Goes to the log file alone, whatever the level.
void LogToFile(const char* format, ...) __attribute__((format(printf, 1, 2)));

inline int loggingLevel = 0;
inline bool debugEnabled = false;

inline void SetLoggingLevel(int level) { loggingLevel = level; }
inline int GetLoggingLevel() { return loggingLevel; }
inline void EnableDebug(bool on) { debugEnabled = on; }
inline bool IsEnableDebug() { return debugEnabled; }

// Asked before a TRACE line where values and objects are made by the thousand.
inline bool isTracing() { return loggingLevel >= 3; }

}  // namespace qd
