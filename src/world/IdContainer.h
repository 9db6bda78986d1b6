// Counted objects by their id, kept in id order so that runs repeat.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "core/RefObject.h"
#include "world/types.h"

namespace qd {

// A second object under a present id is refused, or replaces the first (Replace).
// Members are only instantiated where they are used, so T may stay undeclared in headers.
template <class T, bool Replace = false>
class IdContainer {
    using Entry = std::pair<Id, Ref<T>>;
    std::vector<Entry> objects;  // new ids are mostly the highest; walking them is what counts

    static auto place(auto& objects, Id id) {
        return std::lower_bound(objects.begin(), objects.end(), id,
                                [](const Entry& e, Id wanted) { return e.first < wanted; });
    }

 public:
    bool add(T* object) {
        if (!object) return false;
        const Id id = object->getId();
        const auto at = place(objects, id);
        const bool isFresh = at == objects.end() || at->first != id;
        if (isFresh) {
            objects.emplace(at, id, object);
        } else if (Replace) {
            at->second = Ref<T>(object);
        }
        return isFresh || Replace;
    }
    bool remove(Id id) {
        const auto found = place(objects, id);
        if (found == objects.end() || found->first != id) return false;
        const Ref<T> keep = found->second;  // its destructor may look at this container
        objects.erase(found);
        return true;
    }
    T* get(Id id) const {
        const auto found = place(objects, id);
        return found == objects.end() || found->first != id ? nullptr : found->second.get();
    }
    // A snapshot: members may come and go while it is walked.
    std::vector<Ref<T>> list() const {
        std::vector<Ref<T>> all;
        all.reserve(objects.size());
        for (const auto& [id, object] : objects) all.push_back(object);
        return all;
    }
    std::vector<Ref<T>> list(auto keep) const {
        std::vector<Ref<T>> some;
        for (const auto& [id, object] : objects)
            if (keep(object.get())) some.push_back(object);
        return some;
    }
    T* find(auto keep) const {
        for (const auto& [id, object] : objects)
            if (keep(object.get())) return object.get();
        return nullptr;
    }
    // For functions that neither add nor remove.
    void forEach(auto each) const {
        for (const auto& [id, object] : objects) each(object.get());
    }
    size_t size() const { return objects.size(); }
    void clear() {
        auto old = std::move(objects);
        objects.clear();
    }
};

}  // namespace qd
