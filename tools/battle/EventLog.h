// Hears every event of a battle and hands each on as a name and a short text.
#pragma once

#include <functional>
#include <string>

namespace qd {

class EventLog {
 public:
    using Write = std::function<void(const char* event, const std::string& what)>;
    explicit EventLog(const Write& write);
    EventLog(const EventLog&) = delete;
    ~EventLog();
};

}  // namespace qd
