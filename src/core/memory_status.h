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
    static MemoryStatus* getInstance();

    void addGameObject(GameObject* object);
    void removeGameObject(GameObject* object);
    unsigned getCountByType(uint8_t kind) const;
    void dumpStatus() const;

 private:
    std::map<uint8_t, std::unordered_map<Id, GameObject*>> objects_;
};

class GeneralMemoryChecker {
 public:
    static GeneralMemoryChecker* getInstance();

    void addChecking(const std::string& name, void* address) { addresses_[name].insert(address); }
    void removeChecking(const std::string& name, void* address);
    void dumpStatus() const;

 private:
    std::map<std::string, std::set<void*>> addresses_;
};

}  // namespace qd
