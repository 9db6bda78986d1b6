/*
 * Passes an object's events on to its container and converts ids between their packed 64-bit form
 * and text. Both directions ask GameObjectManager for the kind, by number or by name, so the text
 * form depends on what it has registered.
 */
#include "core/GameObject.h"

#include <cstdlib>

#include "core/GameObjectManager.h"
#include "core/log.h"

namespace qd {

const char* GameObject::getObjectTypeString() const {
    return GameObjectManager::getInstance()->getObjectTypeName(extractType(id)).c_str();
}

Ref<GameEventListener> GameObject::addEventListener(base::EventName name, const GameEventCallback& callback) {
    // Callers must expect null, which is the answer while no container is set.
    return container ? container->addListener(name, callback) : nullptr;
}

void GameObject::removeEventListener(GameEventListener* listener) {
    if (container) container->removeListener(listener);
}

void GameObject::emitEvent(base::EventName name, void* data, const std::type_info* type) {
    if (isTracing())
        TraceLog("GameObject::emitEvent(), this=%p, eventName=%s, data=%p", this, name.text().c_str(), data);
    if (container) container->emit(name, data, type, id);
}

Id GameObject::buildGameObjectId(uint8_t kind, uint16_t serverId, uint64_t sequence) {
    // Masking the sequence to 40 bits keeps an oversized one from spilling into the server's bits.
    return Id{kind} << 56 | Id{serverId} << 40 | extractSequence(sequence);
}

std::string GameObject::getStringId(Id id) {
    const std::string& kind = GameObjectManager::getInstance()->getObjectTypeName(extractType(id));
    if (kind.empty()) return {};
    return kind + "-" + std::to_string(extractServerId(id)) + "-" + std::to_string(extractSequence(id));
}

Id GameObject::getObjectId(const std::string& text) {
    if (text.empty()) return 0;
    // A missing number reads as 0, and so does one that begins with a minus: "GameAvatar--5" gives
    // server 0 and, behind the second dash, sequence 5.
    const auto numberBehind = [&](size_t dash) {
        return dash == text.npos || text[dash + 1] == '-' ? 0 : std::strtoll(&text[dash + 1], nullptr, 10);
    };
    const size_t first = text.find('-');
    const size_t second = first == text.npos ? first : text.find('-', first + 1);
    return buildGameObjectId(GameObjectManager::getInstance()->getObjectTypeId(text.substr(0, first)),
                             static_cast<uint16_t>(numberBehind(first)), static_cast<uint64_t>(numberBehind(second)));
}

}  // namespace qd
