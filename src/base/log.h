#pragma once

#include <string>
#include <vector>

#include "base/object.h"

namespace base {

// One finished line each, from any thread.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);
[[gnu::format(printf, 1, 2)]] void logError(const char* format, ...);
[[gnu::format(printf, 2, 3)]] void logOnce(Str key, const char* format, ...);  // an error, once a run for each key

// A broken expectation of the program about itself: one error line, and it goes on.
void checkFailed(const char* file, const char* function, int line, const char* what);

// The error lines since the last call, up to a hundred. Tours and tests fail on those they didn't expect.
std::vector<std::string> takeErrors();
void noteError(const char* line);  // for logs that write their own lines

// Where the lines go: stderr at first, and again after null. Tests read lines here. What is said once, each hears anew.
void setLogSink(Fn<const char* /*line*/> sink);

// Measures its own lifetime under a name.
class TimingBlock {
 public:
    explicit TimingBlock(Str name);
    ~TimingBlock();
    TimingBlock(const TimingBlock&) = delete;
    TimingBlock& operator=(const TimingBlock&) = delete;

 private:
    std::string name;
    long long start;
};

void logTimings();  // writes what was measured, and forgets it

}  // namespace base
