#pragma once

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <cstdint>
#include <string>

namespace base {

// How far a program has moved its clock by hand, for others to go by. It stands in a file that is made if need be.
class SharedTime {
 public:
    explicit SharedTime(const std::string& file) {
        const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        void* page = MAP_FAILED;
        if (ftruncate(handle, sizeof *ns) == 0)
            page = mmap(nullptr, sizeof *ns, PROT_READ | PROT_WRITE, MAP_SHARED, handle, 0);
        close(handle);
        if (page != MAP_FAILED) ns = static_cast<std::atomic<int64_t>*>(page);
    }
    ~SharedTime() {
        if (ns != &nobodys) munmap(ns, sizeof *ns);
    }
    SharedTime(const SharedTime&) = delete;

    int64_t get() const { return *ns; }
    void set(int64_t moved) { *ns = moved; }

 private:
    std::atomic<int64_t> nobodys = 0;  // without a file
    std::atomic<int64_t>* ns = &nobodys;
};

}  // namespace base
