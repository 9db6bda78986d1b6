#include "core/GameObject.h"

#include <cstdio>
#include <cstdlib>
#include <vector>

#include "core/GameObjectManager.h"
#include "core/log.h"
#include "core/text.h"

namespace qd {

const char* GameObject::getObjectTypeString() const {
    return GameObjectManager::getInstance()->getObjectTypeName(extractType(id_)).c_str();
}

Ref<GameEventListener> GameObject::addEventListener(base::EventName name, const GameEventCallback& callback) {
    return container_ ? container_->addListener(name, callback) : nullptr;
}

void GameObject::removeEventListener(GameEventListener* listener) {
    if (container_) container_->removeListener(listener);
}

void GameObject::emitEvent(base::EventName name, void* data, const std::type_info* type) {
    if (isTracing())
        TraceLog("GameObject::emitEvent(), this=%p, eventName=%s, data=%p", this, name.text().c_str(), data);
    if (container_) container_->emit(name, data, type);
}

Id GameObject::buildGameObjectId(uint8_t kind, uint16_t serverId, uint64_t sequence) {
    return Id{kind} << 56 | Id{serverId} << 40 | extractSequence(sequence);
}

std::string GameObject::getStringId(Id id) {
    const std::string& kind = GameObjectManager::getInstance()->getObjectTypeName(extractType(id));
    if (kind.empty()) return {};
    return kind + "-" + std::to_string(extractServerId(id)) + "-" + std::to_string(extractSequence(id));
}

Id GameObject::getObjectId(const std::string& text) {
    if (text.empty()) return 0;
    std::vector<std::string> pieces;
    split(text, "-", pieces);
    pieces.resize(3);
    return buildGameObjectId(GameObjectManager::getInstance()->getObjectTypeId(pieces[0]),
                             static_cast<uint16_t>(std::strtol(pieces[1].c_str(), nullptr, 10)),
                             static_cast<uint64_t>(std::strtoll(pieces[2].c_str(), nullptr, 10)));
}

}  // namespace qd
