#include "app/workshop/checks/requests.h"

#include <string_view>
#include <utility>

#include "base/log.h"

namespace {

std::vector<std::string> requests;

void note(const char* text) {
    constexpr std::string_view mark = "send op: \"";
    const std::string_view line = text;
    const size_t at = line.find(mark);
    if (at == line.npos) return;
    const std::string_view rest = line.substr(at + mark.size());
    requests.emplace_back(rest.substr(0, rest.find('"')));
}

}  // namespace

void watchRequests() { base::setLogSink(note); }

std::vector<std::string> takeRequests() { return std::exchange(requests, {}); }
