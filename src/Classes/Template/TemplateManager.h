#pragma once
#include <map>
#include <memory>
#include <utility>

namespace qd {

// All records of one type by their key, in the order of the keys, for the life of the process. The first record of a
// key stays. Strategy objects are kept the same way, by class name.
template <class T, class K = unsigned>
class TemplateManager {
 public:
    static TemplateManager* getInstance() {
        if (!instance) instance = new TemplateManager;
        return instance;
    }
    static void destroyInstance() { delete std::exchange(instance, nullptr); }

    T* getTemplate(const K& key) const {  // null when there is none
        const auto found = records.find(key);
        return found == records.end() ? nullptr : found->second.get();
    }
    bool addTemplate(K key, std::unique_ptr<T> record) {
        return records.try_emplace(std::move(key), std::move(record)).second;
    }
    bool removeTemplate(const K& key) { return records.erase(key) != 0; }

    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }
    size_t size() const { return records.size(); }

 private:
    std::map<K, std::unique_ptr<T>> records;
    static inline TemplateManager* instance = nullptr;  // static objects may ask before anything else is set up
};

// The usual question: the record of an id, or null.
template <class T>
T* getTemplate(unsigned tmplId) {
    return TemplateManager<T>::getInstance()->getTemplate(tmplId);
}

}  // namespace qd
