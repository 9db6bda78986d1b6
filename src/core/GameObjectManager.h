#pragma once
#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "core/GameObject.h"

namespace qd {

// What a lookup answers: an object that stays alive while the handle does, or nothing. Don't store it; keep the id.
class ObjectHandle : public Ref<GameObject> {
 public:
    using Ref::Ref;

    template <class T>
    T* as() const {
        return dynamic_cast<T*>(get());
    }
};

// The one registry of live objects; it holds a reference on each.
class GameObjectManager {
 public:
    using Container = std::unordered_map<Id, Ref<GameObject>>;

    static GameObjectManager* getInstance();

    bool addGameObject(GameObject* object);  // false for null, or when the id is taken
    bool removeGameObject(Id id);
    bool removeAllGameObject();  // each object's onClean() runs while all others are still there

    ObjectHandle getGameObject(Id id) const;
    std::vector<Ref<GameObject>> getGameObjectsByType(uint8_t kind) const;
    std::vector<Ref<GameObject>> getGameObjectList(const std::function<bool(GameObject*)>& predicate) const;
    const Container* getObjectContainer(uint8_t kind) const { return containers[kind].get(); }

    void setObjectTypeMapping(uint8_t kind, const std::string& name);
    const std::string& getObjectTypeName(uint8_t kind) const;  // empty for a kind without a name
    uint8_t getObjectTypeId(const std::string& name) const;    // 0 for an unknown name

 private:
    GameObjectManager();

    std::array<std::unique_ptr<Container>, 256> containers;
    std::unordered_map<uint8_t, std::string> names;
    std::unordered_map<std::string, uint8_t> kinds;
};

// The usual way to an object: `if (auto monster = findObject<GameMonster>(id)) monster->die();`
// Null when the id is gone or belongs to another class.
template <class T>
Ref<T> findObject(Id id) {
    return GameObjectManager::getInstance()->getGameObject(id).as<T>();
}

}  // namespace qd
