#pragma once
#include <string>
#include <vector>

#include "base/log.h"

// Collects the log's lines while it lives.
struct Lines {
    std::vector<std::string> all;

    Lines() {
        base::setLogSink([this](const char* line) { all.emplace_back(line); });
    }
    ~Lines() { base::setLogSink(nullptr); }
    Lines(const Lines&) = delete;
};
