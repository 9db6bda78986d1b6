#pragma once

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <string>

namespace base {

// A lock between programs, on a file that is made if need be. It goes with the object, or with its program however that
// ends.
class FileLock {
 public:
    enum Mode { shared = LOCK_SH, alone = LOCK_EX };

    explicit FileLock(const std::string& file) : file(open(file.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0600)) {}
    ~FileLock() { close(file); }
    FileLock(const FileLock&) = delete;

    bool tryToTake(Mode mode) { return flock(file, int(mode) | LOCK_NB) == 0; }
    void waitFor(Mode mode) {
        while (flock(file, mode) != 0 && errno == EINTR) {
        }
    }

 private:
    const int file;
};

}  // namespace base
