#pragma once

#include <cstdint>
#include <typeinfo>
#include <vector>

#include "base/object.h"

namespace base {

// An interned name: comparing and looking up costs nothing. Make it static in hot code.
struct EventName {
    EventName(const char* text);
    EventName(Str text);
    Str text() const;

    uint32_t id;
};

// What a listener is handed: a name and, for the time of the call, the sender's data.
class Event {
 public:
    Event(EventName name, void* data = nullptr, const std::type_info* type = nullptr, uint64_t sender = 0)
        : name(name), data(data), type(type), sender(sender) {}

    Str getName() const { return name.text(); }
    void* getData() const { return data; }
    const std::type_info* getType() const { return type; }  // typeid(P*) of the data, if the sender told
    uint64_t getSender() const { return sender; }           // as whoever dispatched it is numbered; 0: nobody

    // Null when there is no data or it is of another type.
    template <class P>
    P* as() const {
        return static_cast<P*>(checked(typeid(std::remove_cv_t<P>*)));
    }

 private:
    void* checked(const std::type_info& wanted) const;

    EventName name;
    void* data;
    const std::type_info* type;
    uint64_t sender;
};

using ListenerId = uint64_t;  // 0: none; never used twice

// The one dispatcher. Delivery is synchronous and by name only. During a dispatch a removed
// listener is not called any more and an added one waits for the next; a listener may remove
// itself, or dispatch again.
class Events {
 public:
    static Events& get();

    // Lower priority first, then in the order of adding.
    ListenerId add(EventName name, Fn<Event&> listener, int priority = 1);

    // Hears only data of type P (or a null P*); anything else is skipped and logged once.
    template <class P>
    ListenerId on(EventName name, Fn<P*> listener, int priority = 1) {
        return addTyped(
            name, typeid(std::remove_cv_t<P>*),
            [listener = std::move(listener)](void* data) { listener(static_cast<P*>(data)); }, priority);
    }

    void remove(ListenerId id);  // unknown or 0: nothing

    void dispatch(EventName name) { dispatchRaw(name, nullptr, nullptr); }
    template <class P>
    void dispatch(EventName name, P* data) {
        dispatchRaw(name, const_cast<std::remove_const_t<P>*>(data), &typeid(std::remove_cv_t<P>*));
    }
    // Hears of everything before the listeners do, for a log; one at a time, and an empty one ends it.
    void watch(Fn<const Event&> watcher) { this->watcher = std::move(watcher); }

    // Without a type typed listeners don't hear it.
    void dispatchRaw(EventName name, void* data, const std::type_info* type, uint64_t sender = 0);

 private:
    ListenerId addTyped(EventName name, const std::type_info& type, Fn<void*> listener, int priority);

    Fn<const Event&> watcher;
};

// Subscriptions that are dropped together.
class Listeners {
 public:
    Listeners() = default;
    Listeners(const Listeners&) = delete;
    Listeners& operator=(const Listeners&) = delete;
    ~Listeners() { clear(); }

    void clear();
    void add(EventName name, Fn<Event&> listener, int priority = 1) {
        ids.push_back(Events::get().add(name, std::move(listener), priority));
    }
    template <class P>
    void on(EventName name, Fn<P*> listener, int priority = 1) {
        ids.push_back(Events::get().on<P>(name, std::move(listener), priority));
    }

 private:
    std::vector<ListenerId> ids;
};

}  // namespace base
