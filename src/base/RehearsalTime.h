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
// luck go by it. How far the game has moved it by hand stands in a file, for the server to read.
class RehearsalTime {
 public:
    explicit RehearsalTime(const std::string& file) {
        const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        void* page = MAP_FAILED;
        if (ftruncate(handle, sizeof *ns) == 0)
            page = mmap(nullptr, sizeof *ns, PROT_READ | PROT_WRITE, MAP_SHARED, handle, 0);
        close(handle);
        if (page != MAP_FAILED) ns = static_cast<std::atomic<int64_t>*>(page);
    }
    ~RehearsalTime() {
        if (ns != &nobodys) munmap(ns, sizeof *ns);
    }
    RehearsalTime(const RehearsalTime&) = delete;

    static int64_t beginningMs() {
        tm evening{.tm_min = 5, .tm_hour = 18, .tm_mday = 2, .tm_mon = 0, .tm_year = 2027 - 1900, .tm_isdst = -1};
        return mktime(&evening) * int64_t{1000};
    }

    int64_t getMoved() const { return *ns; }
    void setMoved(int64_t moved) { *ns = moved; }

 private:
    std::atomic<int64_t> nobodys = 0;  // without a file
    std::atomic<int64_t>* ns = &nobodys;
};

}  // namespace base
