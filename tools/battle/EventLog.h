// Hears every event of a battle and hands each on as a name and a short text.
#pragma once

#include <functional>
#include <string>

#include "base/event.h"
#include "core/event.h"

namespace qd {

class EventLog {
 public:
    using Write = std::function<void(const char* event, const std::string& what)>;
    explicit EventLog(Write write);

 private:
    template <class Payload>
    void hear(Ev<Payload> event);

    Write write;
    base::Listeners listeners;
};

}  // namespace qd
