#pragma once
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <unordered_map>

#include "core/event.h"

namespace qd {

// Diagnostics for developers: what was registered and is still alive. Each dump is one DEBUG line with a row for
// every kind or name.

class MemoryStatus {
 public:
    using Container = std::unordered_map<Id, GameObject*>;

    static MemoryStatus* getInstance();

    void addGameObject(GameObject* object);
    void removeGameObject(GameObject* object);
    const Container* getObjectContainer(uint8_t kind) const;  // null for a kind never added
    void dumpStatus() const;

    // --- Kept for other callers ---
    unsigned getCountByType(uint8_t kind) const;

 private:
    std::map<uint8_t, Container> objects;
};

class GeneralMemoryChecker {
 public:
    static GeneralMemoryChecker* getInstance();

    void addChecking(const std::string& name, void* address) { addresses[name].insert(address); }
    const std::set<void*>* getObjectContainer(const std::string& name) const;  // null for a name never added
    void dumpStatus() const;

    // --- Kept for other callers ---
    void removeChecking(const std::string& name, void* address);

 private:
    std::map<std::string, std::set<void*>> addresses;
};

// The place for figures of the process's memory. No platform gives any so far.
class MemoryInfo {
 public:
    static MemoryInfo* getInstance();

    // --- Kept for other callers ---
    int dumpMemoryInfo() { return 0; }
};

}  // namespace qd
