/*
 * Connects game objects to the global dispatcher, base::Events. A listener owns one subscription
 * there, and its callback gets each base event wrapped as a GameEvent. The watcher keeps its
 * listeners by target id and event name, so that it can end them one by one or all together.
 */
#include "core/event.h"

#include "base/seek.h"
#include "core/GameObject.h"
#include "core/log.h"

namespace qd {
namespace {

constexpr int coreFirst = 0;  // views and screens listen with 1 and more

}  // namespace

// The callback is copied into the subscription, so that it may end its own listener while it runs.
GameEventListener::GameEventListener(base::EventName name, const GameEventCallback& callback)
    : subscription(base::Events::get().add(
          name, [callback](base::Event& event) { callback(GameEvent::create(event)); }, coreFirst)) {}

// The id is set to 0 before the removal, so the destructor doesn't remove the same id again after
// an explicit call.
void GameEventListener::unsubscribe() { base::Events::get().remove(std::exchange(subscription, 0)); }

Ref<GameEventListener> GameEventContainer::addListener(base::EventName name, const GameEventCallback& callback) {
    return Ref<GameEventListener>::adopt(new GameEventListener(name, callback));
}

void GameEventContainer::removeListener(GameEventListener* listener) {
    if (listener) listener->unsubscribe();
}

void GameEventContainer::emit(base::EventName name, void* data, const std::type_info* type, Id emitter) {
    base::Events::get().dispatchRaw(name, data, type, emitter);
}

void GameEventWatcher::watchTarget(GameObject* target, base::EventName name, const GameEventCallback& callback) {
    if (!target) return;
    // Ends the former listener first, which keeps one callback for each target and name. If no new
    // listener comes back, the old one is gone all the same.
    unwatchTarget(target, name);
    if (auto listener = target->addEventListener(name, callback)) targets[target->getId()][name.id] = listener;
}

void GameEventWatcher::unwatchTarget(GameObject* target, base::EventName name) {
    const auto watched = target ? targets.find(target->getId()) : targets.end();
    if (watched == targets.end()) return;
    Listeners& listeners = watched->second;
    const auto found = listeners.find(name.id);
    if (found == listeners.end()) return;
    // Ended explicitly, because dropping this Ref would not end the subscription while another Ref
    // is held.
    found->second->unsubscribe();
    listeners.erase(found);
    // Without this, getListeners() would return an empty map instead of null.
    if (listeners.empty()) targets.erase(watched);
}

void GameEventWatcher::clearWatchTargets() {
    // Works from the stored ids and listeners alone, so the targets need not exist any more.
    for (const auto& [target, listeners] : targets) {
        TraceLog("ObjectType %d", GameObject::extractType(target));
        for (const auto& [name, listener] : listeners) listener->unsubscribe();
    }
    targets.clear();
}

const GameEventWatcher::Listeners* GameEventWatcher::getListeners(Id target) const {
    return base::seek(targets, target);
}

bool carries(const GameEvent& event, const std::type_info& payload) {
    // An event whose emitter told no type is refused as well. Both sides must name the pointer
    // type, typeid(Payload*).
    if (event.type && *event.type == payload) return true;
    ErrorLog("event %s: other payload type, listener skipped", event.eventName.c_str());
    return false;
}

}  // namespace qd
