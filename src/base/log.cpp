/*
 * Formats each message into one line and hands it to the sink, or to stderr without one. Lines
 * with a prefix are also kept until takeErrors() fetches them. Finished TimingBlocks leave their
 * measurements in the same state, until logTimings() writes them. One recursive mutex guards all
 * of it.
 */
#include "base/log.h"

#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <set>
#include <utility>
#include <vector>

#include "base/clock.h"

namespace base {
namespace {

struct Timing {
    std::string name;
    int64_t ns;
};

struct LogState {
    std::recursive_mutex mutex;  // a sink may log itself
    Fn<const char*> sink;
    std::set<std::string> said;
    std::vector<std::string> errors;
    std::vector<Timing> timings;
};

// Left allocated for good, so that destructors running at exit can still log.
LogState& state() {
    static auto* only = new LogState;
    return *only;
}

// A prefix also marks the line as an error to be kept.
void writeLine(const char* prefix, const char* format, va_list arguments) {
    va_list again;
    // The first pass, which only measures, uses up its argument list, so it gets a copy.
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, again);
    va_end(again);
    std::string line(prefix);
    if (length > 0) {
        const size_t start = line.size();
        // One more for the zero that vsnprintf() writes: "ab" needs 3 bytes, and pop_back() leaves
        // 2.
        line.resize(start + length + 1);
        std::vsnprintf(line.data() + start, length + 1, format, arguments);
        line.pop_back();
    }
    // Held while the sink runs, so lines of several threads don't mix. noteError() locks it a
    // second time.
    std::lock_guard lock(state().mutex);
    if (*prefix) noteError(line.c_str());
    if (state().sink) {
        state().sink(line.c_str());
    } else {
        std::fprintf(stderr, "%s\n", line.c_str());
    }
}

}  // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    writeLine("", format, arguments);
    va_end(arguments);
}

void logError(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    writeLine("error: ", format, arguments);
    va_end(arguments);
}

void logOnce(Str key, const char* format, ...) {
    {
        std::lock_guard lock(state().mutex);
        // Marked as said before it is written, so a sink that logs the same key again doesn't go
        // round in circles.
        if (!state().said.insert(key).second) return;
    }
    va_list arguments;
    va_start(arguments, format);
    writeLine("error: ", format, arguments);
    va_end(arguments);
}

void checkFailed(const char* file, const char* function, int line, const char* what) {
    logError("%s:%d: %s: check failed: %s", file, line, function, what);
}

void noteError(const char* line) {
    std::lock_guard lock(state().mutex);
    // The first hundred stay; later ones are dropped until takeErrors() empties the list.
    if (state().errors.size() < 100) state().errors.emplace_back(line);
}

std::vector<std::string> takeErrors() {
    std::lock_guard lock(state().mutex);
    return std::exchange(state().errors, {});
}

void setLogSink(Fn<const char*> sink) {
    std::lock_guard lock(state().mutex);
    state().sink = std::move(sink);
    state().said.clear();
}

TimingBlock::TimingBlock(Str name) : name(name), start(Clock::get().steadyNs()) {}

// Added at the end of the block, so an inner block is listed before the one around it.
TimingBlock::~TimingBlock() {
    const int64_t ns = Clock::get().steadyNs() - start;
    std::lock_guard lock(state().mutex);
    state().timings.push_back({std::move(name), ns});
}

void logTimings() {
    std::vector<Timing> timings;
    {
        std::lock_guard lock(state().mutex);
        // Swapped out so that the lock isn't held while the lines are written.
        timings.swap(state().timings);
    }
    for (const Timing& timing : timings) log("%s: %.3f ms", timing.name.c_str(), timing.ns / 1e6);
}

}  // namespace base
