#pragma once

#include <sys/resource.h>

#include <csignal>

// While it lives, no file gets longer than a few bytes.
class FullDisk {
 public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit full{3, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, onSignal);
    }
    FullDisk(const FullDisk&) = delete;

 private:
    void (*const onSignal)(int) = std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
};
