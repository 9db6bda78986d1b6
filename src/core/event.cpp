#include "core/event.h"

#include "core/GameObject.h"
#include "core/log.h"

namespace qd {
namespace {

constexpr int coreFirst = 0;  // views and screens listen with 1 and more

}  // namespace

// The callback is copied into the subscription, so that it may end its own listener while it runs.
GameEventListener::GameEventListener(base::EventName name, const GameEventCallback& callback)
    : subscription(base::Events::get().add(
          name,
          [name, callback](base::Event& event) { callback(GameEvent::create(name, event.getData(), event.getType())); },
          coreFirst)) {}

void GameEventListener::unsubscribe() { base::Events::get().remove(std::exchange(subscription, 0)); }

Ref<GameEventListener> GameEventContainer::addListener(base::EventName name, const GameEventCallback& callback) {
    return Ref<GameEventListener>::adopt(new GameEventListener(name, callback));
}

void GameEventContainer::removeListener(GameEventListener* listener) {
    if (listener) listener->unsubscribe();
}

void GameEventContainer::emit(base::EventName name, void* data, const std::type_info* type) {
    base::Events::get().dispatchRaw(name, data, type);
}

void GameEventWatcher::watchTarget(GameObject* target, base::EventName name, const GameEventCallback& callback) {
    if (!target) return;
    unwatchTarget(target, name);
    if (auto listener = target->addEventListener(name, callback)) listeners[{target->getId(), name.id}] = listener;
}

void GameEventWatcher::unwatchTarget(GameObject* target, base::EventName name) {
    if (!target) return;
    const auto found = listeners.find({target->getId(), name.id});
    if (found == listeners.end()) return;
    found->second->unsubscribe();
    listeners.erase(found);
}

void GameEventWatcher::clearWatchTargets() {
    for (const auto& [key, listener] : listeners) {
        TraceLog("ObjectType %d", GameObject::extractType(key.first));
        listener->unsubscribe();
    }
    listeners.clear();
}

bool carries(const GameEvent& event, const std::type_info& payload) {
    if (event.type && *event.type == payload) return true;
    ErrorLog("event %s: other payload type, listener skipped", event.eventName.c_str());
    return false;
}

}  // namespace qd
