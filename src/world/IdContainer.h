// Counted objects by their id, kept in id order so that runs repeat.
#pragma once

#include <map>
#include <vector>

#include "core/RefObject.h"
#include "world/types.h"

namespace qd {

// A second object under a present id is refused, or replaces the first (Replace).
// Members are only instantiated where they are used, so T may stay undeclared in headers.
template <class T, bool Replace = false>
class IdContainer {
    std::map<Id, Ref<T>> objects_;

 public:
    bool add(T* object) {
        if (!object) return false;
        auto [place, fresh] = objects_.try_emplace(object->getId(), object);
        if (!fresh && Replace) place->second = Ref<T>(object);
        return fresh || Replace;
    }
    bool remove(Id id) {
        auto found = objects_.find(id);
        if (found == objects_.end()) return false;
        Ref<T> keep = found->second;  // its destructor may look at this container
        objects_.erase(found);
        return true;
    }
    T* get(Id id) const {
        auto found = objects_.find(id);
        return found == objects_.end() ? nullptr : found->second.get();
    }
    // A snapshot: members may come and go while it is walked.
    std::vector<Ref<T>> list() const {
        std::vector<Ref<T>> all;
        all.reserve(objects_.size());
        for (const auto& [id, object] : objects_) all.push_back(object);
        return all;
    }
    template <class Keep>
    std::vector<Ref<T>> list(Keep keep) const {
        std::vector<Ref<T>> some;
        for (const auto& [id, object] : objects_)
            if (keep(object.get())) some.push_back(object);
        return some;
    }
    template <class Keep>
    T* find(Keep keep) const {
        for (const auto& [id, object] : objects_)
            if (keep(object.get())) return object.get();
        return nullptr;
    }
    // For functions that neither add nor remove.
    template <class Each>
    void forEach(Each each) const {
        for (const auto& [id, object] : objects_) each(object.get());
    }
    size_t size() const { return objects_.size(); }
    void clear() {
        auto old = std::move(objects_);
        objects_.clear();
    }
};

}  // namespace qd
