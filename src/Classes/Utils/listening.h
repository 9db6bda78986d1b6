// Hearing typed events, for whatever is neither a game object nor a screen.
#pragma once

#include <type_traits>

#include "base/event.h"
#include "core/event.h"

// Calls act(), act(Payload&) or, where the data may be absent, act(Payload*), as long as the listeners live.
template <class Payload, class Act>
void listen(base::Listeners& listeners, qd::Ev<Payload> event, Act act) {
    if constexpr (std::is_invocable_v<const Act&>) {
        listeners.add(event, [act](base::Event&) { act(); });
    } else if constexpr (std::is_invocable_v<const Act&, Payload*>) {
        listeners.on<Payload>(event, act);
    } else {
        listeners.on<Payload>(event, [act](Payload* data) {
            if (data) act(*data);
        });
    }
}
