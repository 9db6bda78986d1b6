#pragma once

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <cstdint>
#include <ctime>
#include <string>

namespace base {

// The time of a rehearsal. It begins on the same Saturday evening each time, for open days, restocks and the game's
// luck go by it; or else when it was told to. That, and how far the game has moved it by hand, stands in a file, for
// the server to read.
class RehearsalTime {
 public:
    explicit RehearsalTime(const std::string& file) {
        const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        void* page = MAP_FAILED;
        if (ftruncate(handle, sizeof *kept) == 0)
            page = mmap(nullptr, sizeof *kept, PROT_READ | PROT_WRITE, MAP_SHARED, handle, 0);
        close(handle);
        if (page != MAP_FAILED) kept = static_cast<Kept*>(page);
    }
    ~RehearsalTime() {
        if (kept != &nobodys) munmap(kept, sizeof *kept);
    }
    RehearsalTime(const RehearsalTime&) = delete;

    int64_t beginningMs() const { return kept->beginningMs != 0 ? int64_t(kept->beginningMs) : saturdayEveningMs(); }
    void beginAt(int64_t ms) { kept->beginningMs = ms; }

    int64_t getMoved() const { return kept->ns; }
    void setMoved(int64_t moved) { kept->ns = moved; }

 private:
    struct Kept {
        std::atomic<int64_t> ns = 0;
        std::atomic<int64_t> beginningMs = 0;
    };

    static int64_t saturdayEveningMs() {
        tm evening{.tm_min = 5, .tm_hour = 18, .tm_mday = 2, .tm_mon = 0, .tm_year = 2027 - 1900, .tm_isdst = -1};
        return mktime(&evening) * int64_t{1000};
    }

    Kept nobodys;  // without a file
    Kept* kept = &nobodys;
};

}  // namespace base
