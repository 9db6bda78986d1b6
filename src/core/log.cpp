/*
 * Formats log lines and hands them to their outputs. The functions for the levels differ only in
 * the number and name they pass to write(), which filters by level, builds the line and picks the
 * output. LogToFile() builds its line itself and so passes by the filter.
 */
#include "core/log.h"

#include <cstdarg>
#include <cstdio>
#include <ctime>

#include "base/log.h"
#include "core/Platform.h"
#include "core/clock.h"

namespace qd {
namespace {

// "[ERROR][2026-01-05 07:08:09.045] text", cut at the end of the buffer.
struct Line {
    char text[8192];

    Line(const char* level, const char* format, va_list arguments) {
        const int64_t now = GetCurrentTime();
        const time_t seconds = now / 1000;
        tm t{};
        localtime_r(&seconds, &t);
        // The prefix is far shorter than the buffer, so used is also the place where the message
        // starts.
        const int used =
            std::snprintf(text, sizeof text, "[%s][%04d-%02d-%02d %02d:%02d:%02d.%03d] ", level, t.tm_year + 1900,
                          t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec, static_cast<int>(now % 1000));
        // Gets only the room that is left; a longer message is cut and still ends with a null
        // character.
        std::vsnprintf(text + used, sizeof text - used, format, arguments);
    }
};

void write(int level, const char* name, const char* format, va_list arguments) {
    // Lower numbers are more urgent: at logging level 1, INFO (1) passes and DEBUG (2) is dropped
    // before any formatting.
    if (loggingLevel < level) return;
    const Line line(name, format, arguments);
    // Only ERROR (0) and FATAL (-1) are noted, whichever output follows.
    if (level <= 0) base::noteError(line.text);
    if (auto* platform = Platform::getInstance()) {
        platform->log(line.text);
        platform->logToFile(line.text);
    } else {
        // The finished line may contain percent signs, so it must not serve as the format itself.
        base::log("%s", line.text);
    }
}

}  // namespace

void TraceLog(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(3, "TRACE", format, arguments);
    va_end(arguments);
}

void DebugLog(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(2, "DEBUG", format, arguments);
    va_end(arguments);
}

void InfoLog(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(1, "INFO", format, arguments);
    va_end(arguments);
}

void ErrorLog(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(0, "ERROR", format, arguments);
    va_end(arguments);
}

void FatalLog(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(-1, "FATAL", format, arguments);
    va_end(arguments);
}

void LogToFile(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const Line line("INFO", format, arguments);
    va_end(arguments);
    // With no platform the line is dropped, as there is no fallback here.
    if (auto* platform = Platform::getInstance()) platform->logToFile(line.text);
}

}  // namespace qd
