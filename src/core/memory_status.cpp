/*
 * Keeps registers of live game objects by kind and of other addresses by name, and prints their
 * sizes to the debug log. Both depend on their callers to add and remove entries, and hold plain
 * pointers without owning what they point to. The dumps collect rows sorted by name and share one
 * printing function.
 */
#include "core/memory_status.h"

#include "base/seek.h"
#include "core/GameObjectManager.h"
#include "core/log.h"

namespace qd {
namespace {

using Rows = std::multimap<std::string, size_t>;  // sorted by name

std::string print(const Rows& rows) {
    std::string text;
    for (const auto& [name, count] : rows) text += name + ": " + std::to_string(count) + "\n";
    return text;
}

}  // namespace

MemoryStatus* MemoryStatus::getInstance() {
    // Never deleted, so objects that are destroyed while the program exits can still sign off.
    static auto* const status = new MemoryStatus;
    return status;
}

void MemoryStatus::addGameObject(GameObject* object) {
    // The kind is taken from the id, so removal finds the same container. For an id already
    // present, emplace keeps the first pointer.
    objects[GameObject::extractType(object->getId())].emplace(object->getId(), object);
}

void MemoryStatus::removeGameObject(GameObject* object) {
    const auto kind = objects.find(GameObject::extractType(object->getId()));
    // The container stays when its last object goes, so a dump then shows the kind with 0.
    if (kind != objects.end()) kind->second.erase(object->getId());
}

const MemoryStatus::Container* MemoryStatus::getObjectContainer(uint8_t kind) const {
    return base::seek(objects, kind);
}

unsigned MemoryStatus::getCountByType(uint8_t kind) const {
    const Container* objects = getObjectContainer(kind);
    return objects ? static_cast<unsigned>(objects->size()) : 0;
}

void MemoryStatus::dumpStatus() const {
    Rows rows;
    // Rows is a multimap, so two kinds of the same name both keep their row.
    for (const auto& [kind, objects] : this->objects)
        rows.emplace(GameObjectManager::getInstance()->getObjectTypeName(kind), objects.size());
    DebugLog("Dumping GameObject memory status:\n%s", print(rows).c_str());
}

GeneralMemoryChecker* GeneralMemoryChecker::getInstance() {
    static auto* const checker = new GeneralMemoryChecker;
    return checker;
}

void GeneralMemoryChecker::removeChecking(const std::string& name, void* address) {
    const auto found = addresses.find(name);
    // An address added twice under one name is held once, so a single removal takes it out.
    if (found != addresses.end()) found->second.erase(address);
}

const std::set<void*>* GeneralMemoryChecker::getObjectContainer(const std::string& name) const {
    return base::seek(addresses, name);
}

void GeneralMemoryChecker::dumpStatus() const {
    Rows rows;
    for (const auto& [name, addresses] : this->addresses) rows.emplace(name, addresses.size());
    DebugLog("Dumping general memory status:\n%s", print(rows).c_str());
}

MemoryInfo* MemoryInfo::getInstance() {
    static MemoryInfo info;
    return &info;
}

}  // namespace qd
