#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "base/event.h"
#include "core/RefObject.h"

namespace qd {

class GameObject;
using Id = uint64_t;  // of a game object; 0 is no object

// Events are global by name: whoever emits, every listener of the name hears it, at once. Each name has one type of
// payload, declared once in the events.h of its area:
//
//     inline constexpr Ev<GameMonster> MonsterDie{"MonsterDie"};
//
//     emit(*this, ev::MonsterHpChanged, change);
//     watchTarget(monster, ev::MonsterHpChanged, …);  // hears of every monster
//     watchOnly(monster, ev::MonsterHpChanged, …);    // hears of this one
struct None {};

template <class Payload>
struct Ev {
    const char* name;
    operator base::EventName() const { return name; }
};

// What a listener gets. The data belongs to the emitter and is valid during the call.
class GameEvent : public RefObject {
 public:
    static Ref<GameEvent> create(const base::Event& event) { return Ref<GameEvent>::adopt(new GameEvent(event)); }

    const std::string& eventName;
    void* const data;
    const std::type_info* const type;  // typeid(Payload*), null when the emitter didn't tell
    const Id emitter;

 private:
    explicit GameEvent(const base::Event& event)
        : eventName(event.getName()), data(event.getData()), type(event.getType()), emitter(event.getSender()) {}
};

using GameEventCallback = std::function<void(GameEvent*)>;

// A subscription: it ends when it is removed or destroyed.
class GameEventListener : public RefObject {
 public:
    GameEventListener(base::EventName name, const GameEventCallback& callback);
    ~GameEventListener() override { unsubscribe(); }

    void unsubscribe();

 private:
    base::ListenerId subscription;
};

// A game object's access to the one dispatcher, base::Events. Core objects hear before all others.
class GameEventContainer {
 public:
    Ref<GameEventListener> addListener(base::EventName name, const GameEventCallback& callback);
    void removeListener(GameEventListener* listener);
    void emit(base::EventName name, void* data, const std::type_info* type = nullptr, Id emitter = 0);
};

// What one object listens to: one callback for each target and name. It all ends with the watcher.
class GameEventWatcher {
 public:
    GameEventWatcher() = default;
    GameEventWatcher(const GameEventWatcher&) = delete;
    GameEventWatcher& operator=(const GameEventWatcher&) = delete;
    ~GameEventWatcher() { clearWatchTargets(); }

    void watchTarget(GameObject* target, base::EventName name, const GameEventCallback& callback);
    void unwatchTarget(GameObject* target, base::EventName name);
    void clearWatchTargets();

    using Listeners = std::map<uint32_t, Ref<GameEventListener>>;  // by the id of the event's name
    const Listeners* getListeners(Id target) const;                // null when nothing of it is watched

 private:
    std::map<Id, Listeners> targets;
};

// Raises an event with its payload, or with none. O is a GameObject or whatever else has emitEvent().
template <class O, class Payload>
void emit(O& emitter, Ev<Payload> event, std::type_identity_t<Payload>& data) {
    emitter.emitEvent(event, &data, &typeid(Payload*));
}
template <class O, class Payload>
void emit(O& emitter, Ev<Payload> event, std::type_identity_t<Payload>&& data) {
    emitter.emitEvent(event, &data, &typeid(Payload*));
}
template <class O, class Payload>
void emit(O& emitter, Ev<Payload> event) {
    emitter.emitEvent(event, nullptr, &typeid(Payload*));
}

// False, with one error line, when the event carries data of another type (names can come from data files).
bool carries(const GameEvent& event, const std::type_info& payload);

// Makes a callback of a handler that takes nothing, a Payload& (then an event without data is skipped), or a Payload*.
template <class Payload, class Handler>
GameEventCallback hear(Ev<Payload>, Handler handler) {
    return [handler = std::move(handler)](GameEvent* event) mutable {
        if constexpr (std::is_invocable_v<Handler&>) {
            handler();
        } else if (carries(*event, typeid(Payload*))) {
            auto* data = static_cast<Payload*>(event->data);
            if constexpr (!std::is_invocable_v<Handler&, Payload&>) {
                handler(data);
            } else if (data) {
                handler(*data);
            }
        }
    };
}

}  // namespace qd

// Raises an event at once, with its payload or without.
template <class Payload>
void raise(qd::Ev<Payload> event, std::type_identity_t<Payload>* data = nullptr) {
    base::Events::get().dispatch(event.name, data);
}
template <class Payload>
void raise(qd::Ev<Payload> event, std::type_identity_t<Payload>&& data) {
    ::raise(event, &data);
}
template <class Payload>
void raise(qd::Ev<Payload> event, std::type_identity_t<Payload>& data) {
    ::raise(event, &data);
}
